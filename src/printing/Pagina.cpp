#include "Pagina.h"

#include "framework/colunas.h"
#include "framework/impressao.h"
#include "framework/registros.h"
#include "framework/texto.h"

namespace {

constexpr double pontos[] = {9.5, 9.5, 8, 8};       // size of each font
constexpr double alturas[] = {1, 1, 0.85, 0.85, 0.3};
constexpr int larguraValor = 18;                    // of "999.999.999.999,99"
constexpr double margemInferior = 1;

QString label(const RotuloImpresso &rotulo, const Row &linha)
{
    return rotulo.funcao ? rotulo.funcao(linha) : QString::fromUtf8(rotulo.texto);
}

bool isAmount(const ValorImpresso &valor)
{
    return qstrnicmp(valor.coluna, "Va_", 3) == 0;
}

void place(QString &line, qsizetype column, const QString &text)
{
    line = line.leftJustified(column) + text;
}

} // namespace

QString TextoImpresso(const ValorImpresso &valor, const Row &linha)
{
    if (valor.funcao)
        return valor.funcao(linha);
    if (!*valor.coluna)
        return {};
    if (valor.formato)
        return valor.formato(linha.text(valor.coluna));
    if (*valor.mascara)
        return FormataMascara(linha.text(valor.coluna), QString::fromUtf8(valor.mascara));
    const QString text = FormataColuna(valor.coluna, linha);
    const QByteArrayView name(valor.coluna);
    return isAmount(valor) && (name.contains("Percentual") || name.contains("Selic")) ? text + u'%' : text;
}

// ---- Pages ----

void Pagina::abre(const QString &titulo)
{
    m_titulo = titulo;
    naoRepete();
    novaPagina({});
}

void Pagina::continua(const QString &titulo)
{
    if (m_numero == 0)
        return abre(titulo);
    m_titulo = titulo;
    naoRepete();
    m_tituloEspera = true;
}

void Pagina::novaPagina(const std::vector<Pronta> &acima)
{
    ++m_numero;
    m_printer.newPage();
    m_fonte = Regua;        // the heading chooses fonts of its own
    if (m_cabecalho)
        m_cabecalho();
    else
        CabecalhoDocumento();
    for (const std::vector<Pronta> *lines : {&acima, &std::as_const(m_repetidas)})
        for (const Pronta &line : *lines)
            desenha(line);
}

void Pagina::CabecalhoDocumento()
{
    ImprimeTimbre(m_printer);
    ImprimeCentro(m_printer, u"ZUN/KELTA 6.9b"_s);
    AvancaLinha(m_printer, 0.25);
    ImprimeRegua(m_printer);
    AvancaLinha(m_printer, 0.25);
    m_printer.setFont(10, true);
    m_printer.write(FormataCpfCnpj(gDeclaracao.Nu_CPF_CNPJ));
    ImprimeDireita(m_printer, u"Página %1"_s.arg(m_numero));
    AvancaLinha(m_printer, 0.25);
    ImprimeRegua(m_printer);
    AvancaLinha(m_printer, 0.25);
    tituloFicha();
}

QStringList Pagina::linhasTitulo()
{
    m_printer.setFont(10, true);
    m_fonte = Regua;
    return QuebraTexto(m_titulo, int((m_printer.width() - 2 * Margem) / m_printer.textWidth(u"0"_s)) - 10);
}

void Pagina::tituloFicha()
{
    if (m_titulo.isEmpty())
        return;
    const QString number = gDeclaracao.Nu_Sequencial + gDeclaracao.Nu_Perfil;
    QStringList lines = linhasTitulo();
    const QString last = lines.takeLast();
    for (const QString &line : std::as_const(lines)) {
        m_printer.x = Margem;
        m_printer.print(line);
    }
    m_printer.x = Margem;
    m_printer.write(last);
    m_printer.setFont(8, true);
    ImprimeDireita(m_printer, number);
    AvancaLinha(m_printer, 0.5);
    ImprimeRegua(m_printer);
    AvancaLinha(m_printer, 0.5);
}

