#include "criticas.h"

#include "framework/datas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"
#include "framework/regras.h"
#include "framework/texto.h"

namespace {

Falha refuseIf(bool wrong, const QString &codigo) { return {.codigo = wrong ? codigo : QString()}; }
QString daFicha(const char *codigos) { return CodigoDaFicha(codigos, gFicha); }

Falha date(const QString &data, const QString &codigo, const QString &oldest)
{
    if (data.size() != 8 || !ValidaData(data))
        return {.codigo = codigo};
    const bool old = Anterior(data, oldest);
    return {.codigo = old ? u"0005510"_s : QString(), .estilo = MessageBox::Information};
}

} // namespace

Falha Critica_Data(const QString &data, const char *codigo)
{
    return date(data, QString::fromLatin1(codigo), u"01011980"_s);
}

Falha Critica_Periodo(const Field &campo, const FichaForm &form, const char *inicial, const char *final,
                      const QString &codigo)
{
    const auto day = [&](const char *name) { return form.campo(QLatin1String(name)).value().toString(); };
    const Falha wrong = Critica_Data(campo.value().toString());
    return wrong.codigo.isEmpty() && Posterior(day(inicial), day(final)) ? Falha{.codigo = codigo} : wrong;
}

Falha Critica_Data_Nascimento(const QString &data)
{
    return date(data, u"0010080"_s, u"01011900"_s);
}

Falha Critica_Data_Referencia(const QString &data, const char *codigo)
{
    if (data.size() != 8 || !ValidaData(data))
        return {.codigo = QString::fromLatin1(codigo)};
    return refuseIf(Posterior(data, gDeclaracao.Da_Transmissao_Declaracao), u"0005515"_s);
}

Falha Critica_Data_Referencia(const Field &campo)
{
    const QString date = campo.value().toString();
    const bool ahead = Contem("TDBMDa_Vencimento TDBMDa_Inicial TDBMDa_Final TDBMDa_Retorno", campo.objectName());
    return ahead ? refuseIf(date.size() != 8 || !ValidaData(date), u"0005010"_s) : Critica_Data_Referencia(date);
}

Falha Critica_CPF(const QString &cpf)
{
    return refuseIf(!ValidaCPF(cpf), u"0005060"_s);
}

Falha Critica_CNPJ(const QString &cnpj)
{
    return refuseIf(!ValidaCNPJ(cnpj), u"0005020"_s);
}

Falha Critica_CNPJ_CEI(const QString &numero, bool utilizadorDoCredito)
{
    switch (numero.size()) {
    case 12: {
        const QString repeated = Mensagem_NIT_Repetido(numero, {}, u"MC"_s);
        return !repeated.isEmpty() ? Falha{.codigo = repeated}
            : refuseIf(!ValidaCEI(numero), daFicha("1070020|1090020|1100020|1130020|1140020|1170020|1180020"));
    }
    case 14:
        return refuseIf(!ValidaCNPJ(numero), daFicha("1070030|1090030|1100030|1130030|1140030|1170030|1180030"));
    default:
        return {.codigo = daFicha(utilizadorDoCredito ? "1100040|1140040|1180040"
                                                      : "1070010|1090010|1100010|1130010|1140010|1170010|1180010")};
    }
}

Falha Critica_Campo_NIT(const QString &nit)
{
    const QString repeated = Mensagem_NIT_Repetido(nit, {}, u"PP"_s);
    if (!repeated.isEmpty())
        return {.codigo = repeated};
    return ValidaNIT(nit) ? refuseIf(ExisteFaixaNIT(nit.left(10)), u"1070045"_s) : Falha{.codigo = u"1070040"_s};
}

Falha Critica_Codigo_Receita(const QString &receita)
{
    // 0507 was given without a right check digit, and DARFs bear it.
    return refuseIf(!ValidaDVCodigoReceita(receita) && !(receita == u"0507" && gFicha == u"026A"), u"0005120"_s);
}

Falha Critica_Referencia_Darf(const QString &referencia, const QString &receita)
{
    const bool property = receita == u"1070" || receita == u"2050" || receita == u"5300";
    const bool wrong = property ? DV8DigitosInvalido(referencia) : receita == u"4028" && DV5DigitosInvalido(referencia);
    return refuseIf(wrong, u"0005110"_s);
}

Falha Critica_Numero_Processo(const QString &numero)
{
    return refuseIf(NumeroProcessoInvalido(numero), u"0005030"_s);
}

Falha Critica_Numero_Documento(const QString &numero, const char *codigo)
{
    // An earlier document that is informed here is never one of kind 4 of taxpayer.
    const bool wrong = NumeroDocumentoInvalido(numero) != NumeroAceito || numero.mid(16, 1) == u"4";
    return refuseIf(wrong, QString::fromLatin1(codigo));
}

Falha Critica_Chave_Acesso_NFe(const QString &chave)
{
    return refuseIf(ChaveAcessoNFeInvalida(chave), daFicha("1290007|1320007"));
}

Falha Critica_CFOP(const QString &cfop, const QString &tabela, const QString &tipo)
{
    return refuseIf(!ExisteCFOP(cfop, tabela, tipo), u"0005090"_s);
}
