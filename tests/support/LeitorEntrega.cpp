/*
 * Splits a delivery file into header, records, trailer and receipt, and notes what does not fit as
 * texts instead of stopping at the first fault. One CRC serves two purposes: over a line's text
 * alone it gives that line's own hash, and chained over whole lines it gives the control number
 * that the header holds. The records found can then go to ComparaRegistro, which lays the
 * dictionary's fields over one of them and compares them with a database row. ReciboTransmitido
 * builds a small receipt with the same CRC, chained in another way.
 */
#include "LeitorEntrega.h"

#include "platform/data/Database.h"

namespace {

// CRC-32, bit by bit. The inversion on entry undoes the one on return, so a result can be passed
// back in to go on: crc(b, crc(a)) equals crc(a + b). Once mixed in, "byte" serves as the bit
// counter.
quint32 crc(const QByteArray &bytes, quint32 value = 0)
{
    value = ~value;
    for (uchar byte : bytes)
        for (value ^= byte, byte = 8; byte > 0; --byte)
            value = value & 1 ? (value >> 1) ^ 0xEDB88320 : value >> 1;
    return ~value;
}

// The largest value, 4294967295, has ten digits, so the width always suffices; 123 becomes
// "0000000123".
QByteArray digits(quint32 value) { return QByteArray::number(value).rightJustified(10, '0'); }

// An IPI credit informed earlier, or of a head office that is no IPI taxpayer, has no period.
bool noTerms(const Row &credit)
{
    return credit.flag("In_ProcAdm_Anterior") || (!credit.flag("In_Matriz_IPI") && credit.flag("In_EhMatriz"));
}

QString plain(const QString &text)
{
    // Decomposition splits "ã" into "a" and a combining mark, which is then dropped: " São José "
    // gives "SAO JOSE".
    QString result;
    for (QChar c : text.trimmed().normalized(QString::NormalizationForm_D))
        if (c.category() != QChar::Mark_NonSpacing)
            result += c.toUpper();
    return result;
}

// Every record of a document begins with the same key but for its own id, its sequence and a date; its characters are
// those that the format knows.
bool isRecord(const QByteArray &record, const QByteArray &first)
{
    static const QRegularExpression characters(u"^[RS]\\d\\d[ &-)+-Z^-`]*$"_s);
    // S29, S30 to S34, S39 and S40 have a sequence that is one character longer, which moves the
    // rest of their key by one.
    static const QRegularExpression longSequence(u"^S(29|3[0-49]|40)"_s);
    const QString text = QString::fromLatin1(record);
    const int shift = text.contains(longSequence) ? 1 : 0;
    return text.contains(characters) && record.mid(8 + shift, 19) == first.mid(8, 19)
        && record.mid(35 + shift, 4) == first.mid(35, 4);
}

} // namespace

QByteArrayList ArquivoLido::comId(const QByteArray &id) const
{
    QByteArrayList result;
    for (const QByteArray &registro : registros)
        if (registro.startsWith(id))
            result.append(registro);
    return result;
}