void Pagina::usa(Fonte fonte)
{
    if (fonte == m_fonte || fonte == Regua)
        return;
    m_printer.setFont(pontos[fonte], fonte == Negrito || fonte == PequenaNegrito);
    if (m_larguras[fonte] == 0)
        m_larguras[fonte] = m_printer.textWidth(QString(100, u'0')) / 100;
    m_fonte = fonte;
}

int Pagina::colunas(Fonte fonte)
{
    if (m_larguras[fonte] == 0)
        usa(fonte);
    return int((m_printer.width() - 2 * Margem) / m_larguras[fonte]);
}

// Small print begins below the lines of the usual size.
int Pagina::recuo(Fonte fonte) const
{
    return fonte == Regua ? m_recuo : qRound(m_recuo * pontos[Normal] / pontos[fonte]);
}

void Pagina::desenha(const Pronta &linha)
{
    m_printer.y += linha.antes;
    if (linha.fonte == Regua) {
        const double left = Margem + double(linha.texto.size()) * m_larguras[Normal];
        m_printer.line(left, m_printer.y, m_printer.width() - Margem, m_printer.y);
    } else {
        usa(linha.fonte);
        // Texts that stand apart are written apart: a long row of blanks costs more than the text.
        const QString &text = linha.texto;
        for (qsizetype at = 0; at < text.size();) {
            while (at < text.size() && text[at] == u' ')
                ++at;
            qsizetype end = text.indexOf(u"   ", at);
            if (end < 0)
                end = text.size();
            // The right half counts from its margin, for the characters rarely fill the line.
            const int line = colunas(linha.fonte);
            const double x = at < line / 2 ? Margem + double(at) * m_larguras[m_fonte]
                                           : m_printer.width() - Margem - double(line - at) * m_larguras[m_fonte];
            if (end > at)
                m_printer.writeAt(x, m_printer.y, text.mid(at, end - at));
            at = end;
        }
    }
    m_printer.y += alturas[linha.fonte];
}

void Pagina::imprime()
{
    const double bottom = m_printer.height() - margemInferior;
    const auto fits = [&](double height) { return m_printer.y + height <= bottom; };
    const auto heightOf = [](const std::vector<Pronta> &lines) {
        double height = 0;
        for (const Pronta &line : lines)
            height += line.antes + alturas[line.fonte];
        return height;
    };
    if (m_bloco.empty())
        m_bloco.swap(m_presas);
    if (m_bloco.empty())
        return;
    const bool title = std::exchange(m_tituloEspera, false), repeated = std::exchange(m_espera, false);
    const QString section = std::exchange(m_secao, {});
    const std::vector<Pronta> held = std::exchange(m_presas, {});
    // What waits for the block stays with it.
    const double above = (title ? double(linhasTitulo().size()) + 2.25 : 0) + (section.isEmpty() ? 0 : 2)
        + heightOf(held) + (repeated ? heightOf(m_repetidas) : 0);
    const double height = above + heightOf(m_bloco);
    // A block longer than a page begins where it is and is broken between lines.
    bool fresh = !fits(height) && (height < bottom * 0.7 || (above > 0 && !fits(above + 4)));
    if (fresh) {
        novaPagina(held.empty() ? m_acima : held);
    } else {
        if (title) {
            AvancaLinha(m_printer, 1);
            ImprimeRegua(m_printer);
            AvancaLinha(m_printer, 0.25);
            tituloFicha();
        }
        for (const Pronta &line : held)
            desenha(line);
        if (repeated)
            for (const Pronta &line : m_repetidas)
                desenha(line);
    }
    if (!section.isEmpty()) {
        AvancaLinha(m_printer, 0.4);
        ImprimeRegua(m_printer);
        AvancaLinha(m_printer, 0.25);
        m_printer.setFont(9.5, true);
        ImprimeCentro(m_printer, section);
        AvancaLinha(m_printer, 0.25);
        m_fonte = Regua;
    }
    for (auto line = m_bloco.cbegin(); line != m_bloco.cend(); ++line) {
        // A heading stays with the line below it.
        double together = 0;
        for (auto next = line; next != m_bloco.cend(); ++next) {
            together += next->antes + alturas[next->fonte];
            if (next->fonte != Negrito && next->fonte != PequenaNegrito)
                break;
        }
        if (!std::exchange(fresh, false) && !fits(together))
            novaPagina(m_acima);
        desenha(*line);
    }
    m_bloco.clear();
}

