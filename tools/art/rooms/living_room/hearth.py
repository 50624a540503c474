"""The fireplace."""
from ..kit import *


HEARTH = 'M-92 -12V-120Q-92 -196 0 -196Q92 -196 92 -120V-12Z'


def fireplace(choice):
    stuff = {0: 'dust', 1: 'white', 2: 'stone', 3: 'iron'}[choice]
    board = {0: 'dust', 1: 'white', 2: 'wood', 3: 'choc'}[choice]

    def stones(x0, y0, x1, y1, seed):
        r = random.Random(seed)
        art = ''
        y = y0
        while y < y1 - 8:
            h = r.choice((36, 42, 38))
            x = x0
            while x < x1 - 6:
                w = min(r.choice((44, 56, 66, 50)), x1 - x)
                w = x1 - x if x1 - x - w < 26 else w
                c = r.choice((('#F4EEEC', '#CFC6CB'), ('#E6DCCF', '#C2B19D'), ('#DADFEA', '#A9B3C8'), ('#EFE3D6', '#CBBBA8')))
                art += path(round_rect(x + 2, y + 2, w - 4, min(h, y1 - y) - 4, 15), gradient(c)) + gloss(x + w * 0.66, y + h * 0.28, w * 0.16, h * 0.1, 8, 0.7)
                x += w
            y += h
        return art

    art = floor_shadow(0, 4, 350, 14) + wall_shadow(round_rect(-104, -720, 208, 450, 4), 0.22)
    chimney = round_rect(-104, -724, 208, 460, 4)
    inside = ''
    if choice == 1:
        inside = ''.join(rect(x, -724, 4, 460, 0, '#B7A3AC', 0.35) + rect(x + 4, -724, 3, 460, 0, '#fff') for x in (-54, -4, 46))
    if choice == 2:
        inside = rect(-110, -724, 220, 470, 0, '#8E849A') + stones(-104, -724, 104, -264, 7)
    if choice == 3:
        inside = ''.join(line(round_rect(-80, y, 160, 150, 12), '#FFD650', 5, 0.75) for y in (-616, -450))
    art += body(chimney, stuff, 9, inside)
    if choice == 0:
        art += cracks(-40, -480, 1.3, '#76655A', 0.6) + cracks(118, -190, 0.9, '#76655A', 0.5)
    d = round_rect(-156, -300, 312, 300, 12)
    inside = ''
    if choice == 1:
        for j, y in enumerate(range(-262, -10, 50)):
            for x in (-147, 101):
                inside += (
                    path(round_rect(x, y, 46, 46, 7), ("#8FD9FB", "#FFFFFF")[(j + (x > 0)) % 2])
                    + line(round_rect(x, y, 46, 46, 7), '#3A78C4', 3, 0.45)
                    + [clover(x + 23, y + 23, 6.5, "#fff"), path(f'M{x+10} {y+30}h27l-5 7h-17zM{x+22} {y+27}V{y+9}l13 18z', '#3A66BB')][(j + (x > 0) + 1) % 2]
                )
        inside += ''.join(
            path(round_rect(x, -262, 46, 46, 7), c) + line(round_rect(x, -262, 46, 46, 7), '#3A78C4', 3, 0.45)
            for x, c in ((-97, '#fff'), (-47, '#8FD9FB'), (2, '#fff'), (51, '#8FD9FB'))
        )
    if choice == 2:
        inside = rect(-160, -304, 320, 310, 0, '#8E849A') + stones(-156, -270, 156, 0, 4)
    if choice == 3:
        inside = ''.join(
            line(f'M{x*124} -16V-210q{-x*16} -18 0 -36q{x*16} 18 0 36', '#FFD650', 8) + dot(x * 124, -120, 11, '#FFD650') + dot(x * 124, -60, 7, '#FFD650')
            for x in (-1, 1)
        )
    art += wall_shadow(d, 0.25) + body(d, stuff, 10, inside)
    if choice == 2:
        art += ''.join(
            turned(
                a, tile(-20, -232, 40, 44, (('#FFFFFF', '#EDE6E8', '#D8CFD2', '#8E849A'), ('#EADFD2', '#DACCBC', '#C8B7A4', '#8E849A'))[i % 2], 12, 1), 0, -112
            )
            for i, a in enumerate(range(-90, 91, 20))
        )
    rim = {0: '#A99684', 1: '#58B5EB', 2: '#6C6580', 3: '#FFD650'}[choice]
    art += path(HEARTH, downwards(["#6B3242", "#2C1B33"] if choice else ["#54465A", "#2C2438"]), rim, 9 if choice != 2 else 5)
    if choice:
        art += clip(
            HEARTH,
            ''.join(
                path(round_rect(x + (j % 2) * 22, y, 40, 18, 4), '#B4545A', opacity=0.35)
                for j, y in enumerate(range(-196, -30, 22))
                for x in range(-130, 120, 44)
            )
            + soft(ellipse(0, -40, 86, 90, '#FF8A3A', 0.5), 18),
        )
    else:
        art += clip(
            HEARTH,
            path('M-80 -8q20 -38 62 -22t72 4l20 22z', '#8F8390')
            + line('M-92 -150L-10 -186M-92 -110L20 -190M-88 -176L-60 -116M-70 -180Q-50 -150 -62 -130M-36 -192Q-30 -170 -40 -150', '#fff', 3.5, 0.5),
        )
    art += box(-176, -16, 352, 26, stuff, 9, 6)
    return art + wall_shadow(round_rect(-176, -306, 352, 20, 8), 0.32, -4, 11) + box(-164, -292, 328, 18, board, 6, 5) + box(-180, -316, 360, 30, board, 10, 7)


def fire(number):
    "`number` is 1 to 3 for the flames, which are separate drawings so that they can be animated; 0 for the logs."
    if number == 1:
        return at(-30, 0, flame(34, 96, downwards(['#FF9A4A', '#F0503C']))) + put(34, 0, flame(32, 104, downwards(['#FF9A4A', '#F0503C'])), 0, 1, -1)
    if number == 2:
        return flame(46, 138, downwards(['#FFC24B', '#FF8A2E']))
    if number == 3:
        return at(2, 0, flame(26, 86, downwards(['#FFFBD2', '#FFE05A']))) + at(-26, 0, flame(12, 44, '#FFE27A')) + at(30, 0, flame(11, 38, '#FFE27A'))
    return ''.join(
        put(x, y, box(-w / 2, -13, w, 26, paint, 12, 5) + disc(w / 2 - 10, 0, 12, 'wood', 3) + ring(w / 2 - 10, 0, 5, 5, '#B8753C', 2.5), a)
        for x, y, a, w, paint in ((0, -14, -4, 128, 'choc'), (-8, -30, 7, 104, 'choc'))
    )


def fire_glow():
    return soft(ellipse(0, 0, 220, 60, '#FFB45A', 0.5), 24)
