"""Pictures around the rooms: the steps' circles, dust and sparkle, the cards of the room list. The circles' icons are in icons.py,
old photos in photos.py."""
from .kit import *
from .picture import part_of_room
from .plan import all_rooms

# ---------------------------------------------------------------- in a room
LEAF = ['#D9FF9C', '#9BE658', '#45B032', '#1D6424']


def circle():
    "The circle behind a step's icon."
    return soft(dot(-4, 8, 60, SHADOW, 0.5), 4) + disc(0, 0, 62, ['#FFE7A8', '#FFCB6B', '#E98C36', '#874319'], 6) + disc(0, 0, 50, ['#FFFFFF', '#FFFDF6', '#FFF1D3', '#EDC88F'], 5)


def ring():
    "The ring on which the player drops the icon."
    dashes = ''.join(turned(i * 30, rect(-17, -92, 34, 15, 7.5, '#FFFFFF')) for i in range(12))
    return dot(0, 0, 92, '#9BE658', 0.28) + ''.join(turned(i * 30, rect(-21, -96, 42, 23, 11.5, '#1D6424', 0.75)) for i in range(12)) + dashes


def arrow():
    "An arrow that points up."
    d = 'M0 -52L44 -6H20V48H-20V-6H-44Z'
    return path(d, '#1D6424', '#1D6424', 18) + path(d, LEAF[1], LEAF[1], 8) + path('M0 -46L32 -12H14V8H-2Z', '#fff', opacity=0.45)


def dust():
    return ''.join(dot(x, y, r, gradient(['#FFFFFF', '#F6EDE0', '#D8C6AE'])) for x, y, r in ((-30, 10, 30), (26, 14, 28), (0, -14, 36), (44, -8, 18), (-46, -10, 17)))


def sparkle():
    d = 'M0 -46Q5 -5 46 0Q5 5 0 46Q-5 5 -46 0Q-5 -5 0 -46Z'
    return glow(0, 0, 44, 44, '#FFE36B', 0.9) + path(d, '#FFCB3D', '#FFCB3D', 5) + path(d, '#FFFBE0')


def middle(width, height, draw):
    return {'layers': [Drawing((width, height), (width / 2, height / 2), draw)]}


SHARED = {
    'room-circle': middle(144, 150, circle),
    'room-ring': middle(212, 212, ring),
    'room-arrow': middle(124, 132, arrow),
    'room-dust': middle(132, 108, dust),
    'room-sparkle': middle(104, 104, sparkle),
}

# ---------------------------------------------------------------- in the room list
CARD = (960, 330)
# What each room's card shows: the number of the variant chosen in every step, and a part of the room (x, y, width, height).
SEEN = {1: (2, (310, 158, 1830, 629)), 2: (1, (330, 206, 1830, 629)), 3: (1, (310, 186, 1830, 629))}


def cards():
    "A card for each room, which shows it finished."
    looks = {}
    for room in all_rooms():
        style, view = SEEN[room.number]
        looks[f'room-{room.number}-card'] = {'layers': [Drawing(CARD, (0, 0), lambda r=room, s=style, v=view: part_of_room(r, [s] * len(r.steps), v, CARD))]}
    return looks
