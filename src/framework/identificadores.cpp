#include "identificadores.h"

#include "consultas.h"
#include "datas.h"
#include "registros.h"
#include "texto.h"

namespace {

int digit(const QString &text, qsizetype i) { return text[i].digitValue(); }

// The check digit that belongs to a weighted sum.
int checkDigit(int sum)
{
    const int rest = sum % 11;
    return rest < 2 ? 0 : 11 - rest;
}

// Sum of the digits from a place on, with the first weight going down by one for each.
int fallingSum(const QString &text, int from, int count, int weight)
{
    int sum = 0;
    for (int i = 0; i < count; ++i)
        sum += digit(text, from + i) * (weight - i);
    return sum;
}

bool digitsOfLength(const QString &text, int length) { return text.size() == length && SoDigitos(text); }

bool oneDigitRepeated(QStringView text) { return text.count(text.at(0)) == text.size(); }

} // namespace

int CalculaDVModulo11(const QString &numero, int posicao, int limite)
{
    int sum = 0, weight = 2;
    for (int i = posicao - 2; i >= 0; --i) {
        sum += digit(numero, i) * weight;
        weight = weight == limite ? 2 : weight + 1;
    }
    return checkDigit(sum);
}

bool ConfereDVModulo11(const QString &numero, int posicao, int limite)
{
    return numero.size() >= posicao && digit(numero, posicao - 1) == CalculaDVModulo11(numero, posicao, limite);
}

bool ValidaCPF(const QString &numero)
{
    const QString n = numero.trimmed();
    return digitsOfLength(n, 11) && !SoZeros(n) && ConfereDVModulo11(n, 10, 10) && ConfereDVModulo11(n, 11, 11);
}

bool ValidaCNPJ(const QString &numero)
{
    const QString n = numero.trimmed();
    return digitsOfLength(n, 14) && n.mid(8, 4) != u"0000" && ConfereDVModulo11(n, 13, 9)
        && ConfereDVModulo11(n, 14, 9);
}

bool ValidaCPF_CNPJ(const QString &numero)
{
    return numero.trimmed().size() == 11 ? ValidaCPF(numero) : ValidaCNPJ(numero);
}

bool ValidaCEI(const QString &numero)
{
    const QString n = numero.trimmed();
    if (n.isEmpty())
        return true;
    if (!digitsOfLength(n, 12) || n.startsWith(u"00") || !QStringLiteral("06789").contains(n[10]))
        return false;
    static constexpr int weights[] = {7, 4, 1, 8, 5, 2, 1, 6, 3, 7, 4};
    int sum = 0;
    for (int i = 0; i < 11; ++i)
        sum += digit(n, i) * weights[i];
    const int folded = sum / 10 % 10 + sum % 10;
    return digit(n, 11) == (10 - folded % 10) % 10;
}

bool ValidaNIT(const QString &numero)
{
    const QString n = numero.trimmed();
    return n.isEmpty() || (digitsOfLength(n, 11) && n[0] != u'0' && ConfereDVModulo11(n, 11, 9));
}

bool ValidaNumeroBeneficio(const QString &numero)
{
    const QString n = numero.trimmed();
    return n.isEmpty() || (digitsOfLength(n, 10) && !SoZeros(n) && ConfereDVModulo11(n, 10, 9));
}

QString Mensagem_NIT_Repetido(const QString &numero, const QString &contexto, const QString &tipo)
{
    if (numero.size() < 10 || !oneDigitRepeated(QStringView(numero).left(10)))
        return {};
    if (contexto.compare(u"NOVA", Qt::CaseInsensitive) == 0)
        return tipo == u"MC" ? u"0009095"_s : tipo == u"DC" ? u"0009116"_s : QString();
    return tipo == u"PP" ? u"1070048"_s : tipo == u"MC" ? u"1070025"_s : QString();
}

