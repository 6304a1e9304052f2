#!/usr/bin/env python3
"""Writes platform/base/code_page_tables.h: the upper halves of the code pages and
every letter in them with its case partners, its place in the alphabet and its accent, and what
letters become with the accents that follow them in decomposed text."""
import sys
import unicodedata

PAGES = [1250, 1251, 1252, 1253, 1254, 1257, 437, 850, 852, 866]
LATIN = 'abcdefghijklmnopqrstuvwxyz'
GREEK = 'αβγδεζηθικλμνξοπρστυφχψω'
CYRILLIC = 'абвгґдђѓеєжзѕиіїйјклљмнњопрстћќуўфхцчџшщъыьэюя'
ALPHABET = LATIN + GREEK + CYRILLIC
# Letters that do not decompose: base letter and a rank behind the real accents.
SPECIAL = {'ß': ('s', 60), 'æ': ('a', 61), 'œ': ('o', 62), 'ø': ('o', 60), 'ł': ('l', 60), 'đ': ('d', 60),
           'ð': ('d', 61), 'þ': ('t', 61), 'ı': ('i', 60), 'ƒ': ('f', 60), 'ª': ('a', 63), 'º': ('o', 63),
           'µ': ('μ', 60), 'ς': ('σ', 60), 'ⁿ': ('n', 63), 'ё': ('е', 5), 'ŀ': ('l', 61)}


def single(text, fallback):
    return text if len(text) == 1 else fallback


pages = {}
for page in PAGES:
    row = []
    for byte in range(128, 256):
        try:
            row.append(ord(bytes([byte]).decode('cp%d' % page)))
        except UnicodeDecodeError:
            row.append(byte)
    pages[page] = row

codes = sorted({c for row in pages.values() for c in row} | set(range(0x41, 0x5B)) | set(range(0x61, 0x7B)))
marks = []
letters = []
for code in codes:
    char = chr(code)
    if unicodedata.category(char) not in ('Lu', 'Ll', 'Lo') and char != 'ⁿ':
        continue
    lower = single(char.lower(), 'i')
    upper = single(char.upper(), char)
    if char in 'µⁿ':
        upper = char
    if lower in SPECIAL:
        base, accent = SPECIAL[lower]
    elif lower in ALPHABET:
        base, accent = lower, 0
    else:
        parts = unicodedata.normalize('NFD', lower)
        base = parts[0]
        key = parts[1:]
        if key not in marks:
            marks.append(key)
        accent = 1 + marks.index(key)
    if char == 'İ':
        accent = 59
    letters.append((code, ord(lower), ord(upper), ALPHABET.index(base) + 1, accent))

for page in PAGES:
    seen = {}
    inside = set(range(128)) | set(pages[page])
    for code, lower, upper, order, accent in letters:
        if code in inside:
            key = (order, accent, code != lower)
            assert key not in seen, (page, hex(code), hex(seen[key]))
            seen[key] = code

out = ['#pragma once', '', '#include <string_view>', '', '// Made by scripts/make_code_pages.py.', '', 'namespace quillbox::code_pages {', '',
       'struct Page {', '  int number;', '  char16_t high[128];  // of the bytes 128 to 255', '};',
       'inline constexpr Page kPages[] = {']
for page in PAGES:
    out.append('    {%d, {' % page)
    row = pages[page]
    for i in range(0, 128, 16):
        out.append('        ' + ' '.join('0x%04X,' % c for c in row[i:i + 16]))
    out.append('    }},')
out += ['};', '', '// Sorted by code. `order` is the place of the base letter in the alphabets: Latin a-z',
        '// is 1 to 26, then Greek, then Cyrillic.', 'struct Letter {', '  char16_t code, lower, upper;',
        '  unsigned char order, accent;', '};', 'inline constexpr Letter kLetters[] = {']
line = '   '
for letter in letters:
    item = ' {0x%X, 0x%X, 0x%X, %d, %d},' % letter
    if len(line) + len(item) > 108:
        out.append(line)
        line = '   '
    line += item
out += [line, '};', '', '// A letter and the accent behind it, and the letter that they are. Sorted.', 'struct Composition {',
        '  char16_t letter, accent, composed;', '};', 'inline constexpr Composition kCompositions[] = {']
line = '   '
pairs = [(unicodedata.decomposition(chr(code)).split(), code) for code in codes]
pairs = [(int(parts[0], 16), int(parts[1], 16), code) for parts, code in pairs
         if len(parts) == 2 and not parts[0].startswith('<')]
for pair in sorted(pairs):
    item = ' {0x%X, 0x%X, 0x%X},' % pair
    if len(line) + len(item) > 108:
        out.append(line)
        line = '   '
    line += item
out += [line, '};', '']


def latin_base(code):
    char = {'Ħ': 'H', 'ħ': 'h', 'Ŋ': 'N', 'ŋ': 'n', 'Ŧ': 'T', 'ŧ': 't'}.get(chr(code), chr(code))
    base = unicodedata.normalize('NFKD', char)[0]
    return base if base.isascii() and base.isalpha() else '.'


out += ['// Of the Latin letters in two ranges of Unicode: the letter without its accents, or ".".',
        'struct LatinRange {', '  char16_t first;', '  std::string_view bases;', '};',
        'inline constexpr LatinRange kLatinRanges[] = {']
for first, end in ((0x100, 0x250), (0x1E00, 0x1F00)):
    bases = ''.join(latin_base(code) for code in range(first, end))
    out += ['    {0x%X,' % first] + ['     "%s"' % bases[i:i + 96] for i in range(0, len(bases), 96)] + ['    },']
out += ['};', '', '}  // namespace quillbox::code_pages', '']
with open(sys.argv[1] if len(sys.argv) > 1 else 'platform/base/code_page_tables.h', 'w', newline='\n') as f:
    f.write('\n'.join(out))
