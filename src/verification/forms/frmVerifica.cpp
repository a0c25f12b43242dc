#include "frmVerifica.h"

#include "framework/impressao.h"
#include "framework/mensagens.h"
#include "framework/registros.h"
#include "framework/texto.h"
#include "platform/data/Recordset.h"
#include "verification/relatorio_pendencias.h"

static constexpr QRgb ErrorColour = 0xB3261E, WarningColour = 0x8A5A00;

// Reads only the rows that are shown.
class frmVerifica::Model : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;

    void search(const QString &text)
    {
        beginResetModel();
        m_rows = Recordset({u"ERRO_PENDENCIA"_s,
            u"(No_Pasta || ' ' || No_Ficha || ' ' || No_Pa || ' ' || Co_Grupo_Tributo || ' ' || Co_Receita || ' ' || "
            "nu_cnpj || ' ' || Nu_Mensagem || ' ' || No_Mensagem) LIKE '%' || ? || '%'"_s,
            {text}, u"Nu_Ficha, Co_Receita, In_Seq"_s});
        endResetModel();
    }
    QString ficha(int row)
    {
        return m_rows.move(row) ? m_rows.text("Nu_Ficha") : QString();
    }

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : m_rows.count(); }
    int columnCount(const QModelIndex & = {}) const override { return 3; }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override
    {
        static const QString titles[] = {u"Identificação"_s, u"Definição"_s, u"Descrição"_s};
        return orientation == Qt::Horizontal && role == Qt::DisplayRole ? titles[section] : QVariant();
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (!index.isValid())
            return {};
        m_rows.move(index.row());
        const bool error = TipoPendencia(m_rows) == u"Erro";
        switch (role) {
        case Qt::DisplayRole:
            return index.column() == 0
                ? lines({u"Msg: "_s + m_rows.text("Nu_Mensagem"), FichaPendencia(m_rows), LocalPendencia(m_rows)})
                : index.column() == 1 ? TipoPendencia(m_rows).toUpper()
                                      : lines({ComplementoPendencia(m_rows), m_rows.text("No_Mensagem")});
        case Qt::ToolTipRole:
            return m_rows.value("No_Mensagem");
        case Qt::TextAlignmentRole:
            return int(index.column() == 1 ? Qt::AlignCenter : Qt::AlignLeft | Qt::AlignVCenter);
        case Qt::ForegroundRole:
            return index.column() == 1 ? QColor(error ? ErrorColour : WarningColour) : QVariant();
        case Qt::FontRole:
            if (index.column() == 1) {
                QFont bold;
                bold.setBold(true);
                return bold;
            }
        }
        return {};
    }

private:
    static QString lines(QStringList lines)
    {
        lines.removeAll(QString());
        return lines.join(u'\n');
    }
    mutable Recordset m_rows;
};

// Each row is as high as its texts. Only those in view are measured, for there may be very many.
class frmVerifica::View : public QTableView {
public:
    explicit View(QWidget *parent) : QTableView(parent)
    {
        connect(verticalScrollBar(), &QScrollBar::valueChanged, this, &View::fitRows);
    }

    void scrollTo(const QModelIndex &index, ScrollHint hint) override
    {
        // Where the row comes to stand depends on those above it.
        for (int row = index.row(), room = viewport()->height(); row >= 0 && room > 0; --row)
            room -= fitRow(row);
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
        setRowHeight(row, sizeHintForRow(row) + 10);
        return rowHeight(row);
    }
    void fitRows()
    {
        const int last = verticalHeader()->count() - 1;
        for (int row = rowAt(0), room = viewport()->height(); row >= 0 && row <= last && room > 0; ++row)
            room -= fitRow(row);
    }
};

