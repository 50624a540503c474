"""Glowing signs on the walls."""
from ..kit import *
from .style import MINT, PAINT, NIGHT, PAINT_BOX
from .things import cup


def poster(choice):
    d = {1: round_rect(-78, -92, 156, 184, 14), 2: 'M-80 -84L74 -96L84 86L-72 94Z', 3: 'M-78 92V-30Q-78 -98 0 -98T78 -30V92Z'}[choice]
    inside = {1: round_rect(-64, -78, 128, 156, 8), 2: 'M-68 -72L63 -82L71 75L-61 82Z', 3: 'M-64 78V-28Q-64 -84 0 -84T64 -28V78Z'}[choice]
    back = [('#FFD9E4', '#FFB3CB'), ('#FFE36B', '#FFBE3B'), ('#6A5CB8', '#33428F')][choice - 1]
    art = wall_shadow(d, 0.32) + body(d, ['white', 'coral', 'brass'][choice - 1], 6)
    rays = ''.join(
        path(f'M0 6L{200*math.cos(a):.0f} {200*math.sin(a):.0f}L{200*math.cos(a+.2):.0f} {200*math.sin(a+.2):.0f}Z', '#fff', opacity=0.3)
        for a in [i * math.tau / 14 for i in range(14)]
    )
    paint = ['mint', 'sky', 'brass'][choice - 1]
    art += clip(
        inside,
        rect(-90, -100, 180, 200, 0, downwards(back))
        + rays
        + at(-8, 0, cup(0, 60, 84, paint, 78, coffee=1) + line('M-20 -34q-8 -12 0 -22M6 -34q-8 -14 0 -26M30 -34q-8 -12 0 -22', '#fff', 7)),
    )
    for x in (-26, 10):
        art += dot(x, 10, 20, '#fff') + dot(x + 1, 11, 11, '#3B1D12') + dot(x + 5, 6, 4.2, '#fff')
    return art + line('M-18 40q10 12 22 0', '#3B1D12', 5)


def garland(choice):
    art = ''
    sag = lambda part: 18 + 230 * part * (1 - part) * 0.42
    art += line('M0 18' + ''.join(f'L{500*part/20:g} {sag(part/20):.1f}' for part in range(1, 21)), ['#8FA59A', '#A9713C', '#D79C38'][choice - 1], 5)
    for i in range(8):
        part = (i + 0.5) / 8
        x = 500 * part
        y = sag(part) + 6
        paint = ['sunny', PAINT_BOX[i % 6], 'sunny'][choice - 1]
        colour = {'sunny': '#FFE27A'}.get(paint, PAINTS[paint][1])
        art += glow(x, y + 17, 31, 31, colour, 1) + box(x - 6, y - 5, 12, 12, ['white', 'wood', 'brass'][choice - 1], 3, 2)
        art += [
            lambda: disc(x, y + 18, 14, ['#FFFFFF', '#FFF9D0', '#FFE27A', '#E9A93A'], 3),
            lambda: body(f'M{x} {y+2}Q{x+22} {y+20} {x+13} {y+34}Q{x} {y+48} {x-13} {y+34}Q{x-22} {y+20} {x} {y+2}Z', paint, 3)
            + dot(x + 5, y + 22, 4, '#fff', 0.9),
            lambda: star(x, y + 22, 17, '#FFE27A') + star(x, y + 22, 8, '#FFFBE0'),
        ][choice - 1]()
    return art


def neon(choice):
    d = {
        1: ellipse_path(0, 0, 106, 94),
        2: 'M-112 -70L-40 -84L0 -104L44 -82L112 -74L100 -10L114 56L44 70L4 98L-44 72L-112 62L-98 0Z',
        3: 'M-104 70V-20Q-104 -100 0 -100T104 -20V70Q104 90 84 90H-84Q-104 90 -104 70Z',
    }[choice]
    paint = ['mint', 'sunny', 'brass'][choice - 1]
    mug, steam, saucer = [('#9DFFDD', '#FF8DB0', '#FFFFFF'), ('#FFE14D', '#FF7A6B', '#6BD8FF'), ('#FFD86B', '#E3A6FF', '#FFF3C0')][choice - 1]
    art = glow(0, 0, 190, 170, mug, 0.8) + wall_shadow(d, 0.3) + body(d, paint, 7)
    art += at(0, 0, path(d, gradient(["#3A3F78", "#262A58"])), 0.86)

    def tube(d, colour):
        return soft(line(d, colour, 20, 0.5), 6) + line(d, colour, 10) + line(d, '#fff', 3.5, 0.9)

    art += (
        tube('M-50 -16H40Q40 46 12 50H-22Q-50 46 -50 -16Z', mug)
        + tube('M42 -6Q72 -10 68 12T36 30', mug)
        + tube('M-56 66H50', saucer)
        + tube('M-28 -34q-10 -12 0 -24M-4 -34q-10 -14 0 -30M20 -34q-10 -12 0 -24', steam)
    )
    if choice == PAINT:
        art += ''.join(
            bead(x, y, 8, colour)
            for x, y, colour in ((-104, -64, 'coral'), (104, -66, 'sky'), (106, 50, 'leaf'), (-104, 54, 'lilac'), (0, -96, 'sky'), (4, 90, 'coral'))
        )
    if choice == NIGHT:
        art += star(-62, -44, 8, '#FFD86B') + star(62, -40, 10, '#FFD86B')
    if choice == MINT:
        art += ''.join(bead(99 * math.cos(angle), 87 * math.sin(angle), 6) for angle in [j * math.tau / 14 for j in range(14)])
    return art