void Pagina::segura()
{
    m_presas = std::exchange(m_bloco, {});
}

void Pagina::fim(const QString &texto)
{
    if (m_numero == 0)
        return;
    if (m_printer.y + 4 > m_printer.height())
        novaPagina(m_acima);
    AvancaLinha(m_printer, 2);
    m_printer.setFont(10, true);
    ImprimeCentro(m_printer, texto);
}

// ---- Lines ----

Pagina::Pronta &Pagina::acrescenta(const QString &texto, Fonte fonte)
{
    m_bloco.push_back({QString(recuo(fonte), u' ') + texto, fonte, std::exchange(m_espaco, 0)});
    return m_bloco.back();
}

void Pagina::acrescentaTexto(const QString &rotulo, const QString &valor, Fonte fonte)
{
    const int room = colunas(fonte) - m_recuo;
    const qsizetype begin = rotulo.size();
    if (begin + valor.size() <= room) {
        acrescenta(rotulo + valor, fonte);
    } else if (begin > room / 2) {
        for (const QString &line : QuebraTexto(rotulo + valor, room))
            acrescenta(line, fonte);
    } else {
        QString before = rotulo;
        for (const QString &line : QuebraTexto(valor, room - int(begin))) {
            acrescenta(before + line, fonte);
            before.fill(u' ');
        }
    }
}

void Pagina::acrescentaValor(const QString &rotulo, const QString &valor)
{
    const int line = colunas(Normal), room = line - m_recuo - int(valor.size()) - 1;
    if (room < line / 4)
        return acrescentaTexto(rotulo + u' ', valor, Normal);
    for (const QString &text : QuebraTexto(rotulo, room))
        acrescenta(text);
    place(m_bloco.back().texto, line - valor.size(), valor);
}

void Pagina::acrescentaDireita(const QString &texto)
{
    const qsizetype column = std::max<qsizetype>(m_recuo, colunas(Normal) - texto.size());
    if (m_bloco.back().texto.size() + 2 > column)
        acrescenta({});
    place(m_bloco.back().texto, column, texto);
}

void Pagina::acrescentaMeses(const LinhaImpressa &linha, const Row &row, const QStringList &meses)
{
    static constexpr const char *ends[] = {"_Mes1", "_Mes2", "_Mes3", "_Total"};
    const int width = larguraValor + 1, begin = colunas(Pequena) - width * int(meses.size());
    espaco(0.25);
    for (const QString &text : QuebraTexto(label(linha.rotulo, row), begin - recuo(Pequena)))
        acrescenta(text, Pequena);
    const bool whole = linha.forma == LinhaImpressa::Trimestral;
    for (int i = whole ? int(meses.size()) - 1 : 0; i < meses.size(); ++i) {
        const QByteArray column = linha.valor.coluna + QByteArray(ends[i]);
        place(m_bloco.back().texto, begin + width * i, TextoImpresso(column.constData(), row).rightJustified(width));
    }
}

void Pagina::acrescentaMeses(const QStringList &meses)
{
    QString text;
    for (const QString &month : meses)
        text += month.rightJustified(larguraValor + 1);
    espaco(0.25);
    acrescenta(text.rightJustified(colunas(Pequena) - recuo(Pequena)), PequenaNegrito);
}

void Pagina::acrescentaLinha(const LinhaImpressa &linha, const Row &row)
{
    const QString text = label(linha.rotulo, row), value = TextoImpresso(linha.valor, row);
    const bool hasValue = linha.valor.funcao || *linha.valor.coluna;
    if (text.isEmpty() && !hasValue)
        espaco(0.5);
    else if (hasValue && linha.forma == LinhaImpressa::Comum && !text.isEmpty() && !text.endsWith(u' '))
        acrescentaValor(text, value);
    else
        acrescentaTexto(text, value, linha.forma == LinhaImpressa::Titulo ? Negrito : Normal);
}

