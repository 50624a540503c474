"""Old photos of the rooms in former times, with a cat that moved, crumbs, or flour."""
import random

from .kit import *
from .living_room.things import cat
from .picture import part_of_room
from .plan import Room

PHOTO, RIM = (768, 464), 4  # px; the transparent rim keeps the edges smooth when the photo is rotated
SEPIA = '<feColorMatrix values=".42 .48 .17 0 .02 .37 .43 .16 0 0 .29 .34 .13 0 0 0 0 0 1 0"/>'
BROWN = {'map': ['#1C100A', '#57432F', '#94805E', '#D0B78A', '#FFF3CF']}  # for people: one shade of brown for each step of brightness


def cut(art):
    return clip(round_rect(RIM, RIM, PHOTO[0] - 2 * RIM, PHOTO[1] - 2 * RIM, 12), art)


def print_of(room, choices, view, more=''):
    brown = define('filter', 'x="0" y="0" width="100%" height="100%" color-interpolation-filters="sRGB"', SEPIA)
    return cut(f'<g filter="{brown}">{part_of_room(room, choices, view, PHOTO)}{more}</g>')


def years(seed, more=''):
    "Signs of age on a photo: dark corners, specks, a scratch, a pale edge."
    (w, h), dice = PHOTO, random.Random(seed)
    corners_ = define('radialGradient', 'r=".75"', '<stop offset=".5" stop-color="#4A2E1A" stop-opacity="0"/><stop offset="1" stop-color="#4A2E1A" stop-opacity=".55"/>')
    specks = ''.join(dot(dice.random() * w, dice.random() * h, 1 + 2.5 * dice.random(), '#FFF6DC', 0.5) for _ in range(34))
    edge = path(round_rect(RIM, RIM, w - 2 * RIM, h - 2 * RIM, 12), 'none', '#FFF3D8', 5, 0.8) + path(round_rect(RIM, RIM, w - 2 * RIM, h - 2 * RIM, 12), 'none', '#6B4A2E', 2, 0.6)
    return cut(more + rect(0, 0, w, h, 0, corners_) + specks + line(f'M{w * .72:g} 0L{w} {h * .3:g}', '#FFF6DC', 2.5, 0.5)) + edge


def blurred_cat():
    "The cat, blurred because it moved."
    smear = lambda across: define('filter', 'x="-40%" y="-20%" width="180%" height="140%"', f'<feGaussianBlur stdDeviation="{across} 1.2"/>')
    shade = path('M-80 20Q-96 -160 0 -170Q96 -160 80 20Z', '#4A2E1A', opacity=0.18)
    return ''.join(f'<g filter="{smear(across)}">{faded(at(x, 424, shade + at(0, 0, cat(), 1.9)), opacity)}</g>' for x, opacity, across in ((250, 0.3, 12), (330, 0.45, 9), (430, 1, 4)))


GUESTS = (('grandmother', 140, 262, 1), ('fisherman', 318, 250, 1.06), ('engineer', 500, 272, 1.06), ('boy', 650, 286, 0.94))  # person, x and y of the middle, size


def crumbs():
    dice = random.Random(5)
    shadows = ''.join(floor_shadow(x, y + 121 * size, 96, 12, 0.5) for _, x, y, size in GUESTS)
    return shadows + ''.join(dot(90 + dice.random() * 600, 404 + dice.random() * 40, 2 + 4 * dice.random(), '#F4D29A') for _ in range(60))


def flour():
    "A cloud of flour that hides Leo, all but his moustache."
    light = ['#FFFDF3', '#F6E9C9', '#D9C29A']
    puffs = ((-150, 70, 50), (150, 66, 54), (-104, 26, 62), (106, 22, 64), (-42, -6, 64), (44, -10, 64), (-84, 112, 66), (88, 112, 64), (0, 74, 100), (-196, 116, 30), (200, 112, 32))
    cloud = ''.join(dot(x - 4, y + 9, r, '#8A7350', 0.35) + dot(x, y, r, gradient(light)) for x, y, r in puffs)
    dice = random.Random(2)
    dust = ''.join(dot(dice.gauss(0, 120), dice.gauss(-60, 60), 2 + 4 * dice.random(), '#FFF8E2', 0.8) for _ in range(46))
    moustache = 'M0 -8Q-24 -34 -54 -16Q-70 -5 -92 -22Q-84 22 -46 22Q-14 22 0 4Q14 22 46 22Q84 22 92 -22Q70 -5 54 -16Q24 -34 0 -8Z'
    hair = ''.join(line(f'M{s * 10} 0Q{s * 34} {y} {s * 74} {y - 8}', '#BCA57C', 3, 0.6) for s in (-1, 1) for y in (-8, 2, 10))
    return at(384, 284, soft(cloud, 1.2) + dust + at(0, -10, wall_shadow(moustache, 0.3, -3, 6) + body(moustache, ['#9C8764', '#6F593D', '#4C3A27', '#2C1E14'], 5, hair), 0.86))


def person(who, x, y, size, width=210):
    return {'person': who, 'as': 'figure', 'at': [2 * x, 2 * y], 'size': 2 * width * size, 'tint': BROWN}


def photos():
    "A photo of each room, in layers: the room, the people in it, signs of age."
    # name of the room, number of the decor variant (the same for all steps), visible part, extra art in the room, people,
    # art in front of the people
    rooms = (
        ('living-room', 3, (600, 200, 1200, 725), blurred_cat, [], None),
        ('cafe', 3, (560, 230, 1200, 725), crumbs, [person(*guest) for guest in GUESTS], None),
        ('bakery', 1, (1000, 180, 1200, 725), None, [person('baker', 384, 226, 1.5)], flour),
    )
    looks = {}
    for name, style, view, moved, people, front in rooms:
        room = Room(name)
        back = lambda r=room, s=style, v=view, m=moved: print_of(r, [s] * (len(r.steps) - 1), v, m() if m else '')
        over = lambda n=room.number, f=front: years(n, f() if f else '')
        looks[f'room-{room.number}-photo'] = {'layers': [Drawing(PHOTO, (0, 0), back), *people, Drawing(PHOTO, (0, 0), over)]}
    return looks
