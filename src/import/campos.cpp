/*
 * Turns the import layout kept in the dictionary tables into field descriptions, and uses them
 * both to read lines and to tell people how to write them. CamposImportados runs first: it ties
 * the fields to entries of the format and domain tables, to what the open document says and to
 * places in a LinhaImportada. LeCampo then takes one field's text through the character, format
 * and domain checks and puts the converted value into that row. Refusals travel as message codes,
 * an empty string meaning accepted, while a layout that does not fit the program throws
 * DatabaseError.
 */
#include "campos.h"

#include "framework/consultas.h"
#include "framework/datas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/forms/Teclas.h"

// Which raw text a format lets through, before its domain is looked at. aceita() holds the test
// for each one, and formaDoCampo words some of them for the user.
enum Aceita {
    Qualquer, Brancos, Digitos, DigitosOuBrancos,
    DigitosEntreBrancos,        // or nothing
    NumeroEntreBrancos,         // something
    DataOuZeros, ComSinal, SemSinal, Zeros
};
// How an accepted text becomes the stored value; valor() does the conversion. It is independent of
// Aceita: the same digits may be kept as text, divided into a number, or dropped for a fixed zero.
enum Guarda { Nulo, Inteiro, Aparado, Maiusculas, VazioSeZeros, ZeroFixo, SimNao, Numero };

// One way of writing a field, shared by the codes listed in "codigos", which blanks part as Contem
// expects.
struct Formato {
    const char *codigos;
    Aceita aceita;
    Guarda guarda;
    int divisor = 1;                    // of a number, for its decimals
    const char *mensagem = "9000070";   // when the text is not written so
};

// A rule on the trimmed value of a field, found by the first word of Co_Dominio; the words after
// it are the argument.
struct Dominio {
    const char *nome;
    const char *descricao;      // how the field is written; "%1": the argument. Empty: as its format says
    // Null when the value is in the domain, else the code of a message, or empty for that of the field.
    const char *(*recusa)(const QString &valor, const QString &argumento, const Row &linha);
};

