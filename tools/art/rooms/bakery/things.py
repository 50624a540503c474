"""Small things on walls, shelves and the floor."""
from ..kit import *
from .baking import sprinkles, roll, wheat
from .openings import glare
from .style import STYLES, metal_of


def lamp(choice):
    style = STYLES[choice]
    art = (
        ellipse(0, 232, 150, 70, radial(('#FFF2A8', '#FFE58A'), 0.5, 0.5, 0.5, True), 0.8)
        + path('M0 -70V116', 'none', tones(style['metal'])[3], 8)
        + path('M2 -70V116', 'none', tones(style['metal'])[1], 3.5)
    )
    if choice == 1:
        d = 'M-104 214Q-100 128 -34 116H34Q100 128 104 214Z'
        paint = 'copper'
    if choice == 2:
        d = 'M-108 214L-44 142Q-34 116 -22 112H22Q34 116 44 142L108 214Z'
        paint = 'sky'
    if choice == 3:
        d = 'M-100 214Q-112 176 -82 160Q-74 126 -40 128Q-22 106 0 106Q22 106 40 128Q74 126 82 160Q112 176 100 214Z'
        paint = 'pink'
    art += (
        ellipse(0, 216, 46, 22, '#FFF7C8')
        + edged_oval(0, 220, 25, 22, 'butter', 4)
        + edged(d, paint, 9, sprinkles(-98, 128, 196, 74, 26, 6, 1, 1.2, ('#fff', '#FFD650', '#8FE3B8', '#7FDCFA')) if choice == 3 else '')
    )
    return art + edged_box(-110, 206, 220, 16, {1: 'gold', 2: 'white', 3: 'cream'}[choice], 8, 5) + edged_box(-17, 100, 34, 20, style['metal'], 7, 4)


def clock(choice):
    paint = {1: 'copper', 2: 'steel', 3: 'rose'}[choice]
    waves = {1: 14, 2: 0, 3: 9}[choice]
    radius = 48
    d = (
        ellipse_path(0, 0, radius, radius)
        if not waves
        else 'M'
        + 'L'.join(
            f'{(radius-1+3.6*math.cos(angle*waves))*math.cos(angle):.1f} {(radius-1+3.6*math.cos(angle*waves))*math.sin(angle):.1f}'
            for angle in [i * math.tau / 140 for i in range(140)]
        )
        + 'Z'
    )
    art = (
        wall_shadow(d)
        + (edged_box(34, -14, 26, 28, 'sky', 7, 4) if choice == 2 else '')
        + edged(d, paint, 7)
        + edged_oval(0, 0, 34, 34, 'cream', 4)
        + ''.join(ellipse(26 * math.cos(a), 26 * math.sin(a), 3.2, 3.2, tones(paint)[3]) for a in [i * math.tau / 12 for i in range(0, 12, 3)])
    )
    return art + path('M0 0V-20M0 0L14 6', 'none', '#4A2E1A', 6) + ellipse(0, 0, 5, 5, '#F45A7A')


def mirror(choice):
    frame = {
        1: ellipse_path(0, 0, 50, 70),
        2: round_rect(-48, -70, 96, 140, 16),
        3: 'M0 70C-66 44 -58 -10 -46 -30Q-44 -66 0 -70Q44 -66 46 -30C58 -10 66 44 0 70Z',
    }[choice]
    glass = {1: ellipse_path(0, 0, 37, 57), 2: round_rect(-36, -58, 72, 116, 8), 3: ellipse_path(0, -4, 36, 52)}[choice]
    art = (
        wall_shadow(frame)
        + edged(frame, {1: 'oak', 2: 'sky', 3: 'pink'}[choice], 7)
        + path(glass, downwards(('#F4FDFF', '#A9DDF4')))
        + clip(
            glass,
            put(0, 0, glare(80, 130, 0.6))
            + ellipse(-12, 40, 36, 20, '#fff', 0.9)
            + ellipse(22, 50, 24, 16, '#fff', 0.9)
            + put(
                -8,
                4,
                ''.join(rect(x, y, 7, 17, 3.5, '#fff', 0.9) for x, y in ((-14, -14), (-5, -20), (4, -18)))
                + ellipse(-1, 6, 13, 11, '#fff', 0.9)
                + turned(38, rect(10, -8, 7, 16, 3.5, '#fff', 0.9), 13, 0),
            ),
        )
    )
    return art + path(glass, 'none', tones({1: 'wood', 2: 'sky', 3: 'pink'}[choice])[3], 3, 0.4)


