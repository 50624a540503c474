#!/usr/bin/env python3
"""Draws the looks of recipes/*.json as PNG files.

    /usr/bin/python3 tools/art/draw.py                     every look at 110 and 220 px per cell (scale 1 and 2)
    /usr/bin/python3 tools/art/draw.py ice-2 "crate-.*"    only these looks (regular expressions); names go before options
    /usr/bin/python3 tools/art/draw.py --scale 1.5 3       other sizes; scale 1 = screen of 1920 x 1080, 110 px per cell
    /usr/bin/python3 tools/art/draw.py --out /tmp/looks    another folder than .cache/looks

The pictures are written to 1x/NAME.png and 2x/NAME.png. Only looks that have changed are drawn again. The icons and the font
come from two npm packages, which build-art.py downloads. The build packs all looks into the pages that the game loads.

A RECIPE FILE contains all looks of a feature. Every file in recipes/ is read, and every folder with drawings: to add some, add
a file or a folder. A name may be defined only once.
    pages    the group of pages that contains its looks; the game loads and releases the pages of a group together
             "none": its looks are only layers of others, so the game doesn't get them
    looks    see below
    paths    names by which the game's code finds some of them: {"Sprites/Icons/kite": "kite"}
    larger   {"kite": 1.4}: drawn larger by this factor, because screens enlarge it; 1.4 alone applies to all looks of the file
    start    looks that the first frame needs, from any recipe file
    tints, pieces, and the sections for people

A LOOK is a stack of layers, from back to front, on a canvas of 220 x 220 units: one cell of the board.
Two units are one pixel at scale 1.
    layers   the stack
    canvas   [width, height] if it is not one cell
    edge     colour of the edge around icons; use a dark tone of the icon's own colour
    finish   "icon" or "bonus" for the whole stack (see pieces/common.svg)
    blur     blurs the whole look, in units: for things in the background
    pages    its group of pages, if that isn't the group of its file
    pivot    [x, y] from the lower left, 0..1: the point that SpriteRenderer puts at its object's position (default: the middle)
    unit     px at scale 1 for one unit of the world (default: 110, a cell of the board)
    covers   true: it is part of a view that covers the screen, such as a room. Upright phones get it at scale 2, because they enlarge it.
             To save GPU memory, large ones are loaded only when they are drawn, not with their group
    of       another look, to be drawn with some of its parts replaced:  with  {"kite": "kite-torn"}. Only the difference is kept,
             to be shown on top of the other look
    picture  a finished JPG or PNG instead of layers; it gets a page of its own, the same for both scales
    nine     [top, right, bottom, left] insets for nine-slice stretching, in px at scale 1; 0 0 = do not stretch that way
    margin   [top, right, bottom, left] empty margin that holds the baked shadow, in px at scale 1
    each     a section or a list of them: the look is made once for each name in it, which replaces every "*" (default: "pieces")

A LAYER is one of
    part     an SVG file in any folder, without ".svg"; paint.py supports only some filters
    icon     a fluent-emoji icon
    look     another look
    person   a person from recipes/people.json, with  as  "bust", "figure" or "portrait",  mood  and, for a figure,  pose
    board    rows of a small board, one look per cell: "star clover! -"; "!" keeps a cell bright, the others are faded, - is empty
and may have
    at       [x, y] of its middle (default: middle of the canvas)
    size     width in units (default: the whole canvas)
    stands   [[x, y, factor], ...] instead of at and size: draws the look once for each entry, its pivot at x, y, scaled by the factor
    turn     degrees
    stretch  [x, y] factors
    clip     the part to keep: [x, y, width, height] in units of the icon (0..32), or an SVG path
    tint     name of a tint, or {"map": [dark, ..., light]} to colour by brightness,
             or {"hue": degrees, "sat": factor, "light": factor}
    gloss    [[x, y, rx, ry, turn, opacity], ...] white highlights in units of the icon; put them at the upper right
    finish   "icon" (default for icons), "bonus", "none" (default for all others)

A PERSON is a line of words, such as {"hair": "bun silver", "wear": "shawl teal"}: a word of the section "hair" and a
colour of "paints". The words refer to parts in people/; see people/README.md.
"""
import argparse, ctypes, functools, glob, hashlib, inspect, json, multiprocessing, os, re, sys

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
CACHE = os.environ.get('ART_CACHE', os.path.join(ROOT, '.cache'))
# The folders with recipes and parts: the one in content, and those that the programs make-*.py have generated.
KITS = [os.path.join(ROOT, 'content', 'art')] + sorted(glob.glob(os.path.join(CACHE, 'made', '*')))
ICONS = os.path.join(CACHE, 'icons.json')  # only the icons that recipes use
if not os.path.exists(ICONS):
    sys.exit('The icons are missing; tools/art/build-art.py fetches them.')
