#!/usr/bin/env python3
"""Checks that the tables, the record layouts and the text files that fill them fit together.

Run it without arguments. It builds the database in memory, prints one line for each violation and ends with
status 1 when there is any. A file fills the table of its name.
What the program counts on is written down here a second time, on purpose.
"""
import csv
import re
import sqlite3
import sys
from itertools import zip_longest
from pathlib import Path

DATA = Path(__file__).resolve().parent
faults = []


def fail(text):
    faults.append(text)


def by_ficha(text):
    """{"026A": "what", ...} from lines "026A 026B: what"; 004-009 is a range."""
    found = {}
    for line in text.strip().splitlines():
        codes, what = line.split(': ')
        for code in codes.split():
            first, _, last = code.partition('-')
            for f in range(int(first), int(last) + 1) if last else [code]:
                found[f'{f:03}' if last else f] = what
    return found


# ---- What the program demands ---------------------------------------------------------------------------------------

SIZES = by_ficha('''
H0: 664
001: 258
011A: 185
012A: 171
054-068 104 099: 412
101: 312
102: 120
103: 184''')
SAME_SIZE = ['026A 026B 026C 026D', '174 174C', '181 181C', '188 188C', '195 195C']

KEY_SIZE = by_ficha('''
125: 41
129 132: 40
130 131 133 134 139 140: 123
174-177 181-184 188-191 195-198: 44''')

# Fields of an import line that identify its document: number:first-last position.
IMPORT_KEYS = by_ficha('''
011-013 015 021: 02:4-17 03:18-31 04:32-45
029 036: 02:4-17 03:18-31 04:32-39 05:40-47
042: 02:4-17 03:18-31 04:32-35
044: 02:4-17 03:18-31 04:32-32 05:33-36
107-109 113: 02:4-5 03:6-19
128: 02:4-17 03:18-31 04:32-35 05:36-36
129 132: 02:4-17 03:18-31
130 131 133 134 139 140: 02:4-17 03:18-31 05:33-76 06:77-90 07:91-93 08:94-102 09:103-106''')
RESERVED_115_126 = '131 134 139 140'.split()

# What a column of each type may be written as; the codes are explained in tables.sql.
FORMATS = {'MOEDA': '11 15 16', 'DOUBLE': '11 15 16', 'BOOLEAN': '22', 'INTEGER': '4', 'TEXT': '4 5 6 21 22'}
NOT_DELIVERED = '''Co_Evento_Titular_Credito Co_Periodo_Credito Co_Recvar Co_Tipo_Credito Da_Alvara_Judicial
Da_Emissao_Ext Da_Vencimento_Competencia Da_Vencimento_Competencia_Compensacao Da_Vencimento_Competencia_Credito
In_Ano_Mes_Competencia In_Ano_Mes_Competencia_Compensacao In_Ano_Mes_Competencia_Credito In_Exportacao_Periodo
In_Houve_Entrega_EFD In_Mes In_Obrigada_EFD In_Obrigada_Trimestre_EFD In_Outros_Beneficiarios In_PJ_Cientificada_EFD
In_Pessoa_Juridica_Comercial In_SPED_EFD In_Situacao_Especial_Titular In_Suspensao_PISPASEPCOFINS N
No_Base_Legal_Credito No_CFOP No_Especie_Credito No_Moeda No_Pais No_Produto No_Receita No_Tipo_Pagamento
No_Unidade_Medida Nu_Estabelecimento Nu_Meses_Livro Nu_Ordenacao_Debito Nu_Primeiro_Ano_Livro Nu_Primeiro_Dec_Livro
Nu_Primeiro_Mes_Livro Nu_Processo_Captado Nu_Recibo_2 Nu_Recibo_3 Va_KELTA_Anterior Va_Outra_Kelta_Ultima
Va_Saldo_Credor_Periodo_Anterior Va_Somatorio_Fichas_Ressarcimento Va_Utilizado_KELTA_Atual'''.split()

NOT_IMPORTED = '''Va_Credor Va_Outros_Creditos Va_Saldo_Credor Va_Saldo_Devedor Va_Total_Creditos
Va_Total_Debitos'''.split()       # computed from the others

COPIES = {   # work table: the table whose rows it takes column by column, and what it has besides
    'WDETALHAMENTO_SFM': ('REEMBOLSO_DET_SALARIO_FAMILIA_MATERNIDADE', []), 'WDETALHAMENTO_RETEN': ('CRED_RETENCAO_DET', [])}
