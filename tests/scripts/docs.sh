# The tests that the docs tell people to run exist, and so do the pages and pictures that they link to.
set -eu
/usr/bin/python3 - <<'PYTHON'
import glob, os, re, sys
code = ''.join(open(file, encoding='utf-8').read() for file in glob.glob('tests/**/*.cpp', recursive=True))
names = '\n'.join(re.findall(r'TEST_CASE\("(.*?)"\)', code)).lower()
wrong = []
for page in ['README.md', *glob.glob('docs/*.md')]:
    text = open(page, encoding='utf-8').read()
    for words in re.findall(r'\./test "(.*?)"', text):
        if words.lower() not in names and 'icecream' not in words:             # docs/feature.md adds a feature called icecream
            wrong.append(f'{page}: the name of no test contains "{words}"')
    for link in re.findall(r'\]\(([\w./-]+)', text):
        if '.' in link and not os.path.exists(os.path.join(os.path.dirname(page), link)):
            wrong.append(f'{page} links to {link}, which doesn\'t exist')
sys.exit('\n'.join(wrong) or 0)
PYTHON