from PIL import Image, ImageChops, ImageFilter

import paint

Image.MAX_IMAGE_PIXELS = None


# ---------------------------------------------------------------- reads all recipes and drawings
def read(path):
    with open(os.path.join(ROOT, path), encoding='utf-8') as f:
        return f.read()


def files(kind):
    "The files of this kind in all kits, with paths relative to the project's root."
    return [os.path.relpath(f, ROOT) for kit in KITS for f in sorted(glob.glob(os.path.join(kit, kind)))]


def inside(svg):
    return re.sub(r'^.*?<svg[^>]*>|</svg>\s*$', '', svg, flags=re.S)


class Names(dict):
    """A dictionary that accepts every name only once, and remembers the file that defines it."""

    def __init__(self, kind):
        self.kind, self.file = kind, {}

    def add(self, name, value, file):
        if name in self:
            sys.exit(f'"{name}" ({self.kind}) is defined twice: in {self.file[name]} and in {file}')
        self[name], self.file[name] = value, file


def once(pairs):
    names = [name for name, _ in pairs]
    for name in names:
        if names.count(name) > 1:
            sys.exit(f'"{name}" is defined twice in {_file}')
    return dict(pairs)


def recipes(file):
    try:
        return json.loads(read(file), object_pairs_hook=once)
    except json.JSONDecodeError as error:
        sys.exit(f'{file}:{error.lineno}:{error.colno}: {error.msg}')


BOOK, PAGES = {s: Names(s) for s in ('larger', 'start', 'questions', 'paths')}, {}  # section -> names; file -> its group of pages
for _file in files('recipes/*.json'):
    _recipes = recipes(_file)
    if isinstance(_recipes.get('larger'), (int, float)):
        _recipes['larger'] = dict.fromkeys(_recipes['looks'], _recipes['larger'])
    for _section, _content in _recipes.items():
        if _section == 'pages':
            PAGES[_file] = _content
        elif _section != 'about':
            for _name in _content:
                BOOK.setdefault(_section, Names(_section)).add(_name, _content[_name] if isinstance(_content, dict) else None, _file)

# All keys described above. Others are errors, because a misspelt key would have no effect.
LOOK_KEYS = set('layers canvas edge finish blur pages pivot unit covers of with picture nine margin each'.split())
LAYER_KEYS = set('part icon look person as mood pose board at size stands turn stretch clip tint gloss finish'.split())
LOOKS = Names('look')
for _name, _look in BOOK['looks'].items():
    for _key in [k for k in _look if k not in LOOK_KEYS] + [k for layer in _look.get('layers', []) for k in layer if k not in LAYER_KEYS]:
        sys.exit(f'{BOOK["looks"].file[_name]}: "{_name}" has the unknown field "{_key}"')
    _each = _look.get('each', 'pieces')
    for _word in (w for s in ([_each] if isinstance(_each, str) else _each) for w in BOOK[s]) if '*' in _name else ['*']:
        LOOKS.add(_name.replace('*', _word), json.loads(json.dumps(_look).replace('*', _word)), BOOK['looks'].file[_name])

for _name, _look in LOOKS.items():
    if 'of' in _look:
        LOOKS[_name] = {**LOOKS[_look['of']], **_look}

