/*
 * Classifies, searches and reshapes short texts without keeping state between calls. The display
 * functions trim where needed, choose a mask by length or kind and leave the filling to
 * FormataMascara. TestaCaracterValido first strips accents through ProcuraTextoIntervalo, then
 * checks character codes. TestaCaracterValido and ValidaNumeroTexto take the caller's string by
 * reference and change it even when they return false.
 */
#include "texto.h"

#include <algorithm>
#include <cstring>

namespace {

// Compares with ASCII bounds, so digits of other scripts, which QChar::isDigit would accept, count
// as something else.
bool isDigit(QChar c) { return c >= u'0' && c <= u'9'; }
bool isLetter(QChar c) { return (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z'); }

} // namespace

ClasseTexto ClassificaTexto(const QString &texto)
{
    if (texto.isEmpty())
        return TextoVazio;
    bool digits = false, letters = false, blanks = false;
    for (qsizetype i = 0; i < texto.size(); ++i) {
        const QChar c = texto[i];
        digits |= isDigit(c);
        letters |= isLetter(c);
        blanks |= c == u' ';
        if (!isDigit(c) && !isLetter(c) && c != u' ' && !(i == 0 && c == u'-'))
            return OutroTexto;
    }
    const bool minus = texto[0] == u'-';
    // A lone "-" counts as empty, "-5" as a negative number, and "-A" or "- 5" as other text.
    if (minus)
        return !digits && !letters && !blanks ? TextoVazio : letters || blanks ? OutroTexto : NumeroNegativo;
    // Blanks count like letters once a digit is there: "1 2" gives LetrasENumeros, while "A B"
    // gives SoLetras.
    return letters || blanks ? (digits ? LetrasENumeros : letters ? SoLetras : SoBrancos) : SoNumeros;
}

bool SoDigitos(const QString &texto)
{
    return !texto.isEmpty() && std::all_of(texto.begin(), texto.end(), isDigit);
}

bool SoZeros(const QString &texto)
{
    return !texto.isEmpty() && texto.count(u'0') == texto.size();
}

bool Contem(const char *codigos, const QString &codigo)
{
    // The code must end where the list has a blank or its end, so "1" is not found in "10 15".
    const auto begins = [&](const char *list) {
        for (QChar letter : codigo)
            if (!*list || letter != QLatin1Char(*list++))
                return false;
        return *list == ' ' || !*list;
    };
    // An empty code is never found. From the second round on, the pointer stands on the blank
    // before the next code, which the loop body steps over.
    for (const char *list = codigo.isEmpty() ? nullptr : codigos; list; list = std::strchr(list, ' ')) {
        list += *list == ' ';
        if (begins(list))
            return true;
    }
    return false;
}

QString DoisDigitos(int numero)
{
    return u"%1"_s.arg(numero, 2, 10, QLatin1Char('0'));
}

QString RetiraCaracter(QString texto, QChar caracter)
{
    return texto.remove(caracter);
}

QString ProcuraTextoIntervalo(QString texto, const QString &procura, const QString &troca, int inicio, int fim)
{
    // Turns positions from 1 into an index range whose end is left out: 2 and 4 give indexes 1 to
    // 3.
    const qsizetype first = std::max(inicio, 1) - 1;
    const qsizetype last = fim > 0 ? std::min<qsizetype>(fim, texto.size()) : texto.size();
    // A character whose place in "procura" lies beyond the end of "troca" stays as it is.
    for (qsizetype i = first; i < last; ++i)
        if (const qsizetype found = procura.indexOf(texto[i]); found >= 0 && found < troca.size())
            texto[i] = troca[found];
    return texto;
}

QString PrimeirasLinhas(const QStringList &linhas, int maximo)
{
    return linhas.mid(0, maximo).join(u'\n')
        + (linhas.size() > maximo ? u"\ne mais %1"_s.arg(linhas.size() - maximo) : QString());
}

QString FormataMascara(const QString &texto, const QString &mascara)
{
    QString result;
    qsizetype next = texto.size();
    // Going from the right, a character with a backslash before it is copied literally, and the
    // extra decrement skips the backslash. An "@" takes the next character from the end of the
    // text, or a blank when none is left: "1" in "@@/@@" gives "  / 1".
    for (qsizetype i = mascara.size() - 1; i >= 0; --i) {
        if (i > 0 && mascara[i - 1] == u'\\')
            result.prepend(mascara[i--]);
        else
            result.prepend(mascara[i] != u'@' ? mascara[i] : next > 0 ? texto[--next] : QChar(u' '));
    }
    // What the mask has no room for goes in front, so nothing is lost: "123" in "@@" gives "123".
    return texto.left(next) + result;
}

QString FormataCpfCnpj(const QString &numero, const QString &tipoContribuinte)
{
    const QString n = numero.trimmed();
    if (n.isEmpty())
        return n;
    // Type "02" forces the CPF mask whatever the length; otherwise 11 characters decide it.
    const bool cpf = tipoContribuinte == u"02" || n.size() == 11;
    return FormataMascara(n, cpf ? u"@@@.@@@.@@@-@@"_s : u"@@.@@@.@@@/@@@@-@@"_s);
}

QString FormataCpfCnpjCei(const QString &numero)
{
    const QString n = numero.trimmed();
    return n.size() == 12 ? FormataMascara(n, u"@@.@@@.@@@@@/@@"_s)
        : n.size() == 11 || n.size() == 14 ? FormataCpfCnpj(n) : n;
}

QString FormataData(const QString &data)
{
    const QString d = data.trimmed();
    return d.isEmpty() || SoZeros(d) ? QString() : FormataMascara(d, u"@@/@@/@@@@"_s);
}

QString FormataProcesso(const QString &numero)
{
    const QString n = numero.trimmed();
    return n.size() == 15 ? FormataMascara(n, u"@@@@@.@@@@@@/@@-@@"_s)
        : n.size() == 17 ? FormataMascara(n, u"@@@@@.@@@@@@/@@@@-@@"_s) : n;
}

QString FormataNumeroDocumento(const QString &numero)
{
    const QString n = numero.trimmed();
    return n.isEmpty() ? n : FormataMascara(n, u"@@@@@.@@@@@.@@@@@@.@.@.@@-@@@@"_s);
}

QString FormataReciboEscrituracao(const QString &numero)
{
    // Not trimmed, unlike the other numbers: blanks count toward the 26 or 41 characters. The long
    // mask holds 19 pairs, one more pair and a last character, 38 + 2 + 1 = 41.
    return numero.size() == 26 ? FormataMascara(numero, u"@@.@@.@@.@@.@@.@@@@@@.@@.@@@@@@-@@"_s)
        : numero.size() == 41 ? FormataMascara(numero, u"@@."_s.repeated(19) + u"@@-@"_s) : numero;
}

bool TestaCaracterValido(QString &texto)
{
    // The two strings run in parallel, so a letter added to one needs its counterpart at the same
    // place in the other.
    static const QString accented = u"ÀÁÂÃÄÇÈÉÊËÌÍÎÏÑÒÓÔÕÖÙÚÛÜÝàáâãäçèéêëìíîïñòóôõöùúûüýÿºª"_s;
    static const QString plain = u"AAAAACEEEEIIIINOOOOOUUUUYaaaaaceeeeiiiinooooouuuuyyoa"_s;
    texto = ProcuraTextoIntervalo(texto, accented, plain);
    // Takes the blank and codes 38 to 122 except "*", "[", "\" and "]". Small letters lie in that
    // range, so the test can come before toUpper().
    const bool valid = std::all_of(texto.begin(), texto.end(), [](QChar c) {
        const ushort code = c.unicode();
        return code == 32 || (code >= 38 && code <= 122 && code != 42 && (code < 91 || code > 93));
    });
    texto = texto.toUpper();
    return valid;
}

bool TestaCaracterImportacao(const QString &texto)
{
    // Must stay in ascending order, because binary_search relies on it.
    static constexpr ushort refused[] = {42, 91, 92, 93, 197, 198, 208, 215, 216, 222, 223, 229, 230, 240, 247, 248,
                                         254};
    return std::all_of(texto.begin(), texto.end(), [](QChar c) {
        const ushort code = c.unicode();
        return code >= 32 && code <= 255 && (code < 33 || code > 37) && (code < 123 || code > 191)
            && !std::binary_search(std::begin(refused), std::end(refused), code);
    });
}

bool ValidaNumeroTexto(QString &texto, int decimais, bool recusaNegativo)
{
    texto = texto.trimmed().replace(u'.', u',');
    const qsizetype comma = texto.indexOf(u',');
    for (qsizetype i = 0; i < texto.size(); ++i)
        if (!isDigit(texto[i]) && texto[i] != u',' && !(texto[i] == u'-' && i == 0 && !recusaNegativo))
            return false;
    // Refuses ",5", a second comma, as in "1.234,56" after the replacement, and a text without
    // digits such as "-".
    if (comma == 0 || texto.count(u',') > 1 || !std::any_of(texto.begin(), texto.end(), isDigit))
        return false;
    // Without decimals there may be no comma and at most 15 characters, a minus included. With two
    // decimals, "12,50" passes, as its comma is at 2 = 5 - 1 - 2, but "12,5" fails, as 2 is not 4
    // - 1 - 2.
    return decimais == 0 ? comma < 0 && texto.size() < 16 : comma > 0 && comma == texto.size() - 1 - decimais;
}
