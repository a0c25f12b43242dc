#pragma once
#include "entry/GradeDetalhe.h"

// The fichas that say who the taxpayer is and who acts for him.

// Initial data (001): what the new-document dialog fixed, to read, and what belongs to this document.
class frmDadIniciais : public FichaForm {
public:
    explicit frmDadIniciais(QWidget *parent = nullptr);
    bool guarda() override;

private:
    void montaContribuinte();
    void montaDocumento();
    void montaAlegacao();
    void montaConta();
};

// Beneficiaries with their accounts and shares, of a company (002A) or a person (002B).
class ListaBeneficiarios : public GradeDetalhe {
public:
    explicit ListaBeneficiarios(QWidget *parent = nullptr);

protected:
    bool aceita() override;
};

// Representative and person responsible for the data, of a company (003A).
class frmDadResponsavelPJ : public FichaForm {
public:
    explicit frmDadResponsavelPJ(QWidget *parent = nullptr);
};

// Who represents a person that died, is incapable or has left the country (003B).
class frmDadRepresentantePF : public FichaForm {
public:
    explicit frmDadRepresentantePF(QWidget *parent = nullptr);
};

// Successions of companies (125).
class frmDadEventosEspeciais : public GradeDetalhe {
public:
    explicit frmDadEventosEspeciais(QWidget *parent = nullptr);
};
