#include "framework/regras.h"
#include "printing/processo_anterior.h"
#include "previdencia.h"

namespace {

constexpr auto semProcesso = Nao<Se<&TipoCredito::emProcesso>>;

template <Coluna ano, Coluna mes> QString Competencia(const Row &linha)
{
    return linha.text(mes.nome) + u'/' + linha.text(ano.nome);
}
constexpr auto competencia = Competencia<"In_Ano_Competencia", "In_Mes_Competencia">;

// ---- Amounts of a company ----

constexpr auto usado = Todas<PessoaJuridica, UsoAnterior>, naoUsado = Todas<PessoaJuridica, Nao<UsoAnterior>>;
constexpr auto pedido = Todas<PessoaJuridica, Nao<DeclaracaoCompensacao>>;

constexpr std::array<LinhaImpressa, 12> valores(const CreditoDeCompetencia &credito)
{
    const auto line = [](const Quantia &amount, CondicaoImpressa when) {
        return LinhaImpressa{amount.rotulo, amount.coluna, when};
    };
    return {line(credito.inicial, usado),
            {SucessoraAposUso, credito.daSucessora.coluna, Todas<usado, Cisao>},
            line(credito.disponivel, naoUsado),
            line(credito.daSucessora, Todas<naoUsado, Cisao>),
            line(credito.compensadoNaSucessora, Todas<naoUsado, Cisao>),
            {"Crédito Original na Data da Transmissão", "Va_Credito", PessoaJuridica},
            line(credito.pedido, pedido),
            {"Selic Acumulada", "Va_Selic_Acumulada", DeclaracaoCompensacao},
            {"Crédito Atualizado", "Va_Credito_Atualizado", DeclaracaoCompensacao},
            {"Total dos débitos deste Documento", credito.pedido.coluna, DeclaracaoCompensacao},
            {"Total do Crédito Original Utilizado neste Documento", "Va_Total_Credito_Orig_Utilizado",
             DeclaracaoCompensacao},
            {"Saldo do Crédito Original", "Va_Saldo_Credito_Original", DeclaracaoCompensacao}};
}
constexpr auto valoresReembolso = valores(Reembolso), valoresRetencao = valores(Retencao);
constexpr auto valoresContribuicao = valores(Contribuicao);

template <Coluna tipo> bool De(const Row &) { return gDeclaracao.Co_Tipo_Contribuinte == tipo.nome; }
constexpr auto pessoa = De<"02">, comCEI = De<"03">;

// ---- Reimbursements and retentions ----

constexpr LinhaImpressa creditoPorLista[] = {
    {"CNPJ do Estabelecimento Detentor do Crédito: ", "Nu_CNPJ_CEI_Det_Cred", Todas<PessoaJuridica, semProcesso>},
    {"Matrícula CEI do Detentor do Crédito: ", "Nu_CNPJ_CEI_Det_Cred", comCEI},
    {"Competência: ", competencia, semProcesso},
    {""},
    {"Crédito Passível de Reembolso", "Va_Credito_Passivel_Reembolso", comCEI},
    {"Valor do Pedido de Reembolso", "Va_Pedido_ou_Utilizado", comCEI},
};

constexpr LinhaImpressa detalheReembolso[] = {
    {"Competência: ", competencia},
    {"CNPJ/CEI: ", "Nu_CNPJ_CEI"},
    {"Valor do Salário-Família", "Va_Salario_Familia"},
    {"Valor do Salário-Maternidade", "Va_Salario_Maternidade"},
    {"Dedução na Competência", "Va_Deducao_Competencia"},
    {"Compensações em Competências Posteriores", "Va_Compensacao_Competencia_Posterior_Sucessora"},
    {"Crédito Apurado", "Va_Credito_Apurado"},
};
constexpr TotalImpresso totaisReembolso[] = {
    {"Total do Valor do Salário-Família:", "Va_Salario_Familia"},
    {"Total do Valor do Salário-Maternidade:", "Va_Salario_Maternidade"},
    {"Total da Dedução na Competência:", "Va_Deducao_Competencia"},
    {"Total das Compensações em Competências Posteriores:", "Va_Compensacao_Competencia_Posterior_Sucessora"},
    {"Total do Crédito Apurado:", "Va_Credito_Apurado"},
};

constexpr LinhaImpressa detalheRetencao[] = {
    {"Competência: ", competencia},
    {"CNPJ/CEI: ", "Nu_CNPJ_CEI"},
    {"Valor das Retenções", "Va_Retencoes"},
    {"Compensação na própria Competência", "Va_Compensacao_Propria_Competencia"},
    {"Compensações em Competências Posteriores", "Va_Compensacao_Competencia_Posterior"},
    {"Crédito Apurado", "Va_Credito_Apurado"},
};
constexpr TotalImpresso totaisRetencao[] = {
    {"Total do Valor das Retenções", "Va_Retencoes"},
    {"Total da Compensação na própria Competência", "Va_Compensacao_Propria_Competencia"},
    {"Total das Compensações em Competências Posteriores", "Va_Compensacao_Competencia_Posterior"},
    {"Total do Crédito Apurado", "Va_Credito_Apurado"},
};

constexpr LinhaImpressa segurado[] = {
    {"CNPJ/CEI: ", "Nu_CNPJ_CEI"},
    {"Competência: ", competencia},
    {"PIS/Pasep: ", "Nu_PIS_PASEP"},
    {"Nome do Segurado: ", "No_Segurado"},
    {"Quantidade de Quotas: ", "Nu_Quantidade_Quotas"},
    {"Valor da Remuneração:", "Va_Remuneracao"},
    {"Valor do Salário-Família:", "Va_Salario_Familia"},
};
constexpr TotalImpresso totaisSegurados[] = {
    {"Total do Valor do Salário-Família:", "Va_Salario_Familia"},
    {"Total Quotas:", "Nu_Quantidade_Quotas"},
};

constexpr LinhaImpressa pai[] = {
    {"Número de Ordem: ", "N"},
    {"PIS/Pasep: ", "Nu_PIS_PASEP"},
    ADireita("Quotas: ", "Nu_Quantidade_Quotas"),
    {"Segurado: ", "No_Segurado"},
    {""},
};
constexpr LinhaImpressa filho[] = {
    {"Nome do Filho/Equiparado: ", "No_Filho_Equiparado"},
    {"Data de Nascimento: ", "Da_Nascimento"},
    {"Dependente Inválido: ", {"In_Depend_Valido", SimNao}},
};

constexpr LinhaImpressa segurada[] = {
    {"CNPJ/CEI: ", "Nu_CNPJ_CEI"},
    {"Competência: ", competencia},
    {"PIS/Pasep: ", "Nu_PIS_PASEP"},
    {"Nome da Segurada: ", "No_Segurada"},
    {"Motivo do Afastamento: ", {"Co_Motivo_Afastamento", RetornaMotivoAfastamentoImpressao}},
    {"Início Afastamento: ", "Da_Afastamento"},
    {"Término Afastamento: ", "Da_Retorno"},
    {"Data do Parto: ", "Da_Parto", Um<"Co_Motivo_Afastamento", "01">},
    {"Valor da Remuneração", "Va_Remuneracao"},
    {"Valor do Salário-Maternidade", "Va_Salario_Maternidade"},
};
constexpr TotalImpresso totalSeguradas[] = {{"Total do Valor do Salário-Maternidade:", "Va_Salario_Maternidade"}};

QString receitaRetida(const Row &linha)
{
    const QString code = linha.text("Co_Receita");
    return code + u' ' + RetornaReceitaRetidaImpressao(code);
}

constexpr LinhaImpressa notaFiscal[] = {
    {"Competência: ", competencia},
    {"Retenção Efetuada por Órgão/Entidade da Administração Pública: ", "In_Ret_Orgao_Entidade_Adm_Publica"},
    {"Código da Receita: ", receitaRetida},
    {"CNPJ do Tomador: ", "Nu_CNPJ_Tomador"},
    {"N° da Nota Fiscal/Fatura: ", "Nu_Nota_Fiscal_Fatura"},
    {"Série/Subsérie: ", "Nu_Serie_Subserie"},
    {"Data de Emissão: ", "Da_Emissao"},
    {"CNPJ/CEI que sofreu a retenção: ", "Nu_CNPJ_CEI_Retencao"},
    {"Valor Bruto:", "Va_Bruto"},
    {"Valor Retido:", "Va_Retido"},
};
constexpr TotalImpresso totalRetido[] = {{"Total do Valor Retido:", "Va_Retido"}};

// ---- Contributions paid unduly ----

QString beneficio(const QString &numero)
{
    return numero.isEmpty() ? numero : FormataMascara(numero, u"@@@.@@@.@@@-@"_s);
}
constexpr auto empresaOuPessoa = Todas<semProcesso, Nao<comCEI>>;

constexpr LinhaImpressa contribuicao[] = {
    {"Situação Especial do Titular do Crédito: ", "In_Situacao_Especial_Titular", pessoa},
    {"Evento: ", {"Co_Evento_Titular_Credito", RetornaSituacaoImpressao},
     Todas<pessoa, Marcado<"In_Situacao_Especial_Titular">>},
    {"Beneficiários Além do Contribuinte: ", "In_Outros_Beneficiarios", pessoa},
    {"Data do Alvará Judicial: ", "Da_Alvara_Judicial", Todas<pessoa, Marcado<"In_Outros_Beneficiarios">>},
    {"CNPJ do Estabelecimento Detentor do Crédito: ", "Nu_CNPJ_CEI_Det_Cred", Todas<PessoaJuridica, semProcesso>},
    {"Número de Identificação do Trabalhador: ", {"Nu_CNPJ_CEI_Det_Cred", "@@@.@@@@@.@@-@"}, pessoa},
    {"Matrícula CEI do Detentor do Crédito: ", "Nu_CNPJ_CEI_Det_Cred", comCEI},
    {"Competência: ", competencia, semProcesso},
    {"Recolhimento Efetuado em Matrícula CEI: ", "In_Rec_Efetuado_Matricula_CEI", empresaOuPessoa},
    {"Matrícula CEI: ", "Nu_Matricula_CEI", Todas<empresaOuPessoa, Marcado<"In_Rec_Efetuado_Matricula_CEI">>},
    {""},
    {"Atenção! A pessoa física que se enquadrar em mais de uma categoria, entre as quais uma delas é a de Contribuinte "
     "Individual, deverá selecionar a opção  Contribuinte Individual no campo Categoria do Segurado.", {},
     Todas<pessoa, Nao<Um<"Co_Categoria_Segurado", "03">>>},
    {"Categoria do Segurado: ", {"Co_Categoria_Segurado", RetornaCategoriaSeguradoImpressao}, pessoa},
    {"Justificativa do Pedido: ", {"Co_Justificativa_Pedido", RetornaJustificativaPedidoImpressao}, pessoa},
    {"O Requerente é o Empregador Doméstico?: ", {"In_Empregador_Domestico", SimNao}, pessoa},
    {"CPF do Empregado: ", "Nu_CPF_Empregado", pessoa},
    {"Informações do Requerente para contato: ",
     [](const Row &credito) {
         return u"(DDD) "_s + credito.text("Nu_DDD_Requerente") + u"     (Telefone) "_s
             + credito.text("Nu_Telefone_Requerente");
     },
     PessoaFisica},
    {"Número do Benefício: ", {"Nu_Beneficio_Segurado", beneficio}, pessoa},
    {"Especificação de Justificativa do Pedido Demais Situações: ", "No_Esp_Pedido_Demais_Situacoes", pessoa},
    {"Valor do Pedido de Restituição", "Va_Pedido_Restituicao_PF", pessoa},
    {"Valor Original do Crédito Inicial", "Va_Orig_Cred_Inicial", Alguma<naoUsado, comCEI>},
    {"Valor Original do Crédito Utilizado em Compensações", "Va_Orig_Cred_Utilizado_Comp", Alguma<naoUsado, comCEI>},
    {"Valor do Pedido de Restituição", "Va_Pedido_ou_Utilizado_PJ", comCEI},
};

constexpr LinhaImpressa gps[] = {
    {"Código de Pagamento: ", "Co_Pagamento"},
    {"Competência: ", {"In_Competencia", "@@/@@@@"}},
    {"Identificador: ",
     [](const Row &linha) {
         const QString number = linha.text("Nu_CNPJ_Identificador");
         return number.size() == 11 ? FormataMascara(number, u"@@@.@@@@@.@@-@"_s) : FormataCpfCnpjCei(number);
     }},
    {"Data da Arrecadação: ", "Da_Arrecadacao"},
    {"Valor do INSS", "Va_INSS"},
    {"Valor de Outras Entidades", "Va_Outras_Entidades"},
    {"Valor de ATM, Multa e Juros", "Va_ATM_Multa_Juros"},
    {"Valor Total da GPS", "Va_Total_GPS"},
};
constexpr TotalImpresso totalGPS[] = {{"Total Valor da GPS:", "Va_Total_GPS"}};

constexpr LinhaImpressa descontada[] = {
    {"CNPJ/CEI/CPF: ", "Nu_CNPJ_CEI"},
    {"Competência: ", competencia},
    {"Entidade Beneficente: ", "In_Entidade_Beneficente"},
    {"Nome da Pessoa Física/Nome da Empresa ou Equiparada: ", "No_Empresa_Equiparado"},
    {"Remuneração Recebida", "Va_Remuneracao_Recebida"},
    {"Valor da Contribuição Descontada", "Va_Contribuicao_Descontada"},
};
constexpr TotalImpresso totalDescontado[] = {{"Total Valor da Contribuição Descontada:", "Va_Contribuicao_Descontada"}};

// ---- Compensations before ----

template <Coluna usuario> constexpr LinhaImpressa compensacao[] = {
    {"CNPJ/CEI do Detentor do Crédito: ", "Nu_CNPJ_CEI_Detentor_Credito"},
    {"Competência do Crédito: ", Competencia<"In_Ano_Competencia_Credito", "In_Mes_Competencia_Credito">},
    {"Valor do Crédito Original Compensado", "Va_Credito_Original_Compensado"},
    {"Competência da Compensação: ",
     Competencia<"In_Ano_Competencia_Compensacao", "In_Mes_Competencia_Compensacao">},
    {"CNPJ/CEI que utilizou o crédito em compensação: ", usuario.nome},
    {"Compensação na sucessora: ", "In_Compensacao_Sucessora"},
    {"Valor do Crédito Atualizado Informado em GFIP", "Va_Credito_Atual_Informado_GFIP"},
};
constexpr TotalImpresso totalCompensado[] = {
    {"Total do Valor do Crédito Original Compensado:", "Va_Credito_Original_Compensado"},
    {"Total do Crédito Original Compensado na Sucedida:", "Va_Credito_Original_Compensado",
     Nao<Marcado<"In_Compensacao_Sucessora">>, [] { return gCredito.deCisao(); }},
    {"Total do Crédito Original Compensado na Sucessora:", "Va_Credito_Original_Compensado",
     Marcado<"In_Compensacao_Sucessora">, [] { return gCredito.deCisao(); }},
};

constexpr FichaImpressa fichas[] = {
    {.fichas = "105", .abertura = UsoAnteriorInformado, .linhas = creditoPorLista, .depois = valoresReembolso},
    {.fichas = "106", .linhas = detalheReembolso, .totais = totaisReembolso},
    {.fichas = "107", .linhas = segurado, .totais = totaisSegurados},
    {.fichas = "108", .abertura = pai, .linhas = filho},
    {.fichas = "109", .linhas = segurada, .totais = totalSeguradas},
    {.fichas = "111", .abertura = UsoAnteriorInformado, .linhas = creditoPorLista, .depois = valoresRetencao},
    {.fichas = "112", .linhas = detalheRetencao, .totais = totaisRetencao},
    {.fichas = "113", .linhas = notaFiscal, .totais = totalRetido},
    {.fichas = "114", .linhas = compensacao<"Nu_CNPJ_CEI_Utilizou_Cred_Comp">, .totais = totalCompensado},
    {.fichas = "115", .abertura = UsoAnteriorInformado, .linhas = contribuicao, .depois = valoresContribuicao},
    {.fichas = "116", .linhas = gps, .totais = totalGPS},
    {.fichas = "117", .linhas = descontada, .totais = totalDescontado},
    {.fichas = "110 118", .linhas = compensacao<"Nu_CNPJ_CEI_Utilizou_Credito_Comp">, .totais = totalCompensado},
};

} // namespace

extern const std::span<const FichaImpressa> ImpressaoPrevidencia = fichas;