def hanger(choice):
    paint = {1: 'oak', 2: 'white', 3: 'pink'}[choice]
    art = wall_shadow(round_rect(-52, -12, 104, 26, 10)) + edged_box(-50, -12, 100, 26, paint, 12 if choice != 2 else 6, 6)
    if choice == 3:
        art += ball(-56, 1, 9, 'gold') + ball(56, 1, 9, 'gold')
    apron = {1: 'honey', 2: 'sky', 3: 'mint'}[choice]
    d = 'M-34 16L-44 60Q-52 66 -50 140Q-24 148 4 140Q6 66 -2 60L-12 16Q-22 26 -34 16Z'
    art += wall_shadow(d, 0.22) + edged(d, apron, 6, apron_cloth(choice, -54, 10, 62, 140)) + edged_box(-38, 92, 30, 26, 'cream', 7, 3)
    art += (
        wall_shadow('M12 50H44V24Q56 10 40 2Q28 -10 16 2Q0 10 12 24Z', 0.2)
        + edged('M14 48V28Q-2 14 14 4Q28 -12 42 4Q58 14 42 28V48Z', 'white', 5)
        + edged_box(12, 42, 32, 13, 'white', 4, 3)
    )
    return art + ''.join(ball(x, 4, 7, metal_of(choice)) for x in (-23, 28))


def apron_cloth(choice, x, y, w, h):
    if choice == 1:
        return ''.join(rect(a, y, 7, h, 0, '#fff', 0.55) for a in spread(x, x + w, 18))
    if choice == 2:
        return ''.join(rect(x, b, w, 9, 0, '#fff', 0.8) for b in spread(y, y + h, 22))
    return ''.join(ellipse(a + (i % 2) * 9, b, 4, 4, '#fff', 0.85) for i, b in enumerate(spread(y + 6, y + h, 15)) for a in spread(x, x + w, 18))


def tools(choice):
    metal = metal_of(choice)
    paint = {1: 'oak', 2: 'sky', 3: 'pink'}[choice]
    art = wall_shadow(round_rect(-100, -6, 200, 13, 6)) + edged_box(-102, -7, 204, 14, metal, 7, 4) + ball(-104, 0, 10, metal) + ball(104, 0, 10, metal)
    hook = lambda x: path(f'M{x} 4v14', 'none', tones(metal)[3], 5)
    whisk = (
        edged_box(-6, 14, 12, 46, paint, 6, 4)
        + ''.join(path(f'M0 58Q{-a} 92 0 136Q{a} 92 0 58', 'none', '#8FA3BC', 4.5) for a in (34, 16))
        + path('M0 58V134', 'none', '#C9D8E8', 3.5)
    )
    pin = (
        edged_box(-6, 12, 12, 24, paint, 6, 3)
        + edged_box(-14, 32, 28, 96, {1: 'honey', 2: 'white', 3: 'cream'}[choice], 12, 6)
        + edged_box(-6, 126, 12, 22, paint, 6, 3)
    )
    ladle = edged_box(-5, 14, 10, 82, metal, 5, 3) + edged('M-24 92H24Q22 124 0 124Q-22 124 -24 92Z', metal, 5)
    spatula = edged_box(-6, 14, 12, 64, paint, 6, 3) + edged_box(-17, 74, 34, 52, 'mint' if choice != 2 else 'coral', 13, 5)
    for x, tool in zip((-74, -24, 26, 76), {1: (whisk, pin, ladle, pin), 2: (ladle, whisk, pin, spatula), 3: (pin, spatula, whisk, ladle)}[choice]):
        art += hook(x) + put(x, 0, wall_shadow('M-8 20h16v100h-16z', 0.16) + tool)
    return art


def towel(choice):
    d = {1: 'M-30 0H30L34 112H-34Z', 2: 'M-32 0H32V100H-32Z', 3: 'M-26 0H26Q38 50 36 104Q24 116 12 104Q0 116 -12 104Q-24 116 -36 104Q-38 50 -26 0Z'}[choice]
    cloth = {
        1: ''.join(rect(-40, y, 80, 8, 0, '#E0803C', 0.85) for y in (66, 80, 94)),
        2: ''.join(rect(x, 0, 9, 110, 0, '#58B5EB', 0.9) for x in (-24, -4, 16)),
        3: sprinkles(-34, 10, 68, 90, 16, 2, 1, 1),
    }[choice]
    return (
        wall_shadow(d, 0.3)
        + edged(d, {1: 'cream', 2: 'white', 3: 'pink'}[choice], 6, cloth + path('M-10 0Q-16 50 -12 110M12 0Q16 50 14 110', 'none', SHADOW, 6, 0.1))
        + edged_box(-36, -8, 72, 12, metal_of(choice), 6, 4)
    )