PARTS, COMMON = Names('drawing'), Names('common drawing')
for _file in files('*/*.svg'):
    if not _file.endswith('/common.svg'):
        PARTS.add(os.path.basename(_file)[:-4], None, _file)
        continue
    for _m in re.finditer(r'<(filter|linearGradient|radialGradient) id="([^"]+)".*?</\1>', read(_file), re.S):
        COMMON.add(_m[2], _m[0], _file)

with open(ICONS, encoding='utf-8') as f:
    _set = json.load(f)


def canvas(name):
    return LOOKS[name].get('canvas', [220, 220])


def pages(name):
    "The group of pages that contains a look."
    for first in ('start', 'questions'):
        if name in BOOK[first]:
            return first
    group = LOOKS[name].get('pages') or PAGES.get(LOOKS.file[name])
    return group or sys.exit(f'{LOOKS.file[name]}: "{name}" has no "pages"')


def standing(layer):
    "The layer, repeated for each place in `stands`."
    if 'stands' not in layer:
        return [layer]
    (w, h), (px, py) = canvas(layer['look']), LOOKS[layer['look']].get('pivot', [.5, 0])
    return [{**layer, 'at': [x + (.5 - px) * w * k, y + (py - .5) * h * k], 'size': w * k} for x, y, k in layer['stands']]


