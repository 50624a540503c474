"""The terrace and the bay behind it, drawn with the houses of the town."""
from ..bay import cloud, town
from ..kit import *


SUN = (236, 392)  # low over the water: white, bright and dark furniture all look good in this light


def bay():
    "The bay in the early evening."
    x, y = SUN
    art = rect(0, 0, 900, FLOOR + 30, 0, define('linearGradient', 'x1="0" y1="0" x2="0" y2="1"', ''.join(
        f'<stop offset="{at_}" stop-color="{c}"/>' for at_, c in ((0, '#6F9FE8'), (0.24, '#A9B8F2'), (0.42, '#E9C3E4'), (0.55, '#FFCDB4'), (0.64, '#FFE3AE')))))
    art += glow(x, y, 420, 300, '#FFE9A0', 0.95) + dot(x, y, 62, '#FFF6CC', 0.5) + dot(x, y, 40, '#FFFBE4')
    art += cloud(110, 226, 27, '#FFBFC0', 0.85) + cloud(500, 150, 22, '#FFC9D0', 0.8) + cloud(730, 270, 32, '#FFC0B8', 0.85) + cloud(300, 92, 15, '#E6C8EE', 0.7)
    for gx, gy, size in ((380, 132, 1), (424, 112, 0.7), (612, 250, 0.8)):
        art += at(gx, gy, line('M-16 -5Q-8 -12 0 0Q8 -12 16 -5', '#fff', 4.5), size)
    art += path('M-20 424Q60 368 150 392Q190 400 226 424Z', downwards(['#C3B4EC', '#A9B6EE'])) + path(
        'M330 424Q450 356 560 384Q640 350 760 424Z', downwards(['#D9BFEA', '#B3BCEE'])
    )
    art += rect(0, 418, 900, 240, 0, downwards(['#FFDDB0', '#9FC3EE', '#5C9BE0', '#3C7CCB']))
    art += path('M380 476Q420 404 560 400Q760 372 920 410V476Z', gradient(['#E3E58C', '#93C766', '#4E9F68'], 0, 0, 0.7, 1)) + rect(372, 470, 560, 9, 4, '#fff', 0.8)
    art += path('M12 474Q40 446 92 446Q146 444 172 474Z', downwards(['#D6DC84', '#5FAE62'])) + rect(4, 469, 176, 8, 4, '#fff', 0.8)
    for name, x, y, h in (
        ('tree', 640, 420, 44), ('house-6-pink', 500, 462, 74), ('house-2-butter', 566, 464, 70), ('house-5-sky', 630, 464, 82),
        ('tree', 430, 464, 52), ('house-3-coral', 700, 464, 78), ('house-8-mint', 770, 464, 70), ('lighthouse', 92, 466, 150),
    ):
        art += town(name, x, y, h)
    for x, y, w in ((40, 500, 60), (330, 580, 70), (560, 520, 90), (700, 590, 70), (120, 600, 60), (470, 620, 90)):
        art += line(f'M{x} {y}h{w}', '#fff', 5, 0.45)
    return art + town('boat-coral', 540, 566, 124) + town('boat-sky', 700, 590, 110) + town('boat-butter', 330, 512, 60)


def glitter():
    "The sun's reflection on the water."
    return ''.join(rect(-w / 2, i * 15, w, 7, 3.5, '#FFF6CC', 0.95 - i * 0.07) for i, w in enumerate((120, 84, 104, 62, 80, 46, 60, 30, 40)))


def evening_sun():
    "Sunlight that falls through the wide door, far into the café."
    fading = define('linearGradient', 'x1="1" y1="0" x2="0" y2="0"', '<stop offset="0" stop-color="#FFE2A0" stop-opacity=".85"/><stop offset="1" stop-color="#FFD9A0" stop-opacity="0"/>')
    return whole(soft(path('M1504 664V1200L500 1200L900 716Z', fading), 8))


def evening_air():
    return air(['M2160 120V420L1100 1080H420Z'], '#FFDFA8', 0.17, 0.14)


def terrace():
    height = 1080 - FLOOR
    dice = random.Random(8)
    art = rect(0, 0, 900, height, 0, downwards(["#EDC49A", "#F7D8B0"]))
    for row, y in enumerate(range(6, height, 66)):
        x = -60 + (row % 2) * 66
        while x < 900:
            w = dice.choice([104, 126, 148])
            art += path(round_rect(x + 4, y + 4, w - 8, 58, 16), dice.choice(["#FFE9C8", "#FBDDB8", "#FFEED4", "#F7D5AE"])) + path(
                round_rect(x + 14, y + 9, w - 30, 9, 4), '#fff', opacity=0.45
            )
            x += w
    return art + rect(0, 0, 900, 24, 0, SHADOW, 0.14)


def railing():
    art = floor_shadow(300, 92, 640, 8, 0.25)
    for x in range(20, 860, 52):
        art += cylinder(x, 12, 15, 78, 'white', 5, 3)
    art += box(-20, 0, 900, 20, 'white', 9, 5) + box(-20, 70, 900, 18, 'white', 8, 5)
    for x in (150, 410, 670):
        art += cylinder(x - 15, -16, 30, 112, 'white', 8, 5) + bead(x, -24, 18, 'sunny')
    return art


def post():
    "The post on the sill, between café and terrace."
    art = floor_shadow(22, 664, 92, 9, 0.4) + wall_shadow(round_rect(0, -20, 50, 640, 6), 0.3, -12, 4) + box(0, -20, 50, 670, 'milk', 6, 8)
    art += rect(14, -20, 3, 640, 0, PAINTS['milk'][3], 0.3) + rect(33, -20, 3, 640, 0, PAINTS['milk'][3], 0.3)
    return art + box(-8, 596, 66, 14, 'milk', 6, 4) + box(-11, 610, 72, 54, 'milk', 8, 7)


OAK = ['#F3C48E', '#D39A62', '#B27744', '#6E4020']


def sill():
    "Boards along the wide door, a step above the terrace's stones."
    art = rect(50, 0, 26, 460, 0, sideways([SHADOW + '66', SHADOW + '00'])) + rect(-2, 0, 52, 460, 0, sideways([OAK[2], OAK[1], OAK[1]]))
    for y in range(0, 460, 150):
        art += rect(-2, y, 52, 3, 0, OAK[3], 0.5) + dot(10, y + 12, 3, OAK[3], 0.7) + dot(38, y + 12, 3, OAK[3], 0.7)
        art += line(f'M14 {y + 34}q6 30 0 84M32 {y + 24}q-6 34 2 70', OAK[3], 2.5, 0.3)
    return art + rect(-2, 0, 4, 460, 0, OAK[3], 0.55) + rect(42, 0, 8, 460, 0, OAK[0]) + rect(49, 0, 3, 460, 0, OAK[3], 0.6) + shade_below(0, 52, 60, 0.3, -2)
