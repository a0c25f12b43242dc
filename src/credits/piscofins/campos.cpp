#include "piscofins.h"

#include "app/navegacao.h"
#include "framework/dicionario.h"
#include "framework/forms/criticas.h"
#include "framework/mensagens.h"
#include "framework/registros.h"

namespace {

bool embalagens() { return Contem("12 13", gDeclaracao.Co_Tipo_Credito); }
// The lists that make up what a ficha adds up stand below it.
QString fichaSeguinte()
{
    const QStringList all = FichasDocumento();
    return all.value(all.indexOf(gFicha) + 1);
}
bool mercadoInterno() { return Contem("10 11", gDeclaracao.Co_Tipo_Credito); }

// ---- The header of the credit ----

Painel declaracoes()
{
    Painel panel{"fraDeclaracoes", "", {}};
    const auto add = [&](const char *name, const char *column, const char *label) {
        panel.campos.push_back({name, Marca, column, label});
    };
    if (Contem("08 09", gDeclaracao.Co_Tipo_Credito))
        add("chkIn_Exportacao_Periodo", "In_Exportacao_Periodo",
            "Empresa teve receita de exportação vinculada a crédito de exportação no período");
    if (embalagens())
        add("chkIn_Pessoa_Juridica_Comercial", "In_Pessoa_Juridica_Comercial",
            "Contribuinte é Pessoa Jurídica Comercial");
    else
        add("chkIn_Suspensao_PISPASEPCOFINS", "In_Suspensao_PISPASEPCOFINS",
            "Empresa adquiriu matérias-primas, produtos intermediários e materiais de embalagem com suspensão de "
            "PIS/PASEP e COFINS");
    add("chkIn_Litigando", "In_Nao_Litigando",
        embalagens() ? "O Contribuinte não está Litigando em Processo Judicial ou Administrativo sobre Matéria que "
                       "possa Alterar o Valor a ser Compensado"
                     : "O Contribuinte não está Litigando em Processo Judicial ou Administrativo sobre Matéria que "
                       "possa Alterar o Valor a ser Ressarcido/Compensado");
    return panel;
}

bool foraDaEFDContribuicoes(const Row &row)
{
    return TrimestreDoCredito() < PrimeiroTrimestreEFDContribuicoes || row.text("In_Obrigada_Trimestre_EFD") == u"0";
}
void respondeEntrega(CabecalhoCredito &form)
{
    if (form.dados().rows().flag("In_Houve_Entrega_EFD"))
        MostraMensagem(u"1190010"_s, MessageBox::Information);
}

// Each answer opens the next question.
Painel arquivosDigitais()
{
    Painel panel{"fraEFD", "Arquivos Digitais", {
        Campo{"chkIn_Obrigada_EFD", Marca, "In_Obrigada_EFD",
              "PJ com estabelecimento obrigado à apresentação de EFD (SPED Fiscal)?"}.quando(foraDaEFDContribuicoes),
        Campo{"chkIn_Houve_Entrega_EFD", Marca, "In_Houve_Entrega_EFD",
              "Houve entrega de arquivos de Escrituração Fiscal Digital (EFD) em relação a todos os estabelecimentos "
              "obrigados para todos os meses do período do crédito?"}.quando(Marcado<"In_Obrigada_EFD">),
        Campo{"chkIn_SPED_EFD", Marca, "In_SPED_EFD",
         "Fica a pessoa jurídica cientificada que eventuais inconsistências nas informações prestadas pelo SPED ou a "
         "inexistência de documento fiscal que lastreie a EFD, IMPLICARÁ o indeferimento do pedido ou a não "
         "homologação da compensação, total ou parcial, independentemente de outras repercussões tributárias ou "
         "penais."}.quando(Marcado<"In_Houve_Entrega_EFD">)}};
    if (TrimestreDoCredito() >= PrimeiroTrimestreEFDContribuicoes)
        panel.campos.insert(panel.campos.begin(),
            {"cboIn_Obrigada_Trimestre_EFD", Combo, "In_Obrigada_Trimestre_EFD",
             "PJ optante ou obrigada a adotar EFD-Contribuições no trimestre de apuração do crédito?", "",
             "CB_SIM_NAO_PERFIL"});
    return panel;
}

} // namespace

TipoCabecalho CreditoPisCofins()
{
    TipoCabecalho header{.origem = {PeriodoDoCredito(), declaracoes()},
                         .valores = {ValoresDoCredito(!CreditoDetalhado())},
                         .digitadoEm = {{"Va_", fichaSeguinte()}}};
    if (!InformaArquivosDigitais())
        return header;
    header.valores.push_back(arquivosDigitais());
    header.aoDigitar = {{"In_Houve_Entrega_EFD", respondeEntrega}};
    return header;
}

