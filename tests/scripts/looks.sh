# The filters that tools/art/paint.py computes itself look the same as librsvg's. Pictures that were drawn differently go to an atlas page
# with another name. Drafts look like the finished pictures.
set -eu
/usr/bin/python3 - <<'PYTHON'
import os, re, runpy, sys, tempfile
sys.path.insert(0, 'tools/art')
import draw, paint
from PIL import Image, ImageChops

SIZE = 880, 880
SHAPE = '''<g opacity=".9"><g transform="translate(110 110) scale(.8)" filter="url(#{})">
  <rect x="-70" y="-60" width="150" height="90" rx="30" fill="#e8542f"/><circle cy="30" r="50" fill="#e8542f"/></g></g>'''
filters = {name: svg.replace('EDGE', '#4a2e1a') for name, svg in draw.COMMON.items() if svg.startswith('<filter')}
for tint in {'hue': 40, 'sat': 1.3, 'light': .9}, {'map': ['#102040', '#c04040', '#ffe0a0']}:
    filters[str(tint)] = draw.Drawing('clover').tint(tint, '').split('<g ')[0]

drawings = {'star': draw.Drawing('star').svg}                              # an icon, with filters of its own
for name, svg in filters.items():
    # Some filters work only in a fixed region, made for drawings of people. SHAPE is partly outside, so the region is removed.
    svg = re.sub(r'filterUnits="userSpaceOnUse" x=\S+ y=\S+ width=\S+ height="\d+"', '', svg)
    drawings[name] = f'<defs>{svg}</defs>{SHAPE.format(re.search("id=.([-a-z0-9]+)", svg)[1])}'

wrong = []
for name, svg in drawings.items():
    ours, whole = paint.paint(name, svg, (0, 0, 220, 220), SIZE), paint.Sheet((0, 0, *SIZE), SIZE)
    whole.draw(f'<g transform="scale(4)">{svg}</g>')
    most = max(ImageChops.difference(*bands).reduce(4).getextrema()[1] for bands in zip(ours.split(), whole.image('RGBa', 'BGRa').split()))
    if most > 16:
        wrong.append(f'{name}: differs by {most} of 255')

pack, pages = runpy.run_path('tools/art/build-art.py')['pack'], set()
with tempfile.TemporaryDirectory() as folder:
    os.makedirs(f'{folder}/1x')
    for width in 20, 21:
        Image.new('RGBA', (width, 20), 'green').save(f'{folder}/1x/clover.png')
        pages.add(pack((folder, 'ui', 1, ['clover'], 'the same', folder))[1]['pages'][0]['file'])
if len(pages) < 2:
    wrong.append(f'Two pages are called {pages}')

for name in 'star', 'place-harbour', 'mila-bust-friendly':
    finished, draft = draw.Drawing(name).picture(2).reduce(2), draw.Draft(name).picture(1)
    if draft.size != finished.size or max(most for _, most in ImageChops.difference(draft, finished).reduce(4).getextrema()) > 24:
        wrong.append(f'The draft of {name} differs')
sys.exit('\n'.join(wrong) or 0)
PYTHON