void Pagina::linhas(std::span<const LinhaImpressa> linhas, const Row &linha, const QString &numero,
                    const QStringList &meses)
{
    const size_t first = m_bloco.size();
    size_t numbered = first;            // the number stands beside the first line that is no heading
    bool printed = false, months = false;
    for (const LinhaImpressa &line : linhas) {
        if (line.quando && !line.quando(linha)) {
            printed = printed && line.forma == LinhaImpressa::Direita;
            continue;
        }
        const bool heading = line.forma == LinhaImpressa::Titulo, above = heading && m_bloco.size() == numbered;
        m_recuo = m_margem + (above ? 0 : int(numero.size()));
        if (line.forma == LinhaImpressa::Direita) {
            if (printed)
                acrescentaDireita((label(line.rotulo, linha) + TextoImpresso(line.valor, linha)).trimmed());
            continue;
        }
        const size_t begin = m_bloco.size();
        if (heading && begin > first)
            espaco(0.5);
        if (line.forma == LinhaImpressa::Mensal || line.forma == LinhaImpressa::Trimestral) {
            if (!std::exchange(months, true))
                acrescentaMeses(meses);
            acrescentaMeses(line, linha, meses);
        } else {
            acrescentaLinha(line, linha);
        }
        printed = m_bloco.size() > begin;
        if (above)
            numbered = m_bloco.size();
    }
    m_recuo = m_margem;
    if (m_bloco.size() > numbered)
        m_bloco[numbered].texto.replace(m_margem, numero.size(), numero);
}

void Pagina::acrescentaCelulas(std::span<const ColunaImpressa> colunas, const QStringList &textos, Fonte fonte)
{
    const auto width = [&](const ColunaImpressa &c) {
        return std::max({int(QString::fromUtf8(c.titulo).size()), c.largura, isAmount(c.valor) ? larguraValor : 0});
    };
    const int line = this->colunas(fonte) - m_margem, gaps = std::max(1, int(colunas.size()) - 1);
    int free = line;
    for (const ColunaImpressa &column : colunas)
        free -= width(column);
    // The amounts of the last column end at the margin, as their total does.
    const int gap = std::clamp(free / gaps, 1, isAmount(colunas.back().valor) ? line : 12);
    const size_t first = m_bloco.size();
    int begin = m_margem + (isAmount(colunas.back().valor) ? std::max(0, free - gap * gaps) : 0);
    for (size_t i = 0; i < colunas.size(); ++i) {
        const QStringList cell = QuebraTexto(textos[i], width(colunas[i]));
        for (qsizetype n = 0; n < cell.size(); ++n) {
            if (first + n == m_bloco.size())
                acrescenta({}, fonte);
            place(m_bloco[first + n].texto, i > 0 ? begin : m_margem,
                  isAmount(colunas[i].valor) ? cell[n].rightJustified(width(colunas[i])) : cell[n]);
        }
        begin += width(colunas[i]) + gap;
    }
}

void Pagina::linha(std::span<const ColunaImpressa> colunas, const Row &linha)
{
    QStringList texts;
    for (const ColunaImpressa &column : colunas)
        texts.append(TextoImpresso(column.valor, linha));
    acrescentaCelulas(colunas, texts, Normal);
}

void Pagina::total(const QString &rotulo, const QString &valor) { acrescentaValor(rotulo, valor); }

void Pagina::regua()
{
    espaco(0.5);
    acrescenta({}, Regua);
}

void Pagina::continuaCom(std::span<const LinhaImpressa> linhas, const Row &linha)
{
    this->linhas(linhas, linha);
    m_acima = std::exchange(m_bloco, {});
}

void Pagina::repete(const QString &subtitulo, std::span<const ColunaImpressa> colunas)
{
    if (!subtitulo.isEmpty())
        acrescenta(subtitulo, Negrito);
    if (!colunas.empty()) {
        QStringList titles;
        for (const ColunaImpressa &column : colunas)
            titles.append(QString::fromUtf8(column.titulo));
        acrescentaCelulas(colunas, titles, Negrito);
        espaco(0.1);
        acrescenta({}, Regua);
    }
    m_repetidas = std::exchange(m_bloco, {});
    m_espera = true;
}
