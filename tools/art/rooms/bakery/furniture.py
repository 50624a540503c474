"""Table, display, dresser, sink."""
from ..kit import *
from .baking import sprinkles, drip, loaf, boule, croissant, cream_slice, cake, cupcake, wheat
from .openings import glare
from .style import STYLES, metal_of


def table(choice):
    art = floor_shadow(0, 0, 440, 16)
    if choice == 1:
        art += (
            edged_box(-176, -54, 352, 22, 'oak', 8, 6)
            + put(-70, -54, edged_box(-56, -58, 112, 58, 'linen', 20, 6) + edged_box(-24, -70, 48, 16, 'copper', 7, 4))
            + put(66, -54, edged('M-58 -44H58Q52 0 22 0H-22Q-52 0 -58 -44Z', 'copper', 6) + edged_box(-64, -52, 128, 12, 'copper', 6, 4))
        )
        art += ''.join(edged_box(x, -150, 40, 152, 'oak', 10, 8) for x in (-206, 166))
    if choice == 2:
        art += (
            ''.join(edged_box(x, -150, 20, 150, 'steel', 8, 5) for x in (-204, 184))
            + edged_box(-196, -46, 392, 16, 'steel', 7, 5)
            + ''.join(
                put(x, -46, edged_box(-44, -52, 88, 52, paint, 12, 6) + edged_box(-50, -58, 100, 14, 'white', 6, 4))
                for x, paint in ((-112, 'sky'), (0, 'white'), (112, 'sky'))
            )
        )
        art += edged_box(-206, -146, 412, 56, 'white', 10, 7) + ''.join(
            edged_box(x, -136, 118, 38, 'sky', 9, 5) + edged_box(x + 39, -122, 40, 9, 'steel', 4, 3) for x in (-190, -59, 72)
        )
    if choice == 3:
        for x in (-176, 176):
            art += edged(f'M{x-14} 0Q{x-10} -20 {x-20} -50Q{x-30} -80 {x-12} -96H{x+12}Q{x+30} -80 {x+20} -50Q{x+10} -20 {x+14} 0Z', 'pink', 7) + edged_box(
                x - 22, -102, 44, 14, 'gold', 6, 4
            )
        art += (
            edged_box(-140, -40, 280, 20, 'cream', 8, 5)
            + put(-62, -40, edged_box(-46, -54, 92, 54, 'mint', 16, 6) + edged_box(-52, -62, 104, 14, 'cream', 6, 4))
            + put(62, -40, cake(0, 0, 'rose', 84, 42))
        )
        art += edged_box(-208, -150, 416, 54, 'pink', 14, 8) + drip(-206, -126, 412, 9, 30, 5)
    top = {1: 'honey', 2: 'steel', 3: 'cream'}[choice]
    art += wall_shadow(round_rect(-222, -156, 444, 20, 8), 0.3, -3, 9) + edged_box(
        -226, -186, 452, 46, top, 13, 7, rect(-226, -160, 460, 30, 0, tones(top)[3], 0.2) + rect(-226, -162, 460, 3, 0, '#fff', 0.6)
    )
    art += ellipse(8, -172, 66, 9, '#fff', 0.85) + edged('M-32 -170Q-38 -206 2 -208Q44 -206 40 -170Q4 -162 -32 -170Z', 'cream', 6)  # flour and dough
    return art


def showcase(choice):
    return put(0, 0, case(choice), 0, 0.96)


