"""Walls and floors: patterns, repeated to any width."""
from ..kit import *


WALL_WIDTH = 480


def wallpaper(choice):
    "A pattern of two papers. Torn places are drawn with the old things, because they would be repeated here."
    one = clip(f'M0 0H240V{FLOOR}H0Z', paper(choice))  # otherwise the second paper would draw over the first one
    return at(0, 0, one) + at(240, 0, one)


def paper(choice):
    base = {0: ('#D5C8B6', '#C4B49D'), 1: ('#B9E1F8', '#CDEBFB'), 2: ('#FFF1C6', '#FFF8DF'), 3: ('#7D6FC0', '#B792CC')}[choice]
    art = rect(0, 0, 240, FLOOR, 0, downwards(base))
    if choice == 0:
        for x in (0, 120):
            art += rect(x, 0, 60, FLOOR, 0, '#8F7A63', 0.12)
        for x, y in ((30, 130), (90, 230), (150, 130), (210, 230), (30, 330), (150, 330), (90, 430), (210, 430)):
            art += clover(x, y, 5, '#8F7A63', 0.16)
    if choice == 1:
        for x in range(0, 240, 80):
            art += rect(x + 20, 0, 40, FLOOR, 0, '#fff', 0.72) + rect(x + 10, 0, 4, FLOOR, 0, '#fff', 0.6) + rect(x + 66, 0, 4, FLOOR, 0, '#fff', 0.6)
    if choice == 2:
        for row, y in enumerate(range(74, FLOOR - 130, 56)):
            for x in (-80, 0, 80, 160, 240):
                left = x + (row % 2) * 40
                art += (
                    clover(left, y, 6, '#A9DB72', 0.62)
                    + dot(left, y, 3.4, '#FFF6D2')
                    + line(f'M{left+4} {y+9}q6 8 2 13', '#A9DB72', 3.5, 0.62)
                    + dot(left + 40, y, 3.5, '#FFC24B', 0.7)
                )
    if choice == 3:
        for row, y in enumerate(range(84, FLOOR - 130, 64)):
            for x in (-80, 0, 80, 160, 240):
                art += (
                    diamond(x + (row % 2) * 40, y, 14, 22, '#FFE9A8', 0.22)
                    + diamond(x + (row % 2) * 40, y, 5.5, 10, '#FFD650', 0.8)
                    + dot(x + 40 + (row % 2) * 40, y, 3, '#FFE9A8', 0.7)
                )
    paint = {0: 'dust', 1: 'white', 2: 'white', 3: 'choc'}[choice]
    colours = PAINTS[paint]
    edge = {0: '#76655A', 1: '#8FA9C9', 2: '#C59C78', 3: '#48231A'}[choice]
    art += (
        rect(0, 0, 240, 46, 0, downwards([colours[0], colours[1], colours[2]]))
        + rect(0, 34, 240, 4, 0, edge, 0.28)
        + rect(0, 46, 240, 12, 0, downwards([colours[1], colours[2]]))
        + shade_below(58, 240, 34, 0.22)
    )
    art += rect(0, FLOOR - 126, 240, 126, 0, downwards([colours[1], colours[1], colours[2]]))
    for x in (10, 130):
        art += (
            path(round_rect(x, FLOOR - 102, 100, 70, 10), edge, opacity=0.32)
            + path(round_rect(x + 3, FLOOR - 98, 97, 66, 9), colours[0])
            + path(round_rect(x + 6, FLOOR - 95, 90, 60, 7), downwards([colours[1], colours[2]]))
        )
    art += (
        rect(0, FLOOR - 138, 240, 17, 0, downwards([colours[0], colours[1], colours[2]]))
        + shade_below(FLOOR - 121, 240, 20, 0.26)
        + rect(0, FLOOR - 24, 240, 24, 0, downwards([colours[0], colours[2]]))
        + rect(0, FLOOR - 26, 240, 3, 0, edge, 0.35)
    )
    return art


FLOOR_WIDTH = 800