bool NumeroProcessoInvalido(const QString &numero)
{
    const QString n = numero.trimmed();
    if (n.isEmpty())
        return false;
    if ((n.size() != 15 && n.size() != 17) || !SoDigitos(n) || oneDigitRepeated(QStringView(n).mid(5)))
        return true;
    for (qsizetype place = n.size() - 2; place < n.size(); ++place) {
        int sum = 0;
        for (qsizetype i = 0; i < place; ++i)
            sum += digit(n, i) * int(place - i + 1);
        if (digit(n, place) != (11 - sum % 11) % 10)
            return true;
    }
    return false;
}

bool ProcessoAdministrativoInvalido(const QString &numero)
{
    const qsizetype size = numero.trimmed().size();
    return size != 0 && (size != 17 || NumeroProcessoInvalido(numero));
}

ProcessoJudicial ConfereProcessoJudicial(const QString &numero)
{
    const QString n = numero.trimmed();
    if (!digitsOfLength(n, 20))
        return ProcessoIncompleto;
    // Moved to the end, the check digits make the whole number leave 1 when divided by 97.
    int rest = 0;
    for (QChar c : n.left(7) + n.sliced(9) + n.mid(7, 2))
        rest = (rest * 10 + c.digitValue()) % 97;
    if (rest != 1)
        return DigitosErrados;
    static const QStringList refused = {u"002"_s, u"005"_s, u"006"_s, u"007"_s, u"009"_s};
    return refused.contains(n.mid(13, 3)) ? SegmentoRecusado : ProcessoValido;
}

DonoDocumento ConfereDVNumeroDocumento(const QString &numero, const QString &tipoContribuinte, const QString &cpfCnpj)
{
    const QString n = numero.trimmed();
    if (n.isEmpty())
        return DocumentoValido;
    if (!digitsOfLength(n, 24) || !ConfereDVModulo11(n, 23, 9) || !ConfereDVModulo11(n, 24, 9))
        return DigitosInvalidos;
    if (cpfCnpj.isEmpty())
        return DocumentoValido;
    const QString owner = cpfCnpj.left(tipoContribuinte == u"01" ? 8 : 9) + n.left(10) + n.mid(20, 2);
    const int size = int(owner.size());
    return ConfereDVModulo11(owner, size - 1, 9) && ConfereDVModulo11(owner, size, 9) ? DocumentoValido
                                                                                      : OutroContribuinte;
}

NumeroDocumento NumeroDocumentoInvalido(const QString &numero, const QString &tipoContribuinte, const QString &cpfCnpj,
                                        const QString &creditoSucedida, const QString &cnpjSucedida)
{
    static const QString codes = u" 01 02 03 04 05 06 08 09 10 11 12 13 14 15 16 17 18 19 20 22 23 "
                                 "51 52 53 54 55 56 57 58 59 60 61 62 63 67 68 69 72 73 "_s;
    const QString n = numero.trimmed();
    if (ConfereDVNumeroDocumento(n) != DocumentoValido || n.isEmpty() || !ValidaData(n.mid(10, 6))
        || n[16] < u'1' || n[16] > u'4' || n[17] == u'0' || !codes.contains(u' ' + n.mid(18, 2) + u' '))
        return NumeroErrado;
    if (cpfCnpj.isEmpty() || ConfereDVNumeroDocumento(n, tipoContribuinte, cpfCnpj) == DocumentoValido)
        return NumeroAceito;
    const bool succeeded = creditoSucedida != u"0" && !cnpjSucedida.isEmpty()
        && ConfereDVNumeroDocumento(n, tipoContribuinte, cnpjSucedida) == DocumentoValido;
    return succeeded ? NumeroAceito : NumeroDeOutro;
}

bool ValidaDVCodigoReceita(const QString &receita)
{
    if (!digitsOfLength(receita, 4))
        return false;
    static constexpr int weights[][3] = {{8, 4, 2}, {2, 4, 8}, {1, 3, 4}};
    return std::any_of(std::begin(weights), std::end(weights), [&](const int (&w)[3]) {
        const int sum = digit(receita, 0) * w[0] + digit(receita, 1) * w[1] + digit(receita, 2) * w[2];
        return digit(receita, 3) == checkDigit(sum);
    });
}

