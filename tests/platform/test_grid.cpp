#include "platform/forms/Grid.h"
#include "support/Banco.h"

#include <QTableView>

static int cellsRead;
static QString cnpj(const QVariant &value)
{
    ++cellsRead;
    return value.toString().insert(8, u'/').insert(5, u'.').insert(2, u'.');
}

static QString name(const QVariant &code)
{
    return code.toString() == u"1708" ? u"Serviços"_s : u"Renda fixa"_s;
}

class TestGrid : public QObject {
    Q_OBJECT
    Banco m_banco;
    DataControl m_data;
    Grid m_grid;
private slots:
    void initTestCase()
    {
        const qint64 id = NovoDocumento();
        gBancoDados.execute(u"WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000) "
                            "INSERT INTO SALDO_NEGATIVO_IRRF "
                            "(Id_Declaracao, N, Nu_CNPJ_FontePagadora, Va_Imposto, Co_Receita) "
                            "SELECT ?, i, printf('%08d000100', i), i * 1.5, iif(i > 90000, '1708', '3426') FROM n"_s,
                            {id});
        m_data.setSource({u"SALDO_NEGATIVO_IRRF"_s, u"Id_Declaracao = ?"_s, {id}, u"N"_s});
        m_grid.setColumns({{"N", u"Ordem"_s, nullptr, true}, {"Nu_CNPJ_FontePagadora", u"CNPJ"_s, cnpj},
                           {"Va_Imposto", u"Valor"_s, nullptr, true}, {"Co_Receita", u"Receita"_s, name}});
        m_grid.setData(&m_data);
        m_grid.resize(600, 400);
        m_grid.show();
        m_grid.setFocus();
        QVERIFY(QTest::qWaitForWindowActive(&m_grid));
    }
    void readsOnlyWhatIsShown()
    {
        m_grid.grab();
        QTest::keyClick(m_grid.view(), Qt::Key_End);
        m_grid.grab();
        QVERIFY2(cellsRead > 0 && cellsRead < 500, qPrintable(QString::number(cellsRead)));
        QCOMPARE(m_data.rows().position(), 99999);
    }
    void followsTheCurrentRow()
    {
        m_data.moveTo(50);
        QCOMPARE(m_grid.view()->currentIndex().row(), 50);
        QTest::keyClick(m_grid.view(), Qt::Key_Down);
        QCOMPARE(m_data.value("N").toInt(), 52);
        m_data.remove();
        QCOMPARE(m_grid.view()->currentIndex().row(), 51);
        QCOMPARE(m_grid.cellText(51, 0), u"53"_s);
    }
    void searchByTyping_data()
    {
        QTest::addColumn<int>("column");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<int>("found");
        QTest::newRow("formatted text") << 1 << u"00.07"_s << 70000;
        QTest::newRow("amount") << 2 << u"1.500,0"_s << 1000;
        QTest::newRow("name of a code") << 3 << u"servic"_s << 90001;
        QTest::newRow("what fits nothing") << 1 << u"0x0070"_s << 6;
    }
    void searchByTyping()
    {
        QFETCH(int, column);
        QFETCH(QString, typed);
        m_data.refresh();
        m_grid.view()->setCurrentIndex(m_grid.view()->model()->index(5, column));
        QTest::keyClicks(m_grid.view(), typed);
        QTEST(m_data.value("N").toInt(), "found");
    }
    // What the buttons of a list would alter or delete is always marked.
    void clickBesideTheRows()
    {
        DataControl few;
        few.setSource({u"SALDO_NEGATIVO_IRRF"_s, u"N < 3"_s, {}, {}});
        Grid grid;
        grid.setColumns({{"N", u"Ordem"_s}});
        grid.setData(&few);
        grid.show();
        const QTableView *view = grid.view();
        QTest::mouseClick(view->viewport(), Qt::LeftButton, {}, view->viewport()->rect().bottomRight());
        QCOMPARE(grid.selectedRows(), QList<int>{0});
        QTest::mouseClick(view->viewport(), Qt::LeftButton, Qt::ControlModifier,
                          view->visualRect(view->currentIndex()).center());
        QCOMPARE(grid.selectedRows(), QList<int>{0});
    }
    void emptyList()
    {
        DataControl none;
        none.setSource({u"SALDO_NEGATIVO_IRRF"_s, u"N < 0"_s, {}, {}});
        Grid grid;
        grid.setColumns({{"N", u"Ordem"_s}});
        grid.setData(&none);
        for (Qt::Key key : {Qt::Key_C, Qt::Key_A, Qt::Key_End})
            QTest::keyClick(grid.view(), key, Qt::ControlModifier);
        QTest::keyClicks(grid.view(), u"1"_s);
        QCOMPARE(none.rows().position(), -1);
    }
    void marksInTheirOrder()
    {
        m_grid.setMultiSelection(true);
        m_data.refresh();
        QTableView *view = m_grid.view();
        const auto click = [&](int row, Qt::KeyboardModifiers modifiers) {
            QTest::mouseClick(view->viewport(), Qt::LeftButton, modifiers,
                              view->visualRect(view->model()->index(row, 0)).center());
        };
        click(6, {});
        click(2, Qt::ControlModifier);
        click(4, Qt::ControlModifier);
        click(2, Qt::ControlModifier);
        click(1, Qt::ControlModifier);
        QCOMPARE(m_grid.selectedRows(), (QList<int>{6, 4, 1}));
    }
    void footerStaysBelowItsColumn()
    {
        QTableView *view = m_grid.view();
        const auto isBelow = [&] {
            const QImage picture = m_grid.grab().toImage();
            int to = 0;         // where the footer ends; "TOTAL" stands before it
            for (int x = 0; x < picture.width(); ++x)
                for (int y = view->geometry().bottom() + 5; y < view->geometry().bottom() + 18; ++y)
                    if (picture.pixelColor(x, y).lightness() < 100)
                        to = x;
            const int left = view->columnViewportPosition(1) + view->viewport()->mapTo(&m_grid, QPoint()).x();
            return to > left && to <= left + view->columnWidth(1);
        };
        m_grid.setFooter(1, u"3"_s);
        QVERIFY(isBelow());
        view->setColumnWidth(0, 200);
        QVERIFY(isBelow());
        view->setColumnWidth(2, 900);
        view->horizontalScrollBar()->setValue(150);
        QVERIFY(isBelow());
    }
    void amountStaysInANarrowWindow()
    {
        const auto longName = [](const QVariant &) { return u"Comércio e Transportes São José dos Campos Ltda"_s; };
        Grid grid;
        grid.setColumns({{"N", u"Ordem"_s, nullptr, true}, {"Nu_CNPJ_FontePagadora", u"CNPJ"_s, cnpj, false, true},
                         {"Co_Receita", u"Nome da Fonte Pagadora"_s, longName}, {"Co_Receita", u"Receita"_s, name},
                         {"Va_Imposto", u"Valor do Imposto Retido na Fonte"_s, nullptr, true}});
        grid.setData(&m_data);
        grid.setFooter(4, u"7.500.075.000,00"_s);
        grid.show();
        const auto cut = [&](int column) {
            return grid.fontMetrics().horizontalAdvance(grid.cellText(0, column)) > grid.view()->columnWidth(column);
        };
        for (int width : {900, 560}) {
            grid.resize(width, 300);
            QApplication::processEvents();
            const QTableView *view = grid.view();
            const int right = view->columnViewportPosition(4) + view->columnWidth(4);
            QVERIFY(right <= view->viewport()->width());
            QVERIFY(view->columnWidth(4) > grid.fontMetrics().horizontalAdvance(grid.footer(4)));
            QCOMPARE(cut(2), width < 900);
            QVERIFY(!cut(1));
        }
    }
    // The list of documents searches by a name that new documents lack.
    void emptyColumnThatIsCurrentStays()
    {
        Grid grid;
        grid.setColumns({{"No_Receita", u"Nome"_s}, {"No_Receita", u"Retenção"_s},
                         {"Nu_CNPJ_FontePagadora", u"CNPJ"_s}});
        m_data.moveTo(0);
        grid.setData(&m_data);
        grid.view()->setCurrentIndex(grid.view()->model()->index(0, 1));
        grid.resize(150, 300);
        grid.show();
        QTRY_VERIFY(grid.view()->isColumnHidden(0));
        QTest::keyClick(grid.view(), Qt::Key_Down);
        QCOMPARE(m_data.rows().position(), 1);
        gBancoDados.execute(u"UPDATE SALDO_NEGATIVO_IRRF SET No_Receita = 'Juros' WHERE N = 1"_s);
        m_data.reread();
        QVERIFY(!grid.view()->isColumnHidden(0));
    }
    void enterActivates()
    {
        QSignalSpy activated(&m_grid, &Grid::activated);
        m_data.moveTo(3);
        QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QCoreApplication::sendEvent(m_grid.view(), &enter);
        QVERIFY(enter.isAccepted());        // else the default button of a dialog would be pressed as well
        QCOMPARE(activated, (QList<QVariantList>{{3}}));
    }
};

QTEST_MAIN(TestGrid)
#include "test_grid.moc"
