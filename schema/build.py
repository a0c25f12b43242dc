#!/usr/bin/env python3
"""Builds the database file from the text of this folder: build.py FILE

Runs the three checks first. A fault is printed, and no file is written.
"""
import subprocess
import sys
import zlib
from pathlib import Path

import check_tables

HERE = Path(__file__).resolve().parent


def contents(db, table):
    """Checksum of a table's definition and rows. The revenue codes go with their tax groups."""
    names = ['TRIBUTO', 'TRIBUTO_GRUPO'] if table.startswith('TRIBUTO') else [table]
    parts = [tuple(row) for name in names for query in (
        f"SELECT sql FROM sqlite_master WHERE name = '{name}'", f'SELECT * FROM {name}') for row in db.execute(query)]
    return zlib.crc32(repr(parts).encode())


def main(target):
    checks = ['check_dictionaries.py', 'codes/check_codes.py']
    running = [subprocess.Popen([sys.executable, HERE / check]) for check in checks]
    db, tables = check_tables.build()
    if check_tables.check(db, tables) + sum(check.wait() for check in running):
        return 1
    # By these the program knows whether a table has changed since the build that a database comes from.
    for table, in db.execute('SELECT Nome_Tabela FROM HEADER_TABELAS').fetchall():
        db.execute('UPDATE HEADER_TABELAS SET Conteudo = ? WHERE Nome_Tabela = ?', [contents(db, table), table])
    new = target.with_name(target.name + '.new')
    new.unlink(missing_ok=True)
    # By this stamp the program knows a database of an earlier build, whose documents it takes over.
    db.execute(f"PRAGMA user_version = {zlib.crc32(''.join(db.iterdump()).encode()) & 0x7fffffff}")
    db.execute('ANALYZE')
    db.commit()
    db.execute('VACUUM INTO ?', [str(new)])
    new.replace(target)
    return 0


if __name__ == '__main__':
    sys.exit(main(Path(sys.argv[1])))