namespace {

// The first entry that lists the code is taken, so a code belongs in one entry. A code that none
// lists makes CamposImportados throw.
constexpr Formato formatos[] = {
    {"0 9 30", Qualquer, Nulo},
    {"1", Brancos, Inteiro},
    {"2", Qualquer, Maiusculas},
    {"3 6", DigitosEntreBrancos, Aparado},
    {"4 23", Digitos, Inteiro},
    {"5", DataOuZeros, VazioSeZeros, 1, "0000824"},
    {"7", DigitosEntreBrancos, Aparado, 1, "0009020"},
    {"8 40", DigitosEntreBrancos, VazioSeZeros},
    {"10 15 17 32", Digitos, Numero, 100},
    {"11", ComSinal, Numero, 100},
    {"12 31", Digitos, ZeroFixo},
    {"13", ComSinal, ZeroFixo},
    {"14 35 38 39 41 42 43 44 46", DigitosOuBrancos, VazioSeZeros},
    {"16", Digitos, Numero, 10000},
    {"20", Zeros, Inteiro},
    {"21", Digitos, VazioSeZeros},
    {"22", Digitos, SimNao},
    {"34", Digitos, Numero, 1000},
    {"36", SemSinal, VazioSeZeros},
    {"45", NumeroEntreBrancos, Inteiro},
    {"50", Qualquer, Aparado},
};

// Gets the text as it stands in the file, so blanks matter: " 12" fails Digitos but passes
// DigitosEntreBrancos.
bool aceita(Aceita forma, const QString &text)
{
    switch (forma) {
    case Qualquer: return true;
    case Brancos: return text.trimmed().isEmpty();
    case Digitos: return SoDigitos(text);
    case DigitosOuBrancos: return SoDigitos(text) || text.trimmed().isEmpty();
    case DigitosEntreBrancos: return SoDigitos(text.trimmed()) || text.trimmed().isEmpty();
    case NumeroEntreBrancos: return SoDigitos(text.trimmed());
    case ComSinal: return SoDigitos(text) || ClassificaTexto(text) == NumeroNegativo;
    // Refuses a lone minus and negative numbers, but lets other text through, even with a hyphen
    // inside, as in "AB-1".
    case SemSinal: return text.trimmed() != u"-" && ClassificaTexto(text.trimmed()) != NumeroNegativo;
    // Eight zeros pass as a date not given, but "01010000", a day and month with year zero, does
    // not.
    case DataOuZeros: return SoDigitos(text) && (SoZeros(text) || !text.endsWith(u"0000"_s));
    case Zeros: return SoZeros(text);
    }
    return false;
}

QVariant valor(const Formato &formato, const QString &text)
{
    switch (formato.guarda) {
    case Nulo: break;
    // Stays a string here, with its leading zeros.
    case Inteiro: return text;
    case Aparado: return text.trimmed();
    // The only capital letter that the delivery file has no place for
    case Maiusculas: return text.trimmed().toUpper().replace(u'Ÿ', u'Y');
    case VazioSeZeros: return SoZeros(text) ? QString() : text.trimmed();
    // Stores zero whatever number the file holds.
    case ZeroFixo: return 0.0;
    case SimNao: return int(!SoZeros(text));
    // The cast comes before the division, so the decimals survive: "0001250" with divisor 100
    // gives 12.5.
    case Numero: return double(text.toLongLong()) / formato.divisor;
    }
    return {};
}

// ---- Domains

const char *const naoCabe = "";
// The empty string and null mean different things: the first refuses with the field's own message,
// the second accepts.
const char *recusaSe(bool refused) { return refused ? naoCabe : nullptr; }

bool entre(const QString &number, int from, int to)
{
    // SoDigitos comes first because toInt() gives 0 for a text that is no number, which could fall
    // within a range.
    return SoDigitos(number) && number.toInt() >= from && number.toInt() <= to;
}

// A date that begins with its year reads as one of the distant past.
bool dataInvalida(const QString &date) { return !ValidaData(date) || date.right(4).toInt() < 1900; }

// 44 zeros pass as a key that was not given, without reaching the check of the key itself.
bool chaveInvalida(const QString &key) { return !(key.size() == 44 && SoZeros(key)) && ChaveAcessoNFeInvalida(key); }

using Valor = const QString &;
// The lambdas capture nothing, so they convert to plain function pointers and the table can be
// constexpr. What a rule needs beyond the value comes from its argument, the row or the global
// document and credit.
constexpr Dominio dominios[] = {
    {"ANO", "AAAA, de %1 ao ano da criação do documento", [](Valor v, Valor first, const Row &) {
        return recusaSe(!entre(v, first.toInt(), gDeclaracao.Da_Criacao_Declaracao.texto().right(4).toInt()));
    }},
    {"DESDE", "AAAA, desde %1", [](Valor v, Valor first, const Row &) { return recusaSe(v.toInt() < first.toInt()); }},
    {"MES", "01 a 12", [](Valor v, Valor, const Row &) { return recusaSe(!entre(v, 1, 12)); }},
    {"MES13", "01 a 13", [](Valor v, Valor, const Row &) { return recusaSe(!entre(v, 1, 13)); }},
    {"ANOMES", "AAMM", [](Valor v, Valor, const Row &) { return recusaSe(!entre(v.mid(2), 1, 12)); }},
    {"DATA", "", [](Valor v, Valor, const Row &) { return recusaSe(dataInvalida(v)); }},
    // A date in the quarter of the IPI credit
    {"TRIMESTRE", "DDMMAAAA, no trimestre do crédito", [](Valor v, Valor, const Row &) {
        return recusaSe(dataInvalida(v) || TrimestreDoPeriodo(v) != gCredito.IPI.In_Trimestre_Apuracao);
    }},
    {"UM", "%1", [](Valor v, Valor codes, const Row &) {
        // An empty value passes here, so a field that must be filled needs another domain.
        return recusaSe(!v.isEmpty() && !codes.split(u' ').contains(v));
    }},
    {"LARGURA", "%1 caracteres e, no resto, brancos", [](Valor v, Valor sizes, const Row &) {
        // Measures the value after LeCampo has trimmed it, not the width of the field: "6 8" takes
        // 6 or 8 characters.
        return recusaSe(!sizes.split(u' ').contains(QString::number(v.size())));
    }},
    {"PREENCHIDO", "%1", [](Valor v, Valor, const Row &) { return recusaSe(v.isEmpty()); }},
    {"BRANCO", "em branco", [](Valor v, Valor, const Row &) { return recusaSe(!v.isEmpty()); }},
    {"SERIE", "letras sem acento e algarismos", [](Valor v, Valor, const Row &) {
        const ClasseTexto kind = ClassificaTexto(v);
        // A lone "-" needs its own test, because ClassificaTexto calls it empty.
        return recusaSe(kind == OutroTexto || kind == NumeroNegativo || v == u"-");
    }},
    {"CNPJ", "", [](Valor v, Valor, const Row &) { return recusaSe(!ValidaCNPJ(v)); }},
    // The codes had a digit less until 2002.
    {"CFOP", "3 algarismos até 2002, 4 desde 2003", [](Valor v, Valor, const Row &) {
        return recusaSe(v.size() != (gCredito.IPI.In_Ano_Apuracao.numero() < 2003 ? 3 : 4));
    }},
    {"RETENCAO", "código de receita de uma retenção", [](Valor v, Valor, const Row &) {
        return recusaSe(!ExisteRegistro(u"CB_RECEITA_CONT_RETIDA"_s, u"Co_Receita = ?"_s, {v}));
    }},
    {"REGISTRO", "12 algarismos", [](Valor v, Valor, const Row &) {
        // A filled value of the wrong length gets a message of its own; other refusals use that of
        // the field.
        return !v.isEmpty() && v.size() != 12 ? "9000190" : recusaSe(!ValidaRegistroExportacao(v));
    }},
    {"CHAVE", "", [](Valor v, Valor, const Row &) { return recusaSe(chaveInvalida(v)); }},
    // A part of the parent invoice's access key: position and size
    {"NA_CHAVE", "como na chave de acesso", [](Valor v, Valor part, const Row &line) {
        // The argument "23 3" compares the value with the three characters from position 23 of the
        // key. The row must already hold the key, so its field has to be read before this one.
        const int first = part.section(u' ', 0, 0).toInt(), size = part.section(u' ', 1).toInt();
        return recusaSe(line.text("Nu_Chave_Acesso_NF").mid(first - 1, size) != v);
    }},
};

// What the open document and its credit hold, by the names of their columns.
QHash<QByteArray, QString> documento()
{
    QHash<QByteArray, QString> values;
    // Where two visits give the same column name, the later one replaces the value.
    const auto add = [&](const char *name, const auto &field) { values[name] = field.texto(); };
    gDeclaracao.visita(add);
    gCredito.visita(add);
    gCredito.visitaMembro(gDeclaracao.Co_Tipo_Credito, gDeclaracao.acaoJudicial(),
                          [&](auto &member) { member.visita(add); });
    return values;
}

// Returns a pointer into the table itself. Both tables are static, so the pointers kept in
// CampoImportado never dangle.
template <size_t N, class Entry> const Entry *procura(const Entry (&entries)[N], auto &&matches, const QString &name)
{
    const auto found = std::find_if(std::begin(entries), std::end(entries), matches);
    if (found == std::end(entries))
        throw DatabaseError(u"O layout de importação tem um campo desconhecido: \"%1\"."_s.arg(name));
    return found;
}

const QString valorInvalido = u"9000070"_s;

// What a key field must repeat of the document
QString Critica_Chave_TXT(const CampoImportado &campo, const QString &value)
{
    const QByteArrayView column = campo.coluna;
    // Without a succeeded company there is nothing to repeat, and the field must be blank.
    if (column == "Nu_CNPJ_Sucedida" && !gCredito.deSucedida())
        return !value.isEmpty() ? campo.codigoAusente : QString();
    // The form is judged before the comparison, so a malformed number or date gets the general
    // message and not the one for a mismatch with the document.
    if ((column.startsWith("Nu_C") && !(SoDigitos(value) && ValidaCPF_CNPJ(value)))
        || (column.startsWith("Da_") && value.size() != 8))
        return valorInvalido;
    return value == *campo.esperado ? QString() : campo.codigo;
}

QString formaDoCampo(const CampoImportado &campo)
{
    // Looks at the expected value first, as LeCampo does. An expected value that is empty means
    // the field must be blank, which differs from having none.
    if (campo.esperado)
        return campo.esperado->isEmpty() ? u"em branco"_s : *campo.esperado + u", como no documento"_s;
    if (campo.dominio) {
        QString values = campo.argumento;
        // An argument made of numbers alone is a list of choices and reads as a phrase: "1 2 3"
        // becomes "1, 2 ou 3". Other arguments go in unchanged.
        if (const qsizetype last = values.lastIndexOf(u' '); last > 0 && SoDigitos(QString(values).remove(u' ')))
            values = values.left(last).replace(u' ', u", "_s) + u" ou "_s + values.mid(last + 1);
        const QString text = QString::fromUtf8(campo.dominio->descricao).replace(u"%1"_s, values);
        if (!text.isEmpty())
            return text;
    }
    const Formato &format = *campo.formato;
    const QString digits = u"%1 algarismos"_s.arg(campo.largura);
    // The zeros of the divisor give the decimals, and one and a half times the divisor gives the
    // sample: for 100 and a width of 7, two decimals and "0000150".
    if (format.guarda == Numero)
        return u"valor com %1 decimais, sem vírgula, com zeros à esquerda (1,50 é %2)"_s
            .arg(QString::number(format.divisor).size() - 1)
            .arg(QString::number(format.divisor * 3 / 2).rightJustified(campo.largura, u'0'));
    switch (format.aceita) {
    case DataOuZeros: return u"DDMMAAAA"_s;
    case Digitos: return digits + u", com zeros à esquerda"_s;
    case DigitosEntreBrancos: return u"até "_s + digits;
    default: break;
    }
    return campo.coluna.isEmpty() ? u"qualquer"_s : u"texto, sem aspas, *, #, $ ou %"_s;
}

// How a field is written
QString preenchimento(const CampoImportado &campo)
{
    const bool cnpj = !campo.esperado && campo.nome.startsWith(u"CNPJ");
    return formaDoCampo(campo) + (cnpj ? u" (CNPJ com letras não é aceito)"_s : QString());
}

// Each character that an import refuses becomes what typing it gives: "D’Ávila", "1º Ofício"
QString comoDigitado(QString text)
{
    // Replaces one character by one, so the text keeps its length. LeCampo tests the result again,
    // as a replacement may still be refused.
    constexpr int freeText = 2;
    for (QChar &c : text)
        if (!TestaCaracterImportacao(c))
            c = FiltraCaracterDigitado(c, freeText);
    return text;
}

// Which values a field may take
QString Critica_Dominio(const CampoImportado &campo, const QString &value, const Row &linha)
{
    const char *code = campo.dominio ? campo.dominio->recusa(value, campo.argumento, linha) : nullptr;
    if (!code)
        return {};
    // A code that the domain names itself comes first. Otherwise an empty or all-zero value gets
    // the message for a missing one, if the field has it, and any other value the usual one.
    const bool missing = value.isEmpty() || SoZeros(value);
    return *code ? QString::fromLatin1(code)
        : missing && !campo.codigoAusente.isEmpty() ? campo.codigoAusente : campo.codigo;
}

} // namespace

