#pragma once
#include "consultas_impressao.h"
#include "fichas_impressas.h"

// With these the first ficha of a credit begins: its earlier use, and the company or person it comes from.
inline constexpr LinhaImpressa ProcessoAnterior[] = {
    {"Informado em Processo Administrativo Anterior: ", "In_ProcAdm_Anterior"},
    {"Número do Processo: ", "Nu_ProcAdm_Anterior"},
    ADireita("Natureza: ", {"Co_Natureza_Processo", RetornaNaturezaProcessoImpressao}),
    {"Informado em Outro ZUN/KELTA: ", "In_Outra_KElta"},
    {"N° do ZUN/KELTA Inicial: ", "Nu_KElta_Inicial"},
    {"N° do Último ZUN/KELTA: ", "Nu_Ultima_KElta"},
    {"Situação Especial do Titular do Crédito: ", "In_Situacao_Especial_Titular", PessoaFisica},
    ADireita("Evento: ", {"Co_Evento_Titular_Credito", RetornaSituacaoImpressao}),
    {"Beneficiários Além do Contribuinte: ", "In_Outros_Beneficiarios", PessoaFisica},
    ADireita("Data do Alvará Judicial: ", "Da_Alvara_Judicial"),
    {"Crédito de Sucedida: ", "In_Credito_Sucedida", PessoaJuridica},
    ADireita("CNPJ: ", "Nu_CNPJ_Sucedida"),
    {"Situação Especial: ", {"Co_Evento_Sucedida", RetornaSituacaoImpressao}, PessoaJuridica},
    {"Data do Evento: ", "Da_Evento_Sucedida", PessoaJuridica},
    ADireita("Percentual: ", "Va_Percentual_Sucedida",
             [](const Row &credito) { return credito.number("Va_Percentual_Sucedida") != 0; }),
};

// The same for credits that say it in fewer lines, each only where it holds something
inline constexpr LinhaImpressa UsoAnteriorInformado[] = {
    {"Informado em Processo Administrativo Anterior: ", "In_ProcAdm_Anterior"},
    {"Número do Processo: ", "Nu_ProcAdm_Anterior", Se<&TipoCredito::emProcesso>},
    ADireita("Natureza: ", {"Co_Natureza_Processo", RetornaNaturezaProcessoImpressao}),
    {"Informado em Outro ZUN/KELTA: ", "In_Outra_KElta"},
    {"N° do ZUN/KELTA Inicial: ", "Nu_KElta_Inicial", Se<&TipoCredito::emOutroDocumento>},
    {"N° do Último ZUN/KELTA: ", "Nu_Ultima_KElta", Se<&TipoCredito::emOutroDocumento>},
    {"Crédito de Sucedida: ", "In_Credito_Sucedida", PessoaJuridica},
    {"CNPJ: ", "Nu_CNPJ_Sucedida", Se<&TipoCredito::deSucedida>},
    ADireita("Situação Especial: ", {"Co_Evento_Sucedida", RetornaSituacaoImpressao}),
    {"Data do Evento: ", "Da_Evento_Sucedida", Se<&TipoCredito::deSucedida>},
    ADireita("Percentual: ", "Va_Percentual_Sucedida"),
};
