/*
 * Builds the window that lists issues, with a search field, totals, a legend and buttons. Typed
 * text goes to the Model, which runs a new query, and the view then selects the first row and
 * tells the derived class through mudaCorrente(). The Model keeps no rows of its own but moves one
 * Recordset to whichever row is asked for. The View measures row heights only where they are
 * needed, and the keyboard stays in the search field, from which the keys for moving are passed on
 * to the list.
 */
#include "RelacaoPendencias.h"

#include "framework/consultas.h"
#include "framework/impressao.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "platform/data/Recordset.h"
#include "platform/forms/RowView.h"

// Written as 0xRRGGBB. The alpha byte is zero, which does no harm because QColor ignores it when
// built from a QRgb.
static constexpr QRgb ErrorColour = 0xB3261E, WarningColour = 0x8A5A00;

// Reads only the rows that are shown.
class RelacaoPendencias::Model : public QAbstractTableModel {
public:
    Model(const Lista &lista, QObject *parent) : QAbstractTableModel(parent), m_lista(lista) {}

    void search(const QString &text)
    {
        // The rows must be replaced between the begin and the end of the reset, or the view would
        // hold indexes into the former result.
        beginResetModel();
        // The column text and the typed text go through the same kind of key, so that they compare
        // alike. What is typed is bound as a parameter; only the list's own SQL is joined in.
        m_rows = Recordset({m_lista.tabela, u"instr(searchkey("_s + m_lista.procura + u"), ?)"_s, {searchKey(text)},
                            m_lista.ordem});
        endResetModel();
    }
    QString value(int row, QByteArrayView column)
    {
        return m_rows.move(row) ? m_rows.text(column) : QString();
    }

    // A table has no rows below a row, hence 0 for a valid parent.
    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : m_rows.count(); }
    int columnCount(const QModelIndex & = {}) const override { return int(m_lista.colunas.size()); }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override
    {
        return orientation == Qt::Horizontal && role == Qt::DisplayRole ? m_lista.colunas[section].titulo : QVariant();
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (!index.isValid())
            return {};
        // Each call must move the record set first, for the view asks for cells in any order and
        // value() moves it as well.
        m_rows.move(index.row());
        const Coluna &column = m_lista.colunas[index.column()];
        // The column of the kind is known by its title alone. If a list names it otherwise, it
        // loses its capitals, colour and bold type.
        const bool kind = column.titulo == u"Definição", error = TipoPendencia(m_rows) == u"Erro";
        switch (role) {
        case Qt::DisplayRole:
            return kind ? TipoPendencia(m_rows).toUpper() : column.texto(m_rows);
        case Qt::ToolTipRole:
            return m_rows.value("No_Mensagem");
        case Qt::TextAlignmentRole:
            // Columns of fixed width are centred; those that share the remaining width are set to
            // the left.
            return int(column.largura > 0 ? Qt::AlignCenter : Qt::AlignLeft | Qt::AlignVCenter);
        case Qt::ForegroundRole:
            return kind ? QColor(error ? ErrorColour : WarningColour) : QVariant();
        case Qt::FontRole:
            if (kind) {
                QFont bold;
                bold.setBold(true);
                return bold;
            }
        }
        return {};
    }

private:
    const Lista m_lista;
    // Mutable because data() is const and yet has to move to the row that it reads.
    mutable Recordset m_rows;
};

// Each row is as high as its texts. Only those in view are measured, for there may be very many.
class RelacaoPendencias::View : public RowView {
public:
    explicit View(QWidget *parent) : RowView(parent)
    {
        // Scrolling brings rows into view that have not been measured yet.
        connect(verticalScrollBar(), &QScrollBar::valueChanged, this, &View::fitRows);
    }

    // Measures from the target row upwards until a viewport is filled: at a height of 600 and rows
    // of 40, 15 rows.
    void scrollTo(const QModelIndex &index, ScrollHint hint) override
    {
        // Where the row comes to stand depends on those above it.
        for (int row = index.row(), room = viewport()->height(); row >= 0 && room > 0; --row)
            room -= fitRow(row);
        // The qualified call passes by the override below, which would also fit the rows at the
        // old position.
        QTableView::updateGeometries();         // how far it scrolls
        QTableView::scrollTo(index, hint);
    }

protected:
    void updateGeometries() override
    {
        QTableView::updateGeometries();
        fitRows();
    }

private:
    int fitRow(int row)
    {
        // The 10 pixels leave some room around the text. The height is read back since the header
        // may not grant exactly what was asked.
        setRowHeight(row, sizeHintForRow(row) + 10);
        return rowHeight(row);
    }
    void fitRows()
    {
        const int last = verticalHeader()->count() - 1;
        // In an empty list rowAt gives -1 and the loop does not start.
        for (int row = rowAt(0), room = viewport()->height(); row >= 0 && row <= last && room > 0; ++row)
            room -= fitRow(row);
    }
};

