#!/usr/bin/env python3
"""Writes src/core/BaseLetters.inc: letters with accents and the letters that they stand on.

Usage: tools/tables/base_letters.py > src/core/BaseLetters.inc   (Python with Unicode 14 or later)
"""
import unicodedata

HANGUL = range(0xAC00, 0xD7A4)
BALINESE = range(0x1B00, 0x1B80)
DIAERESIS_TONOS = 0x0344  # a mark itself, not a letter with one


def is_accented(code):
    mapping = unicodedata.decomposition(chr(code)).split()
    canonical = len(mapping) > 1 and not mapping[0].startswith("<")
    return canonical and code not in HANGUL and code not in BALINESE and code != DIAERESIS_TONOS


rows = [(code, ord(unicodedata.normalize("NFD", chr(code))[0]))
        for code in range(0xC0, 0x10000) if is_accented(code)]

print("// Written by tools/tables/base_letters.py.")
for start in range(0, len(rows), 6):
    print(" ".join("{0x%04X, 0x%04X}," % row for row in rows[start:start + 6]))