def herbs(choice):
    if choice == 1:
        art = edged_box(-52, -5, 104, 11, 'oak', 5, 3)
    if choice == 2:
        art = (
            path('M-46 12L0 -12L46 12', 'none', tones('steel')[3], 4)
            + path(ellipse_path(0, 14, 46, 11), 'none', tones('steel')[3], 10)
            + path(ellipse_path(0, 14, 46, 11), 'none', tones('steel')[1], 5.5)
        )  # a steel hoop from which the herbs hang
    if choice == 3:
        art = ball(0, -2, 8, 'gold')  # a golden knob for one large bunch
    tie = {1: 'linen', 2: 'sky', 3: 'rose'}[choice]
    for x, kind in ((-33, 0), (0, 1), (33, 2)):
        bunch = path('M0 4V26', 'none', '#9C7A4A', 3)
        for i in range(5):
            a = (i - 2) * 9
            length = 66 + (i % 2) * 8
            bunch += f'<g transform="translate(0 26) rotate({-a})">' + path(f'M0 0V{length}', 'none', ('#4E9A52', '#7DB04A', '#5B9A62')[kind], 3.5)
            for y in range(18, length + 4, 11):
                if kind == 0:
                    bunch += path(f'M0 {y}l-7 7M0 {y}l7 7', 'none', '#3F9450', 4.5)
                if kind == 1:
                    bunch += ellipse(-5, y, 5, 4, '#A5D45A') + ellipse(5, y + 4, 5, 4, '#86BF45')
                if kind == 2 and y > 28:
                    bunch += ellipse(-4, y, 6, 6, '#5E86F0') + ellipse(4, y + 5, 6, 6, '#7FA4FF')
            bunch += '</g>'
        bunch += edged_box(-9, 22, 18, 13, tie, 5, 3)
        art += put(x, 0, bunch) if choice == 1 else put(x, (12, 20, 12)[kind], bunch, 0, 0.9) if choice == 2 else put(0, 0, bunch, -x * 0.8, 1.08)
    if choice == 3:
        art += edged_oval(-19, 24, 19, 12, 'rose', 4) + edged_oval(19, 24, 19, 12, 'rose', 4) + ball(0, 25, 10, 'rose')
    return art


def rug(w, h, choice):
    a, b = w / 2, h / 2
    if choice == 1:  # plaited like a loaf
        count = int((w + h) / 16)
        art = wall_shadow(ellipse_path(0, 0, a, b), 0.3, -5, 8) + edged_oval(0, 0, a, b, 'honey', 8)
        art += ''.join(
            turned(
                (-28 if math.sin(angle) > 0 else 28),
                ellipse(a * 0.9 * math.cos(angle), b * 0.86 * math.sin(angle), w * 0.022 + 6, h * 0.04 + 3, ("#FFE7AE", "#F2A95A")[i % 2]),
                a * 0.9 * math.cos(angle),
                b * 0.86 * math.sin(angle),
            )
            for i, angle in enumerate([j * math.tau / (2 * count) for j in range(2 * count)])
        )
        return (
            art
            + edged_oval(0, 0, a * 0.78, b * 0.7, 'cream', 5)
            + edged_oval(0, 0, a * 0.62, b * 0.52, 'sage', 4)
            + edged_oval(0, 0, a * 0.5, b * 0.38, 'cream', 4)
            + ''.join(wheat(x, 2, '#E99A45', h * 0.0062, 90 if x < 0 else -90) for x in (-a * 0.2, a * 0.2))
        )
    if choice == 2:
        art = wall_shadow(round_rect(-a, -b, w, h, 12), 0.3, -5, 8) + ''.join(tile(x, b - 3, 7, 12, 'white', 3, 0.3) for x in spread(-a + 10, a - 8, 15))
        inside = rect(-a, -b, w, h, 0, '#58B5EB') + rect(-a + 16, -b + 13, w - 32, h - 26, 8, '#fff') + rect(-a + 25, -b + 20, w - 50, h - 40, 6, '#D9F1FD')
        count = round(w / 84)
        inside += ''.join(
            diamond(x, 0, w * 0.44 / count, h * 0.3, '#3A8FD0')
            + diamond(x, 0, w * 0.26 / count, h * 0.17, '#fff')
            + diamond(x, 0, w * 0.11 / count, h * 0.075, '#EE6C6C')
            for x in [(i - (count - 1) / 2) * (w - 60) / count for i in range(count)]
        )
        return art + edged_box(-a, -b, w, h, 'sky', 14, 7, inside)
    count = 24 if w > 400 else 16
    d = wavy(a - 6, b - 5, 5, count)
    art = wall_shadow(d, 0.3, -5, 8) + edged(d, 'honey', 8)  # the rug looks like an iced biscuit
    return art + edged(
        wavy(a - 6 - h * 0.13, b * 0.78, w * 0.005 + 1.5, 12),
        'pink',
        7,
        sprinkles(-a * 0.8, -b * 0.72, a * 1.6, b * 1.44, 54 if w > 400 else 20, 4, 1, w * 0.0008 + 1, ('#fff', '#FFD650', '#6FD9AE', '#5EC6F5', '#E0507A')),
    )