ArquivoLido LeArquivoEntrega(const QString &caminho)
{
    ArquivoLido lido;
    QFile file(caminho);
    if (!file.open(QIODevice::ReadOnly)) {
        lido.faltas.append(u"não abre"_s);
        return lido;
    }
    const QByteArray bytes = file.readAll();
    QByteArrayList lines = bytes.split('\n');
    if (!lines.takeLast().isEmpty())
        lido.faltas.append(u"termina sem fim de linha"_s);
    quint32 running = 0, beforeLine = 0;
    QByteArray control;
    for (int n = 0; n < lines.size(); ++n) {
        QByteArray line = lines[n];
        if (!line.endsWith('\r') || line.count('\r') != 1)
            lido.faltas.append(u"linha %1: fim de linha"_s.arg(n + 1));
        line.chop(1);
        const QByteArray text = line.chopped(10), hash = line.right(10);
        beforeLine = running;
        if (n == 0) {
            const QByteArray owner = QFileInfo(caminho).fileName().left(8).toLatin1();
            // The hash also covers the first eight characters of the file's name, so the same
            // content under another beginning fails here. The header stays out of the running
            // hash, because it holds that hash's later value itself.
            if (line.size() != 662 || hash != digits(crc(owner + "ZK69" + text)) || !text.startsWith("ZUNKELTA    "))
                lido.faltas.append(u"cabeçalho"_s);
            lido.cabecalho = text;
            control = text.mid(101, 10);
            continue;
        }
        if (hash != digits(crc(text)))
            lido.faltas.append(u"linha %1: hash"_s.arg(n + 1));
        // Takes in the line's own ten hash digits but not its line end. beforeLine keeps the value
        // without this line, for the control number and the receipt's last line.
        running = crc(line, running);
        if (text.startsWith("T9"))
            lido.trailer = text;
        else if (lido.trailer.isEmpty())
            lido.registros.append(text);
        else
            lido.recibo.append(text);
        if (text.startsWith("ZUN") && digits(beforeLine) != control)
            lido.faltas.append(u"número de controle"_s);
    }
    const QByteArray first = lido.registros.value(0), &header = lido.cabecalho;
    for (const QByteArray &record : lido.registros)
        if (!isRecord(record, first))
            lido.faltas.append(u"registro "_s + QString::fromLatin1(record.left(9)));
    const QByteArray owner = header.mid(21, 14) + header.mid(123, 8) + header.mid(20, 1);
    // Header and trailer count too: 40 records give "000042".
    const QByteArray count = QByteArray::number(lido.registros.size() + 2).rightJustified(6, '0');
    if (!first.startsWith("R0100000") || lido.trailer != "T9" + owner + count + QByteArray(61, ' '))
        lido.faltas.append(u"T9"_s);
    // The size is tested first because the indexes after it need five lines. beforeLine is by now
    // the running hash up to the last line but one.
    if (lido.recibo.size() != 5 || !lido.recibo[0].startsWith("ZUNKELTA    ") || !lido.recibo[1].startsWith("REC001")
        || !lido.recibo[2].startsWith("REC002") || !lido.recibo[3].startsWith("REC003") || lido.recibo[4].size() != 132
        || lido.recibo[4].mid(2) != lido.recibo[0].mid(79) + "00004" + digits(beforeLine))
        lido.faltas.append(u"recibo"_s);
    // The records know a refund ("04") and a cancellation ("08") by codes of their own.
    const QByteArray type = lido.recibo.value(0).mid(32, 2);
    if (first.mid(24, 2) != (type == "04" ? "05" : type == "08" ? "04" : type))
        lido.faltas.append(u"tipo de documento"_s);
    return lido;
}

QByteArray ReciboTransmitido()
{
    const QByteArray texts[] = {QByteArray(16, 'A'),
        QByteArray(16, 'B') + "25032021" "140509" + QByteArray(29, 'C') + "1234567890" + QByteArray(8, 'D')
            + QByteArray(14, ' ') + QByteArray(30, 'E'),
        QByteArray(48, 'F')};
    QByteArray file;
    quint32 running = 0;
    for (const QByteArray &text : texts)        // the running hash goes over the texts alone
        file += text + digits(running = crc(text, running)) + "\r\n";
    return file;
}

QString ComparaRegistro(const QByteArray &registro, const QString &ficha, const Row &linha)
{
    // Fields follow each other without gaps, so the sum of the sizes so far gives the next
    // position; skipped fields must be added as well.
    int end = 0;
    for (Query field(u"SELECT * FROM DIC_LINHAS WHERE Nu_Ficha = ? ORDER BY Nu_Ordem_Layout"_s, {ficha});
         field.next();) {
        const QByteArray name = field.text("No_Campo").toLatin1();
        const int size = int(field.integer("Nu_Tamanho")), format = int(field.integer("Co_FormatoCol1"));
        const QByteArray text = ArquivoLido::campo(registro, end + 1, size);
        end += size;
        if (format == 0)
            continue;
        // Formats 1 and 20 are fixed blanks and zeros, 6 and 21 are texts from the left edge, and
        // 11, 15 and 16 are amounts without a decimal point: 12.5 is 1250, or 125000 in format 16.
        // Others are compared as numbers, so that "0027" equals 27.
        bool same;
        if (format == 1 || format == 20)
            same = text == QByteArray(size, format == 1 ? ' ' : '0');
        else if ((format == 21 && linha.text(name).isEmpty()) || (name.startsWith("Nu_Termo_") && noTerms(linha)))
            same = text == QByteArray(size, '0');
        else if (format == 6 || format == 21)
            same = QString::fromLatin1(text).trimmed() == plain(linha.text(name))
                && (text[0] != ' ' || text.trimmed().isEmpty());
        else if (format == 11 || format == 15 || format == 16)
            same = !text.contains(' ')
                && text.toLongLong() == qRound64(linha.number(name) * (format == 16 ? 10000 : 100));
        else
            same = !text.contains(' ') && text.toDouble() == linha.text(name).toDouble();
        if (!same)
            return u"%1 %2: \"%3\" em vez de \"%4\""_s.arg(ficha, QString::fromLatin1(name), QString::fromLatin1(text),
                                                           linha.text(name));
    }
    if (registro.size() != end)
        return u"%1: %2 caracteres em vez de %3"_s.arg(ficha).arg(registro.size()).arg(end);
    return {};
}
