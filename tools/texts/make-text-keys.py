#!/usr/bin/python3
"""Generates C++ names for the keys of content/texts/texts.csv that the code uses, and for those in old-names.csv:

    make-text-keys.py PROJECT_FOLDER OUT_FOLDER

"universal.daysShort$1" becomes TextId1 universal_daysShort, whose text has one placeholder. Some old keys have placeholders, but no
"$1": those in their English texts are counted. If two keys differ only in the "$1", the name refers to the newer one, which has it.
Cyrillic letters in a key are replaced by the Latin letters that look the same.
"""
import csv, glob, os, re, sys

LATIN = str.maketrans('аеорсухкАВЕКМНОРСТУХ', 'aeopcyxkABEKMHOPCTYX')


def rows(folder, file):
    try:
        with open(os.path.join(folder, file), encoding='utf-8', newline='') as stream:
            return [row for row in csv.reader(stream) if row][1:]
    except UnicodeDecodeError:
        sys.exit(f'{file} must be saved as UTF-8')


def write(folder, file, lines):
    text = '// Made from content/texts.\n' + ''.join(line + '\n' for line in sorted(lines))
    path = os.path.join(folder, file)
    if os.path.exists(path) and open(path, encoding='utf-8').read() == text:
        return                                          # nothing is recompiled if only texts were edited or moved
    with open(path, 'w', encoding='utf-8') as stream:
        stream.write(text)


project, out = sys.argv[1:]
texts = os.path.join(project, 'content/texts')
used = set()
for folder in ('src', 'tests', 'tools', 'bench'):
    for path in glob.iglob(f'{project}/{folder}/**/*.*', recursive=True):
        if path.endswith(('.cpp', '.h')):
            with open(path, encoding='utf-8') as source:
                used.update(re.findall(r'\bTextId::(\w+)', source.read()))
os.makedirs(out, exist_ok=True)
named = {}
for row in rows(texts, 'texts.csv'):
    key, _, suffix = row[0].partition('$')
    if not key:
        continue
    name = re.sub(r'[.-]', '_', key).translate(LATIN)
    if not re.fullmatch(r'[A-Za-z]\w*', name, re.ASCII):
        sys.exit(f'texts.csv: a key consists of letters, digits, dots and hyphens, not "{row[0]}"')
    if name not in named or suffix:
        named[name] = (int(suffix or len(set(re.findall(r'{[123]}', ''.join(row[1:2]))))), row[0])
write(out, 'TextIds.inc', [f'TEXT_ID(TextId{count}, {name}, "{key}")' for name, (count, key) in named.items() if name in used])
write(out, 'OldTextIds.inc', [f'inline constexpr const char* {name} = "{key}";' for name, key in rows(texts, 'old-names.csv')])