# ---------------------------------------------------------------- people
class Person:
    """Turns a line of words into lists of parts and colours, and draws the person as a doll: 0, 0 is between its feet."""
    BOXES = {'bust': (-200, -500, 400, 400), 'figure': (-230, -530, 460, 560), 'portrait': (-178, -490, 356, 356)}

    def __init__(self, name):
        line = next(BOOK[s][name] for s in ('heroines', 'townspeople', 'avatars') if name in BOOK[s])
        self.line, self.colours, self.swap, self.parts = line, {s: c for s, c in BOOK['slots'].items()}, {}, {}
        self.colours['skin'] = line['skin']
        self.add(BOOK['skin'][line['skin']])
        self.words('age', line.get('age', 'young'))
        self.words('wear', line['wear'], 'cloth', 'sleeve')
        self.words('hair', line['hair'], 'hair', 'brow', 'beard')
        for word in line.get('hat', []):
            self.words('hat', word, 'hat')
        for word in line.get('extra', []):
            self.words('extra', word)
        self.colours.update({slot: line[slot] for slot in BOOK['slots'] if slot in line and slot not in ('skin', 'hair', 'hat')})

    def add(self, more):
        self.colours.update(more.get('colours', {}))
        self.swap.update(more.get('swap', {}))
        for place, names in more.items():
            if isinstance(names, list):
                self.parts[place] = self.parts.get(place, []) + names

    def words(self, section, words, *slots):
        word, *colour = words.split()
        self.colours.update({slot: colour[0] for slot in slots if colour})
        self.add(BOOK[section].get(word) or {'hat': ['hat-' + word]} if section == 'hat' else BOOK[section][word])

    def mood(self, name):
        mood = {**BOOK['moods'][name], **self.line.get('moods', {}).get(name, {})}
        return {**self.mood(mood['like']), **mood} if 'like' in mood else mood

    def part(self, name, mirror=False):
        """The part's drawing. "name*" mirrors it; the light still comes from the upper right."""
        if name.endswith('*'):
            return self.part(name[:-1], True)
        svg = inside(read(PARTS.file[name]))
        if mirror:
            svg = re.sub(rf'url\(#((?:{"|".join(BOOK["slots"])})(?:-light|-mid|-dark|-deep)?|doll-(?:big|soft|fine|sleeve))\)', r'url(#\1-m)', svg)
            svg = f'<g transform="scale(-1 1)">{svg}</g>'
        return svg

    def doll(self, mood, pose):
        face = self.mood(mood)
        pose = {**face, **pose}
        swap = {**self.swap, **face.get('swap', {})}  # parts that replace others, such as smaller eyes for grown-ups
        lay = lambda *names: ''.join(self.part(swap.get(name, name)) for name in names)
        its = lambda place: lay(*self.parts.get(place, []))
        arms = pose.get('arms', ['arm-down', 'arm-down*'])
        wide, tall = BOOK['shape'][self.line.get('shape', 'round')]
        tilt = f'<g transform="rotate({pose.get("tilt", 0)} 0 -210) translate(0 {-200 * (1 - tall):g}) scale({wide} {tall})">'
        look = '<g transform="translate({} {})">'.format(*pose.get('look', [0, 0]))  # moves the face, so that the head seems to turn
        return ''.join([
            tilt, its('behind'), '</g>',
            lay('body'), '<g filter="url(#doll-big)"><g clip-path="url(#body-shape)">', its('clothes'), '</g></g>', lay('neck-shadow'),
            lay(*(arm for arm in arms if not arm.startswith('over:'))), its('neck'),
            tilt, lay('head'), look, lay('nose'), its('face'), lay(face['eyes'], face['mouth']), its('over-face'), '</g>',
            its('hair'), look, lay(face['brows']), its('glasses'), '</g>', its('hat'), '</g>',
            lay(*(arm[5:] for arm in arms if arm.startswith('over:')))])

    def draw(self, kind, mood=None, pose=None):
        pose = BOOK['poses'][pose] if pose else {}
        mood = mood or pose.get('mood') or self.line.get('mood', 'friendly')
        if kind == 'portrait':  # the clip path lets hair and hats extend above the rim
            svg = (self.part('portrait-ground') + '<clipPath id="portrait-in"><path d="M-190 -520H190V-306H141A141 141 0 0 1 -141 -306H-190Z"/></clipPath>'
                   f'<g clip-path="url(#portrait-in)"><g transform="translate(0 -66) scale(.86)">{self.doll(mood, {"arms": ["arm-down", "arm-down*"]})}</g></g>'
                   + self.part('portrait-rim'))
        else:
            svg = (self.part('ground-shadow') if kind == 'figure' else '') + f'<g filter="url(#doll-lift)">{self.doll(mood, pose)}</g>'
        x, y, w, h = self.BOXES[kind]
        return f'<defs>{"".join(p for i, p in self.paints() if f"url(#{i})" in svg)}</defs><g transform="translate({-x} {-y})">{svg}</g>', w, h

    def paints(self):
        """Gradients for each slot: url(#slot) is a ball lit from the upper right, -light, -mid, -dark, -deep are plain; -m is for mirrored parts."""
        for slot, name in self.colours.items():
            tones = BOOK['paints'][name]
            for twin, cx in (('', .64), ('-m', .36)):
                stops = ''.join(f'<stop offset="{o}" stop-color="{c}"/>' for o, c in zip((0, .5, 1), tones))
                yield slot + twin, f'<radialGradient id="{slot}{twin}" cx="{cx}" cy=".26" r=".86">{stops}</radialGradient>'
                for tone, colour in zip(('light', 'mid', 'dark', 'deep'), tones):
                    yield f'{slot}-{tone}{twin}', f'<linearGradient id="{slot}-{tone}{twin}"><stop stop-color="{colour}"/></linearGradient>'