def case(choice):
    style = STYLES[choice]
    art = floor_shadow(0, 0, 490, 16)
    glass = {
        1: round_rect(-232, -306, 464, 200, 14),
        2: 'M-232 -106V-226Q-232 -306 -150 -306H150Q232 -306 232 -226V-106Z',
        3: 'M-232 -106V-196Q-232 -306 -60 -306H60Q232 -306 232 -196V-106Z',
    }[choice]
    art += wall_shadow(glass) + edged(glass, {1: 'wood', 2: 'steel', 3: 'gold'}[choice], 7)
    inside = rect(-240, -310, 480, 210, 0, downwards(('#FFF9E2', '#FFEFD0') if choice != 2 else ('#F2FCFF', '#D2EEFB'))) + ellipse(
        0, -296, 240, 60, '#FFF3B0', 0.7
    )
    inside += ''.join(
        draw(x, -210)
        for x, draw in (
            (-176, lambda x, y: cupcake(x, y, 'pink')),
            (-132, lambda x, y: cupcake(x, y, 'mint')),
            (-46, lambda x, y: cake(x, y, {1: 'choc', 2: 'sky', 3: 'rose'}[choice], 100, 46)),
            (60, lambda x, y: cupcake(x, y, 'butter')),
            (104, lambda x, y: cupcake(x, y, 'pink')),
            (176, lambda x, y: croissant(x, y - 18, 0.95)),
        )
    )
    inside += rect(-232, -210, 464, 8, 3, '#9CCFE8', 0.9) + rect(-232, -210, 464, 3, 1, '#fff')
    inside += ''.join(
        cream_slice(x, -120, {1: ('choc', 'honey')[i % 2], 2: ('sky', 'rose')[i % 2], 3: ('pink', 'mint')[i % 2]}[choice])
        for i, x in enumerate(range(-192, 200, 64))
    )
    inside += rect(-232, -120, 464, 20, 0, tones(style['metal'])[1]) + rect(-232, -120, 464, 4, 0, '#fff', 0.7)
    art += clip(
        {
            1: round_rect(-218, -292, 436, 186, 8),
            2: 'M-219 -106V-222Q-219 -293 -146 -293H146Q219 -293 219 -222V-106Z',
            3: 'M-219 -106V-194Q-219 -293 -58 -293H58Q219 -293 219 -194V-106Z',
        }[choice],
        inside + put(0, -200, glare(440, 200, 0.3)),
    )
    for x, y in ((-196, -186), (-150, -183), (-84, -188), (-30, -184), (46, -187), (112, -182), (186, -187)):
        art += (
            ellipse(x, y, 11.5, 8.5, '#A9D6EC', 0.8)
            + ellipse(x, y - 1, 9, 6, '#E4F5FC', 0.9)
            + ellipse(x - 3.8, y + 1, 2.3, 2.8, '#6FA9C8')
            + ellipse(x + 3.8, y + 1, 2.3, 2.8, '#6FA9C8')
        )  # prints of seven noses on the glass
    if choice == 1:
        art += (
            edged_box(-236, -100, 472, 94, 'oak', 12, 9, ''.join(rect(x, -100, 4, 100, 0, '#74431F', 0.35) for x in range(-188, 230, 47)))
            + edged_box(-244, -14, 488, 16, 'choc', 6, 5)
            + put(0, -54, edged_oval(0, 0, 40, 32, 'copper', 6) + wheat(0, 3, '#FFF0C8', 0.62))
            + edged_box(-240, -318, 480, 22, 'copper', 9, 6)
        )
    if choice == 2:
        art += (
            edged_box(-236, -100, 472, 92, 'white', 18, 9, ''.join(rect(x, -100, 34, 100, 0, '#7FD0F7', 0.85) for x in range(-220, 230, 68)))
            + edged_box(-240, -14, 480, 16, 'steel', 7, 5)
            + edged_box(-120, -318, 240, 18, 'steel', 8, 5)
        )
    if choice == 3:
        art += (
            edged_box(-236, -100, 472, 98, 'pink', 24, 9)
            + drip(-234, -76, 468, 11, 40, 9)
            + sprinkles(-210, -46, 420, 34, 16, 3, 1, 1.2, ('#fff', '#FFE36B', '#A6EBCF', '#BDEBFF'))
        )
        art += edged_box(-76, -316, 152, 18, 'cream', 9, 5)
    return art + edged_box(-244, -114, 488, 20, {1: 'copper', 2: 'steel', 3: 'cream'}[choice], 9, 6)


def cupboard(choice):
    paint = {1: 'sage', 2: 'white', 3: 'cream'}[choice]
    art = floor_shadow(0, 0, 240, 13) + ''.join(edged_box(x, -20, 26, 20, paint if choice != 2 else 'steel', 6, 5) for x in (-108, 82))
    d = {
        1: 'M-120 -14V-290Q-60 -292 -44 -306Q0 -328 44 -306Q60 -292 120 -290V-14Z',
        2: round_rect(-120, -300, 240, 286, 12),
        3: 'M-120 -14V-282Q-112 -310 -80 -300Q-64 -324 -40 -308Q0 -334 40 -308Q64 -324 80 -300Q112 -310 120 -282V-14Z',
    }[choice]
    art += wall_shadow(d) + edged(d, paint, 9)
    for row in range(5):
        for column in range(4):
            x, y = -106 + column * 54, -272 + row * 50
            glaze = {1: 'plaster', 2: 'sky', 3: ('pink', 'mint', 'butter')[(row + column) % 3]}[choice]
            art += tile(x, y, 49, 44, glaze, 9) + rect(x + 22, y + 5, 20, 4, 2, '#fff', 0.7)
            if (row, column) == (1, 1):
                art += ''.join(
                    turned(tilt, rect(x + 20, y + 8, 9, 32, 4, colour), x + 24.5, y + 24) for tilt, colour in ((-32, '#8A4420'), (32, '#B8673A'))
                ) + rect(x + 18, y + 21, 13, 6, 3, '#FFF0C8')
            else:
                art += ball(x + 24.5, y + 25, 6.5, metal_of(choice))
    return art + edged_box(-128, -288 if choice == 1 else -290, 256, 16, paint if choice != 2 else 'steel', 7, 5)


