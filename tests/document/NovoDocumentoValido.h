#pragma once
#include "document/novo_documento.h"
#include "framework/identificadores.h"

// Inputs that the new-document dialog accepts, for tests to spoil or to create.

// Completes a number with the last digits that a validator accepts.
template <class Valido> QString ComDigitos(const QString &inicio, int digitos, Valido valido)
{
    for (int n = 0, end = digitos == 1 ? 10 : 100; n < end; ++n)
        if (const QString number = inicio + u"%1"_s.arg(n, digitos, 10, QLatin1Char('0')); valido(number))
            return number;
    qFatal("no digits fit %s", qPrintable(inicio));
}

// Number of a document delivered on a date DDMMYY: its kind as one digit, its credit as two.
inline QString NumeroDocumentoEntregue(const QString &cpfCnpj, const QString &data, int especie, int credito)
{
    const bool empresa = cpfCnpj.size() == 14;
    QString number = u"1234567890%1%2%3%4"_s.arg(data).arg(empresa ? 1 : 2).arg(especie).arg(credito, 2, 10, QLatin1Char('0'));
    QString owner = cpfCnpj.left(empresa ? 8 : 9) + number.left(10);
    for (QString *text : {&owner, &owner, &number, &number}) {
        if (text == &number && number.size() == 20)
            number += owner.right(2);
        *text += QString::number(CalculaDVModulo11(*text, int(text->size()) + 1, 9));
    }
    return number;
}

// A document created on 15/03/2021 with a credit of its usual period.
inline TipoNovoDocumento NovoDocumentoValido(const QString &contribuinte, const QString &documento, const QString &credito,
                                             const QString &origem = u"02"_s)
{
    const auto processo = [](const QString &inicio) {
        return ComDigitos(inicio, 2, [](QString n) { return !NumeroProcessoInvalido(n); });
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

    const int tipo = credito.toInt();
    QVariantMap fields;
    if (documento == u"08")
        return d;
    if (origem == u"01")
        fields = {{u"In_Julgado"_s, 1}, {u"Da_Transito_Julgado"_s, u"10052019"_s}, {u"Co_Tipo_Acao"_s, u"01"_s},
                  {u"Co_Forma_Compensacao"_s, u"02"_s}, {u"Nu_Processo_Habilitacao"_s, processo(u"101661234562019"_s)},
                  {u"Nu_Processo"_s, ComDigitos(u"1234567"_s, 2, [](const QString &n) { return ConfereProcessoJudicial(n + u"20114013400"_s) == ProcessoValido; })
                                     + u"20114013400"_s},
                  {u"Nu_Secao"_s, u"Brasília"_s}, {u"Nu_Vara"_s, u"02"_s}};
    else if (tipo == 1 || tipo == 99)
        fields = {{u"Nu_CNPJ_Estabelecimento"_s, u"000181"_s}, {u"In_Trimestre_Apuracao"_s, 2}, {u"In_Ano_Apuracao"_s, 2005},
                  {u"In_Optante_Simples"_s, 1}, {u"In_Litigando"_s, 1}, {u"In_IPI_Dec_Mensal"_s, 2}};
    else if (tipo == 2 || tipo == 3)
        fields = {{u"Co_Forma_Tributacao"_s, u"01"_s}, {u"Co_Forma_Apuracao"_s, u"01"_s}, {u"In_Exercicio"_s, 2019},
                  {u"Da_Inicial"_s, u"01012018"_s}, {u"Da_Final"_s, u"31122018"_s}};
    else if (tipo == 4)
        fields = {{u"Co_Tipo_Darf"_s, u"01"_s}, {u"Co_Receita"_s, u"2089"_s}, {u"In_Grupo_Tributo"_s, u"02"_s}, {u"Da_Arrecadacao"_s, u"15032019"_s}};
    else if (tipo == 5 || tipo == 6)
        fields = {{u"In_Ano_Apuracao"_s, 2018}, {u"Co_Forma_Apuracao"_s, u"01"_s}, {u"Co_Receita"_s, tipo == 5 ? u"3280"_s : u"5706"_s}};
    else if (tipo >= 14 && tipo <= 16)
        fields = {{u"In_Mes_Competencia"_s, u"05"_s}, {u"In_Ano_Competencia"_s, 2014},
                  {u"Nu_CNPJ_CEI_Det_Cred"_s, empresa ? u"000181"_s : contribuinte == u"02" ? ComDigitos(u"1234567890"_s, 1, ValidaNIT)
                                                                                             : ComDigitos(u"12345678906"_s, 1, ValidaCEI)}};
    else if (tipo != 20)
        fields = {{u"Co_Forma_Tributacao"_s, u"01"_s}, {u"In_Trimestre"_s, 2}, {u"In_Ano"_s, tipo >= 18 ? 2019 : 2013}, {u"In_Mes"_s, u"00"_s},
                  {u"In_Nao_Litigando"_s, 1}, {u"In_Exportacao_Periodo"_s, 1}, {u"In_Pessoa_Juridica_Comercial"_s, 1}};
    for (auto field = fields.cbegin(); field != fields.cend(); ++field)
        d.atribui(field.key().toLatin1(), field.value());
    return d;
}

// The same credit, informed before in an administrative process.
inline void InformaProcesso(TipoNovoDocumento &d, const QString &natureza)
{
    d.In_ProcAdm_Anterior = "1";
    d.Nu_ProcAdm_Anterior = ComDigitos(u"101661234562009"_s, 2, [](QString n) { return !NumeroProcessoInvalido(n); });
    d.Co_Natureza_Processo = natureza;
}

// Or in a document delivered on a date DDMMYY.
inline void InformaDocumento(TipoNovoDocumento &d, const QString &data, int especie)
{
    const int credito = d.Co_Tipo_Credito == "99" ? 1 : d.Co_Tipo_Credito.numero();
    d.In_Outra_KElta = "1";
    d.Nu_KElta_Inicial = NumeroDocumentoEntregue(d.Nu_CPF_CNPJ, data, especie, d.Co_Oriundo_Acao_Judicial == "01" ? credito + 50 : credito);
    if (credito == 1)
        d.Nu_Ultima_KElta = d.Nu_KElta_Inicial;
}
