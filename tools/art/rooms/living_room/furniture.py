"""Furniture that holds other things. Each piece has the same height in all choices, so that the things on it fit."""
from ..bay import by_day
from ..kit import *
from .style import STYLES


def table(choice):
    art = floor_shadow(0, 0, 290, 13, 0.4)
    style = STYLES[choice]
    if choice == 1:
        art += (
            legs(112, -72, 72, 'wood', 20)
            + box(-128, -48, 256, 14, 'white', 7, 4)
            + box(-146, -92, 292, 26, 'white', 12, 7)
            + line('M-132 -72H132', '#58B5EB', 5, 0.8)
        )
    if choice == 2:
        art += (
            body('M-26 0L-14 -72H14L26 0Z', 'wood', 5)
            + body('M-74 2Q-66 -18 0 -20Q66 -18 74 2Z', 'wood', 5)
            + body('M-148 -80a148 22 0 1 0 296 0a148 22 0 1 0 -296 0Z', 'wood', 7, ring(0, -83, 118, 13, '#B8753C', 3, 0.5))
        )
    if choice == 3:
        art += box(
            -132, -76, 264, 72, 'choc', 13, 8, ''.join(diamond(x, -38, 18, 25, '#FFD650', 0.9) + diamond(x, -38, 9, 13, '#C93A62') for x in (-84, 0, 84))
        ) + box(-146, -94, 292, 26, 'gold', 10, 6)
    teapot = {1: 'navy', 2: 'white', 3: 'lilac'}[choice]  # the teapot's paint
    art += at(
        -16,
        -90,
        ellipse(-4, 0, 62, 8, SHADOW, 0.25)
        + line('M38 -48q34 -6 30 20t-34 20', PAINTS[teapot][2], 10)
        + body('M-40 -30Q-74 -34 -78 -62L-66 -66Q-58 -48 -38 -48Z', teapot, 4)
        + body('M-44 -34Q-44 -66 0 -66Q44 -66 44 -34Q42 0 22 0H-22Q-42 0 -44 -34Z', teapot, 7)
        + body('M-24 -64Q0 -80 24 -64Z', teapot, 3)
        + disc(0, -76, 8, style['accent'], 3)
        + gloss(20, -46, 9, 5, 30, 0.7),
    )
    return art + at(
        92,
        -92,
        ellipse(0, 0, 32, 6, '#EADDD3')
        + line('M16 -24q16 0 12 10t-14 6', '#EADDD3', 6)
        + body('M-20 -30H20Q20 0 6 0H-6Q-20 0 -20 -30Z', 'white', 4)
        + ellipse(0, -29, 17, 4, '#B8753C'),
    )


def side_table(choice):
    style = STYLES[choice]
    if choice == 2:
        return (
            floor_shadow(0, 0, 120, 9)
            + body('M-9 0L-7 -96H7L9 0Z', 'wood', 4)
            + box(-40, -12, 80, 14, 'wood', 7, 4)
            + body('M-62 -104a62 13 0 1 0 124 0a62 13 0 1 0 -124 0Z', 'wood', 6)
        )
    return (
        floor_shadow(0, 0, 120, 9)
        + legs(40, -100, 100, style['leg'], 15)
        + box(-48, -54, 96, 12, style['wood'], 5, 4)
        + box(-62, -116, 124, 22, style['wood'], 9, 6)
    )


def tvtable(choice):
    style = STYLES[choice]
    paint = style['wood']
    art = floor_shadow(0, 0, 260, 12) + legs(104, -34, 34, style['leg'], 18) + box(-126, -104, 252, 76, paint, 12, 8)
    for x in (-112, 6):
        art += box(x, -92, 106, 50, ['sky', 'meadow', 'berry'][choice - 1], 9, 5) + disc(x + 53, -67, 8, style['trim'] if choice > 1 else 'white', 3)
    return art + box(-132, -112, 264, 18, paint, 8, 5)