# ---------------------------------------------------------------- looks
class Drawing:
    """Combines many SVGs into one: makes their ids unique and remembers which finishes are used."""

    def __init__(self, name):
        self.name = name
        self.count = 0
        self.finishes = {}
        self.changed = LOOKS[name].get('with', {})
        # The canvas is enlarged on each side by this share of its width, and cut to size later. Otherwise the filters would shade its edges
        # like those of a shape.
        self.bleed = 0
        body = self.look(name)
        shared = ''.join(svg for i, svg in COMMON.items() if f'url(#{i})' in body)
        self.size = canvas(name)
        self.svg = f'<defs>{shared}{"".join(self.finishes.values())}</defs>{body}'

    def own_ids(self, svg):
        self.count += 1
        own = set(re.findall(r'\bid="([^"]+)"', svg))
        new = lambda m: f'{m[1]}{m[2]}-{self.count}' if m[2] in own else m[0]
        return re.sub(r'(\bid="|url\(#|href="#)([^")]+)', new, svg)

    def finish(self, kind, edge, svg):
        if kind == 'none':
            return svg
        key = f'finish-{kind}-{edge[1:]}'
        self.finishes[key] = COMMON['finish-' + kind].replace(f'id="finish-{kind}"', f'id="{key}"').replace('EDGE', edge)
        return f'<g filter="url(#{key})">{svg}</g>'

    def tint(self, tint, svg):
        if isinstance(tint, str):
            tint = {'map': BOOK['tints'][tint]}
        self.count += 1
        f = ''
        if 'map' in tint:
            colours = [[int(c[i:i + 2], 16) / 255 for i in (1, 3, 5)] for c in tint['map']]
            f += '<feColorMatrix values=".3 .59 .11 0 0 .3 .59 .11 0 0 .3 .59 .11 0 0 0 0 0 1 0"/><feComponentTransfer>'
            f += ''.join(f'<feFunc{k} type="table" tableValues="{" ".join(f"{c[i]:.3f}" for c in colours)}"/>' for i, k in enumerate('RGB'))
            f += '</feComponentTransfer>'
        if 'hue' in tint:
            f += f'<feColorMatrix type="hueRotate" values="{tint["hue"]}"/>'
        if 'sat' in tint:
            f += f'<feColorMatrix type="saturate" values="{tint["sat"]}"/>'
        if 'light' in tint:
            f += '<feComponentTransfer>' + ''.join(f'<feFunc{k} type="linear" slope="{tint["light"]}"/>' for k in 'RGB') + '</feComponentTransfer>'
        return (f'<filter id="tint-{self.count}" x="-300" y="-300" width="2400" height="2400" filterUnits="userSpaceOnUse" '
                f'color-interpolation-filters="sRGB">{f}</filter><g filter="url(#tint-{self.count})">{svg}</g>')

    def board(self, rows):
        grid = [row.split() for row in rows]
        w, h = 220 * len(grid[0]) + 44, 220 * len(grid) + 44
        svg = f'<rect width="{w}" height="{h}" rx="66" fill="#6e9cc9"/><rect x="8" y="8" width="{w - 16}" height="{h - 16}" rx="58" fill="#a9cbe8"/>'
        cells = [(f'<g transform="translate({22 + 220 * i} {22 + 220 * j})"', i + j, word) for j, row in enumerate(grid) for i, word in enumerate(row)]
        svg += ''.join(f'{place}>{self.look("cell-b" if odd % 2 else "cell-a")}</g>' for place, odd, _ in cells)
        svg += ''.join(f'{place} opacity="{1 if word[-1] == "!" else .4}">{self.look(word.strip("!"))}</g>' for place, _, word in cells if word != '-')
        return svg, w, h

    def source(self, layer):
        """The layer's drawing and its own size."""
        if 'icon' in layer:
            icon = layer['icon']
            if icon not in _set['icons'] and icon not in _set['aliases']:
                sys.exit(f'{LOOKS.file[self.name]}: "{self.name}" needs the icon "{icon}"; tools/art/build-art.py fetches it')
            icon = icon if icon in _set['icons'] else _set['aliases'][icon]['parent']
            return self.own_ids(_set['icons'][icon]['body']), 32, 32
        if 'part' in layer:
            svg = read(PARTS.file[layer['part']])
            x, y, w, h = map(float, re.search(r'viewBox="([^"]+)"', svg)[1].split())
            return f'<g transform="translate({-x} {-y})">{self.own_ids(inside(svg))}</g>', w, h
        if 'person' in layer:
            self.bleed = .12
            svg, w, h = Person(layer['person']).draw(layer['as'], layer.get('mood'), layer.get('pose'))
            return self.own_ids(svg), w, h
        if 'board' in layer:
            return self.board(layer['board'])
        return self.look(layer['look']), *canvas(layer['look'])

    def layer(self, layer, width, height, edge):
        svg, w, h = self.source(layer)
        if 'clip' in layer:
            self.count += 1
            kept = layer['clip']
            path = kept if isinstance(kept, str) else 'M{0} {1}h{2}v{3}h-{2}Z'.format(*kept)
            svg = f'<clipPath id="clip-{self.count}"><path d="{path}"/></clipPath><g clip-path="url(#clip-{self.count})">{svg}</g>'
        x, y = layer.get('at', [width / 2, height / 2])
        sx, sy = layer.get('stretch', [1, 1])
        zoom = layer.get('size', width) / w
        place = (f'<g transform="translate({x} {y}) rotate({layer.get("turn", 0)}) '
                 f'scale({zoom * sx:.5f} {zoom * sy:.5f}) translate({-w / 2} {-h / 2})">')
        svg = f'{place}{svg}</g>'
        if 'tint' in layer:
            svg = self.tint(layer['tint'], svg)
        svg = self.finish(layer.get('finish', 'icon' if 'icon' in layer else 'none'), edge, svg)
        for gx, gy, rx, ry, turn, o in layer.get('gloss', []):
            svg += f'{place}<ellipse cx="{gx}" cy="{gy}" rx="{rx}" ry="{ry}" fill="#fff" opacity="{o}" transform="rotate({turn} {gx} {gy})"/></g>'
        return svg

    def look(self, name):
        look = LOOKS[name]
        edge = look.get('edge', '#4a2e1a')
        piles = [{**pile, 'look': self.changed.get(pile['look'], pile['look'])} if 'look' in pile else pile for pile in look['layers']]
        svg = ''.join(self.layer(layer, *canvas(name), edge) for pile in piles for layer in standing(pile))
        return self.finish(look.get('finish', 'none'), edge, svg)

    def pixels(self, scale):
        if scale % 2 == 0:                      # exactly twice as large, so that the smaller one can be made from it
            return tuple(2 * v for v in self.pixels(scale // 2))
        return tuple(max(1, round(v * scale * BOOK['larger'].get(self.name, 1) / 2)) for v in self.size)

    def picture(self, scale):
        """Draws larger and scales down, since librsvg's edges are jagged. People need less of it, blurred looks none."""
        w, h = self.pixels(scale)
        k = 1 if w * h > 2.5e6 or 'blur' in LOOKS[self.name] else max(1, int((2 if self.bleed else 4) / scale))
        b = round(self.bleed * w)
        x, y = b * self.size[0] / w, b * self.size[1] / h
        view, size = (-x, -y, self.size[0] + 2 * x, self.size[1] + 2 * y), ((w + 2 * b) * k, (h + 2 * b) * k)
        return paint.paint(self.name, self.svg, view, size).reduce(k).crop((b, b, b + w, b + h))


class Draft(Drawing):
    """A look at scale 1 with half the smoothing, and none if it is large. Takes a third of the time, and one hardly sees a difference."""

    def pixels(self, scale):
        return super().pixels(1)

    def picture(self, scale):
        # `pixels` ignores this scale, so it only reduces the smoothing: 4 means none.
        return super().picture(4 if self.size[0] * self.size[1] > 1e6 else 2)


def in_turn(jobs, task, things):
    """Runs the task for many things on several cores, and yields each result as soon as it is ready. The processes keep freed
    memory for the next picture, which is a quarter faster."""
    def begin():
        os.environ['RAYON_NUM_THREADS'] = '1'
        libc, top_pad, trim_threshold, mmap_threshold = ctypes.CDLL(None), -2, -1, -3
        for what, size in ((top_pad, 1 << 28), (trim_threshold, 1 << 30), (mmap_threshold, 1 << 30)):
            libc.mallopt(what, size)
    with multiprocessing.get_context('fork').Pool(jobs, begin) as pool:
        yield from pool.imap_unordered(task, things)


METHOD = ''.join(map(inspect.getsource, (Drawing.pixels, Drawing.picture, paint)))  # a change to this code redraws everything


@functools.cache
def mark(name):
    "A hash of everything that the look depends on."
    look = LOOKS[name]
    if 'picture' in look:
        with open(os.path.join(ROOT, finished(name)), 'rb') as f:
            return hashlib.sha1(f.read()).hexdigest()
    try:
        drawing = Drawing(name)
    except KeyError as missing:
        sys.exit(f'{LOOKS.file[name]}: "{name}" refers to {missing}, which doesn\'t exist')
    return hashlib.sha1(f'{METHOD} {drawing.pixels(2)} {drawing.size} {drawing.svg}{look.get("blur", "")}'.encode()).hexdigest()


def finished(name):
    "The file of a look that is a finished picture."
    return os.path.join(ROOT, os.path.dirname(LOOKS.file[name]), '..', LOOKS[name]['picture'])


def draw(names=None, scales=(1, 2), out=os.path.join(CACHE, 'looks'), jobs=os.cpu_count(), kind=Drawing):
    """Draws looks that have changed. Returns the number of new pictures."""
    for scale in scales:
        os.makedirs(os.path.join(out, f'{scale:g}x'), exist_ok=True)
    for pattern in names or ():
        if not any(re.fullmatch(pattern, n) for n in LOOKS):
            sys.exit(f'There is no look "{pattern}"')
    known_file = os.path.join(out, 'drawn.json')
    known = json.load(open(known_file)) if os.path.exists(known_file) else {}
    names = [n for n in LOOKS if 'picture' not in LOOKS[n] and (not names or any(re.fullmatch(p, n) for p in names))]
    tasks = {}
    for name in names:
        missing = {s: file for s in sorted(scales, reverse=True) for file in [f'{s:g}x/{name}.png']
                   if known.get(file) != mark(name) or not os.path.exists(os.path.join(out, file))}
        if missing:
            tasks.setdefault(LOOKS[name].get('of', name), {})[name] = missing
    # The largest looks are drawn first, so that no core has to wait for them at the end.
    largest = sorted(tasks, key=lambda name: -len(tasks[name]) * canvas(name)[0] * canvas(name)[1])
    try:
        for looks in in_turn(jobs, draw_some, [(tasks[name], out, kind) for name in largest]) if tasks else ():
            known.update({file: mark(name) for name, missing in looks.items() for file in missing.values()})
    finally:
        json.dump(known, open(known_file, 'w'), indent=1, sort_keys=True)
    return sum(len(missing) for looks in tasks.values() for missing in looks.values())


def seen(drawing, scale):
    image, blur = drawing.picture(scale), LOOKS[drawing.name].get('blur')
    return image.filter(ImageFilter.GaussianBlur(blur * image.width / drawing.size[0])) if blur else image


def difference(image, other):
    "The parts of the picture that differ from the other one; everything else is transparent."
    bands, mask = image.split(), Image.new('L', image.size)
    for band, before in zip(bands, other.split()):
        mask = ImageChops.lighter(mask, ImageChops.difference(band, before))
    mask = mask.point(lambda change: min(255, 24 * change))
    return Image.merge(image.mode, [ImageChops.multiply(band, mask) for band in bands])


def draw_some(task):
    "Draws a look together with those that are variants of it (`of`), because they need its picture, too."
    looks, out, kind = task
    picture = functools.cache(lambda name, scale: seen(kind(name), scale))
    for name, missing in looks.items():
        image, whole = None, LOOKS[name].get('of')
        for scale, file in missing.items():
            twice = image and image.size == tuple(2 * v for v in Drawing(name).pixels(scale))
            image = image.reduce(2) if twice else difference(picture(name, scale), picture(whole, scale)) if whole else picture(name, scale)
            image.convert('RGBA').save(os.path.join(out, file), compress_level=1)
    return looks


if __name__ == '__main__':
    args = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    args.add_argument('look', nargs='*')
    args.add_argument('--scale', type=float, nargs='+', default=[1, 2])
    args.add_argument('--out', default=os.path.join(CACHE, 'looks'))
    args = args.parse_args()
    print(draw(args.look, args.scale, args.out), 'pictures drawn')