LinhaImportada::LinhaImportada(const QString &tabela, const QByteArrayList &chave)
{
    QByteArrayList names;
    // Names and initial values are gathered in the same order, with the key columns after them. A
    // place below the number of table columns therefore points into m_valores, and one above it
    // into m_chave.
    for (const Column &column : gBancoDados.columns(tabela)) {
        names.append(column.name);
        m_iniciais.append(column.initial);
    }
    m_chave.resize(chave.size());
    m_nomes = ColumnNames(names + chave);
    // Gives m_valores its full size; until then, places of table columns would be taken for places
    // in the key.
    limpa();
}

int LinhaImportada::lugar(QByteArrayView column) const
{
    // A missing column throws here; has() is the way to ask without that.
    const int at = m_nomes.find(column);
    if (at < 0)
        throw DatabaseError(u"O registro importado não tem a coluna \"%1\"."_s.arg(QString::fromLatin1(column)));
    return at;
}

std::vector<CampoImportado> CamposImportados(const QString &ficha, const QString &tabela, LinhaImportada &linha)
{
    // Number of the first field that belongs to the row itself. Fields before it that name a
    // column form the key: with 4, those are among fields 1 to 3.
    const int first = RetornaCampo(u"DIC_FICHAS_IMPORTACAO"_s, u"Nu_Pri_Cpo_Layout"_s, u"Nu_Ficha = ?"_s,
                                   {ficha}).toInt();
    const QHash<QByteArray, QString> document = documento();
    std::vector<CampoImportado> fields;
    QByteArrayList keys;
    // The order counts, because a domain may look at columns that earlier fields have filled.
    for (Query row(u"SELECT * FROM DIC_LINHAS_IMPORTACAO WHERE Nu_Ficha = ? AND In_Tipo_Apresentacao IN (0, 1, 3) "
                   "AND Nu_Ordem_Layout <> '00' ORDER BY Nu_Linha_Corrida, Nu_Ordem_Layout"_s, {ficha}); row.next();) {
        // The dictionary counts positions from 1, the field from 0.
        CampoImportado field{.numero = int(row.integer("Nu_Ordem_Layout")),
                             .posicao = int(row.integer("Nu_Pos_Inicial")) - 1,
                             .largura = int(row.integer("Nu_Tamanho")), .nome = row.text("No_Descricao"),
                             .coluna = row.text("No_Campo").toLatin1()};
        const QString format = row.text("Co_FormatoImportacao"), domain = row.text("Co_Dominio");
        field.encerra = field.numero >= first;
        field.chave = !field.encerra && !field.coluna.isEmpty();
        if (field.chave) {
            keys.append(field.coluna);
            // "FIM" is no entry of the domain table but a mark: this key field, when refused, ends
            // the reading of the line. That is why the lookup below leaves it out.
            field.encerra = domain == u"FIM";
            // A key column that the document does not have gets no expected value, and so goes
            // through format and domain like other fields.
            if (const auto value = document.constFind(field.coluna); value != document.cend())
                field.esperado = *value;
        }
        field.formato = procura(formatos, [&](const Formato &f) { return Contem(f.codigos, format); }, format);
        if (!domain.isEmpty() && domain != u"FIM") {
            const QString name = domain.section(u' ', 0, 0);
            field.dominio = procura(dominios, [&](const Dominio &d) { return name == QLatin1String(d.nome); }, name);
            field.argumento = domain.section(u' ', 1);
        }
        // The column holds up to two codes parted by a blank: for a refused value, then for a
        // missing one. Without the first, the general message stands in; without the second,
        // Critica_Dominio falls back on the first.
        field.codigo = row.text("Co_Mensagem").section(u' ', 0, 0);
        field.codigoAusente = row.text("Co_Mensagem").section(u' ', 1);
        if (field.codigo.isEmpty())
            field.codigo = valorInvalido;
        fields.push_back(field);
    }
    // The row can be built only now that all key columns are known, and places exist only once it
    // is built, hence the second pass. A layout column that the table lacks throws in lugar().
    linha = LinhaImportada(tabela, keys);
    for (CampoImportado &field : fields)
        if (!field.coluna.isEmpty())
            field.lugar = linha.lugar(field.coluna);
    return fields;
}

