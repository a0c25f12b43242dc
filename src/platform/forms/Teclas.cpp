#include "Teclas.h"

int FiltraTeclaEspecial(int tecla, Qt::KeyboardModifiers modificadores)
{
    modificadores &= ~Qt::KeypadModifier;
    const bool pastes = (modificadores == Qt::ShiftModifier && tecla == Qt::Key_Insert)
        || (modificadores == Qt::ControlModifier && (tecla == Qt::Key_V || tecla == Qt::Key_Cancel));
    const bool function = tecla >= Qt::Key_F2 && tecla <= Qt::Key_F12
        && !(tecla == Qt::Key_F4 && modificadores == Qt::AltModifier);
    return pastes || function ? 0 : tecla;
}

QChar FiltraCaracterDigitado(QChar caracter, int tipo, bool decimais, bool sinal)
{
    const ushort code = caracter.unicode();
    const bool digitOrBlank = (code >= '0' && code <= '9') || code == ' ';
    const bool letter = (code >= 'A' && code <= 'Z') || (code >= 'a' && code <= 'z');
    bool taken = true;
    switch (tipo) {
    case 1:
        if (decimais && code == '.')
            return u',';
        taken = digitOrBlank || (decimais && code == ',') || (sinal && code == '-');
        break;
    case 2: {
        static const QString refused = u"*ÅÆÐÑ×ØÝÞßåæðñ÷øýþÿ"_s;
        taken = code >= 32 && !(code >= 33 && code <= 37) && !(code >= 91 && code <= 96)
            && !(code >= 123 && code <= 191) && code <= 255 && !refused.contains(caracter);
        // For a letter that is refused its plain one, as in the delivery file: "Muñoz", "1º Ofício", "D’Ávila"
        if (!taken) {
            const QString plain = caracter == u'’' ? u"'"_s
                : QString(caracter).normalized(QString::NormalizationForm_KD);
            const bool isLetter = plain[0] != caracter && plain[0] != u' ' && (plain.size() == 1 || plain[1].isMark());
            return isLetter ? FiltraCaracterDigitado(plain[0], tipo) : QChar();
        }
        break;
    }
    case 3:
        taken = digitOrBlank || letter;
        break;
    case 4:
        taken = digitOrBlank || letter || u"-._@"_s.contains(caracter);
        break;
    }
    return taken ? caracter : QChar();
}
