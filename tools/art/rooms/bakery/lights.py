"""Garlands and lamps on strings."""
from ..kit import *
from .baking import sprinkles, croissant


def swag(draw, count, sag, nails=(-400, 0, 400)):
    "A string on nails. Between two nails hang `count` things; draw(number) draws them."
    art = ''
    items = ''
    number = 0
    for a, b in zip(nails, nails[1:]):
        art += path(f'M{a} 0Q{(a+b)/2} {2*sag} {b} 0', 'none', '#9C6A3A', 4.5)
        for i in range(count):
            part = (i + 0.5) / count
            x = a + (b - a) * part
            y = 4 * sag * part * (1 - part)
            items += put(x, y, draw(number), (part - 0.5) * -16)
            number += 1
    return art + items + ''.join(ball(x, 0, 8, 'gold') for x in nails)


def garland(choice):
    def item(number):
        if choice == 2:
            return at(-4, 7, path('M-22 0H22L0 46Z', SHADOW, opacity=0.2)) + edged(
                'M-23 0H23L0 48Z', ('sky', 'white', 'navy', 'white', 'coral', 'white')[number % 6], 4
            )
        if choice == 3:
            return (
                put(
                    0,
                    20,
                    edged(
                        ellipse_path(0, 0, 21, 21),
                        ('pink', 'mint', 'butter')[number // 2 % 3],
                        4,
                        sprinkles(-20, -20, 40, 40, 10, number, 1, 0.8, ('#fff', '#F45A7A', '#FFD650')),
                    )
                    + edged_oval(0, 0, 7, 7, 'cream', 2),
                )
                if number % 2
                else croissant(0, 18, 0.82)
            )
        if number % 3 == 1:
            return path('M0 0V10', 'none', '#9C6A3A', 3) + put(0, 26, three_leaves())
        return path('M0 0V6', 'none', '#9C6A3A', 3) + put(
            0,
            26,
            edged_oval(0, 0, 22, 22, 'terra', 4)
            + ellipse(0, 0, 17, 17, '#FFD08A')
            + ''.join(path(f'M0 0L{15*math.cos(a):.1f} {15*math.sin(a):.1f}', 'none', '#F9845A', 3.5) for a in [i * math.tau / 8 for i in range(8)]),
        )

    return swag(item, 7, 28)


def three_leaves():
    return ''.join(turned(a, path('M0 -14Q-13 4 0 26Q13 4 0 -14Z', downwards(tones('leaf')[:3]), '#27793A', 2), 0, -14) for a in (-42, 0, 42))


def bulb(choice, number=0):
    paint = {1: ('butter',) * 3, 2: ('white', 'butter', 'white'), 3: ('pink', 'butter', 'mint')}[choice][number % 3]
    shine = ellipse(0, 16, 34, 34, radial(('#FFF3A0', '#FFE27A'), 0.5, 0.5, 0.5, True), 0.95)
    if choice == 1:
        return shine + edged('M-8 4H8Q16 18 0 32Q-16 18 -8 4Z', paint, 3, edge=0.4, width=2) + tile(-6, -4, 12, 10, 'copper', 3)
    if choice == 2:
        return shine + ball(0, 17, 13, paint, edge=0.35) + tile(-6, -3, 12, 9, 'sky', 3)
    return (
        shine + put(0, 17, edged('M0 -16L5 -5L16 -4L8 4L10 16L0 10L-10 16L-8 4L-16 -4L-5 -5Z', paint, 3, edge=0.45, width=2)) + tile(-5, -5, 10, 8, 'gold', 3)
    )


def light(choice):
    "Lamps along door, display, shelf, table and oven. 0, 0 is at 1080, 200 in the room."

    def along(points, count, first=0):
        points = [(x - 1080, y - 200) for x, y in points]
        art = path('M' + 'L'.join(f'{x:g} {y:g}' for x, y in points), 'none', '#9C6A3A', 4)
        lengths = [math.dist(a, b) for a, b in zip(points, points[1:])]
        for i in range(count):
            way, piece = (i + 0.5) / count * sum(lengths), 0
            while way > lengths[piece]:
                way -= lengths[piece]
                piece += 1
            (a, b), (c, d) = points[piece : piece + 2]
            part = way / lengths[piece]
            art += put(a + (c - a) * part, b + (d - b) * part, bulb(choice, i + first), 0, 0.86)
        return art

    arch = [(490 - 128 * math.cos(a), 330 - 128 * math.sin(a)) for a in (i * math.pi / 12 for i in range(13))]
    straight = ((596, 1040, 532, 10, 1), (1162, 1368, 376, 5, 0), (1410, 1790, 540, 8, 2), (1112, 1538, 722, 10, 1))
    return along(arch, 8) + ''.join(along([(x1, y), (x2, y)], count, first) for x1, x2, y, count, first in straight)


def glow():
    "The lamps' light on wall and floor."
    return whole(''.join(
        ellipse(x, y, a, b, radial(('#FFF0B0', '#FFDC8A'), 0.5, 0.5, 0.5, True), 0.42)
        for x, y, a, b in (
            (490, 250, 360, 330), (900, 330, 420, 420), (1265, 250, 380, 380), (1600, 330, 480, 430), (1940, 300, 330, 360),
            (830, 800, 560, 170), (1500, 790, 620, 180),
        )
    ))