def wavy(a, b, depth, count):
    "An ellipse with `count` equal waves along its edge."
    steps = 900
    points = [(a * math.cos(i * math.tau / steps), b * math.sin(i * math.tau / steps)) for i in range(steps + 1)]
    lengths = [0]
    for u, v in zip(points, points[1:]):
        lengths.append(lengths[-1] + math.dist(u, v))
    outline = []
    for i in range(0, steps, 3):
        x, y = points[i]
        nx, ny = x / a / a, y / b / b
        length = math.hypot(nx, ny)
        wave = depth * math.cos(count * math.tau * lengths[i] / lengths[-1] + math.pi)
        outline.append(f'{x+nx/length*wave:.1f} {y+ny/length*wave:.1f}')
    return 'M' + 'L'.join(outline) + 'Z'


def basket(choice):
    art = ellipse(-4, 2, 84, 9, SHADOW, 0.3)
    cloth = {1: 'sage', 2: 'sky', 3: 'rose'}[choice]
    art += edged('M-78 -52Q-70 -84 0 -86Q70 -84 78 -52Z', cloth, 5)
    if choice == 1:
        art += (
            path('M-66 -56Q-60 -136 0 -136Q60 -136 66 -56', 'none', '#74431F', 15)
            + path('M-66 -56Q-60 -136 0 -136Q60 -136 66 -56', 'none', '#E0A365', 10)
            + path('M10 -138Q56 -128 63 -76', 'none', '#fff', 3, 0.6)
        )
    for y, count in ((-88, 3), (-72, 4), (-55, 5)):
        art += ''.join(roll((i - (count - 1) / 2) * 29, y, 17) for i in range(count))
    d = {1: 'M-82 -50H82Q78 0 56 2H-56Q-78 0 -82 -50Z', 2: 'M-80 -50H80L62 2H-62Z', 3: 'M-80 -50H80Q86 -6 52 2H-52Q-86 -6 -80 -50Z'}[choice]
    inside = ''
    if choice == 1:
        inside = ''.join(rect(-90 + i * 20 + (row % 2) * 10, -42 + row * 13, 17, 10, 5, '#FFE0A8', 0.75) for row in range(4) for i in range(10))
    if choice == 2:
        inside = ''.join(rect(x, -50, 8, 60, 0, '#58B5EB', 0.8) for x in range(-74, 80, 24))
    if choice == 3:
        inside = ''.join(ellipse(x, -22, 9, 9, '#fff', 0.85) for x in range(-66, 70, 26))
    art += edged(d, {1: 'wood', 2: 'white', 3: 'pink'}[choice], 7, inside)
    return art + edged_box(-88, -56, 176, 14, {1: 'wood', 2: 'steel', 3: 'cream'}[choice], 7, 5)


