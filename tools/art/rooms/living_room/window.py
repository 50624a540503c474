"""The window, its curtains and its sun."""
from ..kit import *
from .style import STYLES


def window(choice):
    if choice == 0:
        gaps = path(round_rect(-126, -160, 252, 320, 6), downwards(['#FFF2BE', '#FFD98A'])) + glow(40, -60, 190, 200, '#FFFFFF', 0.8)
        art = wall_shadow(round_rect(-152, -186, 304, 372, 12)) + box(-152, -186, 304, 372, 'dust', 12, 8) + gaps
        for y, tilt in ((-134, -4), (-74, 3), (-14, -2), (50, 4), (116, -3)):
            grain = line(f'M-120 {y - 8}q80 8 200 0M-90 {y + 10}q60 -6 150 2', '#74431F', 3, 0.25)
            nails = ''.join(dot(x, y, 5.5, '#74431F') + dot(x + 1.5, y - 1.5, 2, '#FBD3A0') for x in (-134, 134))
            art += turned(tilt, wall_shadow(round_rect(-152, y - 25, 304, 50, 6), 0.3, -4, 7) + box(-152, y - 25, 304, 50, 'oat', 7, 6, grain) + nails, 0, y)
        return art + box(-168, 178, 336, 26, 'dust', 9, 5)
    paint = STYLES[choice]['wood']
    out = round_rect(-152, -186, 304, 372, {1: 18, 2: 14, 3: 10}[choice])
    colours = PAINTS[paint]
    glass = path('M-20 -170H30L-86 170H-126V140Z', '#fff', opacity=0.2) + path('M52 -170H70L-46 170H-64Z', '#fff', opacity=0.16)
    if choice == 1:
        art = body(out + hole(-126, -160, 120, 92, 8) + hole(6, -160, 120, 92, 8) + hole(-126, -54, 120, 214, 8) + hole(6, -54, 120, 214, 8), paint, 7)
    if choice == 2:
        art = body(out + 'M-126 160H126V-30Q126 -160 0 -160Q-126 -160 -126 -30Z', paint, 8)
        art += line('M0 -160V160M-126 -34H126M-126 66H126M0 -34L-84 -124M0 -34L84 -124', colours[2], 13) + line(
            'M1 -160V160M-126 -35H126M-126 65H126M0 -34L-84 -124M0 -34L84 -124', colours[1], 8
        )
        art += ''.join(clover(x, -158, 6, '#FFF3B4', 0.9) for x in (-128, 128))
    if choice == 3:
        art = faded(
            ''.join(rect(x, -160, 63, 80, 0, colour) for x, colour in ((-126, '#EE5E7E'), (-63, '#FFD650'), (0, '#CFB6FC'), (63, '#EE5E7E')))
            + ''.join(diamond(x, -120, 20, 32, colour) for x, colour in ((-94, '#FFD650'), (-32, '#C93A62'), (32, '#FFF0B0'), (94, '#CFB6FC'))),
            0.82,
        )
        art += line('M-63 -160V-80M63 -160V-80', colours[2], 7) + body(
            out + hole(-126, -160, 120, 80, 5) + hole(6, -160, 120, 80, 5) + hole(-126, -66, 120, 226, 5) + hole(6, -66, 120, 226, 5), paint, 7
        )
    art = wall_shadow(round_rect(-152, -186, 304, 372, 14) + hole(-124, -158, 248, 316, 8), 0.3) + glass + art
    return art + wall_shadow(round_rect(-170, 178, 340, 26, 10), 0.28, -4, 9) + box(-170, 178, 340, 28, paint, 11, 6)


def curtains(choice):
    style = STYLES[choice]
    art = ''
    paint = ['white', 'meadow', 'berry'][choice - 1]
    for x in (-1, 1):
        d = {
            1: f'M{x*122} -206H{x*202}Q{x*196} 0 {x*204} 226Q{x*166} 236 {x*130} 226Q{x*122} 0 {x*122} -206Z',
            2: f'M{x*72} -206H{x*202}V226H{x*140}Q{x*190} 90 {x*158} 50Q{x*104} -40 {x*72} -206Z',
            3: f'M{x*60} -206H{x*206}V236H{x*126}Q{x*176} 110 {x*150} 70Q{x*76} -20 {x*60} -206Z',
        }[choice]
        inside = {
            1: ''.join(rect(-210, y, 420, 22, 0, '#3A78C4', 0.85) for y in range(-190, 240, 52)),
            2: clover_cloth(style['pattern'], -206, -206, 412, 440),
            3: diamond_cloth(style['pattern'], -206, -206, 412, 450),
        }[choice]
        art += wall_shadow(d, 0.24) + body(
            d, paint, 9, inside + ''.join(line(f'M{x*a} -206Q{x*(a+16)} 0 {x*(a+8)} 236', PAINTS[paint][3], 9, 0.22) for a in (138, 160, 182))
        )
        if choice > 1:
            art += box(x * 179 - 29, 44, 58, 20, style['trim'], 9, 4) + (line(f'M{x*150} 62v26', '#FFD650', 7) if choice == 3 else '')
    art += (
        wall_shadow(round_rect(-212, -226, 424, 16, 8), 0.25, -4, 9)
        + box(-212, -228, 424, 19, {1: 'wood', 2: 'wood', 3: 'choc'}[choice], 9, 5)
        + disc(-215, -218, 17, style['accent'] if choice == 1 else style['trim'], 5)
        + disc(215, -218, 17, style['accent'] if choice == 1 else style['trim'], 5)
    )
    if choice == 1:
        art += ''.join(ring(x * a, -206, 9, 9, '#B8753C', 5) for x in (-1, 1) for a in (132, 156, 180))
    if choice == 3:
        d = 'M-212 -214H212V-160Q182 -122 150 -146Q114 -110 76 -142Q38 -108 0 -142Q-38 -108 -76 -142Q-114 -110 -150 -146Q-182 -122 -212 -160Z'
        art += (
            wall_shadow(d, 0.25, -4, 8)
            + body(d, 'berry', 8)
            + line('M-212 -160Q-182 -122 -150 -146Q-114 -110 -76 -142Q-38 -108 0 -142Q38 -108 76 -142Q114 -110 150 -146Q182 -122 212 -160', '#FFD650', 6)
        )
    return art


def sun_patch():
    return panes(1430, 628, 260, 380, 470, 2, 3)


def sunlight():
    return air([sun_through(1440, 176, 1686, 628)])
