#pragma once
#include "framework/forms/criticas.h"
#include "framework/identificadores.h"
#include "framework/registros.h"
#include "framework/regras.h"
#include "previdencia.h"

// Rules that many lists of social security have in common.

inline bool DeEmpresa(const Row &) { return gDeclaracao.pessoaJuridica(); }

template <Coluna ano, Coluna mes> bool SemCompetencia(const Row &row)
{
    const QString year = row.text(ano.nome), month = row.text(mes.nome);
    return year.size() != 4 || year.toInt() == 0 || month.size() != 2 || month.toInt() == 0;
}

// Rows are of the credit's own competence.
inline bool DeOutroAno(const Row &row)
{
    return row.text("In_Ano_Competencia") != CompetenciaDoCredito().In_Ano_Competencia;
}
inline bool DeOutroMes(const Row &row)
{
    return row.text("In_Mes_Competencia") != CompetenciaDoCredito().In_Mes_Competencia;
}
inline constexpr auto RegrasCompetencia = std::to_array<Regra>({
    {"0009030|9107040", DeOutroAno, "In_Ano_Competencia"},
    {"0009030|9107060", DeOutroMes, "In_Mes_Competencia"},
});

// An establishment by its CNPJ, or the registration (CEI) of an employer or a building site
template <Coluna c> bool NemCnpjNemCei(const Row &row)
{
    const qsizetype digits = row.text(c.nome).size();
    return digits != 12 && digits != 14;
}
template <Coluna c> bool CeiErrado(const Row &row)
{
    return row.text(c.nome).size() == 12 && !ValidaCEI(row.text(c.nome));
}
template <Coluna c> bool CeiRepetido(const Row &row)
{
    return row.text(c.nome).size() == 12 && !Mensagem_NIT_Repetido(row.text(c.nome), {}, u"MC"_s).isEmpty();
}
template <Coluna c> bool CnpjErrado(const Row &row)
{
    return row.text(c.nome).size() == 14 && !ValidaCNPJ(row.text(c.nome));
}
template <Coluna c> bool DeOutroDetentor(const Row &row)
{
    const QString holder = row.text(c.nome);
    return holder.size() == 14 && CompetenciaDoCredito().Nu_CNPJ_CEI_Det_Cred != holder;
}
template <Coluna c, auto quando = Sempre>
constexpr std::array<Regra, 5> RegrasEstabelecimento(const char *vazio, const char *tamanho, const char *cei,
                                                     const char *cnpj)
{
    return {{{vazio, Todas<quando, Vazio<c>>, c.nome},
             {tamanho, Todas<quando, NemCnpjNemCei<c>>, c.nome},
             {cei, Todas<quando, CeiErrado<c>>, c.nome},
             {"1070025|9107170", Todas<quando, CeiRepetido<c>>, c.nome},
             {cnpj, Todas<quando, CnpjErrado<c>>, c.nome}}};
}
inline Falha CnpjCeiErrado(const Field &campo, const FichaForm &)
{
    return Critica_CNPJ_CEI(campo.value().toString());
}
