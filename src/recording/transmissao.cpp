/*
 * Finds the transmission library that the user installed, hands a recorded document to it and
 * turns its numeric answer into messages and a plain yes or no. A second library, looked for under
 * gCaminho, answers whether a receipt is genuine. Both paths are worked out anew at each call, and
 * nothing is kept between calls.
 */
#include "transmissao.h"

#include "forms/frmKavTra.h"

#include "app/programa.h"
#include "platform/forms/MessageBox.h"
#include "platform/system/ClosedLibraries.h"

#include <QSettings>

QString BibliotecaTransmissao()
{
    const QSettings ajustes(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + u"/kav-tra.ini"_s,
                            QSettings::IniFormat);
    const QString pasta = ajustes.value(u"Kav-tra/Path"_s).toString().trimmed();
    const QString biblioteca = pasta + u"/TRAVEN21.so"_s;
    // The folder is tested by itself, for an empty one would make the path "/TRAVEN21.so", at the
    // root of the file system.
    return !pasta.isEmpty() && QFileInfo(biblioteca).isFile() ? biblioteca : QString();
}

bool Transmite_Documento(const QString &arquivo, QWidget *janela, bool certificadoDigital, const QString &descricao)
{
    const QString biblioteca = BibliotecaTransmissao();
    if (biblioteca.isEmpty()) {
        frmKavTra(janela).exec();
        return false;
    }
    const auto mostra = [&](const QString &texto, int estilo) {
        return MessageBox::show(texto + u"\n\n"_s + descricao, estilo);
    };
    try {
        // The test below looks at the decimal text of the result, so 49, 490 and 4912 all match,
        // while 149 does not.
        const auto [resultado, mensagem]
            = ClosedLibraries::EnviarDeclaracaoEx(biblioteca, janela->winId(), arquivo, certificadoDigital);
        // An original document of this taxpayer was delivered before.
        if (QString::number(resultado).startsWith(u"49")) {
            // Neither answer sends anything. Yes only tells the user to record a rectifying
            // document first, so both end in false.
            const bool retifica = mostra(mensagem, MessageBox::QuestionYesNo) == MessageBox::Yes;
            if (retifica)
                mostra(u"Grave um documento retificador e faça a transmissão"_s, MessageBox::Information);
            else
                mostra(u"ERRO! O DOCUMENTO NÃO FOI TRANSMITIDO. Já foi entregue documento original para este "
                       "contribuinte."_s, MessageBox::Error);
            return false;
        }
        mostra(mensagem, resultado == 0 ? MessageBox::Information : MessageBox::Error);
        return resultado == 0;
    } catch (const std::runtime_error &erro) {
        mostra(QString::fromStdString(erro.what()), MessageBox::Error);
        return false;
    }
}

std::optional<bool> Confere_Autenticacao_VA5(const QString &numeroRecibo, const QString &cpfCnpj,
                                             const QString &numeroControle, const QDate &data, const QTime &hora)
{
    const QString library = gCaminho + u"/KORVAL32.so"_s;
    // The empty braces give an optional without a value, which is not the same as false.
    if (!QFile::exists(library))
        return {};
    return ClosedLibraries::VA5(library, numeroRecibo, cpfCnpj.trimmed(), numeroControle, data, hora);
}