// ---- The months ----

namespace {

// The contributions became non-cumulative within these quarters.
bool comecaNoSegundoMes()
{
    return (gDeclaracao.Co_Tipo_Credito == "09" && TrimestreDoCredito() == 20041)
        || (mercadoInterno() && TrimestreDoCredito() == 20043);
}

} // namespace

TipoCabecalho DetalhamentoCredito()
{
    const auto line = [](const char *name, const char *column, bool typed = false) {
        return LinhaMensal{name, column, TextoGuardado(RotuloDaLinha(column).toStdString()), typed};
    };
    Painel months = TabelaMensal("Picture2", {
        line("TDBNCredito", "Va_Credito", !embalagens()),
        line("TDBNDeducao", "Va_Parcela_Credito_Deducao", embalagens()),
        line("TDBNCompensacao", "Va_Parcela_Credito_Compensacao"),
        line("TDBNSaldo", "Va_Saldo_Passiveis_Ressarcimento")});
    months.colunas.front() = u"Discriminação"_s;
    if (comecaNoSegundoMes() && !CreditoMensal())
        months.campos.front() = months.campos.front().fechado();
    // Only the whole quarter has a balance, and so have compensations that are told by quarter.
    for (Campo &field : months.campos) {
        const QByteArray column = field.coluna;
        const bool whole = column.startsWith("Va_Saldo")
            || (column.startsWith("Va_Parcela_Credito_Compensacao") && (mercadoInterno() || embalagens()));
        if (!CreditoMensal() && whole && !column.endsWith("_Total"))
            field = {"", Valor, "", field.rotulo};
    }
    return {.valores = {months},
            .identifica = false,
            .linha = MesesDoCreditoApurado().source(),
            .nota = gCredito.deCisao() ? NotaDaCisao : nullptr,
            .digitadoEm = {{"Va_", fichaSeguinte()}}};
}

// ---- What was used of it ----

ListaDetalhe DeducoesPisCofins()
{
    ListaDetalhe list = ListaDeducoes();
    if (mercadoInterno() && comecaNoSegundoMes())
        list.paineis.front().campos.front().opcoes = [] { return MesesDoPeriodo().sliced(1); };
    return list;
}

// A compensation of another quarter would lower this credit.
ListaDetalhe CompensacoesTrimestrais()
{
    return {.paineis = {{"fraPeriodoApuracao", "Período de Apuração do Crédito", {
                            Campo{"CboIn_Trimestre_Apuracao", Combo, "In_Trimestre_Apuracao", "Trimestre-Calendário",
                                  "", "CB_TRIMESTRE"}.fechado(),
                            Campo{"CboIn_Ano_Apuracao", Combo, "In_Ano_Apuracao", "Ano", "", "CB_ANO"}.fechado()}},
                        {"fraCompensacao", "", {
                            Campo{"TDBMNu_Processo", Mascara, "Nu_Processo", "Número do Processo Administrativo",
                                  MascaraProcesso}.conferido(DoValor<Critica_Numero_Processo>),
                            {"TDBNVa_Compensado", Valor, "Va_Compensado", "Valor Compensado"}}}},
            .totais = {"Va_Compensado"},
            .colunas = {{"No_TrimestreAno_Apuracao", u"Período de Apuração do Crédito"_s}, {"Nu_Processo"},
                        {"Va_Compensado"}},
            .ordem = embalagens() ? "No_TrimestreAno_Apuracao_Inv" : "No_TrimestreAno_Apuracao_Inv, Va_Compensado DESC",
            .primeiro = "Nu_Processo",
            .avisos = AvisosDaCisao(),
            .prepara = [](GradeDetalhe &form) {
                form.poe("In_Trimestre_Apuracao", gCredito.PISPASEPCofins.In_Trimestre.texto());
                form.poe("In_Ano_Apuracao", gCredito.PISPASEPCofins.In_Ano.texto());
            }};
}

// ---- Purchases of packaging ----

static QString unidade(const Row &row)
{
    return RetornaCampo(u"CB_PRODUTOS_PISPASEP_COFINS_EMBALAGENS"_s, u"No_Unidade_Embalagens"_s,
                        u"Co_Produto_Embalagens = ?"_s, {row.text("Co_Produto")});
}

static QString mostraQuantidade(const QVariant &valor) { return FormataQuantidade(valor.toString()); }

