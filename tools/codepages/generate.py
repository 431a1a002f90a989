#!/usr/bin/env python3
"""Writes src/core/CodePages.inc: the upper halves of the single-byte code pages.

Run it from the root of the repository after a change to the list below.
"""

from pathlib import Path

UNASSIGNED = 0xFFFD

# Python's codec, the names of the encoding, and the bytes that differ from Python's table.
PAGES = [
    ("koi8_r", ["KOI8-R"], {}),
    ("koi8_u", ["KOI8-U", "KOI8-RU"], {}),
    ("iso8859_2", ["ISO-8859-2", "latin2", "iso-ir-101"], {}),
    ("iso8859_3", ["ISO-8859-3", "latin3", "iso-ir-109"], {}),
    ("iso8859_4", ["ISO-8859-4", "latin4", "iso-ir-110"], {}),
    ("iso8859_5", ["ISO-8859-5", "cyrillic", "iso-ir-144"], {}),
    ("iso8859_6", ["ISO-8859-6", "ISO-8859-6-I", "ECMA-114", "ASMO-708", "arabic", "iso-ir-127"], {}),
    # the edition of 1987
    ("iso8859_7", ["ISO-8859-7", "ECMA-118", "greek", "iso-ir-126"], dict.fromkeys([0xA4, 0xA5, 0xAA], UNASSIGNED)),
    # the edition of 1988
    ("iso8859_8", ["ISO-8859-8", "ISO 8859-8-I", "iso-ir-138", "hebrew"],
     {0xAF: 0x203E, 0xFD: UNASSIGNED, 0xFE: UNASSIGNED}),
    ("iso8859_9", ["ISO-8859-9", "iso-ir-148", "latin5"], {}),
    ("iso8859_10", ["ISO-8859-10", "iso-ir-157", "latin6", "ISO-8859-10:1992"], {}),
    ("iso8859_13", ["ISO-8859-13"], {}),
    ("iso8859_14", ["ISO-8859-14", "iso-ir-199", "latin8", "iso-celtic"], {}),
    ("iso8859_16", ["ISO-8859-16", "iso-ir-226", "latin10"], {}),
    ("cp850", ["IBM850", "CP850"], {}),
    ("cp874", ["IBM874", "CP874"], {}),
    ("cp866", ["IBM866", "CP866"], {}),
    ("cp1250", ["windows-1250", "CP1250"], {}),
    ("cp1251", ["windows-1251", "CP1251"], {}),
    ("cp1252", ["windows-1252", "CP1252", "ISO-8859-1"], {}),
    ("cp1253", ["windows-1253", "CP1253"], {}),
    ("cp1254", ["windows-1254", "CP1254"], {}),
    ("cp1255", ["windows-1255", "CP1255"], {}),
    ("cp1256", ["windows-1256", "CP1256"], {}),
    ("cp1257", ["windows-1257", "CP1257"], {}),
    ("cp1258", ["windows-1258", "CP1258"], {}),
    ("mac_roman", ["Apple Roman"], {}),
    ("hp_roman8", ["roman8", "hp-roman8"], dict.fromkeys(range(0x80, 0xA0), UNASSIGNED)),
]


def upper_half(codec, changes):
    for byte in range(0x80, 0x100):
        decoded = bytes([byte]).decode(codec, errors="replace")
        yield changes.get(byte, ord(decoded))


lines = ["// Made by tools/codepages/generate.py. Each page: its names, then the characters of bytes 0x80 to 0xFF.", ""]
for codec, names, changes in PAGES:
    units = [f"0x{unit:04X}" for unit in upper_half(codec, changes)]
    lines.append("{{" + ", ".join(f'"{name}"' for name in names) + "},")
    rows = [", ".join(units[i : i + 12]) for i in range(0, 128, 12)]
    lines.append(" {" + ",\n  ".join(rows) + "}},")

Path("src/core/CodePages.inc").write_text("\n".join(lines) + "\n")
