#pragma once
#include "import/importacao.h"
#include "verification/forms/RelacaoPendencias.h"

// Tells why lines of a file were not imported. Closing it empties ERRO_IMPORTA.
class FrmErroImportacao : public RelacaoPendencias {
    Q_OBJECT
public:
    explicit FrmErroImportacao(const ResultadoImportacao &resultado, QWidget *parent = nullptr);

    void done(int resultado) override;
};
