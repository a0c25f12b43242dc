// manutencao grava|restaura|exclui|atualiza DATABASE FILE
//
// Backs the first document of a database up into a file, puts it back from there, deletes it, or updates the tables
// from a file, and tells how long that took. For measuring, and for killing it on the way.

#include "support/Banco.h"

#include "app/programa.h"
#include "maintenance/atualizacao_tabelas.h"
#include "maintenance/copia_seguranca.h"
#include "maintenance/restauracao.h"

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    if (argc != 4)
        qFatal("manutencao grava|restaura|exclui|atualiza DATABASE FILE");
    const QByteArray operacao = argv[1];
    const QString banco = QString::fromLocal8Bit(argv[2]), arquivo = QString::fromLocal8Bit(argv[3]);
    gCaminho = QFileInfo(banco).absolutePath();
    gBancoDados.open(banco);
    const qint64 id = gBancoDados.value(u"SELECT min(Id_Declaracao) FROM DECLARACAO"_s).toLongLong();
    QElapsedTimer timer;
    timer.start();
    if (operacao == "grava")
        Grava_Copia_Seguranca(id, arquivo);
    else if (operacao == "restaura")
        Restaura_Copia_Seguranca(arquivo, id);
    else if (operacao == "exclui")
        gBancoDados.execute(u"DELETE FROM DECLARACAO WHERE Id_Declaracao = ?"_s, {id});
    else
        qInfo("%s", qPrintable(LerBancos(arquivo)));
    const qint64 feito = timer.elapsed();
    gBancoDados.close();
    qInfo("%s: %lld ms, %lld ms with the end of the database", operacao.constData(), feito, timer.elapsed());
}
