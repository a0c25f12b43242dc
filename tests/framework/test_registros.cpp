#include "support/Banco.h"

#include "framework/consultas.h"

class TestRegistros : public QObject {
    Q_OBJECT
    Banco m_banco;
private slots:
    void document()
    {
        NovoDocumento(Valores("In_PJ_Liquidacao_Voluntaria=1"), Valores("In_ProcAdm_Anterior=1"));
        QCOMPARE(gDeclaracao.In_PJ_Liquidacao_Voluntaria.texto(), u"1"_s);
        QCOMPARE(gDeclaracao.In_Retificadora.texto(), u"0"_s);
        QCOMPARE(gCredito.In_ProcAdm_Anterior.texto(), u"1"_s);
        QCOMPARE(gCredito.Pagamento.Da_Arrecadacao.texto(), u"15032019"_s);
        QCOMPARE(gCredito.Pagamento.Co_Grupo_Tributo.texto(), u"IRPJ"_s);
        QCOMPARE(gCredito.Reembolso.In_Ano_Competencia.texto(), QString());
    }
};

QTEST_MAIN(TestRegistros)
#include "test_registros.moc"