QString DescreveLayoutImportacao(const QString &ficha)
{
    Query row(u"SELECT * FROM DIC_FICHAS_IMPORTACAO WHERE Nu_Ficha = ?"_s, {ficha});
    row.next();
    LinhaImportada line;
    const std::vector<CampoImportado> fields = CamposImportados(ficha, row.text("No_Tabela"), line);
    // The record length in the dictionary counts two characters more than the page tells: 202
    // gives 200. With 2 or less, the layout is one of fields parted by semicolons.
    const int size = int(row.integer("Nu_Tamanho_Registro")) - 2;
    const bool fixed = size > 0;
    QString page = u"<h3>%1</h3><p>Arquivo de texto com a terminação .TXT e um registro em cada linha. "_s
                       .arg(row.text("No_Descricao"));
    page += fixed ? u"Cada linha tem %1 caracteres, com os campos um ao lado do outro, sem separadores. O que for "
                     "mais curto que o campo é completado com brancos à direita, salvo onde se pedem zeros à "
                     "esquerda.</p>"_s.arg(size)
                  : u"Os %1 campos são separados por ponto e vírgula, e todos são obrigatórios. Não há linha de "
                     "títulos.</p>"_s.arg(fields.size());
    page += u"<table border=1 cellspacing=0 cellpadding=4><tr><th>Nº</th><th>Campo</th>"_s
        + (fixed ? u"<th>Posições</th><th>Tamanho</th>"_s : QString()) + u"<th>Preenchimento</th></tr>"_s;
    for (const CampoImportado &field : fields) {
        page += u"<tr><td align=right>%1</td><td>%2</td>"_s.arg(field.numero).arg(field.nome);
        // Shows positions from 1 with both ends included: posicao 4 and largura 8 give "5 a 12",
        // and a field of one character shows a single position.
        if (fixed)
            page += u"<td align=center>%1%2</td><td align=right>%3</td>"_s
                        .arg(QString::number(field.posicao + 1),
                             field.largura > 1 ? u" a %1"_s.arg(field.posicao + field.largura) : QString(),
                             QString::number(field.largura));
        // The first field of a fixed line holds the record type, so the page shows the literal
        // text to write, such as "R11" for ficha "011".
        const bool type = fixed && field.numero == 1;
        page += u"<td>%1</td></tr>"_s.arg(type ? TipoRegistroImportacao(ficha) : preenchimento(field));
    }
    return page + u"</table>"_s;
}

