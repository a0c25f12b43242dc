#pragma once
#include "document/novo_documento.h"
#include "framework/identificadores.h"

// Inputs that the new-document dialog accepts, for tests to spoil or to create.

// Changes fields, told as "In_Ano=2019 In_Trimestre=2".
inline void Altera(TipoNovoDocumento &d, const QString &campos)
{
    for (const QString &campo : campos.split(u' ', Qt::SkipEmptyParts))
        d.atribui(campo.section(u'=', 0, 0).toLatin1(), campo.section(u'=', 1));
}

// Number of a document delivered on a date DDMMYY: its kind as one digit, its credit as two.
inline QString NumeroDocumentoEntregue(const QString &cpfCnpj, const QString &data, int especie, int credito)
{
    const auto addDigit = [](QString &text) {
        text += QString::number(CalculaDVModulo11(text, int(text.size()) + 1, 9));
    };
    const bool empresa = cpfCnpj.size() == 14;
    QString number = u"1234567890"_s + data + (empresa ? u'1' : u'2') + QString::number(especie * 100 + credito);
    QString owner = cpfCnpj.left(empresa ? 8 : 9) + number.left(10);
    addDigit(owner);
    addDigit(owner);
    number += owner.right(2);
    addDigit(number);
    addDigit(number);
    return number;
}

// A document created on 15/03/2021 with a credit of its usual period.
inline TipoNovoDocumento NovoDocumentoValido(const QString &contribuinte, const QString &documento,
                                             const QString &credito, const QString &origem = u"02"_s)
{
    struct Identificacao { const char *creditos, *campos; };
    static constexpr Identificacao identificacoes[] = {
        {"01 99", "Nu_CNPJ_Estabelecimento=11222333000181 In_Trimestre_Apuracao=2 In_Ano_Apuracao=2005 "
                  "In_Optante_Simples=1 In_Litigando=1 In_IPI_Dec_Mensal=2"},
        {"02 03", "Co_Forma_Tributacao=01 Co_Forma_Apuracao=01 In_Exercicio=2019 Da_Inicial=01012018 "
                  "Da_Final=31122018"},
        {"04", "Co_Tipo_Darf=01 Co_Receita=2089 In_Grupo_Tributo=02 Da_Arrecadacao=15032019"},
        {"05 06", "In_Ano_Apuracao=2018 Co_Forma_Apuracao=01 Co_Receita=5706"},
        {"08 09 10 11 12 13 17", "Co_Forma_Tributacao=01 In_Trimestre=2 In_Ano=2013 In_Mes=00 In_Nao_Litigando=1 "
                                 "In_Exportacao_Periodo=1 In_Pessoa_Juridica_Comercial=1"},
        {"14 15 16", "In_Mes_Competencia=05 In_Ano_Competencia=2014"},
        {"18 19 22 23", "Co_Forma_Tributacao=01 In_Trimestre=2 In_Ano=2019 In_Mes=00 In_Nao_Litigando=1"},
    };
    const bool empresa = contribuinte == u"01";
    TipoNovoDocumento d;
    d.Co_Tipo_Contribuinte = contribuinte;
    d.Nu_CPF_CNPJ = empresa ? "11222333000181" : "52998224725";
    d.Co_Qualificacao = !empresa ? "00" : credito == u"05" ? "05" : "10";
    d.Co_Tipo_Documento = documento;
    d.Co_Tipo_Credito = credito;
    d.Co_Oriundo_Acao_Judicial = origem;
    d.Da_Criacao_Declaracao = "15032021";
    if (d.cancelamento())
        return d;
    if (origem == u"01") {
        Altera(d, u"In_Julgado=1 Da_Transito_Julgado=10052019 Co_Tipo_Acao=01 Co_Forma_Compensacao=02 Nu_Vara=02 "
                  "Nu_Secao=DF Nu_Processo_Habilitacao=10166123456201926 Nu_Processo=12345679020114013400"_s);
        return d;
    }
    for (const Identificacao &identificacao : identificacoes)
        if (QLatin1String(identificacao.creditos).contains(credito))
            Altera(d, QString::fromLatin1(identificacao.campos));
    d.atribui("Nu_CNPJ_CEI_Det_Cred",
              empresa ? u"11222333000181"_s : contribuinte == u"02" ? u"12345678900"_s : u"123456789068"_s);
    return d;
}

// The same credit, informed before in an administrative process.
inline void InformaProcesso(TipoNovoDocumento &d, const QString &natureza)
{
    Altera(d, u"In_ProcAdm_Anterior=1 Nu_ProcAdm_Anterior=10166123456200954 Co_Natureza_Processo="_s + natureza);
}

// Or in a document delivered on a date DDMMYY.
inline void InformaDocumento(TipoNovoDocumento &d, const QString &data, int especie)
{
    const int credito = d.Co_Tipo_Credito == "99" ? 1 : d.Co_Tipo_Credito.numero();
    d.In_Outra_KElta = "1";
    d.Nu_KElta_Inicial = NumeroDocumentoEntregue(d.Nu_CPF_CNPJ, data, especie,
                                                 d.Co_Oriundo_Acao_Judicial == "01" ? credito + 50 : credito);
    if (credito == 1)
        d.Nu_Ultima_KElta = d.Nu_KElta_Inicial;
}
