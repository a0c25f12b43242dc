#pragma once
#include "framework/forms/Dialogo.h"

// Tells how a document reaches the authority, when the transmission program is not installed.
class frmKavTra : public Dialogo {
    Q_OBJECT
public:
    explicit frmKavTra(QWidget *parent);
};
