#include "frmUtil_Backup.h"

#include "frmUtil_Conf_Backup_Restaura.h"

#include "app/ListaDocumentos.h"
#include "framework/forms/EscolhePasta.h"
#include "framework/mensagens.h"
#include "maintenance/copia_seguranca.h"
#include "platform/system/Drives.h"

frmUtil_Backup::frmUtil_Backup(QWidget *parent)
    : SelecionaDocumentos(u"Gravar Cópia de Segurança"_s,
                          u"Indicar a unidade e a pasta de destino e selecionar os documentos a serem copiados:"_s,
                          new ListaDocumentos(nullptr), parent),
      m_destino(new EscolhePasta(Lado::Destino, PastaInicialCopias(), this))
{
    m_lista->setObjectName(u"grdGERABKP_RESTAURA"_s);
    m_conteudo->insertWidget(1, m_destino);
}

void frmUtil_Backup::executa(const QList<qint64> &marcados)
{
    const QString destino = m_destino->pasta();
    if (IsOpticalDisc(destino)) {
        MostraMensagem(u"0801013"_s);
        return;
    }
    frmUtil_Conf_Backup_Restaura copia(
        u"Gravando cópia de segurança do documento"_s,
        [&](const Andamento &andamento) { return GravaCopias(marcados, destino, andamento); }, this);
    if (copia.exec() == Rejected)
        reject();
}