frmVerifica::frmVerifica(const ResultadoVerificacao &resultado, QWidget *parent) : QDialog(parent)
{
    setObjectName(u"frmVerifica"_s);
    setWindowTitle(u"Relação de Pendências"_s);
    resize(QSize(1100, 700).boundedTo(screen()->availableSize() - QSize(20, 60)));

    const auto label = [this](const QString &name, const QString &text) {
        auto *label = new QLabel(text, this);
        label->setObjectName(name);
        return label;
    };
    const TipoDeclaracao &d = gDeclaracao;
    auto *document = new QHBoxLayout;
    document->addWidget(label(u"PanCgcPend"_s, FormataCpfCnpj(d.Nu_CPF_CNPJ)));
    document->addWidget(label(u"Pandatapend"_s, d.retificadora() ? u"Retificadora"_s : u"Original"_s));
    document->addWidget(new QLabel(u"Verificação:"_s, this));
    document->addWidget(label(u"PanTofgPend"_s, FormataData(d.Da_Verificacao_Declaracao)));
    document->addStretch();
    const auto total = [&](const QString &name, const QString &text, int count, QRgb colour) {
        QLabel *total = label(name, u"%1 - %2"_s.arg(text).arg(count));
        total->setStyleSheet(u"font-weight: bold; color: %1"_s.arg(QColor(colour).name()));
        document->addWidget(total);
    };
    total(u"PanErro"_s, u"Total de Erros"_s, resultado.erros, ErrorColour);
    total(u"panAviso"_s, u"Total de Avisos"_s, resultado.avisos, WarningColour);
    document->setSpacing(16);

    m_search = new QLineEdit(this);
    m_search->setObjectName(u"txtProcura"_s);
    m_search->setPlaceholderText(u"Digite parte da ficha, do local ou da mensagem"_s);
    m_search->setClearButtonEnabled(true);
    m_search->installEventFilter(this);
    auto *searchLabel = new QLabel(u"P&rocurar:"_s, this);
    searchLabel->setBuddy(m_search);
    auto *search = new QHBoxLayout;
    search->addWidget(searchLabel);
    search->addWidget(m_search);

    m_model = new Model(this);
    m_view = new View(this);
    m_view->setObjectName(u"TDBGrid1"_s);
    m_view->setModel(m_model);
    m_view->setSelectionBehavior(QAbstractItemView::SelectRows);
    m_view->setSelectionMode(QAbstractItemView::SingleSelection);
    m_view->setFocusPolicy(Qt::NoFocus);
    m_view->setWordWrap(true);
    m_view->setAlternatingRowColors(true);
    m_view->setShowGrid(false);
    m_view->verticalHeader()->hide();
    m_view->horizontalHeader()->setHighlightSections(false);
    m_view->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    m_view->horizontalHeader()->setSectionResizeMode(1, QHeaderView::Fixed);
    m_view->setColumnWidth(1, 90);

    auto *legend = label(u"Label1"_s,
        u"ERRO  -  IMPEDE a gravação do documento.\n"
        "AVISO  -  NÃO IMPEDE a gravação do documento. Além disso, não contempla todas as possibilidades de\n"
        "verificação e pode, inclusive, não se aplicar à situação do contribuinte."_s);
    legend->setWordWrap(true);

    auto *buttons = new QHBoxLayout;
    buttons->addStretch();
    const auto button = [&](const QString &name, const QString &text, auto handler) {
        auto *button = new QPushButton(text, this);
        button->setObjectName(name);
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, handler);
        buttons->addWidget(button);
        return button;
    };
    m_open = button(u"cmdAbreFicha"_s, u"&Abrir Ficha"_s, &frmVerifica::openFicha);
    m_open->setDefault(true);
    button(u"CmdImprimir"_s, u"&Imprimir"_s, [resultado] {
        Executa([&] {
            Imprime(u"Impressão de Pendências"_s,
                [&](Printer &printer) { Imprime_Relatorio_Pendencias(printer, resultado); });
        });
    });
    button(u"ComFechar"_s, u"&Fechar"_s, &QDialog::reject);

    auto *layout = new QVBoxLayout(this);
    layout->addLayout(document);
    layout->addLayout(search);
    layout->addWidget(m_view, 1);
    layout->addWidget(legend);
    layout->addLayout(buttons);

    connect(m_search, &QLineEdit::textChanged, this, [this](const QString &text) {
        Executa([&] { m_model->search(text); });
        m_view->selectRow(0);
    });
    connect(m_view->selectionModel(), &QItemSelectionModel::currentRowChanged, this, &frmVerifica::showCurrent);
    connect(m_view, &QTableView::doubleClicked, this, &frmVerifica::openFicha);
    m_model->search({});
    m_view->selectRow(0);
    m_search->setFocus();
}

void frmVerifica::showCurrent()
{
    m_open->setEnabled(!m_model->ficha(m_view->currentIndex().row()).isEmpty());
}

void frmVerifica::openFicha()
{
    if (!m_open->isEnabled())
        return;
    m_ficha = m_model->ficha(m_view->currentIndex().row());
    accept();
}

// The search keeps the focus while the arrows move through the list.
bool frmVerifica::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Up || key == Qt::Key_Down || key == Qt::Key_PageUp || key == Qt::Key_PageDown) {
            QCoreApplication::sendEvent(m_view, event);
            return true;
        }
    }
    return QDialog::eventFilter(watched, event);
}

QString VerificaDocumentoAberto(QWidget *janela)
{
    QProgressDialog progress(u"Verificando pendências do documento"_s, QString(), 0, 100, janela);
    progress.setObjectName(u"frmEscala"_s);
    progress.setWindowTitle(u"Verificar Pendências"_s);
    progress.setWindowModality(Qt::ApplicationModal);
    progress.setMinimumDuration(0);
    progress.setMinimumWidth(380);
    progress.show();
    const ResultadoVerificacao result = VerificaPendencias([&](int percent) { progress.setValue(percent); });
    progress.close();
    if (result.erros + result.avisos == 0) {
        MostraMensagem(u"0801150"_s, MessageBox::Information);
        return {};
    }
    frmVerifica list(result, janela);
    return list.exec() == QDialog::Accepted ? list.ficha() : QString();
}
