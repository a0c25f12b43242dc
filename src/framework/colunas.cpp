#include "colunas.h"

#include "texto.h"

QString FormataColuna(QByteArrayView coluna, const Row &linha)
{
    const QString text = linha.text(coluna);
    if (coluna.startsWith("Va_"))
        return linha.money(coluna).toString();
    if (coluna.startsWith("Da_") && text.size() == 8 && SoDigitos(text))
        return FormataData(text);
    if (coluna.startsWith("In_Ano_Mes_") && text.size() == 6)
        return text.mid(4) + u'/' + text.left(4);
    if (coluna.startsWith("In_") && linha.value(coluna).typeId() != QMetaType::QString)
        return linha.flag(coluna) ? u"SIM"_s : u"NÃO"_s;
    if (coluna.startsWith("Nu_Recibo_"))
        return FormataReciboEscrituracao(text);
    if (coluna == "Nu_PIS_PASEP" && text.size() == 11)
        return FormataMascara(text, u"@@@.@@@@@.@@-@"_s);
    if (coluna.startsWith("Nu_Proc"))
        return FormataProcesso(text);
    if (coluna.startsWith("Nu_") && text.size() == 24)
        return FormataNumeroDocumento(text);
    return coluna.startsWith("Nu_CNPJ") || coluna.startsWith("Nu_CPF") || coluna.startsWith("Nu_Matricula")
        ? FormataCpfCnpjCei(text) : text;
}