bool DV5DigitosInvalido(const QString &numero)
{
    const QString n = numero.trimmed();
    return !digitsOfLength(n, 5) || !ConfereDVModulo11(n, 5, 9);
}

bool DV8DigitosInvalido(const QString &numero)
{
    const QString n = numero.trimmed();
    return !n.isEmpty() && (!digitsOfLength(n, 8) || SoZeros(n) || !ConfereDVModulo11(n, 8, 9));
}

QString MensagemErroDarfNumerado(const QString &numero)
{
    return MensagemErroDarfNumerado(numero, gCredito.Pagamento.Da_Arrecadacao);
}

QString MensagemErroDarfNumerado(const QString &numero, const QString &dataArrecadacao)
{
    const QString n = numero.trimmed();
    if (n.isEmpty())
        return u"0000817"_s;
    if (!digitsOfLength(n, 17) || !ConfereDVModulo11(n, 17, 9))
        return u"0000818"_s;
    bool known = false, permitted = false;
    const QString paid = InverteData(dataArrecadacao);
    for (Query row(u"SELECT * FROM CB_DARF_NUMERADO WHERE Nu_PPSS = ?"_s, {n.left(4)}); row.next();) {
        known = true;
        if (row.integer("In_Permissao") != -1)
            continue;
        permitted = true;
        if (InverteData(row.text("Da_Arrecadacao_Inicial")) <= paid
            && paid <= InverteData(row.text("Da_Arrecadacao_Final")))
            return {};
    }
    return !known ? u"0000819"_s : !permitted ? u"0000836"_s : u"0000837"_s;
}

bool DarfNumeradoDepoisDe(const QString &numero, const QString &data)
{
    const QDate day = QDate::fromString(data, u"ddMMyyyy"_s);
    return day.isValid() && numero.mid(4, 5).toInt() > day.year() % 100 * 1000 + day.dayOfYear();
}

bool ReciboHexadecimalInvalido(const QString &recibo)
{
    const QString r = recibo.trimmed().toUpper();
    if (r.size() != 41)
        return true;
    int sum = 0;
    for (int i = 0; i < 40; ++i) {
        const int value = int(QStringLiteral("0123456789ABCDEF").indexOf(r[i]));
        if (value < 0)
            return true;
        sum += value * (41 - i);
    }
    return digit(r, 40) != checkDigit(sum);
}

bool ChaveAcessoNFeInvalida(const QString &chave)
{
    const QString c = chave.trimmed();
    if (!digitsOfLength(c, 44) || !ConfereDVModulo11(c, 44, 9))
        return true;
    const int month = c.mid(4, 2).toInt();
    return month < 1 || month > 12 || !ValidaCNPJ(c.mid(6, 14));
}

bool ValidaDeclaracaoExportacao(const QString &numero)
{
    const QString n = numero.trimmed();
    return digitsOfLength(n, 11) && n[0] == u'2' && digit(n, 10) == checkDigit(fallingSum(n, 0, 10, 11));
}

bool ValidaDeclaracaoSimplificada(const QString &numero)
{
    // The fourth digit counts as a fixed 9 with the weight 9.
    const QString n = numero.trimmed();
    return digitsOfLength(n, 11) && n[0] == u'2'
        && digit(n, 10) == checkDigit(fallingSum(n, 0, 3, 12) + 81 + fallingSum(n, 4, 6, 7));
}

bool ValidaNumeroDUE(const QString &numero)
{
    const QString n = numero.trimmed();
    return n.size() == 14 && n.mid(2, 2) == u"BR" && SoDigitos(n.left(2)) && SoDigitos(n.sliced(4))
        && digit(n, 13) == checkDigit(fallingSum(n, 0, 2, 12) + fallingSum(n, 4, 9, 10));
}

bool ValidaRegistroExportacao(const QString &numero)
{
    const QString n = numero.trimmed();
    return digitsOfLength(n, 12) && !oneDigitRepeated(n) && n.left(2).toInt() >= 11
        && n.left(2).toInt() <= gDeclaracao.Da_Transmissao_Declaracao.texto().right(2).toInt() && !n.endsWith(u"000");
}
