#include "FichaForm.h"

#include "framework/dicionario.h"
#include "framework/formulas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/forms/FlowLayout.h"
#include "platform/forms/FocusGuard.h"

#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

// Shows a value in the one of the masks that its length fits.
std::function<QString(const QVariant &)> pelaMascara(const QString &formato)
{
    if (!formato.contains(u'\\'))
        return {};
    QHash<qsizetype, QString> masks;
    for (QString mask : formato.split(u';')) {
        mask.replace(u'9', u'@').replace(u'&', u'@');
        masks.insert(mask.count(u'@'), mask);
    }
    return [masks](const QVariant &value) {
        const QString text = value.toString().trimmed(), mask = masks.value(text.size());
        // A field of companies may hold the number of a person.
        return mask.isEmpty() ? FormataCpfCnpjCei(text) : FormataMascara(text, mask);
    };
}

// Controls are named after their kind and the column that they edit.
const char *prefixo(TipoCampo tipo)
{
    switch (tipo) {
    case Mascara: case Data: return "TDBM";
    case Valor: return "TDBN";
    case Combo: return "cbo";
    case Marca: return "chk";
    case Livre: case Correio: case Escolha: break;
    }
    return "TDBT";
}

QList<Opcao> opcoesDoCampo(const Campo &campo)
{
    if (campo.opcoes)
        return campo.opcoes();
    return *campo.fonte ? OpcoesCombo(QString::fromLatin1(campo.fonte), QString::fromUtf8(campo.condicao))
                        : QList<Opcao>();
}

qsizetype digitos(QString mascara)
{
    static const QRegularExpression literal(u"\\\\."_s);
    return mascara.remove(literal).size();
}

} // namespace

QString MascaraCnpjEstabelecimento(const QString &raiz)
{
    QString mask;
    for (QChar c : FormataMascara(raiz, u"@@.@@@.@@@/"_s))
        mask += QString(u'\\') + c;
    return mask + u"9999\\-99"_s;
}

FichaForm::FichaForm(QWidget *parent) : QWidget(parent), m_conteudo(new QVBoxLayout(this)), m_titulo(new QLabel(this))
{
    m_conteudo->setContentsMargins(20, 12, 20, 12);
    m_conteudo->setSpacing(9);
    m_titulo->setObjectName(u"lblTituloForm"_s);
    QFont large = font();
    large.setPointSizeF(large.pointSizeF() * 1.4);
    large.setBold(true);
    m_titulo->setFont(large);
    m_titulo->setWordWrap(true);
    m_conteudo->addWidget(m_titulo);
}