REBUILT = ['REEMBOLSO_DET_SALARIO_FAMILIA_MATERNIDADE', 'CRED_RETENCAO_DET']      # never edited row by row: no key


# Typing errors in the tables that change between releases: a query finds the rows of which the text speaks.
NEXT = "iif({0} % 100 = 12, {0} + 89, {0} + 1)"        # month after YYYYMM
WRONG_ROWS = {
    'CB_TAXA_SELIC.tsv: {} does not follow the month before': f'''
        SELECT In_AnoMes FROM (SELECT In_AnoMes, lag(In_AnoMes) OVER (ORDER BY In_AnoMes) AS Anterior
                               FROM CB_TAXA_SELIC) WHERE In_AnoMes <> {NEXT.format('Anterior')}''',
    'CB_TAXA_SELIC.tsv: {} has no rate that a month can have': '''
        SELECT In_AnoMes FROM CB_TAXA_SELIC WHERE Va_Tx_Selic NOT BETWEEN 0.01 AND 9.99''',
    'CB_SALARIO_FAMILIA.tsv: {} does not follow the period before': f'''
        SELECT VI_COMPETENCIA FROM CB_SALARIO_FAMILIA WHERE VI_COMPETENCIA > VF_COMPETENCIA
        OR VI_COMPETENCIA NOT IN (SELECT {NEXT.format('VF_COMPETENCIA')} FROM CB_SALARIO_FAMILIA
                                  UNION SELECT min(VI_COMPETENCIA) FROM CB_SALARIO_FAMILIA)''',
    'TRIBUTO.tsv: {} has not six digits, or stands there twice': '''
        SELECT Co_Receita FROM TRIBUTO GROUP BY 1
        HAVING count(*) > 1 OR Co_Receita GLOB '*[^0-9]*' OR length(Co_Receita) <> 6''',
    'TRIBUTO.tsv: the group of {} is not one of TRIBUTO_GRUPO.tsv': '''
        SELECT Co_Receita FROM TRIBUTO LEFT JOIN TRIBUTO_GRUPO G USING (In_Grupo_Tributo, Co_Grupo_Tributo)
        WHERE G.No_Grupo_Tributo IS NULL''',
    'TRIBUTO.tsv: {} has an unknown In_Periodicidade, In_PJ_PF or In_VSC': '''
        SELECT Co_Receita FROM TRIBUTO WHERE In_VSC NOT IN ('2', '3') OR In_PJ_PF NOT IN ('1', '2', '3')
        OR In_Periodicidade NOT IN (SELECT In_Periodicidade FROM CB_PERIODICIDADE1 UNION SELECT '')''',
    'VALIDA_DEBITO_VIGENCIA_CR_PPA.tsv: {} is not in TRIBUTO.tsv, or has two lines': '''
        SELECT co_receita FROM VALIDA_DEBITO_VIGENCIA_CR_PPA GROUP BY 1
        HAVING count(*) > 1 OR co_receita NOT IN (SELECT Co_Receita FROM TRIBUTO)''',
    'VALIDA_DEBITO_VIGENCIA_CR_PPA.tsv: {} has a date that is not DD/MM/YYYY': '''
        SELECT co_receita FROM VALIDA_DEBITO_VIGENCIA_CR_PPA, (SELECT '[0-3][0-9]/[01][0-9]/[12][0-9][0-9][0-9]' AS Dia)
        WHERE VIPPA <> '' AND VIPPA NOT GLOB Dia OR VFPPA <> '' AND VFPPA NOT GLOB Dia'''}


# ---- The database ---------------------------------------------------------------------------------------------------

def columns(db, table):
    return [(name, kind) for _, name, kind, *_ in db.execute(f'PRAGMA table_info({table})')]


def text_size(kind):
    size = re.fullmatch(r'TEXT\((\d+)\)', kind)
    return int(size[1]) if size else None


def read(path):
    with path.open(encoding='utf8', newline='') as f:
        names, *rows = csv.reader(f, delimiter='\t', quoting=csv.QUOTE_NONE)
    return [dict(zip_longest(names, row)) for row in rows]


def form(kind):
    """What a value of a column of this type looks like."""
    size = text_size(kind)
    return re.compile('.*' if kind == 'TEXT' else f'.{{0,{size}}}' if size else '[01]' if kind == 'BOOLEAN'
                      else r'-?\d+(\.\d+)?')


