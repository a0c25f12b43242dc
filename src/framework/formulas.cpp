#include "formulas.h"

#include "tabelas.h"
#include "texto.h"

#include <QHash>

namespace {

struct Parcela {
    QByteArray coluna;
    bool subtrai;
};
struct Soma {
    const Formula *formula;
    QByteArray coluna;
    std::vector<Parcela> parcelas;
};

// The formulas of a table, taken apart once: an import asks for them with each line.
const std::vector<Soma> &somas(const QString &tabela)
{
    static QHash<QString, std::vector<Soma>> known;
    const auto found = known.constFind(tabela);
    if (found != known.cend())
        return *found;
    std::vector<Soma> sums;
    for (const Formula *f : gTabela<Formula>)
        if (Contem(f->tabelas, tabela)) {
            Soma sum{f, f->coluna, {}};
            for (const QByteArray &part : QByteArray(f->parcelas).split(' '))
                sum.parcelas.push_back({part.startsWith('-') ? part.sliced(1) : part, part.startsWith('-')});
            sums.push_back(sum);
        }
    return *known.insert(tabela, sums);
}

} // namespace

bool EntraEmFormula(const QString &tabela, const QByteArray &coluna)
{
    for (const Soma &s : somas(tabela))
        for (const Parcela &p : s.parcelas)
            if (p.coluna == coluna)
                return true;
    return false;
}

QByteArray PrimeiraParcela(const QString &tabela, const QByteArray &coluna)
{
    for (const Soma &s : somas(tabela))
        if (s.coluna == coluna)
            return s.parcelas.front().coluna;
    return {};
}

bool CalculaValores(const QString &tabela, const Row &linha,
                    const std::function<void(const QByteArray &, Money)> &grava)
{
    bool fits = true;
    for (const Soma &s : somas(tabela)) {
        if (s.formula->quando && !s.formula->quando(linha))
            continue;
        Money sum;
        for (const Parcela &p : s.parcelas)
            sum += p.subtrai ? -linha.money(p.coluna) : linha.money(p.coluna);
        fits &= sum <= MaxMoney;
        grava(s.coluna, s.formula->saldo ? std::max(sum, Money()) : sum);
    }
    return fits;
}
