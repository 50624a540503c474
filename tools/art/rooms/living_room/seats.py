"""Seats. All have the same height, so that the cushions fit every sofa."""
from ..kit import *
from .style import STYLES


def sofa(choice):
    art = floor_shadow(0, 0, 600, 18, 0.42)
    if choice == 1:
        art += legs(240, -34, 34, 'wood', 26) + body('M-262 -40V-190Q-262 -238 -212 -238H212Q262 -238 262 -190V-40Z', 'navy', 11)
        for x in (-158, 0, 158):
            art += cushion(x, -158, 158, 128, 'white', stripes('#5488DB', -90, -80, 180, 160, 30, 12, 0.85))
        for x in (-1, 1):
            art += (
                wall_shadow(round_rect(x * 262 - 46, -160, 92, 140, 42), 0.25, -5, 6)
                + body(f'M{x*218} -20V-118Q{x*216} -166 {x*264} -166Q{x*312} -166 {x*310} -118Q{x*308} -60 {x*300} -20Z', 'navy', 11)
                + ring(x * 264, -120, 25, 25, '#fff', 4.5, 0.75)
            )
        art += box(-220, -56, 440, 38, 'navy', 10, 8)
        for x in (-146, 0, 146):
            art += box(x - 73, -112, 146, 62, 'white', 24, 9) + line(f'M{x-54} -66H{x+54}', '#8FBFF8', 4, 0.8)
    if choice == 2:
        art += legs(236, -32, 32, 'wood', 28)
        d = 'M-262 -40V-150Q-264 -204 -206 -206Q-160 -272 0 -274Q160 -272 206 -206Q264 -204 262 -150V-40Z'
        b = [
            (-186, -160), (-112, -178), (-38, -186), (38, -186), (112, -178), (186, -160), (-148, -118), (-74, -126), (0, -130), (74, -126),
            (148, -118), (-76, -232), (0, -240), (76, -232),
        ]
        art += body(
            d,
            'meadow',
            12,
            ''.join(line(f'M{x} {y}q-26 20 -37 {56 if y>-150 else 52}M{x} {y}q26 20 37 {56 if y>-150 else 52}', '#27793A', 5, 0.26) for x, y in b)
            + ''.join(dot(x, y, 8, '#3E9A3A') + dot(x + 2, y - 2, 4, '#D8F99A') for x, y in b),
        )
        art += line('M-206 -206Q-160 -272 0 -274Q160 -272 206 -206', '#F7BE4A', 9) + line('M-204 -209Q-158 -274 0 -276Q158 -274 204 -209', '#FFF3B4', 3.5)
        for x in (-1, 1):
            art += (
                wall_shadow(f'M{x*214} -20V-120H{x*300}V-20Z', 0.25, -5, 6)
                + body(f'M{x*216} -20V-112Q{x*212} -168 {x*262} -168Q{x*316} -168 {x*312} -120Q{x*306} -92 {x*292} -84V-20Z', 'meadow', 11)
                + disc(x * 264, -122, 27, 'butter', 6)
                + clover(x * 264, -122, 6, '#55B03F')
            )
        art += box(
            -222, -112, 444, 64, 'butter', 28, 10, ''.join(clover(x, -82 + (i % 2) * 16, 5, '#E89A2C', 0.6) for i, x in enumerate(range(-190, 200, 42)))
        ) + box(-226, -52, 452, 34, 'wood', 11, 7)
    if choice == 3:
        art += legs(238, -30, 30, 'choc', 26)
        for x in (-168, 168, 0):
            h = 292 if x == 0 else 258
            d = f'M{x-94} -40V{-h+84}Q{x-94} {-h} {x} {-h}Q{x+94} {-h} {x+94} {-h+84}V-40Z'
            art += (
                (wall_shadow(d, 0.3, -5, 4) if x == 0 else '')
                + body(
                    d,
                    'berry',
                    11,
                    ''.join(line(f'M{x+a*.45:g} -60Q{x+a:g} -150 {x+a*.95:g} {-h+18+abs(a)*.42:g}', '#821E46', 5, 0.3) for a in (-58, -20, 20, 58)),
                )
                + line(f'M{x-94} {-h+90}Q{x-94} {-h} {x} {-h}Q{x+94} {-h} {x+94} {-h+90}', '#FFD650', 6)
            )
        for x in (-1, 1):
            art += (
                wall_shadow(round_rect(x * 264 - 46, -176, 92, 156, 44), 0.25, -5, 6)
                + body(f'M{x*216} -20V-130Q{x*216} -180 {x*264} -180Q{x*314} -180 {x*312} -130V-20Z', 'berry', 11)
                + line(f'M{x*230} -30V-130Q{x*232} -164 {x*264} -164Q{x*298} -164 {x*298} -130V-30', '#FFD650', 5)
            )
        art += box(-220, -114, 440, 66, 'berry', 26, 10) + line('M-198 -62H198', '#FFD650', 5) + box(-224, -52, 448, 22, 'gold', 8, 6)
        art += ''.join(line(f'M{x} -28v17', '#F7A92E' if x % 40 else '#FFD650', 8) for x in range(-212, 216, 14))
    return art


