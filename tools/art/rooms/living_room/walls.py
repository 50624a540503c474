"""Walls and floors: patterns, repeated to any width."""
from ..kit import *


WALL_WIDTH = 480


def wallpaper(choice):
    art = at(0, 0, paper(choice)) + at(240, 0, paper(choice))
    if choice == 0:
        art += (
            wall_shadow('M316 60H404V170H316Z', 0.25, -5, 8)
            + path('M312 72H408V186H312Z', '#EFE6D6')
            + line('M330 72V160M352 72V160M376 72V160M394 72V160', '#D9CCB8', 5, 0.6)
            + wall_shadow(round_rect(302, 164, 116, 34, 17), 0.35, -4, 9)
            + body(round_rect(302, 160, 116, 36, 18), ['#F2E8DA', '#D9CCBA', '#B3A18A', '#76655A'], 6)
            + disc(404, 178, 12, ['#E6DCCF', '#CBBBA8', '#A99684', '#76655A'], 3)
            + line('M404 178q5 -4 1 -7t-8 5', '#76655A', 3, 0.6)
        )
        hl = 'M74 330L96 312L132 318L166 306L182 336L172 366L186 394L150 410L112 402L84 408L68 378Z'
        art += path(hl, '#F3EADC', '#F3EADC', 12) + clip(
            hl,
            rect(50, 290, 150, 130, 0, '#C9B3A2')
            + ''.join(
                path(round_rect(x + (j % 2) * 28, y, 50, 25, 6), ("#D99A82", "#CF8B76")[(j + x // 56) % 2])
                for j, y in enumerate(range(300, 420, 30))
                for x in range(10, 200, 56)
            )
            + soft(line(hl, SHADOW, 10, 0.25), 4),
        )
        art += line('M20 90q14 50 -4 96t10 80M448 250q-14 44 4 84t-8 90', '#76655A', 4, 0.25)
    return art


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
        for r, y in enumerate(range(74, FLOOR - 130, 56)):
            for x in (0, 80, 160, 240):
                X = x + (r % 2) * 40
                art += (
                    clover(X, y, 6, '#A9DB72', 0.62)
                    + dot(X, y, 3.4, '#FFF6D2')
                    + line(f'M{X+4} {y+9}q6 8 2 13', '#A9DB72', 3.5, 0.62)
                    + dot(X + 40, y, 3.5, '#FFC24B', 0.7)
                )
    if choice == 3:
        for r, y in enumerate(range(84, FLOOR - 130, 64)):
            for x in (0, 80, 160, 240):
                art += (
                    diamond(x + (r % 2) * 40, y, 14, 22, '#FFE9A8', 0.22)
                    + diamond(x + (r % 2) * 40, y, 5.5, 10, '#FFD650', 0.8)
                    + dot(x + 40 + (r % 2) * 40, y, 3, '#FFE9A8', 0.7)
                )
    c = {0: 'dust', 1: 'white', 2: 'white', 3: 'choc'}[choice]
    C = PAINTS[c]
    e = {0: '#76655A', 1: '#8FA9C9', 2: '#C59C78', 3: '#48231A'}[choice]
    art += (
        rect(0, 0, 240, 46, 0, downwards([C[0], C[1], C[2]]))
        + rect(0, 34, 240, 4, 0, e, 0.28)
        + rect(0, 46, 240, 12, 0, downwards([C[1], C[2]]))
        + rect(0, 58, 240, 14, 0, SHADOW, 0.13)
    )
    art += rect(0, FLOOR - 126, 240, 126, 0, downwards([C[1], C[1], C[2]]))
    for x in (10, 130):
        art += (
            path(round_rect(x, FLOOR - 102, 100, 70, 10), e, opacity=0.32)
            + path(round_rect(x + 3, FLOOR - 98, 97, 66, 9), C[0])
            + path(round_rect(x + 6, FLOOR - 95, 90, 60, 7), downwards([C[1], C[2]]))
        )
    art += (
        rect(0, FLOOR - 138, 240, 17, 0, downwards([C[0], C[1], C[2]]))
        + rect(0, FLOOR - 121, 240, 9, 0, SHADOW, 0.16)
        + rect(0, FLOOR - 24, 240, 24, 0, downwards([C[0], C[2]]))
        + rect(0, FLOOR - 26, 240, 3, 0, e, 0.35)
    )
    return art


FLOOR_WIDTH = 800


def floor(choice):
    H = 1080 - FLOOR
    r = random.Random(11 + choice)
    if choice == 2:
        art = rect(0, 0, FLOOR_WIDTH, H, 0, '#CB9352')
        n = 5
        P = FLOOR_WIDTH / 3
        W = P / (2**0.5 * n)
        q = 0.66
        tone = lambda a, b: ['#F8D79C', '#F3CC8B', '#FCE0AE', '#F0C582'][(a * 7 + b * 5 + a // 3) % 4]

        def block(u, v, du, dv, t):
            g = 0.045
            pt = lambda a, b: (round((a - b) * W / 2**0.5, 1), round((a + b) * W / 2**0.5 * q, 1))
            a = [pt(u + g, v + g), pt(u + du - g, v + g), pt(u + du - g, v + dv - g), pt(u + g, v + dv - g)]
            if max(p[0] for p in a) < 0 or min(p[0] for p in a) > FLOOR_WIDTH or max(p[1] for p in a) < 0 or min(p[1] for p in a) > H:
                return ''
            up = (a[0], a[1]) if du > dv else (a[0], a[3])
            m1, m2 = pt(u + du * 0.2 + 0.1, v + dv * 0.2 + 0.1), pt(u + (du * 0.75 if du > dv else 0.35), v + (dv * 0.75 if dv > du else 0.35))
            return (
                path('M' + 'L'.join(f'{x} {y}' for x, y in a) + 'Z', t)
                + line(f'M{up[0][0]} {up[0][1]+2}L{up[1][0]} {up[1][1]+2}', '#fff', 2.5, 0.5)
                + line(f'M{m1[0]} {m1[1]}L{m2[0]} {m2[1]}', '#B8753C', 2, 0.22)
            )

        for a in range(-40, 60):
            for m in range(-9, 10):
                art += block(a + 2 * n * m, a, n, 1, tone(a + n * m, m % 3)) + block(a, a + 1 - 2 * n * m, 1, n, tone(a - n * m + 1, m % 3 + 1))
    else:
        planks = {
            0: ['#C9BEB4', '#BFB3A8', '#D2C8BE', '#B8ACA2'],
            1: ['#F7DDB4', '#F0CFA0', '#FBE6C4', '#F3D5AA'],
            3: ['#A4633F', '#96573A', '#B06E48', '#8C4F34'],
        }[choice]
        e = {0: '#7C6E66', 1: '#B98550', 3: '#4A2417'}[choice]
        hi = {0: 0.35, 1: 0.7, 3: 0.3}[choice]
        art = rect(0, 0, FLOOR_WIDTH, H, 0, e)
        y = 0
        h = 38
        i = 0
        while y < H:
            a = (i * 311 + 90) % FLOOR_WIDTH
            b = (a + [430, 370, 460, 340][i % 4]) % FLOOR_WIDTH
            for x0, x1 in ((a, b if b > a else b + FLOOR_WIDTH), (b, a if a > b else a + FLOOR_WIDTH)):
                t = planks[(i * 3 + (x0 == a) * 2 + i // 2) % 4]
                bits = ''
                for _ in range(3):
                    gx = x0 + 20 + r.random() * (x1 - x0) * 0.55
                    gy = y + h * (0.25 + 0.5 * r.random())
                    L = 60 + r.random() * 120
                    bits += line(f'M{gx:.0f} {gy:.0f}q{L/2:.0f} {r.choice((-5,5,-3))} {min(L,x1-gx-14):.0f} 0', e, 2.4, 0.2)
                if r.random() < 0.34:
                    kx = x0 + 40 + r.random() * (x1 - x0 - 80)
                    bits += ring(kx, y + h * 0.52, h * 0.26, h * 0.14, e, 2.4, 0.28) + ellipse(kx, y + h * 0.52, h * 0.1, h * 0.06, e, 0.35)
                one = (
                    path(round_rect(x0 + 1.5, y + 1.5, x1 - x0 - 3, h - 3, 6), t)
                    + line(f'M{x0+9} {y+4.5:.1f}H{x1-9}', '#fff', 3, hi)
                    + line(f'M{x0+9} {y+h-4:.1f}H{x1-9}', e, 3, 0.16)
                    + bits
                )
                one += ''.join(dot(c, y + h / 2, 2.8, e, 0.5) for c in (x0 + 12, x1 - 12))
                art += one + (at(-FLOOR_WIDTH, 0, one) if x1 > FLOOR_WIDTH else '')
            y += h
            h *= 1.1
            i += 1
    return clip(f'M0 0H{FLOOR_WIDTH}V{H}H0Z', art + rect(0, 0, FLOOR_WIDTH, 26, 0, SHADOW, 0.2) + rect(0, 26, FLOOR_WIDTH, 14, 0, SHADOW, 0.08))


def marks():
    "left open in the new paper: how tall Mum was at five, six and seven; as many dots as years"
    c = '#5B6B94'
    d = 'M-30 -50Q-10 -46 4 -50T32 -48Q29 -10 32 10T30 49Q10 46 -6 50T-32 47Q-29 20 -32 -4T-30 -50Z'
    art = path(d, '#fff', '#fff', 7, 0.8) + path(d, '#F6E8CF') + clip(d, rect(-40, -54, 80, 12, 0, SHADOW, 0.16))
    for n, y in ((5, 36), (6, 12), (7, -12)):
        art += line(f'M-22 {y}q12 -2 24 0t20 -1', c, 4.5, 0.95) + ''.join(dot(-20 + j * 6.7, y - 8, 2.3, c) for j in range(n))
    return art + at(0, -33, ring(0, 0, 7.5, 7.5, c, 3.4) + line('M-8 -2q-7 3 -7 9M8 -2q7 3 7 9M-3 2q3 3 6 0', c, 3))
