#pragma once
#include "entry/ListaAberta.h"

// Files of fixed layout are read into the fichas by data: how a line is read, what it must tell of the document and
// which values a field may take stands in DIC_FICHAS_IMPORTACAO and DIC_LINHAS_IMPORTACAO. A line then becomes a row
// with its derived columns and sums, and must pass the rules of the list, as a typed one does. A rule may name a code
// for the import beside the others: "0290040|9029040". What a form fills by itself, such as the text beside a chosen
// code, imported rows get from a ColunaDerivada only.
//
// So a list needs nothing more to be imported. Some fichas have something of their own to say:
struct Importacao {
    const char *fichas;                         // "130 131 139": those that share the rest
    // Columns by which a line finds the row that it belongs to, or fields of its key: they are equal in both. Rules
    // find that row's key in Id_Sequencia_Pai, 0 when there is none.
    const char *ligacao = "";
    // Rules for imported rows alone, tried when those of the list have found nothing
    std::vector<Regras> regras = {};
    // Column of the open part in which a line may differ; it is then stored in a part of its own, and takes the place
    // of what stands there.
    const char *outraParte = "";
    // Of a ficha with several parts, one of which is open: what a line must hold even when it is of another part. Such
    // lines are counted and left out.
    Regras documento = {};
};

struct ResultadoImportacao {
    enum Fim { Concluida, ArquivoRecusado, Cancelada } fim = ArquivoRecusado;
    int gravadas = 0, recusadas = 0;            // lines of the ficha
    int repetidas = 0;                          // lines of rows that the ficha had before
    int outraParte = 0, outraFicha = 0;         // lines that were left out
    int naoLidas = 0;                           // after the ficha was full
    int erros = 0, avisos = 0;                  // in ERRO_IMPORTA
    QString pai = {};                           // ficha whose rows got the lines, though one of them is open
};
// What became of the lines, when the open list does not show it.
QString ResumoImportacao(const ResultadoImportacao &resultado);

// Told the number of the line and of all; false ends the import and leaves the ficha as it was.
using ProgressoImportacao = std::function<bool(int linha, int linhas)>;

// Reads a file into the open ficha. The file is looked through before the user is asked about the rows that the ficha
// has. Old rows go and new ones come in one transaction; when no line can be stored, the old ones stay. What is wrong
// with a line goes to ERRO_IMPORTA, what is wrong with the file to the user.
ResultadoImportacao LerDisquete(const ListaAberta &lista, const QString &arquivo,
                                const ProgressoImportacao &progresso);
