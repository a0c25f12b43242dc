#pragma once
class Printer;
class ReciboEntrega;

// Prints the page of a delivery receipt.
void Impressao_Recibo(Printer &printer, const ReciboEntrega &recibo);
