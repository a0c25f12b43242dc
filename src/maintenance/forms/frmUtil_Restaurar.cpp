/*
 * Lets the user choose a folder, shows the backups below it and hands the marked ones to
 * RestauraCopias. The grid reads a temporary table, while the backups themselves stay in m_copias;
 * the key of a table row is the place of its backup in that list, so both must be filled together.
 * lista() does this on opening and whenever the folder changes, and executa() turns the marked
 * keys back into backups.
 */
#include "frmUtil_Restaurar.h"

#include "frmUtil_Conf_Backup_Restaura.h"

#include "app/ListaDocumentos.h"
#include "framework/forms/EscolhePasta.h"
#include "framework/mensagens.h"
#include "maintenance/copia_seguranca.h"

namespace {

// The list shows rows of the database, so the files become rows of a table that lasts as long as the program.
ListaDocumentos *listaCopias()
{
    // The table outlives the window, so a second window in the same run finds it already there.
    gBancoDados.execute(u"CREATE TEMP TABLE IF NOT EXISTS COPIA_SEGURANCA (Id_Declaracao INTEGER PRIMARY KEY, "
                        "Nu_CPF_CNPJ TEXT, Da_Criacao_Declaracao TEXT, Nu_Sequencial TEXT, No_Nome_Empresarial TEXT, "
                        "In_Retificadora BOOLEAN, Co_Tipo_Documento TEXT, Co_Tipo_Credito TEXT, "
                        "In_IPI_Residual BOOLEAN, Co_Oriundo_Acao_Judicial TEXT)"_s);
    // Without this the rows of an earlier window would show until the folder has been read.
    gBancoDados.execute(u"DELETE FROM COPIA_SEGURANCA"_s);
    return new ListaDocumentos(nullptr, u"COPIA_SEGURANCA"_s, {});
}

} // namespace

frmUtil_Restaurar::frmUtil_Restaurar(QWidget *parent)
    : SelecionaDocumentos(u"Restaurar Cópia de Segurança"_s,
                          u"Indicar a unidade e a pasta de origem e selecionar os documentos a serem restaurados:"_s,
                          listaCopias(), parent),
      m_origem(new EscolhePasta(Lado::Origem, PastaInicialCopias(), this)),
      m_aviso(new QLabel(this))
{
    m_lista->setObjectName(u"grdGERABKP_RESTAURA"_s);
    m_aviso->setObjectName(u"lblAviso"_s);
    m_aviso->setTextFormat(Qt::PlainText);
    m_aviso->setWordWrap(true);
    m_conteudo->insertWidget(1, m_origem);
    m_conteudo->addWidget(m_aviso);
    connect(m_origem, &EscolhePasta::mudou, this, [this] { Executa([this] { lista(); }); });
    lista();
}

void frmUtil_Restaurar::lista()
{
    QList<CopiaRecusada> recusadas;
    m_copias = ListaCopiasSeguranca(m_origem->pasta(), recusadas);
    Transaction transaction;
    gBancoDados.execute(u"DELETE FROM COPIA_SEGURANCA"_s);
    // The key is i, counted from 0: the third backup gets 2, and executa() reads m_copias[2] for
    // it.
    for (int i = 0; i < m_copias.size(); ++i) {
        const TipoDeclaracao &d = m_copias[i].documento;
        gBancoDados.execute(u"INSERT INTO COPIA_SEGURANCA VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"_s,
                            {i, d.Nu_CPF_CNPJ.texto(), d.Da_Criacao_Declaracao.texto(), d.Nu_Sequencial.texto(),
                             d.No_Nome_Empresarial.texto(), d.In_Retificadora.texto(), d.Co_Tipo_Documento.texto(),
                             d.Co_Tipo_Credito.texto(), d.In_IPI_Residual.texto(),
                             d.Co_Oriundo_Acao_Judicial.texto()});
    }
    transaction.commit();
    m_lista->atualiza();
    // The keys now stand for other files, so a mark kept from the former folder would restore the
    // wrong one.
    m_lista->view()->clearSelection();
    mudaSelecao();

    QStringList avisos;
    constexpr int lugar = 4;
    // At most four files are named and the others counted: of 6 refused files, 4 get a line and a
    // fifth line says 2.
    for (const CopiaRecusada &recusada : recusadas.mid(0, lugar))
        avisos.append(u"%1: %2"_s.arg(QFileInfo(recusada.arquivo).fileName(), recusada.motivo));
    if (recusadas.size() > lugar)
        avisos.append(u"Outros arquivos que não podem ser restaurados: %1"_s.arg(recusadas.size() - lugar));
    if (m_copias.isEmpty() && recusadas.isEmpty())
        avisos.append(u"Não há cópias de segurança aqui. Escolha a pasta em que elas foram gravadas: nela há uma pasta "
                      "para cada contribuinte, com os 8 primeiros números do CNPJ ou CPF."_s);
    m_aviso->setText(avisos.join(u'\n'));
    m_aviso->setVisible(!avisos.isEmpty());
}

void frmUtil_Restaurar::executa(const QList<qint64> &marcados)
{
    QList<CopiaSeguranca> copias;
    for (const qint64 lugar : marcados)
        copias.append(m_copias[lugar]);
    frmUtil_Conf_Backup_Restaura copia(
        u"Restaurando cópia de segurança do documento"_s,
        [&](const Andamento &andamento) { return RestauraCopias(copias, andamento); }, this);
    // When the progress window ends as Rejected, this window closes as well.
    if (copia.exec() == Rejected)
        reject();
}
