"""Broken shelves under a thick layer of flour."""
from ..kit import *


def old(_):
    art = bare_wall(126, -430, 210, 150, 6) + cracks(196, -560, 1.1, '#8F7A63') + cracks(-20, -610, 0.9, '#8F7A63')
    art += floor_shadow(0, 0, 900, 20)
    art += put(
        -330,
        0,
        turned(
            -9,
            edged_box(-110, -330, 26, 330, 'oat', 6, 6)
            + edged_box(84, -330, 26, 330, 'oat', 6, 6)
            + ''.join(turned(a, edged_box(-100, y, 200, 22, 'oat', 6, 5), -90, y) for y, a in ((-300, 0), (-214, 13), (-120, -3))),
        ),
    )
    art += put(
        330,
        -2,
        edged_box(-112, -124, 110, 124, 'wood', 8, 7, ''.join(rect(x, -124, 5, 130, 0, '#74431F', 0.35) for x in (-78, -42)))
        + edged_box(10, -100, 104, 100, 'wood', 8, 7, ''.join(rect(x, -100, 5, 100, 0, '#74431F', 0.35) for x in (42, 78)))
        + put(-50, -124, edged('M-46 -56H46L34 0H-34Z', 'dust', 6))
        + put(60, -100, edged_box(-44, -62, 88, 62, 'steel', 10, 6) + path('M-44 -30Q0 -18 44 -34', 'none', '#546B8C', 4, 0.4), -6),
    )
    art += put(
        -20,
        0,
        ''.join(turned(a, edged_box(-190, y - 15, 380, 30, paint, 6, 6), 0, y) for y, a, paint in ((-26, 4, 'oat'), (-66, -9, 'wood'), (-112, 11, 'oat')))
        + put(70, -140, edged_box(-60, -52, 120, 52, 'copper', 10, 6), 14),
    )
    flour = lambda d: edged(d, 'white', 6, edge=0.2)
    art += flour(
        'M-470 8Q-450 -34 -390 -30Q-340 -66 -270 -40Q-210 -52 -160 -14Q-120 -44 -50 -30Q20 -50 70 -18Q130 -34 180 -8Q260 -30 310 -12Q400 -26 470 8Q240 22 0'
        ' 18Q-250 24 -470 8Z'
    )
    art += (
        put(
            -330,
            0,
            flour('M-60 -334Q-40 -352 10 -350Q50 -356 66 -334Q20 -326 -60 -334Z') + flour('M-70 -250Q-40 -266 -10 -252Q40 -250 60 -226Q10 -230 -70 -250Z'),
        )
        + put(330, 0, flour('M-116 -122Q-100 -140 -84 -128V-112Q-96 -104 -104 -114Z') + flour('M8 -100Q14 -114 30 -108L26 -90Z'))
        + flour('M40 -196Q90 -214 130 -184Q120 -170 100 -178Q70 -186 40 -196Z')
    )
    return art
