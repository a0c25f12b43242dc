#include "frmGerar_Decla.h"

#include "app/ListaDocumentos.h"

frmGerar_Decla::frmGerar_Decla(QWidget *parent)
    : SelecionaDocumentos(u"Gravar Documento para Entrega à VNC"_s, u"Selecionar os documentos a serem gravados:"_s,
                          new ListaDocumentos(nullptr), parent)
{
    m_lista->setObjectName(u"grdVNC"_s);
}

void frmGerar_Decla::executa(const QList<qint64> &marcados)
{
    frmConfirma_Gerar recording(marcados, this);
    recording.exec();
    m_pendencia = recording.pendencia();
    if (m_pendencia.documento)
        accept();
    m_lista->view()->clearSelection();
}

bool frmGerar_Decla::desmarca() const { return m_lista->selectedRows().size() >= 2; }