def vase(choice):
    art = ellipse(-4, 1, 30, 6, SHADOW, 0.3)
    if choice == 1:
        art += (
            ''.join(stem(0, -40, x, y) for x, y in ((-26, -92), (4, -112), (28, -88)))
            + wheat(-10, -104, '#F0B050', 0.85, -10)
            + wheat(20, -112, '#F0B050', 0.8, 12)
            + ''.join(petals(x, y, 17, 'terra', '#5A3040') for x, y in ((-28, -92), (4, -84), (32, -88)))
        )
    if choice == 2:
        art += ''.join(stem(0, -40, x, y) for x, y in ((-28, -86), (0, -108), (28, -86))) + ''.join(
            petals(x, y, r, paint) for x, y, r, paint in ((-28, -86, 18, 'white'), (0, -110, 19, 'navy'), (28, -88, 18, 'white'), (2, -78, 17, 'navy'))
        )
    if choice == 3:
        art += ''.join(stem(0, -40, x, y) for x, y in ((-26, -86), (2, -104), (28, -84))) + ''.join(
            edged(f'M{x-14} {y-14}Q{x-7} {y-4} {x} {y-16}Q{x+7} {y-4} {x+14} {y-14}Q{x+18} {y+14} {x} {y+15}Q{x-18} {y+14} {x-14} {y-14}Z', paint, 4)
            for x, y, paint in ((-27, -88, 'rose'), (2, -106, 'butter'), (29, -86, 'lilac'))
        )
    d = {
        1: 'M-16 -64H16L20 -44Q36 -20 22 0H-22Q-36 -20 -20 -44Z',
        2: 'M-24 -62H24L20 0H-20Z',
        3: 'M-14 -62H14Q6 -44 24 -26Q32 -4 16 0H-16Q-32 -4 -24 -26Q-6 -44 -14 -62Z',
    }[choice]
    if choice == 2:
        art += path('M22 -50Q46 -50 40 -28Q36 -14 20 -16', 'none', tones('navy')[2], 7)
    return art + edged(
        d,
        {1: 'copper', 2: 'white', 3: 'mint'}[choice],
        6,
        {
            1: '',
            2: rect(-30, -58, 60, 7, 0, '#3A66BB') + rect(-30, -12, 60, 7, 0, '#3A66BB'),
            3: ''.join(ellipse(x, y, 4, 4, '#fff', 0.9) for x, y in ((-12, -18), (2, -10), (12, -22))),
        }[choice],
    )


def bag(choice):
    paint = {1: 'linen', 2: 'white', 3: 'cream'}[choice]
    tie = {1: 'sage', 2: 'sky', 3: 'rose'}[choice]
    art = floor_shadow(0, 0, 230, 13)
    sack = lambda x, y, turn, scale=1: put(
        x,
        y,
        edged(
            'M-50 0Q-66 -10 -60 -50Q-60 -92 -26 -98Q-34 -112 -30 -122Q-14 -112 0 -120Q14 -112 30 -122Q34 -112 26 -98Q60 -92 60 -50Q66 -10 50 0Q0 8 -50 0Z',
            paint,
            8,
            {
                1: '',
                2: ''.join(rect(a, -96, 9, 100, 0, '#58B5EB', 0.8) for a in (-44, -30, 24, 38)),
                3: ''.join(ellipse(a, b, 5, 5, '#FFB8CE', 0.9) for a, b in ((-40, -20), (-42, -56), (38, -24), (42, -60), (-20, -80), (22, -82), (0, -8))),
            }[choice],
        )
        + edged_box(-30, -104, 60, 12, tie, 6, 4)
        + (edged_oval(-12, -98, 13, 8, tie, 3) + edged_oval(12, -98, 13, 8, tie, 3) if choice == 3 else '')
        + (
            wheat(0, -46, '#C98A3A', 0.95)
            if choice != 3
            else put(0, -44, edged('M0 24C-38 0 -28 -26 -10 -22Q-2 -20 0 -11Q2 -20 10 -22C28 -26 38 0 0 24Z', 'rose', 4))
        ),
        turn,
        scale,
    )
    if choice == 1:
        art += sack(-58, 0, 0) + sack(58, 0, 0) + sack(0, -92, -5, 0.98)
    if choice == 2:
        art += sack(8, -80, 3, 1) + sack(-56, 0, 0) + sack(60, 0, 0)
    if choice == 3:
        art += sack(4, -88, 5, 0.96) + sack(62, 0, 0) + sack(-58, 0, -2, 1.02)
    return put(0, 0, art + edged('M-116 4Q-96 -22 -72 -14Q-50 -24 -34 4Q-74 12 -116 4Z', 'white', 4, edge=0.25), 0, 1.14)