def load(db, tables, path):
    table = tables.get(path.stem.lower())
    if not table:
        return fail(f'{path.name}: no table of this name')
    kinds = dict(columns(db, table))
    rows = read(path)
    names = [name for name in rows[0] if name] if rows else []
    absent = [name for name in names if name not in kinds]
    if absent:
        return fail(f'{path.name}: table {table} has no column {", ".join(absent)}')
    forms = {name: form(kind).fullmatch for name, kind in kinds.items()}
    insert = f'INSERT INTO {table} ({", ".join(names)}) VALUES ({", ".join("?" * len(names))})'
    for n, row in enumerate(rows, 2):
        if None in row or None in row.values():
            fail(f'{path.name}:{n}: not as many fields as the first line')
            continue
        for name, value in row.items():
            if not forms[name](value):
                fail(f'{path.name}:{n}: {name} is {kinds[name]} and cannot hold "{value}"')
        try:
            db.execute(insert, list(row.values()))
        except sqlite3.Error as error:
            fail(f'{path.name}:{n}: {error}')


def check_tables(db, tables):
    for table in tables.values():
        kinds = columns(db, table)
        for name, kind in kinds:
            if not re.fullmatch(r'TEXT(\(\d+\))?|BOOLEAN|INTEGER|DOUBLE|MOEDA', kind):
                fail(f'{table}.{name}: type {kind}')
        leading = {row[0] for index in db.execute(f'PRAGMA index_list({table})').fetchall()
                   for row in db.execute(f'SELECT name FROM pragma_index_info(?) WHERE seqno = 0', [index[1]])}
        for _, _, other, name, _, _, on_delete, _ in db.execute(f'PRAGMA foreign_key_list({table})'):
            if on_delete != 'CASCADE':
                fail(f'{table}.{name}: rows stay when their {other} row is deleted')
            if name not in leading:
                fail(f'{table}.{name}: no index begins with it, so that deleting {other} rows reads the whole table')
    for table, (source, more) in COPIES.items():
        own, others = columns(db, table), columns(db, source)
        if own[:len(others)] != others or [c[0] for c in own[len(others):]] != more:
            fail(f'{table}: its columns are not those of {source}')


def check_rows(db):
    for fault, query in WRONG_ROWS.items():
        for what, in db.execute(query):
            fail(fault.format(what))


def check_backup(db, fichas):
    for ficha in fichas.values():       # child rows follow theirs in a backup
        above = fichas.get(ficha['Nu_Ficha_Pai'])
        if not above:
            continue
        for table in (above['No_Tabela'], ficha['No_Tabela']):
            if any(kind == 'MOEDA' for _, kind in columns(db, table)):
                fail(f'{table}: a table with or under a parent holds no MOEDA')
        parent = {(row[3], row[2]) for row in db.execute(f'PRAGMA foreign_key_list({ficha["No_Tabela"]})')}
        if ('Id_Sequencia_PAI', above['No_Tabela']) not in parent:
            fail(f'{ficha["No_Tabela"]}: Id_Sequencia_PAI does not refer to {above["No_Tabela"]}, the table of ficha '
                 f'{above["Nu_Ficha"]}')
    names = {}       # what a document copies from a code table must fit, or its backup line shifts
    for table, in db.execute("SELECT name FROM sqlite_master WHERE type = 'table' AND name LIKE 'CB!_%' ESCAPE '!'").fetchall():
        for name, kind in columns(db, table):
            names[name] = max(names.get(name, 0), text_size(kind) or 0)
    for table in sorted({ficha['No_Tabela'] for ficha in fichas.values()} - {''}):
        kinds = columns(db, table)
        for name, kind in kinds:
            if name.startswith('No_') and text_size(kind) < names.get(name, 0):
                fail(f'{table}.{name}: narrower than in its code table')
        if any(kind == 'TEXT' for _, kind in kinds):
            fail(f'{table}: a text without a size has no form in a backup')
        if table not in REBUILT and not any(row[5] for row in db.execute(f'PRAGMA table_info({table})')) \
                and not any(row[2] for row in db.execute(f'PRAGMA index_list({table})')):
            fail(f'{table}: nothing tells its rows apart')
        belongs = {(row[3], row[2]) for row in db.execute(f'PRAGMA foreign_key_list({table})')}
        if kinds[0][0] != 'Id_Declaracao' or table != 'DECLARACAO' and ('Id_Declaracao', 'DECLARACAO') not in belongs:
            fail(f'{table}: does not begin with a reference to its document')


