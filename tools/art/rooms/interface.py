"""What the player sees round the rooms: circles with their icons, dust and sparkle, the cards of the room list, old photos."""
import random

from .kit import *
from .living_room.things import cat
from .picture import part_of_room
from .plan import Room

# ---------------------------------------------------------------- over a room
WHITE_EDGE, LEAF = ['#FFFFFF', '#FFFFFF', '#F1E2C8', '#C39A6B'], ['#D9FF9C', '#9BE658', '#45B032', '#1D6424']


def circle():
    "Behind the icon of a step."
    return dot(-3, 6, 62, SHADOW, 0.3) + disc(0, 0, 62, ['#FFE7A8', '#FFCB6B', '#E98C36', '#874319'], 6) + disc(0, 0, 50, ['#FFFFFF', '#FFFDF6', '#FFF1D3', '#EDC88F'], 5)


def ring():
    "Where the icon is to be dropped."
    dashes = ''.join(turned(i * 30, rect(-17, -92, 34, 15, 7.5, '#FFFFFF')) for i in range(12))
    return dot(0, 0, 92, '#9BE658', 0.28) + ''.join(turned(i * 30, rect(-21, -96, 42, 23, 11.5, '#1D6424', 0.75)) for i in range(12)) + dashes


def arrow():
    "Upwards."
    d = 'M0 -52L44 -6H20V48H-20V-6H-44Z'
    return path(d, '#1D6424', '#1D6424', 18) + path(d, LEAF[1], LEAF[1], 8) + path('M0 -46L32 -12H14V8H-2Z', '#fff', opacity=0.45)


def dust():
    return ''.join(dot(x, y, r, gradient(['#FFFFFF', '#F6EDE0', '#D8C6AE'])) for x, y, r in ((-30, 10, 30), (26, 14, 28), (0, -14, 36), (44, -8, 18), (-46, -10, 17)))


def sparkle():
    d = 'M0 -46Q5 -5 46 0Q5 5 0 46Q-5 5 -46 0Q-5 -5 0 -46Z'
    return glow(0, 0, 44, 44, '#FFE36B', 0.9) + path(d, '#FFCB3D', '#FFCB3D', 5) + path(d, '#FFFBE0')


def middle(width, height, draw):
    return Drawing((width, height), (width / 2, height / 2), draw), []


SHARED = {
    'room-circle': middle(144, 150, circle),
    'room-ring': middle(212, 212, ring),
    'room-arrow': middle(124, 132, arrow),
    'room-dust': middle(132, 108, dust),
    'room-sparkle': middle(104, 104, sparkle),
}

# What has to be done: an icon, and the dark tone of its edge.
WORK = dict(
    bed=('bed', '#7A3B2A'), bread=('bread', '#8A4A17'), brick=('brick', '#7A2B22'), broom=('broom', '#7A4A1A'), box=('package', '#7A4A1A'), bulb=('light-bulb', '#9A6212'),
    cake=('birthday-cake', '#8A3A55'), cat=('cat-face', '#8A4A17'), chair=('chair', '#7A3B1A'), clock=('mantelpiece-clock', '#7A3B1A'), coffee=('hot-beverage', '#5E3A2A'),
    cup=('teapot', '#3A5A8A'), books=('books', '#5E2A55'), door=('door', '#6A3A1A'), flower=('bouquet', '#8A3A55'), glass=('wine-glass', '#5A3A6A'), hammer=('hammer', '#6A3A1A'),
    hook=('hook', '#4A4A5A'), ice=('ice', '#2F78BB'), mirror=('mirror', '#8A5A1A'), note=('musical-note', '#4A3A7A'), pencil=('pencil', '#9A5A1A'), phone=('telephone', '#8A1F2F'),
    picture=('framed-picture', '#8A5A1A'), plank=('wood', '#6A3A1A'), plant=('potted-plant', '#27592A'), plug=('electric-plug', '#4A4A5A'), roller=('paintbrush', '#6A3A1A'),
    rug=('yarn', '#8A2F55'), shell=('spiral-shell', '#8A4A2A'), sofa=('couch-and-lamp', '#7A2F2A'), spoon=('spoon', '#4A4A5A'), sponge=('sponge', '#8A6A12'),
    thread=('sewing-needle', '#7A2F55'), wheat=('sheaf-of-rice', '#7A5A12'), window=('window', '#3A5A8A'), wrench=('wrench', '#4A4A5A'),
)
ICONS = {
    f'room-icon-{name}': {'canvas': [200, 200], 'edge': edge, 'layers': [{'icon': icon, 'size': 170, 'gloss': [[21, 8, 3.4, 1.8, -30, 0.5]]}]}
    for name, (icon, edge) in WORK.items()
}