def tvset(choice):
    style = STYLES[choice]
    paint = ['coral', 'mint', 'choc'][choice - 1]
    art = (
        line('M0 -146L-42 -200M0 -146L38 -206', '#6C6580', 7)
        + disc(-42, -202, 8, style['trim'], 3)
        + disc(38, -208, 8, style['trim'], 3)
        + ellipse(0, 0, 100, 6, SHADOW, 0.3)
    )
    d = {
        1: round_rect(-106, -152, 212, 148, 30),
        2: 'M-106 -70Q-110 -156 0 -158Q110 -156 106 -70Q104 -4 60 -4H-60Q-104 -4 -106 -70Z',
        3: round_rect(-106, -152, 212, 148, 12),
    }[choice]
    screen = round_rect(-86, -134, 134, 108, 26)
    art += (
        body(d, paint, 10)
        + path(round_rect(-92, -140, 146, 120, 30), PAINTS[paint][3], opacity=0.6)
        + clip(screen, at(-12, -82, by_day(), 0.43) + path('M-70 -140h44l-46 120h-30z', '#fff', opacity=0.28))
    )
    return (
        art
        + disc(78, -108, 14, style['trim'], 5)
        + disc(78, -70, 14, style['trim'], 5)
        + ''.join(line(f'M68 {y}h20', PAINTS[paint][3], 4, 0.6) for y in (-40, -30))
    )


def cupboard(choice):
    style = STYLES[choice]
    paint = style['wood']
    art = floor_shadow(0, 0, 290, 14) + legs(112, -50, 50, style['leg'], 24)
    art += body(
        {1: round_rect(-140, -262, 280, 242, 12), 2: round_rect(-140, -262, 280, 242, 34), 3: 'M-140 -20V-262H140V-20Q112 -44 0 -42Q-112 -44 -140 -20Z'}[
            choice
        ],
        paint,
        10,
    )
    for x in (-124, 6):
        glass = {
            1: round_rect(x, -242, 118, 130, 10),
            2: f'M{x} -112V-190Q{x} -244 {x+59} -244Q{x+118} -244 {x+118} -190V-112Z',
            3: round_rect(x, -242, 118, 130, 6),
        }[choice]
        pot = lambda a, b, glaze: at(x + a, b, body('M-16 -28H16Q18 0 8 0H-8Q-18 0 -16 -28Z', glaze, 4) + line('M16 -22q12 2 0 14', PAINTS[glaze][2], 4))
        plate = lambda a, b, glaze: at(x + a, b, disc(0, -20, 20, 'white', 4) + ring(0, -20, 11, 11, PAINTS[glaze][2], 4))
        art += clip(
            glass,
            path(glass, downwards(["#FFF3D0", "#E9B878"] if choice > 1 else ["#E6F6FF", "#A9D2EE"]))
            + plate(32, -180, ['sky', 'meadow', 'berry'][choice - 1])
            + pot(82, -180, style['accent'])
            + pot(30, -114, style['main'])
            + plate(82, -114, style['accent'])
            + rect(x, -180, 118, 8, 0, PAINTS[paint][2])
            + path(f'M{x+60} -250h30l-70 150h-30z', '#fff', opacity=0.38),
        ) + line(glass, PAINTS[paint][3], 4, 0.4)
        art += box(x, -102, 118, 56, ['sky', 'meadow', 'berry'][choice - 1], 10, 6) + disc(x + 59, -74, 9, style['trim'] if choice > 1 else 'white', 3)
    art += disc(-11, -176, 6, 'gold', 2) + disc(11, -176, 6, 'gold', 2)
    return art + wall_shadow(round_rect(-150, -274, 300, 18, 8), 0.22, -3, 8) + box(-150, -278, 300, 24, paint, 10, 6)


SHELVES = ['#FFE9C6', '#EDC490', '#CC9A62', '#7E5230']


def bookcase():
    "The player can't change the bookcase, so it has to match all choices."
    art = wall_shadow(round_rect(-124, -470, 248, 470, 6), 0.3, -12, 8) + box(-122, -474, 244, 474, SHELVES, 8, 9)
    art += box(-134, -492, 268, 20, SHELVES, 8, 5) + box(-128, -476, 256, 14, SHELVES, 6, 4) + box(-130, -22, 260, 24, SHELVES, 7, 6)
    for y in (-456, -348, -240, -132):
        art += path(round_rect(-104, y, 208, 96, 6), downwards(['#8E5C36', '#C08A54']))
        art += ''.join(rect(x, y, 3, 96, 0, '#5E3A20', 0.22) for x in (-54, -2, 50))
        art += rect(-104, y, 208, 20, 0, SHADOW, 0.34) + rect(92, y, 12, 96, 0, SHADOW, 0.16) + line(f'M-102 {y + 98}H102', SHELVES[0], 4, 0.9)
    return art