# ---- Layouts --------------------------------------------------------------------------------------------------------

def layouts(db, table):
    found = {}
    for row in db.execute(f'SELECT * FROM {table} ORDER BY Nu_Ordem_Layout'):
        found.setdefault(row['Nu_Ficha'], []).append(row)
    return found


def check_positions(where, rows):
    end = 0
    for n, row in enumerate(rows, 1):
        if int(row['Nu_Ordem_Layout']) != n or row['Nu_Linha_Corrida'] != n:
            fail(f'{where}: field {row["Nu_Ordem_Layout"]} is number {n}')
        if row['Nu_Pos_Inicial'] != end + 1 or row['Nu_Pos_Final'] != end + row['Nu_Tamanho']:
            fail(f'{where}: field {n} does not follow the one before it')
        end = row['Nu_Pos_Final']
    return end


def check_delivery(db, ficha, rows):
    code, table = ficha['Nu_Ficha'], ficha['No_Tabela']
    for n, row in enumerate(rows, 1):
        if int(row['Nu_Ordem_Layout']) != n:
            fail(f'record {code}: field {row["Nu_Ordem_Layout"]} is number {n}')
    widths = [row['Nu_Tamanho'] for row in rows]
    if (size := sum(widths) + 12) != ficha['Nu_Tamanho_Registro']:
        fail(f'record {code}: its fields, hash and line end make {size} characters, not {ficha["Nu_Tamanho_Registro"]}')
    if code == 'H0':
        return
    kinds = dict(columns(db, table))
    if 'N' in kinds and not ficha['In_Numerada']:
        fail(f'ficha {code}: the rows of a list bear a number in the delivery file: In_Numerada must be 1')
    start = int(ficha['Nu_Pri_Cpo_Layout']) - 1
    if sum(widths[:start]) != int(KEY_SIZE.get(code, 39)):
        fail(f'record {code}: its body does not begin after the key')
    for row in rows[start:]:
        name, form = row['No_Campo'], row['Co_FormatoCol1']
        kind = kinds.get(name, '')
        allowed = FORMATS[kind.partition('(')[0]] if kind else '1 20'
        if name and not kind:
            fail(f'record {code}: {table} has no column {name}')
        elif form not in allowed.split():
            fail(f'record {code}: {name or "a field without a column"} has format {form}, but can be {allowed}')
        size = text_size(kind)
        if size and row['Nu_Tamanho'] < size and name != 'Co_Movimento_Periodo':
            fail(f'record {code}: {name} has up to {size} characters, its field {row["Nu_Tamanho"]}')


def check_import(db, ficha, rows, delivered):
    code = ficha['Nu_Ficha']
    kinds = dict(columns(db, ficha['No_Tabela']))
    if (size := check_positions(f'import {code}', rows) + 2) != ficha['Nu_Tamanho_Registro']:
        fail(f'import {code}: its fields and line end make {size} characters, not {ficha["Nu_Tamanho_Registro"]}')
    places = {row['Nu_Ordem_Layout']: f'{row["Nu_Pos_Inicial"]}-{row["Nu_Pos_Final"]}' for row in rows}
    for field in IMPORT_KEYS[code].split():
        number, place = field.split(':')
        if places.get(number) != place:
            fail(f'import {code}: field {number} must be at {place}')
    if code in RESERVED_115_126 and places['11'] != '115-126':
        fail(f'import {code}: field 11 must be at 115-126')
    for name in delivered - {row['No_Campo'] for row in rows} - set(NOT_IMPORTED):
        fail(f'import {code}: DIC_LINHAS_IMPORTACAO.tsv has no field for {name}, which the ficha delivers')
    for row in rows:
        if row['In_Tipo_Apresentacao'] != 3 or not row['No_Descricao']:
            fail(f'import {code}: field {row["Nu_Ordem_Layout"]} cannot be named in an issue')
        for message in row['Co_Mensagem'].split():
            if not db.execute('SELECT 1 FROM CB_MENSAGENS WHERE Co_Mensagem = ?', [message]).fetchone():
                fail(f'import {code}: field {row["Nu_Ordem_Layout"]} has no text for {message}')
        if not ficha['Nu_Pri_Cpo_Layout'] <= row['Nu_Ordem_Layout'] <= ficha['Nu_Ult_Cpo_Layout']:
            if row['No_Campo'] in kinds:
                fail(f'import {code}: {row["No_Campo"]} is not among the fields {ficha["Nu_Pri_Cpo_Layout"]} to '
                     f'{ficha["Nu_Ult_Cpo_Layout"]} that DIC_FICHAS_IMPORTACAO.tsv says are stored')
            continue
        name = row['No_Campo']
        if name and name not in kinds:
            fail(f'import {code}: {ficha["No_Tabela"]} has no column {name}')
        elif (text_size(kinds.get(name, '')) or 99) < row['Nu_Tamanho']:
            fail(f'import {code}: field {row["Nu_Ordem_Layout"]} is wider than {name}')