RelacaoPendencias::RelacaoPendencias(const QString &titulo, const Lista &lista, const ResultadoVerificacao &resultado,
                                     QWidget *parent)
    : QDialog(parent), m_cabecalho(new QHBoxLayout), m_model(new Model(lista, this)), m_view(new View(this)),
      m_search(new QLineEdit(this)), m_buttons(new QHBoxLayout)
{
    setWindowTitle(titulo);
    resize(QSize(1100, 700).boundedTo(screen()->availableSize() - QSize(20, 60)));

    auto *totals = new QHBoxLayout;
    const auto total = [&](const QString &name, const QString &text, int count, QRgb colour) {
        QLabel *label = rotulo(name, u"%1 - %2"_s.arg(text).arg(count));
        label->setStyleSheet(u"font-weight: bold; color: %1"_s.arg(QColor(colour).name()));
        totals->addWidget(label);
    };
    const bool verified = lista.origem == PendenciasVerificacao;
    total(u"PanErro"_s, verified ? u"Total de Erros"_s : u"Erros"_s, resultado.erros, ErrorColour);
    total(u"panAviso"_s, verified ? u"Total de Avisos"_s : u"Avisos"_s, resultado.avisos, WarningColour);
    auto *top = new QHBoxLayout;
    top->addLayout(m_cabecalho, 1);
    top->addLayout(totals);
    for (QHBoxLayout *layout : {m_cabecalho, totals, top})
        layout->setSpacing(16);

    m_search->setObjectName(u"txtProcura"_s);
    m_search->setPlaceholderText(lista.dica);
    m_search->setClearButtonEnabled(true);
    m_search->installEventFilter(this);
    auto *searchLabel = new QLabel(u"P&rocurar:"_s, this);
    searchLabel->setBuddy(m_search);
    auto *search = new QHBoxLayout;
    search->addWidget(searchLabel);
    search->addWidget(m_search);

    m_view->setObjectName(u"TDBGrid1"_s);
    m_view->setModel(m_model);
    m_view->setFocusPolicy(Qt::NoFocus);
    m_view->setWordWrap(true);
    // All columns stretch at first; those with a width of their own are then fixed, and the others
    // share what is left.
    m_view->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    for (int i = 0; i < int(lista.colunas.size()); ++i)
        if (const int width = lista.colunas[i].largura; width > 0) {
            m_view->horizontalHeader()->setSectionResizeMode(i, QHeaderView::Fixed);
            m_view->setColumnWidth(i, width);
        }

    QLabel *legend = rotulo(u"Label2"_s, lista.legenda);
    legend->setWordWrap(true);
    m_buttons->addStretch();
    botao(u"ComFechar"_s, u"&Fechar"_s, [this] { reject(); });
    // Captured by value, because the click comes after the constructor and its arguments are gone.
    botao(u"CmdImprimir"_s, u"&Imprimir"_s, [verified, resultado, origem = lista.origem] {
        Imprime(verified ? u"Impressão de Pendências"_s : u"Impressão"_s,
                {{u"Pendências - "_s + NomeDocumento(gDeclaracao.Id_Declaracao),
                  [&](Printer &printer) { Imprime_Relatorio_Pendencias(printer, resultado, origem); }}});
    });

    auto *layout = new QVBoxLayout(this);
    layout->addLayout(top);
    layout->addLayout(search);
    layout->addWidget(m_view, 1);
    layout->addWidget(legend);
    layout->addLayout(m_buttons);

    connect(m_search, &QLineEdit::textChanged, this, [this](const QString &text) {
        Executa([&] { m_model->search(text); });
        m_view->selectRow(0);
        mudaCorrente();         // also when nothing is found
    });
    // Must follow setModel, which gives the view a new selection model; a connection made earlier
    // would hang on the old one.
    connect(m_view->selectionModel(), &QItemSelectionModel::currentRowChanged, this, [this] { mudaCorrente(); });
    connect(m_view, &QTableView::doubleClicked, this, [this] { ativa(); });
    // The first load goes through the same search, with nothing typed. While this constructor
    // runs, mudaCorrente() reaches only the empty version of this class, so a derived class has to
    // set its own first state.
    m_model->search({});
    m_view->selectRow(0);
    m_search->setFocus();
}

QLabel *RelacaoPendencias::rotulo(const QString &nome, const QString &texto)
{
    auto *label = new QLabel(texto, this);
    label->setObjectName(nome);
    // Keeps characters such as "<" in a text from being read as markup.
    label->setTextFormat(Qt::PlainText);
    return label;
}

QPushButton *RelacaoPendencias::botao(const QString &nome, const QString &texto, std::function<void()> handler)
{
    auto *button = new QPushButton(texto, this);
    button->setObjectName(nome);
    // Push buttons in a dialog are automatic defaults otherwise, and Enter in the search field
    // would press one.
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, [handler = std::move(handler)] { Executa(handler); });
    // Position 0 holds the stretch, so each new button comes right after it: first Fechar, then
    // Imprimir to its left, then those of a derived class further left.
    m_buttons->insertWidget(1, button);
    return button;
}

QString RelacaoPendencias::corrente(QByteArrayView coluna) const
{
    return m_model->value(m_view->currentIndex().row(), coluna);
}

// The search keeps the focus while the arrows move through the list.
bool RelacaoPendencias::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        // Home and End go to the list only while nothing is typed; with text they move the cursor
        // within it.
        if (key == Qt::Key_Up || key == Qt::Key_Down || key == Qt::Key_PageUp || key == Qt::Key_PageDown
            || ((key == Qt::Key_Home || key == Qt::Key_End) && m_search->text().isEmpty())) {
            // The view receives the event directly, since it takes no focus. Returning true keeps
            // the search field from handling the same key.
            QCoreApplication::sendEvent(m_view, event);
            return true;
        }
    }
    return QDialog::eventFilter(watched, event);
}
