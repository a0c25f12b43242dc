/*
 * Reads a folder with a delivered document and its receipt, and fills one ReciboEntrega from both.
 * LerRecibo finds the files, has readDocument check the hashes and take the fields, and then
 * passes the receipt to readRec or readBin by its extension. The document must come first, because
 * the receipt is checked against the control number and taxpayer that it stored. Damaged, missing
 * or mismatched files end in a FalhaRecibo with a message code. The last two functions work on a
 * row already filled and derive the document number and the kind of request from it.
 */
#include "recibo_entrega.h"

#include "recibo.h"
#include "transmissao.h"

#include "app/programa.h"
#include "framework/hash.h"
#include "framework/identificadores.h"
#include "framework/mensagens.h"
#include "framework/texto.h"
#include "platform/system/ClosedLibraries.h"
#include "platform/system/Crc32.h"
#include "platform/system/Drives.h"

namespace {

// Length of the hash that ends each line, and also of the control number.
constexpr int digitosHash = 10;
const QString arquivoDanificado = u"0801206"_s, reciboDanificado = u"0801207"_s, semRecibo = u"0991012"_s;

// The lines of a file without their ends. No line of these files is longer than a few hundred characters.
class Linhas {
public:
    // Throws when the file cannot be opened, so an existing object can be read from at once.
    explicit Linhas(const QString &caminho) : m_arquivo(caminho)
    {
        if (!m_arquivo.open(QIODevice::ReadOnly))
            throw FalhaRecibo(u"0801110"_s);
    }
    bool fim() const { return m_arquivo.atEnd(); }
    // Gives an empty line at the end of the file too; callers tell the cases apart with fim or by
    // the expected length.
    QByteArray proxima()
    {
        QByteArray line = m_arquivo.readLine(10'000);
        // All line-end characters must go, since callers expect the hash at the very end of the
        // line.
        while (line.endsWith('\n') || line.endsWith('\r'))
            line.chop(1);
        return line;
    }

private:
    QFile m_arquivo;
};

// recibo stays empty when the folder has no receipt, which LerRecibo reports later.
struct Arquivos {
    QString entrega, recibo;
};

// A folder holds one document and its receipt, and nothing else that could be taken for them. Of several receipts the
// one with the document's name counts.
Arquivos findFiles(const QString &pasta)
{
    const QDir folder(pasta);
    const QString shown = QDir::toNativeSeparators(folder.path());
    QStringList entries;
    if (!ListFolder(folder.path(), entries))
        throw FalhaRecibo(u"0801110"_s);
    // Subfolders do not count towards the number of files below.
    entries.removeIf([&](const QString &name) { return QFileInfo(folder, name).isDir(); });
    if (entries.isEmpty())
        throw FalhaRecibo(u"0991022"_s, {shown});
    // Gives the first entry with this extension in any letter case, or a QFileInfo with an empty
    // path. The order of entries therefore decides between several.
    const auto find = [&](const char *end) {
        for (const QString &name : std::as_const(entries))
            if (const QFileInfo file(folder, name);
                file.isFile() && file.suffix().compare(QLatin1String(end), Qt::CaseInsensitive) == 0)
                return file;
        return QFileInfo();
    };
    const QFileInfo document = find("dec");
    // Moves the files that share the document's name to the front, so that the searches below meet
    // them first. This has to follow the search for the document and precede those for the
    // receipts.
    std::stable_partition(entries.begin(), entries.end(), [&](const QString &name) {
        return QFileInfo(name).completeBaseName().compare(document.completeBaseName(), Qt::CaseInsensitive) == 0;
    });
    const QFileInfo rec = find("rec"), bin = find("bin");
    const bool delivered = !rec.filePath().isEmpty() || !bin.filePath().isEmpty();
    // A document alone passes here. A second file is accepted only if there is a receipt, and more
    // than three files never are: "a.dec" with "a.txt" fails, "a.dec" with "a.rec" passes.
    if (document.filePath().isEmpty() || entries.size() > 3 || (entries.size() > 1 && !delivered))
        throw FalhaRecibo(u"0801125"_s, {shown});
    // In the program's own folder each document has one that bears its name, and a number after the first delivery.
    if (QFileInfo(folder.absolutePath()).path() == gCaminho + u"/Documentos Gravados"_s
        && !folder.dirName().startsWith(document.completeBaseName()))
        throw FalhaRecibo(u"0801205"_s);
    // Only a .rec file must bear the document's name; a .bin file may have another.
    if (!rec.filePath().isEmpty()
        && rec.completeBaseName().compare(document.completeBaseName(), Qt::CaseInsensitive) != 0)
        throw FalhaRecibo(u"0991023"_s, {shown});
    // With both kinds present the .rec file wins.
    return {document.filePath(), rec.filePath().isEmpty() ? bin.filePath() : rec.filePath()};
}

// Takes the fields of a line from a position (from 0) on.
void take(ReciboEntrega &recibo, const QByteArray &linha, qsizetype posicao, const QList<CampoRecibo> &campos)
{
    // An amount is blank, zeros, or up to twelve digits with a comma and two decimals. "123,45"
    // matches, "1.234,56" and "-1,00" do not.
    static const QRegularExpression amount(u"^(\\d{1,12},\\d\\d|0*)$"_s);
    for (const CampoRecibo &campo : campos) {
        // Each field must fit in full, so a shortened line is refused instead of giving cut
        // values.
        if (posicao + campo.largura > linha.size())
            throw FalhaRecibo(arquivoDanificado);
        const QString text = QString::fromLatin1(linha.mid(posicao, campo.largura)).trimmed();
        posicao += campo.largura;
        // Written as hundredths without a comma, so it bypasses the amount pattern: "01250" gives
        // 12.5.
        if (campo.nome == "Va_Percentual_Sucedida")
            recibo.poe(campo.nome, text.toInt() / 100.0);
        else if (!campo.nome.startsWith("Va_"))
            // A credit from a lawsuit has its tax group among the amounts, where it is blank for all others.
            recibo.poe(campo.nome, text.isEmpty() ? recibo.value(campo.nome) : text);
        else if (amount.match(text).hasMatch())
            recibo.poe(campo.nome, Money::fromText(text).toDouble());
        else
            throw FalhaRecibo(arquivoDanificado);
    }
}

// Mirrors the groups that debitos writes. Each total gets its own name, such as Va_Debito_22,
// while the group codes share Co_Grupo, where the last one that is not blank remains.
QList<CampoRecibo> debitFields()
{
    QList<CampoRecibo> fields;
    for (int group = 1; group <= 23; ++group)
        if (group != 19 && group != 20)
            fields << CampoRecibo{"Co_Grupo", 2}
                   << CampoRecibo{"Va_Debito_" + DoisDigitos(group).toLatin1(), 15};
    return fields;
}

// The receipt part of a delivery file, after all hashes of the file were found right.
void readDocument(const QString &caminho, ReciboEntrega &recibo)
{
    const auto demand = [](bool right) {
        if (!right)
            throw FalhaRecibo(arquivoDanificado);
    };
    Linhas lines(caminho);
    const QByteArray first = lines.proxima();
    // The header must reach past position 111 without its hash, so that the control number at 101
    // to 110 is complete, and at least one line must follow.
    demand(first.size() > 111 + digitosHash && !lines.fim());
    const QByteArray header = first.chopped(digitosHash), control = header.mid(101, digitosHash);
    // The hash of the header includes the file name in upper case. A renamed document therefore
    // fails, while a change of letter case does no harm.
    demand(header.startsWith("ZUNKELTA    ")
           && first.endsWith(HashCabecalho(QFileInfo(caminho).fileName().toUpper().toLatin1(), header)));
    recibo.poe("Nu_Controle", QString::fromLatin1(control));

    QByteArrayList parts;
    // The running hash starts after the header, which has its own check.
    quint32 running = 0;
    while (!lines.fim()) {
        // chopped must not be asked for more than the line has, hence the min; a line that is too
        // short is then refused below.
        const QByteArray line = lines.proxima(), text = line.chopped(std::min<qsizetype>(digitosHash, line.size()));
        // Must be taken before CalcHash10 moves the running hash on to this line.
        const QByteArray before = Hash10(running);
        demand(line.size() > digitosHash && line.endsWith(CalcHash10(text, running)));
        // The control number in the header is the hash of all lines between it and the receipt
        // part.
        if (text.startsWith("ZUN"))
            demand(before == control);
        // "R9" counts as the trailer only once a receipt line has been seen.
        const bool trailer = !parts.isEmpty() && text.startsWith("R9");
        if (text.startsWith("ZUN") || text.startsWith("REC00") || trailer)
            parts.append(text);
        // The trailer repeats the hash reached before it, at the position where GravarRecibo puts
        // it.
        if (trailer && text.mid(122, digitosHash) != before)
            throw FalhaRecibo(u"0801205"_s);
    }
    static const QByteArrayList names = {"ZUN", "REC001", "REC002", "REC003", "R9"};
    // Exactly five parts in this order. A missing, repeated or misplaced one is refused before any
    // is indexed below.
    bool whole = parts.size() == names.size();
    for (qsizetype i = 0; whole && i < names.size(); ++i)
        whole = parts[i].startsWith(names[i]);
    if (!whole)
        throw FalhaRecibo(u"0801205"_s);

    // The order matters: the taxpayer type from the first line selects the fields of the second,
    // and the credit type those of the third. The positions 12 and 6 skip the names of the lines.
    take(recibo, parts[0], 12, CamposIdentificacao());
    take(recibo, parts[1], 6, CamposRepresentante(recibo.text("Co_Tipo_Contribuinte")));
    const QString credit = recibo.text("Co_Tipo_Credito");
    // Must match the rule in Calcula_Creditos_Recibo, or the wrong list of fields would be
    // applied.
    const bool lawsuit = recibo.text("Co_Oriundo_Acao_Judicial") == u"01" || credit == u"07";
    take(recibo, parts[2], 6, CamposCredito(credit, lawsuit) + CamposValores());
    take(recibo, parts[3], 6, debitFields());
    // The name in the trailer must equal the one in the first line, both without their padding.
    if (QString::fromLatin1(parts[4].mid(2, 115)).trimmed() != recibo.text("No_Nome_Empresarial"))
        throw FalhaRecibo(u"0801205"_s);
}

// Checks all three values before it stores any. A date such as 31022024 is refused because
// February has no such day.
void readMoment(ReciboEntrega &recibo, const QString &date, const QString &time, const QString &number)
{
    if (!QDate::fromString(date, u"ddMMyyyy"_s).isValid() || !QTime::fromString(time, u"HHmmss"_s).isValid()
        || !SoDigitos(number) || number.size() != 10)
        throw FalhaRecibo(reciboDanificado);
    recibo.poe("Da_Recibo", date);
    recibo.poe("Hr_Recibo", time);
    recibo.poe("Nu_Recibo", number);
}

// The receipt of a document that was sent alone. Its running hash covers the texts of the lines, not their own hashes.
void readRec(const QString &caminho, ReciboEntrega &recibo)
{
    Linhas lines(caminho);
    quint32 running = 0;
    QByteArrayList texts;
    // Exact line lengths with their hashes, so the first text has 16 characters. Whatever follows
    // the third line is not read.
    for (const int size : {26, 131, 58}) {
        const QByteArray line = lines.proxima();
        // Only an empty first line means that there is no receipt; an empty later one means a
        // damaged one.
        if (line.isEmpty() && texts.isEmpty())
            throw FalhaRecibo(semRecibo);
        texts.append(line.chopped(std::min<qsizetype>(digitosHash, line.size())));
        // The CRC continues over the texts, so each hash also covers the lines before it.
        running = Crc32(texts.last(), running);
        if (line.size() != size || !line.endsWith(Hash10(running)))
            throw FalhaRecibo(reciboDanificado);
    }
    const QString text = QString::fromLatin1(texts[1]);
    // Positions in the second line: the date from 16, the time from 24, the receipt number from
    // 59.
    readMoment(recibo, text.mid(16, 8), text.mid(24, 6), text.mid(59, 10));
    recibo.poe("Nu_Assinante", text.mid(77, 14).trimmed());
    const std::optional<bool> genuine = Confere_Autenticacao_VA5(
        recibo.text("Nu_Recibo"), recibo.text("Nu_CPF_CNPJ"), recibo.text("Nu_Controle"),
        QDate::fromString(text.mid(16, 8), u"ddMMyyyy"_s), QTime::fromString(text.mid(24, 6), u"HHmmss"_s));
    // An optional without a value is not equal to false. Such a receipt is accepted, but
    // In_Autenticado records that it was not confirmed.
    if (genuine == false)
        throw FalhaRecibo(semRecibo);
    recibo.poe("In_Autenticado", genuine.has_value());
}

// The receipt of a document that an agent has handed over in a batch. It names the control number itself.
void readBin(const QString &caminho, ReciboEntrega &recibo)
{
    const QByteArray line = Linhas(caminho).proxima();
    if (line.isEmpty())
        throw FalhaRecibo(semRecibo);
    constexpr int coded = 64;
    // The length is tested first, as first(coded) needs at least 64 characters.
    if (line.size() != coded + digitosHash || !line.endsWith(Hash10(Crc32(line.first(coded)))))
        throw FalhaRecibo(reciboDanificado);
    const QString library = gCaminho + u"/KORVAL32.so"_s;
    if (!QFile::exists(library))
        throw std::runtime_error(u"Este recibo é de uma entrega em lote. Para lê-lo é preciso ter a biblioteca da VNC "
                                 "neste arquivo:\n%1"_s.arg(library).toStdString());
    // The decoded text is padded or cut to 64 characters so that the positions below hold. The ten
    // characters behind the coded part are appended as they are.
    const QString text = ClosedLibraries::ConverteLinhaReciboBin(library, line.first(coded))
                             .leftJustified(coded).left(coded) + QString::fromLatin1(line.sliced(coded));
    // Ties the receipt to this document, so readDocument must have run.
    if (text.mid(54, digitosHash) != recibo.text("Nu_Controle"))
        throw FalhaRecibo(semRecibo);
    // The date and time lose their separators to suit readMoment, "31/12/2023" becoming
    // "31122023". The number at 64 is the closing hash of the line itself.
    readMoment(recibo, RetiraCaracter(text.mid(36, 10), u'/'), RetiraCaracter(text.mid(46, 8), u':'), text.mid(64, 10));
    recibo.poe("In_Autenticado", true);
    recibo.poe("No_Agente", text.left(8).trimmed());
    recibo.poe("Nu_Lote", text.mid(8, 28));
}

} // namespace

FalhaRecibo::FalhaRecibo(const QString &codigo, const QStringList &valores)
    : runtime_error(TextoMensagem(codigo, valores).toStdString())
{
}

ReciboEntrega LerRecibo(const QString &pasta)
{
    const Arquivos files = findFiles(pasta);
    ReciboEntrega receipt;
    readDocument(files.entrega, receipt);
    // A missing receipt is reported only after the document has proved whole, so a damaged
    // document is named first.
    if (files.recibo.isEmpty())
        throw FalhaRecibo(semRecibo);
    if (files.recibo.endsWith(u".rec"_s, Qt::CaseInsensitive))
        readRec(files.recibo, receipt);
    else
        readBin(files.recibo, receipt);
    return receipt;
}

// Puts together ten digits of the receipt number, six of the date (day, month, two of the year),
// one each for taxpayer type and document code, two for the credit and two check digits over owner
// and receipt. Two more check digits over all of these make 24.
QString MontaNumeroDocumento(const Row &recibo)
{
    const QString receipt = recibo.text("Nu_Recibo"), date = recibo.text("Da_Recibo");
    const QString taxpayer = recibo.text("Co_Tipo_Contribuinte"), kind = recibo.text("Co_Tipo_Documento");
    const int document = kind.right(1).toInt(), rectifies = recibo.text("In_Retificadora") == u"1" ? 1 : 0;
    // A rectifying document adds 4, so 1 becomes 5. Document 4 adds 5 and becomes 9, because 8 is
    // already a document type of its own, which stays 8 in either case.
    const int code = document == 8 ? 8 : document + rectifies * (document == 4 ? 5 : 4);
    const QString credit = recibo.text("Co_Tipo_Credito");
    const bool lawsuit = recibo.text("Co_Oriundo_Acao_Judicial") == u"01";
    // The second digit is calculated over the number with the first already appended.
    const auto withDigits = [](QString number) {
        for (int n = 0; n < 2; ++n)
            number += QString::number(CalculaDVModulo11(number, int(number.size()) + 1, 9));
        return number;
    };
    // Eight digits of a CNPJ or nine of a CPF, which leaves out the branch and the check digits.
    const QString owner = recibo.text("Nu_CPF_CNPJ").left(taxpayer == u"01" ? 8 : 9);
    // A lawsuit credit is shifted by 50, so type 04 becomes "54".
    return withDigits(receipt + date.left(4) + date.mid(6) + taxpayer.right(1) + QString::number(code)
                      + (lawsuit ? QString::number(credit.toInt() + 50) : credit)
                      + withDigits(owner + receipt).right(2));
}

bool EhPedidoCompensacao(const Row &recibo)
{
    const QString credit = recibo.text("Co_Tipo_Credito");
    // Credit type 04 counts only with a debit in group 22, whose total readDocument stored under
    // this name.
    return recibo.text("Co_Tipo_Documento") == u"03"
        && (Contem("14 15 16", credit) || (credit == u"04" && !recibo.money("Va_Debito_22").isZero()));
}