def books(choice):
    dice = random.Random(choice + 4)
    paints = [['sky', 'white', 'coral', 'navy'], ['meadow', 'butter', 'terra', 'mint'], ['berry', 'gold', 'navy', 'lilac']][choice - 1]
    art = ''
    last = ''
    extra = {
        1: [
            lambda: body('M-20 0Q-28 -40 0 -44Q28 -40 20 0Z', 'coral', 4) + line('M0 -4V-40M0 -4L-15 -34M0 -4L15 -34', '#fff', 3, 0.7),
            lambda: box(-18, -42, 36, 42, 'white', 8, 4) + path('M-18 -28h36v12h-36z', '#58B5EB'),
        ],
        2: [lambda: leaves(0, -22, 0.5, 'leaf', 2, 7, 64) + body('M-19 -28H19L13 0H-13Z', 'terra', 4), lambda: disc(0, -20, 20, 'butter', 5)],
        3: [
            lambda: body('M-5 -8V-34H5V-8Z', 'gold', 2) + box(-17, -9, 34, 9, 'gold', 4, 3) + path('M0 -60Q-11 -42 0 -34Q11 -42 0 -60Z', '#FFC24B'),
            lambda: body('M-14 -46H14L7 -22L16 0H-16L-7 -22Z', 'lilac', 4),
        ],
    }[choice]
    for row, y in enumerate((-360, -252, -144, -36)):
        x = -100
        gap = [1, 0, 1, 0][row]
        gap_at = dice.choice((-34, 4, 30))
        while x < 92:
            if gap and x >= gap_at:
                art += at(x + 26, y, extra[row // 2]())
                x += 52
                gap = 0
                continue
            w = min(dice.choice([18, 23, 29]), 102 - x)
            if w < 12:
                break
            h = dice.choice([62, 72, 80])
            paint = dice.choice([other for other in paints if other != last])
            last = paint
            art += box(x, y - h, w, h, paint, 5, 4) + line(f'M{x+5} {y-h+15}h{w-10}', '#fff', 4, 0.7) + line(f'M{x+5} {y-13}h{w-10}', '#fff', 3, 0.45)
            x += w + 1
    return art


def shelf(choice):
    style = STYLES[choice]
    return (
        wall_shadow(round_rect(-108, 0, 216, 20, 7))
        + ''.join(body(f'M{x} 16h16v26q-16 0 -16 -26z', style['wood'], 4) for x in (-78, 62))
        + box(-108, 0, 216, 22, style['wood'], 9, 6)
    )


def treasures(choice):
    boat = (
        lambda paint, sail: body('M-32 -16H34L22 0H-20Z', paint, 4)
        + path('M3 -20V-74Q34 -44 34 -20Z', PAINTS["white"][1])
        + path('M-4 -20V-60Q-26 -36 -27 -20Z', PAINTS[sail][1])
        + line('M0 -16V-78', '#B8753C', 4)
    )
    shell = lambda paint: body(
        'M-10 0Q-36 -14 -28 -36Q-16 -54 0 -54Q16 -54 28 -36Q36 -14 10 0Z', paint, 5, line('M0 -4V-50M-3 -4L-18 -44M3 -4L18 -44', PAINTS[paint][3], 4, 0.4)
    )
    starfish = lambda paint: body('M0 -48L9 -30L30 -28L14 -14L20 0Q10 2 0 -6Q-10 2 -20 0L-14 -14L-30 -28L-9 -30Z', paint, 5)
    snail = lambda paint: body('M-28 0Q-34 -40 2 -44Q34 -42 30 -12Q28 0 14 0Z', paint, 5, line('M0 -18q8 -8 10 2t-14 8t-8 -22t28 -2', PAINTS[paint][3], 4, 0.5))
    things = [
        (boat('coral', 'sky'), shell('coral'), boat('navy', 'gold')),
        (shell('butter'), boat('terra', 'mint'), snail('coral')),
        (boat('lilac', 'gold'), starfish('gold'), shell('lilac')),
    ][choice - 1]
    return ''.join(at(x, 2, art) for x, art in zip((-66, 0, 66), things))