def sink(choice):
    art = floor_shadow(0, 0, 220, 12)
    metal = metal_of(choice)
    art += (
        path('M0 -208V-262Q0 -292 32 -292Q62 -292 62 -258', 'none', tones(metal)[3], 22)
        + path('M0 -208V-262Q0 -292 32 -292Q62 -292 62 -258', 'none', tones(metal)[1], 16)
        + path('M4 -212V-262Q6 -286 32 -287', 'none', '#fff', 4, 0.8)
        + ''.join(edged_box(x - 7, -226, 14, 22, metal, 5, 3) + ball(x, -232, 12, metal) for x in (-44, 44))
    )
    if choice == 1:
        art += (
            edged_box(-104, -150, 208, 146, 'oak', 10, 8)
            + ''.join(edged_box(x, -104, 88, 88, 'honey', 10, 6) for x in (-94, 6))
            + ''.join(ball(x, -64, 8, 'copper') for x in (-18, 18))
            + edged('M-116 -204H116V-150Q112 -112 70 -112H-70Q-112 -112 -116 -150Z', 'copper', 9)
        )
    if choice == 2:
        art += (
            ''.join(edged_box(x, -130, 18, 130, 'steel', 7, 5) for x in (-98, 80))
            + edged_box(-92, -36, 184, 12, 'steel', 6, 4)
            + put(0, -36, edged_box(-56, -48, 112, 48, 'sky', 12, 6) + edged_box(-62, -54, 124, 12, 'white', 5, 4))
            + edged_box(-116, -206, 232, 104, 'white', 22, 10)
            + rect(-116 + 14, -138, 204, 10, 5, '#58B5EB', 0.9)
        )
    if choice == 3:
        art += (
            edged_box(
                -106, -126, 212, 122, 'cream', 12, 7,
                gingham(-110, -130, 220, 130, '#F0658F', 30)
                + ''.join(path(f'M{x} -120Q{x+6} -60 {x} 0', 'none', '#B24A74', 7, 0.22) for x in (-70, -30, 14, 56)),
            )
            + edged('M-116 -204H116V-156Q110 -112 66 -112H-66Q-110 -112 -116 -156Z', 'mint', 9)
            + put(0, -152, edged('M0 22C-34 0 -26 -24 -10 -20Q-2 -18 0 -10Q2 -18 10 -20C26 -24 34 0 0 22Z', 'cream', 4))
        )
    art += path('M62 -246q-9 16 0 21q9 -5 0 -21z', '#7FDCFA', '#2A9BDE', 2.5)
    return art + edged_box(-122, -214, 244, 20, {1: 'copper', 2: 'white', 3: 'cream'}[choice], 9, 6)


def shelf(choice):
    c = {1: 'oak', 2: 'white', 3: 'pink'}[choice]
    art = wall_shadow(round_rect(-112, 0, 224, 18, 7)) + ''.join(edged(f'M{x-9} 14h18v12q0 20 -18 20z', metal_of(choice), 4) for x in (-76, 80))
    if choice == 1:
        art += put(-66, 2, boule(0, 0, 37)) + put(14, 2, boule(0, 0, 33)) + loaf(76, 2, 66, 36)
    if choice == 2:
        art += ''.join(loaf(x, 2, 66, 46, 2) for x in (-72, 0, 72)) + loaf(-36, -42, 64, 34, 2) + loaf(38, -42, 64, 34, 2)
    if choice == 3:
        art += (
            ''.join(
                edged(f'M{x-18} 2Q{x-26} -22 {x} -30Q{x+26} -22 {x+18} 2Z', 'bread', 4) + path(f'M{x-8} -6Q{x} -22 {x+10} -24', 'none', '#FFF0C8', 4)
                for x in (-88, -58, -28)
            )
            + edged_oval(32, -30, 32, 32, 'bread', 5)
            + edged_oval(32, -30, 11, 11, 'cream', 3)
            + put(32, -30, edged('M-27 -8Q-22 -28 0 -28Q22 -28 27 -8Q18 2 12 -8Q0 -18 -10 -8Q-18 4 -27 -8Z', 'pink', 3))
            + croissant(84, -14, 0.66)
        )
    return art + edged_box(-114, 0, 228, 20, c, 8, 6)