FichaForm::~FichaForm()
{
    // The fields go before the rows that they show.
    qDeleteAll(findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
}

Recordset::Source LinhasDoDocumento(const QString &tabela, const QString &ordem, const QString &condicao,
                                    const QVariantList &valores)
{
    return {tabela, u"Id_Declaracao = ?"_s + (condicao.isEmpty() ? QString() : u" AND "_s + condicao),
            QVariantList{gDeclaracao.Id_Declaracao} + valores, ordem};
}

void FichaForm::liga(const Recordset::Source &fonte)
{
    m_dados.setSource(fonte);
}

void FichaForm::mostraTitulo(const QString &complemento)
{
    m_titulo->setText(complemento.isEmpty() ? RetornaTituloFicha() : RetornaTituloFicha() + u' ' + complemento);
}

void FichaForm::monta(const std::vector<Painel> &paineis, DataControl &dados)
{
    for (const Painel &painel : paineis) {
        const auto whereItExists = [&](QWidget *shown) {
            if (painel.existe)
                m_paineis.push_back({shown, &dados, painel.existe});
        };
        if (!painel.aviso.isEmpty()) {
            auto *note = new QLabel(painel.aviso, this);
            note->setObjectName(QString::fromLatin1(painel.nome));
            note->setWordWrap(true);
            note->setProperty("note", true);
            m_conteudo->addWidget(note);
            whereItExists(note);
            continue;
        }
        const QString title = QString::fromUtf8(painel.titulo);
        QWidget *box = !title.isEmpty() ? new QGroupBox(title, this) : new QWidget(this);
        box->setObjectName(QString::fromLatin1(painel.nome));
        if (!title.isEmpty()) {         // which is bold, and longer than one or two short fields
            QFont bold = font();
            bold.setBold(true);
            box->setMinimumWidth(QFontMetrics(bold).horizontalAdvance(title) + 30);
        }
        if (painel.colunas.isEmpty()) {
            auto *flow = new FlowLayout(box);
            for (const Campo &campo : painel.campos)
                flow->addWidget(cria(campo, dados, painel));
        } else {
            montaTabela(painel, box, dados);
        }
        whereItExists(box);
        box->layout()->setContentsMargins(*painel.titulo ? QMargins(9, 5, 9, 8) : QMargins());
        if (*painel.dentro)
            this->painel(QString::fromLatin1(painel.dentro)).layout()->addWidget(box);
        else
            m_conteudo->addWidget(box);
    }
    // Behind the fields, which show the row by then
    disconnect(m_aplica);
    m_aplica = connect(&m_dados, &DataControl::rowChanged, this, [this] { Executa([this] { aplica(); }); });
    aplica();
}

void FichaForm::montaTabela(const Painel &painel, QWidget *caixa, DataControl &dados)
{
    auto *table = new QGridLayout(caixa);
    // Those of the rows take the room that the fields leave.
    const auto heading = [&](const QString &text, int row, int column) {
        auto *label = new QLabel(text, caixa);
        label->setWordWrap(true);
        table->addWidget(label, row, column, column ? Qt::AlignRight | Qt::AlignVCenter : Qt::Alignment());
    };
    const int columns = int(painel.colunas.size()) - 1;
    for (int column = 0; column <= columns; ++column)
        heading(painel.colunas[column], 0, column);
    for (int i = 0; i < int(painel.campos.size()); ++i) {
        Campo field = painel.campos[i];
        const int row = 1 + i / columns, column = 1 + i % columns;
        const QString text = QString::fromUtf8(std::exchange(field.rotulo, ""));
        if (column == 1)
            heading(text, row, 0);
        if (!*field.nome)
            continue;
        if (field.tipo == Valor && field.largura == 0)
            field.largura = 15;         // so that four stand side by side in a small window
        Field *made = cria(field, dados, painel);
        made->editor()->setAccessibleName(text + u' ' + painel.colunas[column]);
        table->addWidget(made, row, column, Qt::AlignRight);
    }
    table->setColumnStretch(0, 1);
    if (columns == 1)
        table->setColumnStretch(2, 1);      // keeps the only amounts near their headings
}

Field *FichaForm::cria(const Campo &campo, DataControl &dados, const Painel &painel)
{
    const QString label = QString::fromUtf8(campo.rotulo);
    const QString format = !campo.raiz ? QString::fromUtf8(campo.formato)
        : gDeclaracao.pessoaJuridica() ? MascaraCnpjEstabelecimento(RaizCnpjCredito())
        : QString::fromLatin1(MascaraCPF);
    const QString table = dados.rows().source().table;
    Field *field = nullptr;
    int width = campo.largura;
    const auto widthOr = [&](int usual) { width = width ? width : usual; };
    switch (campo.tipo) {
    case Mascara:
        field = new MaskField(label, format, this);
        for (const QString &mask : format.split(u';'))
            width = std::max(width, campo.largura ? 0 : int(mask.size() - mask.count(u'\\')) + 2);
        break;
    case Data:
        field = new MaskField(label, u"99\\/99\\/9999"_s, this);
        widthOr(12);
        break;
    case Valor: {
        const int decimals = format.isEmpty() ? 2 : format.section(u' ', 0, 0).toInt();
        auto *number = new NumberField(label, decimals, MaiorValor(gFicha, campo.coluna), this);
        if (const QString unit = format.section(u' ', 1); !unit.isEmpty())
            number->setSuffix(u' ' + unit);
        field = number;
        widthOr(18);
        break;
    }
    case Livre:
    case Correio: {
        int length = format.toInt();
        if (length == 0)
            for (const Column &column : gBancoDados.columns(table))
                if (column.name.compare(campo.coluna, Qt::CaseInsensitive) == 0)
                    length = column.size;
        field = new TextField(label, length, campo.tipo == Correio ? Characters::Email : Characters::FreeText, this);
        widthOr(std::min(length, 60) + 2);
        break;
    }
    case Combo: {
        auto *combo = new ComboField(label, this);
        field = combo;
        if (const QList<Opcao> options = opcoesDoCampo(campo); !options.isEmpty())
            carregaCombo(*combo, options);
        if (width || combo->count() == 0)
            width = (width ? width : 16) + 4;
        break;
    }
    case Marca:
        field = new CheckField(label, this);
        break;
    case Escolha: {
        QList<ComboField::Option> options;
        int length = 0;
        for (const QString &option : format.split(u';')) {
            options.append({option.section(u' ', 0, 0), option.section(u' ', 1)});
            length += int(options.last().text.size()) + 5;      // with the button and the gap
        }
        field = new OptionsField(label, options, this);
        widthOr(std::max(int(label.size()), length));
        break;
    }
    }
    field->setObjectName(*campo.nome ? QString::fromLatin1(campo.nome)
                                     : QLatin1String(prefixo(campo.tipo)) + QLatin1String(campo.coluna));
    field->setToolTip(QString::fromUtf8(campo.dica));
    if (width)
        field->setEditorWidth(width);
    if (*campo.coluna)
        field->bind(&dados, campo.coluna);
    field->setEditable(campo.digitado());
    if (QByteArray(campo.coluna).toUpper().startsWith("NU_DV_"))
        m_entradas.back().field->setHyphenGoesOn();
    // A number that a box calls for goes with its tick, finished or not.
    if ((campo.vale || campo.depende) && !m_entradas.empty()) {
        const Entrada &before = m_entradas.back();
        field->takenAwayBy = before.campo.tipo == Marca ? before.field->editor() : before.field->takenAwayBy;
    }
    m_entradas.push_back({campo, field, &dados, painel.existe, painel.vale, campo.digitado()});
    if (campo.oferta)
        connect(field, &Field::edited, this, [this, i = m_entradas.size() - 1] {
            m_entradas[i].escolhida = m_entradas[i].field->value();
        });
    const bool counted = !table.isEmpty() && EntraEmFormula(table, campo.coluna);
    if (counted)
        connect(field, &Field::edited, this, [&dados] { Executa([&] { calcula(dados); }); });
    connect(field, &Field::entered, this, [this, field] {
        m_digitado = true;
        Executa([&] {
            for (const auto &handler : m_reacoes.value(field))
                handler();
            aplica(Responde);
            // A row that is there for good is stored field by field.
            if (m_estado == Grade)
                armazena();
        });
    });
    if (campo.aoSair || campo.aoCompletar || counted)
        field->leaving = [this, field, &dados, first = campo.aoCompletar, check = campo.aoSair, counted] {
            return (!first || confere(*field, first)) && (!check || confere(*field, check))
                && (!counted || cabeNosTotais(*field, dados));
        };
    return field;
}

void FichaForm::aplica(Ocasiao ocasiao)
{
    for (const PainelDaLinha &panel : m_paineis)
        panel.painel->setVisible(panel.existe(panel.dados->rows()));
    // Again while answers change, as one may follow from another that stands behind it.
    bool changed = true;
    for (int i = 0; i < 3 && changed; ++i) {
        changed = false;
        for (Entrada &entry : m_entradas) {
            const Row &row = entry.dados->rows();
            changed |= ajusta(entry, row, ocasiao, !entry.painelExiste || entry.painelExiste(row),
                              !entry.painelVale || entry.painelVale(row));
        }
        if (changed && m_dados.rows().editing() != Recordset::NoEdit)
            calcula(m_dados);
    }
}

bool FichaForm::ajusta(Entrada &entrada, const Row &row, Ocasiao ocasiao, bool existe, bool vale)
{
    const Campo &campo = entrada.campo;
    Field &field = *entrada.field;
    const bool exists = existe && (!campo.existe || campo.existe(row));
    entrada.vale = exists && vale && (!campo.vale || campo.vale(row));
    if (campo.existe)
        field.setVisible(exists);
    field.setEditable(entrada.aberta && entrada.vale);
    const QVariant before = field.value();
    if (campo.ajusta && exists)
        campo.ajusta(field, row);
    if (campo.oferta && exists)
        oferece(entrada, row, ocasiao);

    QString question = entrada.vale ? u"+"_s : u"-"_s;
    if (campo.depende)
        question += campo.depende(row);
    // A number of another kind is another question.
    if (const auto *masked = campo.ajusta ? qobject_cast<const MaskField *>(&field) : nullptr)
        question += QString::number(digitos(masked->mask()));
    const bool asked = question != entrada.pergunta;
    const QString first = campo.inicial ? campo.inicial(row) : QString();
    if (auto *combo = qobject_cast<ComboField *>(&field); combo && !first.isEmpty() && SoZeros(first))
        combo->setEmptyCode(first);
    // What nobody has typed follows the other answers.
    const bool typed = before.toString() != std::exchange(entrada.primeira, first);
    if (ocasiao == Responde && asked) {
        if (typed)
            entrada.respostas.insert(entrada.pergunta, before);
        else
            entrada.respostas.remove(entrada.pergunta);
        field.setValue(entrada.vale ? entrada.respostas.value(question, first) : first);
        entrada.escolhida = field.value();
    } else if (campo.inicial && (ocasiao == Comeca || (ocasiao == Responde && !typed && before.toString() != first))) {
        field.setValue(first);
    }
    entrada.pergunta = question;
    return field.value() != before;
}

// What is only shown may be something that is not offered any more.
void FichaForm::oferece(Entrada &entrada, const Row &row, Ocasiao ocasiao)
{
    const Campo &campo = entrada.campo;
    const bool shown = (m_estado == Grade || !entrada.aberta) && *campo.fonte;
    if (ocasiao != Responde)
        entrada.escolhida.clear();      // in another row
    if (shown && entrada.todas)
        return;
    entrada.todas = shown;
    const QList<Opcao> options = shown ? opcoesDoCampo(campo) : campo.oferta(row);
    if (options.isEmpty() && !entrada.oferecidas && m_dados.rows().source().table.isEmpty())
        return;         // until what they follow from is answered, all stand
    QString codes;
    for (const Opcao &option : options)
        codes += option.codigo + u' ';
    auto &combo = dynamic_cast<ComboField &>(*entrada.field);
    const bool first = combo.count() == 0 && campo.largura == 0;
    if (std::exchange(entrada.oferecidas, codes) == codes)
        return;
    // A choice that a passing answer does not offer comes back.
    if (!entrada.escolhida.isValid())
        entrada.escolhida = ocasiao == Responde ? combo.value() : row.value(campo.coluna);
    carregaCombo(combo, options);
    if (first)
        combo.fitOptions(int(combo.label().size()) * 3 / 4);
    const QString chosen = entrada.escolhida.toString();
    if (combo.value() != chosen && std::ranges::any_of(options, [&](const Opcao &o) { return o.codigo == chosen; }))
        combo.setValue(chosen);
}

bool FichaForm::confere(Field &field, Critica critica)
{
    const Falha failure = field.isEmpty() ? Falha() : critica(field, *this);
    if (failure.codigo.isEmpty())
        return true;
    MostraMensagem(failure.codigo, failure.estilo, failure.valores);
    return (failure.estilo & 0x70) == MessageBox::Information;
}

bool FichaForm::calcula(DataControl &dados)
{
    return CalculaValores(dados.rows().source().table, dados.rows(), [&](const QByteArray &column, Money amount) {
        if (dados.rows().money(column) != amount)
            dados.setValue(column, amount);
    });
}

bool FichaForm::cabeNosTotais(Field &parcela, DataControl &dados)
{
    if (calcula(dados))
        return true;
    MostraMensagem(u"0005500"_s);
    parcela.giveUp();
    return false;
}

QList<Field *> FichaForm::campos() const
{
    QList<Field *> fields;
    for (const Entrada &entry : m_entradas)
        fields.append(entry.field);
    return fields;
}

const FichaForm::Entrada *FichaForm::acha(const QString &nomes) const
{
    for (const QString &name : nomes.split(u' ', Qt::SkipEmptyParts)) {
        for (const Entrada &entry : m_entradas)
            if (entry.field->objectName().compare(name, Qt::CaseInsensitive) == 0)
                return &entry;
        for (const Entrada &entry : m_entradas)
            if (entry.field->column().compare(name.toLatin1(), Qt::CaseInsensitive) == 0)
                return &entry;
    }
    return nullptr;
}

Field *FichaForm::digitavel(const QString &nomes) const
{
    for (const QString &name : nomes.split(u' '))
        if (const Entrada *entry = acha(name); entry && entry->field->isEditable())
            return entry->field;
    const Entrada *entry = acha(nomes);
    if (!entry)
        return nullptr;
    const QByteArray part = PrimeiraParcela(m_dados.rows().source().table, entry->field->column());
    return part.isEmpty() ? entry->field : &campo(QString::fromLatin1(part));
}

Field &FichaForm::campo(const QString &nome) const
{
    if (const Entrada *entry = acha(nome))
        return *entry->field;
    throw std::logic_error("no field " + nome.toStdString());
}

QWidget &FichaForm::painel(const QString &nome) const
{
    if (QWidget *found = findChild<QWidget *>(nome))
        return *found;
    throw std::logic_error("no panel " + nome.toStdString());
}

void FichaForm::foca(const QString &nome)
{
    if (QPushButton *button = findChild<QPushButton *>(nome)) {
        button->setFocus();
        return;
    }
    Field *field = &campo(nome);
    if (!field->isEditable()) {
        const auto from = std::ranges::find(m_entradas, digitavel(nome), &Entrada::field);
        const auto open = [](const Field *f) { return f->isEditable() && f->isVisible(); };
        const auto next = std::ranges::find_if(from, m_entradas.end(), open, &Entrada::field);
        if (next == m_entradas.end())
            return;
        field = next->field;
    }
    field->editor()->setFocus();
    field->selectAll();
}

bool FichaForm::desiste()
{
    if (Field *field = FocusGuard::focusedField())
        field->enter();
    return !m_digitado || MessageBox::show(u"Desistir do que foi digitado?"_s,
                                           MessageBox::QuestionYesNo | MessageBox::SecondDefault) == MessageBox::Yes;
}

bool FichaForm::guarda()
{
    if (!FocusGuard::commit())
        return false;
    armazena();
    return true;
}

void FichaForm::comeca()
{
    for (const Field *field : campos())
        if (field->isEditable() && field->isVisible())
            return foca(field->objectName());
}

void FichaForm::vaiPara(qint64 linha, const QString &campo)
{
    if (const int position = m_dados.rows().positionOf(linha); position >= 0)
        m_dados.moveTo(position);
    if (const Field *field = digitavel(campo); field && field->isEditable() && field->isVisible())
        return foca(field->objectName());
    const auto other = std::ranges::find_if(m_digitadoEm, [&](const OutraFicha &typed) {
        return !campo.isEmpty() && campo.startsWith(QLatin1String(typed.colunas));
    });
    // The window may not be active yet, but the next key would change its field.
    const auto hasFocus = [focus = window()->focusWidget()](const Field *field) { return field->isAncestorOf(focus); };
    if (other != m_digitadoEm.end())
        emit abreFicha(other->ficha);
    else if (std::ranges::any_of(m_entradas, hasFocus, &Entrada::field))
        setFocus();
}

bool FichaForm::focusNextPrevChild(bool next)
{
    if (qobject_cast<QDialog *>(window()))
        return QWidget::focusNextPrevChild(next);
    // Behind the last field Enter has left the focus beside them.
    QWidget *const from = focusWidget() && focusWidget()->focusPolicy() ? focusWidget() : this, *to = from;
    const auto reachable = [this](const QWidget *w) {
        return isAncestorOf(w) && w->isVisible() && w->isEnabled() && !w->focusProxy()
            && w->focusPolicy() & Qt::TabFocus;
    };
    do {
        to = !to ? nullptr : next ? to->nextInFocusChain() : to->previousInFocusChain();
    } while (to && to != from && !reachable(to));
    if (!to)
        return QWidget::focusNextPrevChild(next);
    if (Field *only = to == from ? FocusGuard::focusedField() : nullptr)
        only->selectAll();
    else
        to->setFocus(next ? Qt::TabFocusReason : Qt::BacktabFocusReason);
    return true;
}

void FichaForm::mudaEstado(Estado estado)
{
    m_estado = estado;
    m_digitado = false;
    for (Entrada &entry : m_entradas) {
        entry.respostas.clear();
        entry.escolhida.clear();
    }
    // The row that is begun or altered comes next; its choices are not those of the row that was shown.
    if (estado == Grade)
        aplica();
    emit navegacao(estado == Grade);
}

void FichaForm::abreGrupo(Grupo grupo, bool aberto)
{
    for (Entrada &entry : m_entradas)
        if (entry.campo.grupo == grupo) {
            entry.aberta = aberto;
            entry.field->setEditable(aberto && entry.vale);
        }
}

std::function<QString(const QVariant &)> FichaForm::celula(const Campo &campo)
{
    switch (campo.tipo) {
    case Mascara: return pelaMascara(QString::fromUtf8(campo.formato));
    case Data: return [](const QVariant &value) { return FormataData(value.toString()); };
    case Valor:
        if (*campo.formato == '0')
            return [](const QVariant &value) { return QString::number(value.toLongLong()); };
        return [](const QVariant &value) { return Money::fromDouble(value.toDouble()).toString(); };
    case Marca: return [](const QVariant &value) { return value.toInt() != 0 ? u"Sim"_s : u"Não"_s; };
    case Livre: case Correio: case Escolha: return {};
    case Combo: break;
    }
    if (*campo.formato)
        return pelaMascara(QString::fromUtf8(campo.formato));
    QHash<QString, QString> names;
    for (const Opcao &option : opcoesDoCampo(campo))
        names.insert(option.codigo, option.texto);
    return [names](const QVariant &value) {
        const QString code = value.toString();
        return names.value(code, code == u"00" ? QString() : code);     // nothing chosen
    };
}

void FichaForm::carregaCombo(ComboField &combo, const QList<Opcao> &opcoes)
{
    QList<ComboField::Option> options;
    for (const Opcao &opcao : opcoes)
        options.append({opcao.codigo, opcao.texto});
    combo.setOptions(options);
}

bool FichaForm::passa(Regras regras, const Row &row)
{
    const Regra *refused = RegraQueRecusa(regras, row);
    if (refused && *refused->campo.nome)
        foca(QString::fromLatin1(refused->campo.nome));
    return !refused;
}

void FichaForm::aoDigitar(const QString &campo, std::function<void()> handler)
{
    m_reacoes[&this->campo(campo)].push_back(std::move(handler));
}

QPushButton *FichaForm::botao(const char *nome, const QString &texto, std::function<void()> handler)
{
    auto *button = new QPushButton(texto, this);
    button->setObjectName(QString::fromLatin1(nome));
    connect(button, &QPushButton::clicked, this, [handler = std::move(handler)] { Executa(handler); });
    return button;
}

QWidget *FichaForm::barra(const char *nome, const QList<QPushButton *> &botoes)
{
    auto *bar = new QWidget(this);
    bar->setObjectName(QString::fromLatin1(nome));
    auto *row = new QHBoxLayout(bar);
    row->setContentsMargins(0, 0, 0, 0);
    for (QPushButton *button : botoes)
        row->addWidget(button);
    row->addStretch();
    m_conteudo->addWidget(bar);
    return bar;
}
