#pragma once
#include <QString>

// Check digits and forms of the numbers that taxpayers and documents bear. Blanks around a number do not count.
// Those named Valida accept the number when true; those named Invalido refuse it when true.

bool ValidaCPF(const QString &numero);
bool ValidaCNPJ(const QString &numero);
bool ValidaCPF_CNPJ(const QString &numero);             // by length
bool ValidaCEI(const QString &numero);                  // an empty number is accepted, here and in the next two
bool ValidaNIT(const QString &numero);
bool ValidaNumeroBeneficio(const QString &numero);
// Message code for a NIT or CEI whose first ten digits are one digit repeated, else nothing. contexto "NOVA" is the
// new-document dialog; tipo is "PP", "MC" or "DC".
QString Mensagem_NIT_Repetido(const QString &numero, const QString &contexto, const QString &tipo);

// Number of an administrative process: 15 or 17 digits (only 17 in the second), empty is accepted.
bool NumeroProcessoInvalido(const QString &numero);
bool ProcessoAdministrativoInvalido(const QString &numero);
enum ProcessoJudicial { ProcessoValido = 0, DigitosErrados = 1, ProcessoIncompleto = 2, SegmentoRecusado = 3 };
ProcessoJudicial ConfereProcessoJudicial(const QString &numero);

// The 24 digits of an earlier document: receipt 10, date DDMMYY, taxpayer type, kind, credit code, check digits.
inline QString DataNumeroDocumento(const QString &numero) { return numero.mid(10, 4) + u"20"_s + numero.mid(14, 2); }
// 1 to 4 a document of type "01" to "04", 5 to 8 one that rectifies it; 8 also a cancellation
inline int EspecieNumeroDocumento(const QString &numero) { return numero.mid(17, 1).toInt(); }
enum DonoDocumento { DocumentoValido = 0, DigitosInvalidos = 1, OutroContribuinte = 2 };
DonoDocumento ConfereDVNumeroDocumento(const QString &numero, const QString &tipoContribuinte = {},
                                       const QString &cpfCnpj = {});
// Form, date, codes and check digits; with a CPF or CNPJ also whether the number was given to it or, when the credit
// was succeeded to, to the succeeded company.
enum NumeroDocumento { NumeroAceito = 0, NumeroErrado = -1, NumeroDeOutro = 1 };
NumeroDocumento NumeroDocumentoInvalido(const QString &numero, const QString &tipoContribuinte = {},
                                        const QString &cpfCnpj = {},
                                        const QString &creditoSucedida = QStringLiteral("0"),
                                        const QString &cnpjSucedida = {});

bool ValidaDVCodigoReceita(const QString &receita);     // 4 digits
bool DV5DigitosInvalido(const QString &numero);
bool DV8DigitosInvalido(const QString &numero);         // property, reference, unit of export; empty is accepted
// Message code of the first fault of a numbered DARF, against the table of issuers and its payment date.
QString MensagemErroDarfNumerado(const QString &numero, const QString &dataArrecadacao);
// The same with the payment date of the open credit.
QString MensagemErroDarfNumerado(const QString &numero);
// Whether a numbered DARF was issued after a date. Its digits 5 to 9 tell the day as YYDDD, counted from 0, so that it
// may be one ahead.
bool DarfNumeradoDepoisDe(const QString &numero, const QString &data);

// The 41 characters of a receipt of the digital bookkeeping.
bool ReciboHexadecimalInvalido(const QString &recibo);

bool ChaveAcessoNFeInvalida(const QString &chave);
bool ValidaDeclaracaoExportacao(const QString &numero);
bool ValidaDeclaracaoSimplificada(const QString &numero);
bool ValidaNumeroDUE(const QString &numero);
bool ValidaRegistroExportacao(const QString &numero);   // its year against the open document's transmission

// Check digit modulo 11 of the first "posicao" - 1 digits, weights from 2 to "limite" from the right and again.
int CalculaDVModulo11(const QString &numero, int posicao, int limite);
// Whether the digit at the position (from 1) is the check digit of those before it.
bool ConfereDVModulo11(const QString &numero, int posicao, int limite);
