#include "Help.h"

#include "platform/forms/MessageBox.h"

void showHelp(int topic, const QString &subject)
{
    MessageBox::show(u"%1\n\nO texto de ajuda deste assunto (tópico %2) não acompanha o programa.\n\n"
                     "Enter ou Tab: próximo campo\nShift+Tab: campo anterior\nCtrl+1 a Ctrl+5: pastas do documento\n"
                     "F6: da ficha para a lista de fichas, e de volta\nEsc: desiste da inclusão ou da alteração\n"
                     "Ctrl+P: verifica as pendências do documento"_s.arg(subject).arg(topic), MessageBox::Information);
}