QString DescreveCampo(const CampoImportado &campo, const QString &conteudo)
{
    return u"Campo %1 - %2"_s.arg(DoisDigitos(campo.numero), campo.nome)
        + u"\nConteúdo: "_s + (conteudo.isEmpty() ? u"em branco"_s : u'"' + conteudo + u'"') + u"\nPreenchimento: "_s
        + preenchimento(campo);
}

QString LeCampo(const CampoImportado &campo, QString texto, LinhaImportada &linha)
{
    const Formato &format = *campo.formato;
    // Only free text is repaired. In the other formats an odd character is left for aceita() to
    // refuse.
    const bool isText = format.aceita == Qualquer || format.aceita == SemSinal;
    if (isText && !TestaCaracterImportacao(texto))
        texto = comoDigitado(texto);
    // The trimmed value serves the key, the comparison with the document and the domain; format
    // and conversion get the text with its blanks.
    const QString value = texto.trimmed();
    // Stored before any check, so the row holds the key value even when the field is then refused.
    if (campo.chave)
        linha.poe(campo.lugar, value);
    if (campo.esperado)
        return Critica_Chave_TXT(campo, value);
    if (!aceita(format.aceita, texto))
        return QLatin1String(format.mensagem);
    // Catches what the replacement by typed characters could not mend.
    if (isText && !TestaCaracterImportacao(texto))
        return valorInvalido;
    // Eight zeros are a date that was not given.
    if (format.aceita != DataOuZeros || !SoZeros(texto))
        if (const QString code = Critica_Dominio(campo, value, linha); !code.isEmpty())
            return code;
    // Key values are already in place, and a field without a column is checked but not kept.
    if (campo.lugar >= 0 && !campo.chave) {
        const QVariant stored = valor(format, texto);
        // A code of one digit stands in a table with two.
        linha.poe(campo.lugar, texto.size() == 1 && campo.coluna.startsWith("Co_") ? u'0' + texto : stored);
    }
    return {};
}
