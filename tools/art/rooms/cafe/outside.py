"""The terrace and the bay behind it, drawn with the houses of the town."""
import os, re
from ..kit import *
from .things import puff

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', '..', '..', 'content', 'art', 'town')


def bay():
    art = (
        rect(0, 0, 900, FLOOR + 30, 0, downwards(["#45B0F0", "#8AD8FA", "#E0F8FE", "#E0F8FE"]))
        + glow(600, 44, 280, 280, '#FFFFFF', 0.95)
        + dot(600, 44, 40, '#FFF9D8')
    )
    for x, y, r in ((130, 262, 34), (430, 330, 26), (720, 250, 40)):
        art += puff(x, y, r) + dot(x + r * 1.6, y + r * 0.45, r * 0.5, '#F3FAFF') + dot(x - r * 1.6, y + r * 0.45, r * 0.45, '#E6F3FC')
    art += path('M-20 424Q90 340 220 372Q330 330 440 424Z', downwards(["#C9F5E0", "#8ADBDC"])) + path(
        'M330 424Q450 360 560 384Q640 350 760 424Z', downwards(["#D8F8EA", "#9FE2E4"])
    )
    art += rect(0, 418, 900, 240, 0, downwards(["#A2EDF2", "#4FC6E6", "#2B9FDB"]))
    art += path('M380 476Q420 404 560 400Q760 372 920 410V476Z', gradient(["#C8F08C", "#7FCF5C", "#4FB25A"], 0.6, 0, 0.3, 1)) + rect(
        372, 470, 560, 9, 4, '#fff', 0.9
    )
    for i, (n, x, y, h) in enumerate(
        (
            ('tree', 640, 420, 44), ('house-6-pink', 500, 462, 74), ('house-2-butter', 566, 464, 70), ('house-5-sky', 630, 464, 82),
            ('tree', 430, 464, 52), ('house-3-coral', 700, 464, 78), ('house-8-mint', 770, 464, 70), ('lighthouse', 172, 466, 150),
        )
    ):
        if n == 'lighthouse':
            art += path('M96 474Q120 444 172 446Q226 444 250 474Z', downwards(["#C8F08C", "#5DBB58"])) + rect(86, 469, 174, 8, 4, '#fff', 0.9)
        art += town(n, x, y, h)
    for x, y, w in ((40, 500, 60), (290, 496, 80), (330, 580, 70), (560, 520, 90), (700, 590, 70), (120, 600, 60), (470, 620, 90)):
        art += line(f'M{x} {y}h{w}', '#fff', 5, 0.5)
    return art + town('boat-coral', 540, 566, 124) + town('boat-sky', 700, 590, 110) + town('boat-butter', 252, 520, 66)


def terrace():
    H = 1080 - FLOOR
    R = random.Random(8)
    art = rect(0, 0, 900, H, 0, downwards(["#F3D2A2", "#FBE3BC"]))
    for r, y in enumerate(range(6, H, 66)):
        x = -60 + (r % 2) * 66
        while x < 900:
            w = R.choice([104, 126, 148])
            art += path(round_rect(x + 4, y + 4, w - 8, 58, 16), R.choice(["#FFF0D2", "#FCE6C2", "#FFF4DD", "#F9DFB6"])) + path(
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
    art = (
        wall_shadow(round_rect(0, -20, 50, 680, 6), 0.3, -12, 4)
        + box(0, -20, 50, 660, 'milk', 6, 8)
        + box(10, -20, 10, 640, 'white', 4, 2)
        + box(-8, 600, 66, 46, 'honey', 9, 6)
    )
    return art


def sill():
    return rect(2, 0, 46, 440, 0, gradient(["#FFCB6B", "#F0A850"], 1, 0, 0, 0)) + rect(2, 0, 6, 440, 0, SHADOW, 0.2) + rect(40, 0, 5, 440, 0, '#fff', 0.5)


def town(name, x, y, height):
    "A drawing of the town, its foot at x, y: the bay outside is the one of the map."
    with open(os.path.join(FOLDER, name + '.svg'), encoding='utf-8') as f:
        art = f.read()
    w, h = map(float, re.search(r'viewBox="0 0 ([\d.]+) ([\d.]+)"', art).groups())
    scale = height / h
    own = f'{name}-{x}-'  # two of one kind keep their ids apart
    art = re.sub(r'(\bid="|url\(#|href="#)', lambda m: m[1] + own, re.search(r'<svg[^>]*>(.*)</svg>', art, re.S).group(1))
    return at(x - w * scale / 2, y - height, art, scale)