# ---------------------------------------------------------------- from outside
CARD = (960, 330)
PHOTO = (760, 456)
SEPIA = '<feColorMatrix values=".45 .5 .2 0 .02 .38 .44 .17 0 0 .27 .33 .13 0 0 0 0 0 1 0"/>'


def photo(room, choices, view, more):
    "An old print of the room, with something that moved."
    w, h = PHOTO
    brown = define('filter', 'x="0" y="0" width="100%" height="100%" color-interpolation-filters="sRGB"', SEPIA)
    vignette = define('radialGradient', 'r=".75"', '<stop offset=".5" stop-color="#4A2E1A" stop-opacity="0"/><stop offset="1" stop-color="#4A2E1A" stop-opacity=".55"/>')
    dice = random.Random(room.number)
    specks = ''.join(dot(dice.random() * w, dice.random() * h, 1 + 2.5 * dice.random(), '#FFF6DC', 0.5) for _ in range(34))
    art = f'<g filter="{brown}">{part_of_room(room, choices, view, PHOTO)}{more}</g>'
    return art + rect(0, 0, w, h, 0, vignette) + specks + line(f'M{w * .72:g} 0L{w} {h * .3:g}', '#FFF6DC', 2.5, 0.5)


def blurred_cat():
    "It wouldn't sit still."
    smear = lambda across: define('filter', 'x="-40%" y="-20%" width="180%" height="140%"', f'<feGaussianBlur stdDeviation="{across} 1.2"/>')
    steps = ((250, 0.3, 12), (330, 0.45, 9), (430, 1, 4))
    shade = path('M-80 20Q-96 -160 0 -170Q96 -160 80 20Z', '#4A2E1A', opacity=0.18)
    return ''.join(f'<g filter="{smear(across)}">{faded(at(x, 424, at(0, 0, shade) + at(0, 0, cat(), 1.9)), opacity)}</g>' for x, opacity, across in steps)


def crumbs():
    dice = random.Random(5)
    return ''.join(dot(120 + dice.random() * 520, 392 + dice.random() * 46, 2 + 4 * dice.random(), '#F4D29A') for _ in range(60))


def cloud_with_moustache():
    "Leo is behind the flour."
    puffs = ((-124, 66, 46), (128, 62, 48), (-86, 18, 66), (88, 14, 70), (-44, -52, 62), (50, -48, 58), (0, 34, 104), (-60, 84, 44), (58, 86, 46))
    flour = ''.join(dot(x, y, r, gradient(['#FFFFFF', '#F3EBDD', '#CDBDA6'])) for x, y, r in puffs)
    hat = body('M-58 -96Q-96 -120 -84 -156Q-66 -190 -34 -176Q0 -208 34 -176Q66 -190 84 -156Q96 -120 58 -96L52 -60H-52Z', 'white', 9, line('M-24 -70V-110M0 -70V-116M24 -70V-110', '#B7A3AC', 6, 0.5))
    moustache = path('M0 -6Q-22 -30 -48 -14Q-62 -4 -78 -16Q-72 18 -40 18Q-12 18 0 4Q12 18 40 18Q72 18 78 -16Q62 -4 48 -14Q22 -30 0 -6Z', '#2E1A10')
    return at(380, 268, at(0, -18, hat) + soft(flour, 1.5) + at(0, 22, moustache))


BROWN = {'map': ['#2E1A10', '#7A5A36', '#BE9A64', '#F1DCB0', '#FFF4D6']}
FIRST_GUESTS = [
    {'person': person, 'as': 'figure', 'at': [x, y], 'size': 330, 'tint': BROWN, **more}
    for person, x, y, more in (('fisherman', 360, 560, {}), ('grandmother', 720, 600, {}), ('boy', 1080, 650, {}), ('engineer', 1330, 560, {}))
]


def cards():
    "A finished room for its card, and the room as it once was."
    looks = {}
    mixes = {1: (2, (310, 158, 1830, 629)), 2: (1, (330, 206, 1830, 629)), 3: (1, (310, 186, 1830, 629))}
    extras = {1: (3, (600, 200, 1200, 720), blurred_cat), 2: (3, (560, 230, 1200, 720), crumbs), 3: (1, (1000, 180, 1200, 720), cloud_with_moustache)}
    for name in ('living-room', 'cafe', 'bakery'):
        room = Room(name)
        style, view = mixes[room.number]
        old, old_view, more = extras[room.number]
        all_of = lambda choice: [choice] * len(room.steps)
        before = [old] * (len(room.steps) - 1)
        looks[f'room-{room.number}-card'] = Drawing(CARD, (0, 0), lambda r=room, c=all_of(style), v=view: part_of_room(r, c, v, CARD)), []
        looks[f'room-{room.number}-photo'] = Drawing(PHOTO, (0, 0), lambda r=room, c=before, v=old_view, m=more: photo(r, c, v, m())), FIRST_GUESTS if room.number == 2 else []
    return looks
