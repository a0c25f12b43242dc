#!/usr/bin/env python3
"""Compares the messages with the program, in which each code stands whole.

Tells the codes that have no text and the texts that nothing shows, and ends with status 1 when there are any.
"""
import re
import sys
from pathlib import Path

ROOT = Path(__file__).resolve().parent.parent


def codes(pattern, *files):
    return {code for file in files for code in re.findall(pattern, file.read_text(encoding='utf8'), re.M)}


texts = codes(r'^\d{7}(?=\t)', ROOT / 'schema/codes/CB_MENSAGENS.tsv')
shown = codes(r'(?<=[":|])(?!0{7}|2004)\d{7}(?=["|])', *ROOT.glob('src/**/*.cpp'), *ROOT.glob('src/**/*.h'))
imports = codes(r'\b\d{7}\b', *ROOT.glob('schema/DIC_*_IMPORTACAO.tsv'))
faults = [f'{code} has no text' for code in sorted(shown - texts)]
faults += [f'{code}: nothing shows this text' for code in sorted(texts - shown - imports)]
print('\n'.join(faults) or f'{len(texts)} messages are shown')
sys.exit(bool(faults))