def chair(choice):
    style = STYLES[choice]
    art = floor_shadow(0, 0, 270, 15, 0.42) + legs(92, -34, 34, style['leg'], 22)
    paint = ['coral', 'butter', 'lilac'][choice - 1]
    d = {
        1: 'M-110 -40V-210Q-110 -282 -40 -282H40Q110 -282 110 -210V-40Z',
        2: 'M-112 -40V-170Q-122 -286 0 -288Q122 -286 112 -170V-40Z',
        3: 'M-100 -40V-236Q-146 -262 -104 -290Q-80 -304 -56 -286Q0 -320 56 -286Q80 -304 104 -290Q146 -262 100 -236V-40Z',
    }[choice]
    inside = {
        1: stripes('#fff', -120, -290, 240, 260, 44, 18, 0.85),
        2: clover_cloth('#55B03F', -120, -290, 240, 260),
        3: ''.join(
            line(f'M{x} {y}q-20 18 -30 46M{x} {y}q20 18 30 46', '#7355BE', 4, 0.3) + dot(x, y, 7, '#FFD650')
            for x, y in ((-56, -236), (0, -248), (56, -236), (-28, -194), (28, -194), (-56, -150), (0, -150), (56, -150))
        ),
    }[choice]
    art += body(d, paint, 11, inside)
    for x in (-1, 1):
        art += wall_shadow(round_rect(x * 104 - 34, -146, 68, 122, 32), 0.25, -4, 6) + body(
            f'M{x*70} -20V-112Q{x*70} -150 {x*106} -150Q{x*142} -150 {x*140} -110V-20Z', paint, 10
        )
    return (
        art
        + box(-74, -112, 148, 62, ['white', 'meadow', 'berry'][choice - 1], 24, 9)
        + box(-78, -56, 156, 36, paint, 11, 7)
        + (line('M-64 -36H64', '#FFD650', 5) if choice == 3 else '')
    )


def pillows(choice):
    motif = {
        1: lambda: stripes('#fff', -60, -50, 120, 100, 26, 10, 0.9),
        2: lambda: ''.join(clover(x, y, 7, '#fff', 0.9) for x, y in ((0, 0), (-26, -22), (26, -22), (-26, 22), (26, 22))),
        3: lambda: diamond(0, 0, 24, 30, '#fff', 0.75) + diamond(0, 0, 12, 15, '#FFD650'),
    }[choice]
    first, second = [('coral', 'sky'), ('terra', 'white'), ('lilac', 'gold')][choice - 1]
    return (
        cushion(-176, -142, 84, 78, first, motif(), -12)
        + cushion(-112, -134, 78, 72, second, motif() if choice != 2 else clover(0, 0, 13, '#55B03F'), 9)
        + cushion(168, -140, 86, 80, first, motif(), 11)
    )
