#!/usr/bin/env python3
"""Builds the database file from the text of this folder: build.py FILE

Beside it lies ZUNKELTA_TABELAS.db, which brings the reference tables to those who have the program already.
Runs the three checks first. A fault is printed, and no file is written.
"""
import subprocess
import sys
import zlib
from pathlib import Path

import check_tables

HERE = Path(__file__).resolve().parent


def number_tables(db):
    """Gives the reference tables their version, one more for each month of the Selic. Returns the release's date."""
    release, = db.execute('SELECT DataTabelasZunkElta FROM HEADER').fetchone()
    month, = db.execute('SELECT max(In_AnoMes) FROM CB_TAXA_SELIC').fetchone()
    db.execute('UPDATE HEADER SET VersaoTabelasZunkElta = VersaoTabelasZunkElta + (SELECT count(*) FROM CB_TAXA_SELIC), '
               'DataTabelasZunkElta = ?', [f'01/{month % 100:02}/{month // 100}'])
    db.execute('UPDATE HEADER_TABELAS SET (Versao_Tabela, Data_Versao) = '
               '(SELECT VersaoTabelasZunkElta, DataTabelasZunkElta FROM HEADER)')
    return release


def write_tables(db, path, release):
    path.unlink(missing_ok=True)
    db.execute('ATTACH ? AS file', [str(path)])
    db.execute(f"CREATE TABLE file.HEADER AS SELECT Versao, '{release}' AS data, "
               'VersaoTabelasZunkElta AS VersaoTabelasVNC, DataTabelasZunkElta AS DataTabelasVNC FROM main.HEADER')
    names = [name for name, in db.execute('SELECT Nome_Tabela FROM HEADER_TABELAS')]
    for name in ['HEADER_TABELAS', *names]:
        db.execute(f'CREATE TABLE file.{name} AS SELECT * FROM main.{name}')
    db.commit()
    db.execute('DETACH file')


def main(target):
    checks = ['check_dictionaries.py', 'codes/check_codes.py']
    running = [subprocess.Popen([sys.executable, HERE / check]) for check in checks]
    db, tables = check_tables.build()
    if check_tables.check(db, tables) + sum(check.wait() for check in running):
        return 1
    release = number_tables(db)
    new = target.with_name(target.name + '.new')
    new.unlink(missing_ok=True)
    # By this stamp the program knows a database of an earlier build, whose documents it takes over.
    db.execute(f"PRAGMA user_version = {zlib.crc32(''.join(db.iterdump()).encode()) & 0x7fffffff}")
    db.execute('ANALYZE')
    db.commit()
    db.execute('VACUUM INTO ?', [str(new)])
    write_tables(db, target.with_name('ZUNKELTA_TABELAS.db'), release)
    new.replace(target)
    return 0


if __name__ == '__main__':
    sys.exit(main(Path(sys.argv[1])))