ListaDetalhe AquisicoesEmbalagens()
{
    return {.paineis = {{"fraAquisicao", "", {
                {"CboIn_Produto", Combo, "Co_Produto", "Produto", "", "CB_PRODUTOS_PISPASEP_COFINS_EMBALAGENS"},
                Campo{"CboIn_Mes_Aquisicao", Combo, "In_Mes_Aquisicao", "Mês de Aquisição"}.comOpcoes(MesesDoPeriodo),
                Campo{"tdbmNu_CNPJ_Fornecedor", Mascara, "Nu_CNPJ_Fornecedor", "CNPJ do Fornecedor", MascaraCNPJ}
                    .conferido(DoValor<Critica_CNPJ>),
                {"TDBNVa_Quantidade", Valor, "Va_Quantidade", "Quantidade", "1"},
                Campo{"TDBTVa_UnidadeMedida", Livre, "No_Unidade_Medida", "Unidade de Medida"}
                    .fechado().por(Textos<"Co_Produto">).comecaCom(unidade).comLargura(14),
                {"TDBNVa_Credito", Valor, "Va_Credito", "Valor do Crédito"}}}},
            .totais = {"Va_Credito"},
            .colunas = {{"No_Produto", u"Produto"_s}, {"In_Mes_Aquisicao"}, {"Nu_CNPJ_Fornecedor"},
                        {"Va_Quantidade", {}, mostraQuantidade}, {"No_Unidade_Medida"}, {"Va_Credito"}},
            .ordem = "No_Produto, In_Mes_Aquisicao, Nu_CNPJ_Fornecedor",
            .primeiro = "Co_Produto"};
}

// ---- Receipts of the digital bookkeeping ----

namespace {

// 26 digits, or 40 hexadecimal ones with a check digit
constexpr char MascaraRecibo[] =
    "99\\.99\\.99\\.99\\.99\\.999999\\.99\\.999999\\-99;"
    "&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\.&&\\-&";

Falha confereRecibo(const Field &campo, const FichaForm &)
{
    const char *error = ErroDoRecibo(campo.value().toString());
    if (!*error)
        return {};
    return {CodigoDaFicha(error, gFicha), {MesEAno(MesDoPeriodo(campo.objectName().right(1).toInt()))}};
}

void completaLinha(GradeDetalhe &form)
{
    const Row &row = form.dados().rows();
    form.poe("Nu_Estabelecimento", row.text("Nu_CNPJ_Estabelecimento").right(6));
    for (const char *receipt : {"Nu_Recibo_1", "Nu_Recibo_2", "Nu_Recibo_3"})
        form.poe(receipt, row.text(receipt).toUpper());
}

// There is nothing to acknowledge without receipts.
bool comRecibos()
{
    return ExisteRegistro(RetornaTabelaFicha(gFicha), u"Id_Declaracao = ?"_s, {gDeclaracao.Id_Declaracao});
}
void exigeRecibos()
{
    if (!comRecibos())
        gBancoDados.execute(u"UPDATE %1 SET In_PJ_Cientificada_EFD = 0 WHERE Id_Declaracao = ?"_s
                                .arg(RetornaTabelaCredito()), {gDeclaracao.Id_Declaracao});
}

} // namespace

ListaDetalhe RecibosEscrituracao()
{
    const Painel establishment{"fraEstabelecimento", "", {
        Campo{"TDBMNu_Estabelecimento", Mascara, "Nu_CNPJ_Estabelecimento", "CNPJ do Estabelecimento", MascaraCNPJ}
            .daRaiz().conferido(DoValor<Critica_CNPJ>)}};
    Painel receipts{"fraRecibos"};
    for (const Opcao &month : MesesDoPeriodo()) {
        const std::string column = "Nu_Recibo_" + std::to_string(receipts.campos.size() + 1);
        receipts.campos.push_back(Campo{TextoGuardado("TDBM" + column), Mascara, TextoGuardado(column),
                                        TextoGuardado("Número do Recibo - " + month.texto.toStdString()),
                                        MascaraRecibo}
                                      .conferido(confereRecibo));
    }
    return {.paineis = {establishment, receipts},
            .ordem = "Nu_CNPJ_Estabelecimento",
            .limite = 9999,
            .primeiro = "Nu_CNPJ_Estabelecimento",
            .quadro = {.tabela = RetornaTabelaCredito(), .paineis = {{"picCiencia", "", {
                Campo{"chkIn_PJ_Cientificada_EFD", Marca, "In_PJ_Cientificada_EFD",
                      "Fica a pessoa jurídica cientificada que a falta de apresentação do(s) arquivo(s) digital(is) "
                      "relacionando as operações fiscais geradoras de créditos IMPLICARÁ no indeferimento do pedido ou "
                      "não homologação da compensação, total ou parcial."}
                    .emGrupo(Grupo::Sempre).quando(Se<comRecibos>)}}}},
            .deriva = completaLinha,
            .recalcula = exigeRecibos};
}