def floor(choice):
    height = 1080 - FLOOR
    dice = random.Random(11 + choice)
    if choice == 2:
        art = rect(0, 0, FLOOR_WIDTH, height, 0, '#CB9352')
        n = 5
        P = FLOOR_WIDTH / 3
        W = P / (2**0.5 * n)
        q = 0.66
        tone = lambda a, b: ['#F8D79C', '#F3CC8B', '#FCE0AE', '#F0C582'][(a * 7 + b * 5 + a // 3) % 4]

        def block(u, v, du, dv, colour):
            g = 0.045
            pt = lambda a, b: (round((a - b) * W / 2**0.5, 1), round((a + b) * W / 2**0.5 * q, 1))
            a = [pt(u + g, v + g), pt(u + du - g, v + g), pt(u + du - g, v + dv - g), pt(u + g, v + dv - g)]
            if max(p[0] for p in a) < 0 or min(p[0] for p in a) > FLOOR_WIDTH or max(p[1] for p in a) < 0 or min(p[1] for p in a) > height:
                return ''
            up = (a[0], a[1]) if du > dv else (a[0], a[3])
            m1, m2 = pt(u + du * 0.2 + 0.1, v + dv * 0.2 + 0.1), pt(u + (du * 0.75 if du > dv else 0.35), v + (dv * 0.75 if dv > du else 0.35))
            return (
                path('M' + 'L'.join(f'{x} {y}' for x, y in a) + 'Z', colour)
                + line(f'M{up[0][0]} {up[0][1]+2}L{up[1][0]} {up[1][1]+2}', '#fff', 2.5, 0.5)
                + line(f'M{m1[0]} {m1[1]}L{m2[0]} {m2[1]}', '#B8753C', 2, 0.22)
            )

        for a in range(-40, 60):
            for m in range(-9, 10):
                art += block(a + 2 * n * m, a, n, 1, tone(a + n * m, m % 3)) + block(a, a + 1 - 2 * n * m, 1, n, tone(a - n * m + 1, m % 3 + 1))
    else:
        planks = {
            0: ['#CFBDA8', '#C4B19B', '#D8C8B4', '#BBA892'],
            1: ['#F9D9A2', '#F2C88B', '#FDE4B8', '#F5D099'],
            3: ['#A4633F', '#96573A', '#B06E48', '#8C4F34'],
        }[choice]
        edge = {0: '#7E6A58', 1: '#B87A3E', 3: '#4A2417'}[choice]
        shine = {0: 0.35, 1: 0.7, 3: 0.3}[choice]
        art = rect(0, 0, FLOOR_WIDTH, height, 0, edge)
        y = 0
        h = 38
        i = 0
        while y < height:
            a = (i * 311 + 90) % FLOOR_WIDTH
            b = (a + [430, 370, 460, 340][i % 4]) % FLOOR_WIDTH
            for x0, x1 in ((a, b if b > a else b + FLOOR_WIDTH), (b, a if a > b else a + FLOOR_WIDTH)):
                colour = planks[(i * 3 + (x0 == a) * 2 + i // 2) % 4]
                bits = ''
                for _ in range(3):
                    gx = x0 + 20 + dice.random() * (x1 - x0) * 0.55
                    gy = y + h * (0.25 + 0.5 * dice.random())
                    length = 60 + dice.random() * 120
                    bits += line(f'M{gx:.0f} {gy:.0f}q{length/2:.0f} {dice.choice((-5,5,-3))} {min(length,x1-gx-14):.0f} 0', edge, 2.4, 0.2)
                if dice.random() < 0.34:
                    kx = x0 + 40 + dice.random() * (x1 - x0 - 80)
                    bits += ring(kx, y + h * 0.52, h * 0.26, h * 0.14, edge, 2.4, 0.28) + ellipse(kx, y + h * 0.52, h * 0.1, h * 0.06, edge, 0.35)
                one = (
                    path(round_rect(x0 + 1.5, y + 1.5, x1 - x0 - 3, h - 3, 6), colour)
                    + line(f'M{x0+9} {y+4.5:.1f}H{x1-9}', '#fff', 3, shine)
                    + line(f'M{x0+9} {y+h-4:.1f}H{x1-9}', edge, 3, 0.16)
                    + bits
                )
                one += ''.join(dot(c, y + h / 2, 2.8, edge, 0.5) for c in (x0 + 12, x1 - 12))
                art += one + (at(-FLOOR_WIDTH, 0, one) if x1 > FLOOR_WIDTH else '')
            y += h
            h *= 1.1
            i += 1
    return clip(f'M0 0H{FLOOR_WIDTH}V{height}H0Z', art + shade_below(0, FLOOR_WIDTH, 64, 0.34))


def marks():
    "A yardstick on the old wall with the height of Mila's mum at five, six and seven, and the pencil. It stays when the wallpaper changes."
    pencil, wood = '#3F4E7C', ['#FFF3D8', '#F6DFB4', '#E3BE88', '#9A6B3C']
    art = wall_shadow(round_rect(-26, -184, 52, 184, 7), 0.3, -5, 6) + box(-26, -184, 52, 184, wood, 7, 5)
    art += ''.join(line(f'M{24 - (15 if i % 4 == 0 else 8)} {-12 - i * 13}H24', wood[3], 3, 0.5) for i in range(13))
    for y, tilt in ((-90, 1), (-116, -2), (-148, 1)):
        art += line(f'M-21 {y}L14 {y + tilt}', pencil, 5)
    art += path('M-6 -156q-12 -8 -7 -14q5 -3 7 3q2 -6 7 -3q5 6 -7 14Z', '#E0566C')
    string = dot(-8, -78, 4, wood[3]) + line('M-8 -78V-58', '#fff', 2.5)
    stick = rect(-6, 0, 12, 36, 2, sideways(['#F7A92E', '#FFDF78', '#F7BE4A'])) + rect(-6, 0, 12, 7, 3, '#EE6C6C') + path('M-6 36H6L0 49Z', '#FFE9C8') + path('M-2.4 44H2.4L0 49Z', pencil)
    return art + string + put(-8, -60, stick, 7)
