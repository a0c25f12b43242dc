#pragma once

// Checks every debit of the open document.
void Verifica_Debitos();