def check_layouts(db, fichas):
    delivery = layouts(db, 'DIC_LINHAS')
    for code in sorted(delivery.keys() - fichas.keys()):
        fail(f'record {code}: no such ficha')
    shown = {code for code, in db.execute('SELECT Nu_Ficha FROM DIC_TREEVIEW_ITEM')}
    for code, ficha in fichas.items():
        if code in delivery:
            check_delivery(db, ficha, delivery[code])
        elif code in shown and ficha['No_Tabela'] not in ('', 'DEBITO'):     # the debits share one record
            fail(f'ficha {code}: DIC_LINHAS.tsv has no record for it, and so it would not be delivered')
        names = [name for name, _ in columns(db, ficha['No_Tabela'])] if ficha['No_Tabela'] else []
        for name in ficha['No_Ordem'].split():
            if name not in names:
                fail(f'ficha {code}: {ficha["No_Tabela"]} has no {name} to sort by')
    delivered = {}      # each list delivers all of its rows, the fichas of a single row share it
    for code in delivery.keys() & fichas.keys() - {'H0', '001'}:        # 001 is in the head of the file
        place = fichas[code]['No_Tabela'], f'ficha {code}' if fichas[code]['In_Numerada'] else 'any ficha'
        delivered.setdefault(place, set()).update(row['No_Campo'] for row in delivery[code])
    for (table, place), names in delivered.items():
        for name, _ in columns(db, table):
            if not re.match('Id_|No_(MesAno|Periodo|TrimestreAno)|.*_Inv$', name) \
                    and name not in names and name not in NOT_DELIVERED:
                fail(f'{table}.{name}: DIC_LINHAS.tsv has no field for it in {place}, and so it would not be delivered')
    for code, size in SIZES.items():
        if fichas[code]['Nu_Tamanho_Registro'] != int(size):
            fail(f'record {code}: must have {size} characters, has {fichas[code]["Nu_Tamanho_Registro"]}')
    for group in SAME_SIZE:
        if len({fichas[code]['Nu_Tamanho_Registro'] for code in group.split()}) > 1:
            fail(f'records {group}: must have one size')
    imports = layouts(db, 'DIC_LINHAS_IMPORTACAO')
    for ficha in db.execute('SELECT * FROM DIC_FICHAS_IMPORTACAO').fetchall():
        if ficha['Nu_Ficha'] in IMPORT_KEYS:
            names = {row['No_Campo'] for row in delivery[ficha['Nu_Ficha']]} - {''}
            check_import(db, ficha, imports.get(ficha['Nu_Ficha'], []), names)


def build():
    """The whole database in memory, and its table names by their lower-case form."""
    db = sqlite3.connect(':memory:')
    db.execute('PRAGMA foreign_keys = ON')
    db.executescript((DATA / 'tables.sql').read_text(encoding='utf8'))
    tables = {name.lower(): name for name, in db.execute("SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'")}
    for path in sorted(DATA.rglob('*.tsv')):
        load(db, tables, path)
    db.commit()
    return db, tables


def check(db, tables):
    check_tables(db, tables)
    check_rows(db)
    db.row_factory = sqlite3.Row
    fichas = {row['Nu_Ficha']: row for row in db.execute('SELECT * FROM DIC_FICHAS')}
    for code, ficha in fichas.items():
        if ficha['No_Tabela'] and ficha['No_Tabela'].lower() not in tables:
            fail(f'ficha {code}: tables.sql has no {ficha["No_Tabela"]}')
    if not faults:
        check_backup(db, fichas)
        check_layouts(db, fichas)
    print('\n'.join(faults) if faults else f'{len(tables)} tables and {len(fichas)} fichas are consistent')
    return 1 if faults else 0


if __name__ == '__main__':
    sys.exit(check(*build()))
