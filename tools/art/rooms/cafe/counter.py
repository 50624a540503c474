"""The counter and the things behind it."""
from ..kit import *
from .style import MINT, PAINT, NIGHT
from .things import cup, goblet, tumbler, bottle


def bar1(choice):
    art = floor_shadow(0, 0, 640, 17)
    if choice == MINT:
        art += box(
            -300, -205, 600, 205, 'mint', 16, 10,
            ''.join(rect(x, -210, 4, 210, 0, '#2F8F78', 0.28) for x in range(-250, 300, 50))
            + rect(-300, -152, 600, 66, 0, '#FFFDF6')
            + rect(-300, -152, 600, 6, 0, SHADOW, 0.12)
            + ''.join(bead(x, -119, 17) for x in range(-250, 260, 62)),
        )
        art += ''.join(cylinder(x - 19, -205, 38, 205, 'white', 10, 6) for x in (-293, 293)) + box(-306, -24, 612, 24, 'teal', 8, 6)
    if choice == PAINT:
        boards = ''.join(rect(x, -205, 4, 205, 0, PAINTS['milk'][3], 0.3) for x in (-186, -64, 60, 182))
        marks = [
            dot(-246, -102, 32, PAINTS['coral'][1]) + dot(-246, -102, 15, '#fff'),
            ''.join(line(f'M-158 {a}l17 -17l17 17l17 -17l17 17', PAINTS['butter'][2], 11) for a in (-126, -96, -66)),
            star(-2, -100, 33, PAINTS['sky'][1]),
            clover(121, -102, 16, PAINTS['pear'][2]),
            line('M214 -132L274 -72M274 -132L214 -72', PAINTS['lilac'][1], 17),
        ]
        art += box(-306, -205, 612, 194, 'milk', 16, 10, boards + ''.join(marks)) + box(-312, -24, 624, 24, 'wood', 8, 6)
    if choice == NIGHT:
        d = 'M-292 -205H292Q326 -110 282 -14H-282Q-326 -110 -292 -205Z'
        quilt = ''
        for x in range(-320, 340, 72):
            quilt += line(f'M{x} -205l100 190M{x} -205l-100 190', '#45206B', 5, 0.4)
        for row in range(3):
            for x in range(-324, 340, 72):
                quilt += bead(x + (row % 2) * 36, -205 + 34 + row * 68, 8, 'brass')
        art += (
            body(d, 'plum', 12, quilt)
            + ''.join(body(f'M{a*278} -205Q{a*312} -110 {a*268} -14H{a*244}Q{a*286} -110 {a*252} -205Z', 'brass', 5) for a in (-1, 1))
            + box(-290, -22, 580, 22, 'brass', 9, 6)
        )
    return art


def bar2(choice):
    art = wall_shadow(round_rect(-318, 0, 636, 16, 6), 0.34, -3, 8)
    if choice == MINT:
        art += box(-334, -34, 668, 42, 'white', 19, 7) + path(round_rect(-328, -8, 656, 9, 4), PAINTS["mint"][1])
    if choice == PAINT:
        art += box(-334, -34, 668, 42, 'honey', 10, 7) + body(
            (
                'M-334 -30Q-334 -36 -326 -36H326Q334 -36 334 -30V-12Q318 -8 314 6T292 4T268 -14T236 -10T216 30T190 28T176 -10H120Q104 -6 102 14T76 12T62'
                ' -12H-20Q-40 -8 -42 22T-70 20T-84 -12H-170Q-186 -8 -190 8T-216 6T-232 -12H-290Q-300 4 -312 2T-334 -10Z'
            ),
            'coral',
            5,
        )
    if choice == NIGHT:
        art += (
            box(-334, -34, 668, 38, 'night', 12, 7, ''.join(line(f'M{x} -34q20 14 6 24t22 20', '#C9D2FF', 4, 0.4) for x in range(-300, 330, 90)))
            + scallops(-326, 2, 652, 20, 26, lambda i, f=gradient(PAINTS['brass'][:3]): f)
            + box(-336, -6, 672, 12, 'brass', 6, 4)
        )
    return art


def lamps(choice):
    art = ''
    for i, x in enumerate((-190, 0, 190)):
        wire = ['#4FB79A', '#8A6A4A', '#E3AE52'][choice - 1]
        art += glow(x, 262, 120, 96, '#FFF0B0', 0.75) + line(f'M{x} 0V174', wire, 6)
        if choice == MINT:
            art += (
                line(f'M{x+38} 202q34 -6 32 18t-26 22', PAINTS["mint"][1], 11)
                + ellipse(x, 258, 30, 17, '#FFF8C8')
                + round_body(
                    f'M{x-20} 172H{x+20}Q{x+52} 180 {x+56} 256H{x-56}Q{x-52} 180 {x-20} 172Z',
                    'mint',
                    6,
                    path(f'M{x-70} 206h140v26h-140z', '#fff', opacity=0.95) + ''.join(bead(x + a, 219, 7) for a in (-36, -12, 12, 36)),
                )
                + box(x - 25, 164, 50, 12, 'mint', 6, 3)
            )
        if choice == PAINT:
            art += ellipse(x, 258, 27, 16, '#FFF8C8')
            if i == 0:
                art += round_body(f'M{x-12} 172H{x+12}L{x+62} 256H{x-62}Z', 'coral', 6) + bead(x, 170, 13, 'white')
            if i == 1:
                art += round_body(
                    f'M{x-46} 256Q{x-74} 178 {x} 174Q{x+74} 178 {x+46} 256Z', 'sky', 6, path(f'M{x-80} 206h160v18h-160z', '#fff', opacity=0.9)
                ) + bead(x, 172, 13, 'white')
            if i == 2:
                art += round_body(f'M{x-14} 172H{x+14}Q{x+20} 226 {x+64} 256H{x-64}Q{x-20} 226 {x-14} 172Z', 'butter', 6) + bead(x, 170, 13, 'white')
        if choice == NIGHT:
            art += (
                glow(x, 218, 100, 100, '#FFE08A', 0.7)
                + body(ellipse_path(x, 218, 42, 42), ['#FFFFFF', '#FFF6C8', '#FFDC7A', '#D79C38'], 6)
                + turned(
                    -18, ring(x, 218, 66, 15, gradient(PAINTS["brass"][:3]), 9) + clip(round_rect(x - 46, 168, 92, 50, 4), dot(x, 218, 42, '#FFF6C8')), x, 218
                )
                + body(f'M{x-20} 184Q{x} 160 {x+20} 184Z', 'brass', 4)
            )
    return art


def porthole(x, y):
    return rect(x - 40, y - 40, 80, 80, 0, downwards(["#5BB7EC", "#C9F3FF"])) + path(f'M{x-4} {y-40}h18l-40 80h-18z', '#fff', opacity=0.5)


def machine(choice):
    tray, rim, dial = [('white', 'berry', 'white'), ('white', 'butter', 'white'), ('brass', 'brass', 'night')][choice - 1]
    art = floor_shadow(0, 0, 280, 9, 0.4)
    if choice == MINT:
        art += (
            round_body('M-104 -168V-212Q-122 -236 -120 -250H-52Q-50 -236 -68 -212V-168Z', 'white', 5)
            + box(-126, -258, 80, 17, 'berry', 8, 4)
            + oval(-6, -172, 25, 28, 'brass', 5)
        )
        art += (
            box(-138, -178, 206, 98, 'berry', 40, 9, ''.join(rect(x, -190, 13, 120, 0, '#FFF6E4') for x in (-76, -8)))
            + oval(-128, -129, 25, 42, 'white', 5)
            + bead(-128, -129, 13)
        )
        art += (
            box(48, -216, 88, 186, 'white', 14, 8, ''.join(bead(a, -104, 7) for a in (66, 92, 118)))
            + box(36, -238, 112, 30, 'berry', 14, 6)
            + clip(ellipse_path(92, -166, 26, 26), porthole(92, -166))
            + line(ellipse_path(92, -166, 26, 26), PAINTS['brass'][1], 9)
        )
    if choice == PAINT:
        art += (
            round_body('M-96 -168V-206L-128 -246H-44L-76 -206V-168Z', 'butter', 5)
            + box(-136, -256, 100, 17, 'white', 8, 4)
            + body('M-34 -170Q-34 -212 -6 -212T22 -170Z', 'butter', 5)
        )
        art += box(-140, -178, 206, 98, 'coral', 18, 9, ''.join(rect(x, -190, 11, 120, 0, '#FFFDF6') for x in (-74, -8))) + star(-106, -129, 19, '#fff', 0.95)
        art += (
            box(46, -200, 90, 170, 'sky', 12, 8)
            + body('M32 -192L91 -252L150 -192Z', 'coral', 6)
            + clip(round_rect(64, -178, 54, 50, 8), porthole(92, -152))
            + line(round_rect(64, -178, 54, 50, 8), '#fff', 9)
        )
    if choice == NIGHT:
        art += round_body('M-98 -176V-256H-70V-176Z', 'brass', 4) + box(-110, -270, 52, 18, 'night', 8, 4)
        art += (
            round_body(
                'M-52 -84V-206Q-52 -262 8 -262T68 -206V-84Z', 'brass', 8, rect(-60, -196, 140, 70, 0, gradient(["#AE72D2", "#7B46A6", "#45206B"], 1, 0, 0, 0))
            )
            + bead(8, -270, 14, 'brass')
            + star(8, -161, 24, '#FFE08A')
        )
        art += (
            box(-138, -188, 92, 108, 'plum', 18, 8)
            + body(ellipse_path(-92, -134, 29, 29), 'white', 5)
            + line('M-92 -134l12 -16', '#45206B', 6)
            + ''.join(dot(-92 + 21 * math.cos(t), -134 + 21 * math.sin(t), 3, '#45206B') for t in (0, 1.57, 3.14, 4.71))
            + box(58, -206, 82, 176, 'night', 12, 8)
            + box(48, -222, 102, 24, 'brass', 12, 5)
            + clip(round_rect(76, -186, 46, 52, 20), porthole(99, -158))
            + line(round_rect(76, -186, 46, 52, 20), PAINTS['brass'][1], 8)
        )
    art += box(-142, -88, 284, 26, tray, 10, 6)
    for x in (-96, -30):
        art += (
            box(x - 17, -66, 34, 16, 'iron', 5, 4)
            + box(x + 12, -62, 34, 11, 'choc', 5, 3)
            + line(f'M{x} -50v14', '#7A4226', 5)
            + cup(x, -13, 30, 'white', 22, coffee=0)
        )
    art += (
        box(-146, -15, 292, 16, 'iron', 7, 4)
        + disc(92, -36, 35, rim, 6)
        + disc(92, -36, 20, dial, 4)
        + bead(92, -36, 7, 'brass')
    )
    return art


def cabinet(choice):
    d = {1: round_rect(-110, -92, 220, 184, 24), 2: 'M-112 92V-46L0 -112L112 -46V92Z', 3: 'M-110 92V-20Q-110 -110 0 -110T110 -20V92Z'}[choice]
    glass = {1: round_rect(-94, -76, 188, 152, 14), 2: 'M-96 78V-36L0 -92L96 -36V78Z', 3: 'M-94 78V-18Q-94 -94 0 -94T94 -18V78Z'}[choice]
    frame = ['white', 'butter', 'brass'][choice - 1]
    back = [('#BFF0DC', '#8FDCC0'), ('#CDEFFF', '#8FD0F2'), ('#4C5FB6', '#2A3780')][choice - 1]
    paints = [('mint', 'pink', 'mint', 'white', 'pink'), ('coral', 'white', 'pear', 'white', 'coral'), ('brass', 'pink', 'lilac', 'brass', 'pink')][choice - 1]
    art = wall_shadow(d, 0.34) + body(d, frame, 8)
    shelf = -6 if choice < 3 else -4
    return (
        art
        + clip(
            glass,
            rect(-120, -120, 240, 220, 0, downwards(back))
            + ''.join(goblet(x, shelf - 2, 58 if abs(x) < 50 else 50, paints[i]) for i, x in enumerate((-66, -22, 22, 66)))
            + rect(-110, shelf - 2, 220, 11, 0, gradient(PAINTS[frame][:3]))
            + ''.join(tumbler(x, 74, 46, paints[(i + 1) % 5]) for i, x in enumerate((-66, -22, 22, 66)))
            + path('M30 -110h34l-74 210h-34zM78 -110h12l-74 210h-12z', '#fff', opacity=0.3),
        )
        + box(-5, -88 if choice != 2 else -92, 10, 168, frame, 4, 3)
        + bead(-13, 8, 6, 'berry' if choice == 1 else 'coral' if choice == 2 else 'brass')
        + bead(13, 8, 6, 'berry' if choice == 1 else 'coral' if choice == 2 else 'brass')
    )


def stools(choice):
    art = ''
    for i, x in enumerate((-172, 0, 172)):
        art += floor_shadow(x, 0, 120, 12)
        if choice == MINT:
            art += (
                oval(x, -8, 48, 12, 'white', 4)
                + cylinder(x - 9, -244, 18, 238, 'white', 6, 4)
                + ring(x, -86, 36, 9, PAINTS["berry"][1], 9)
                + box(
                    x - 54,
                    -284, 108, 40, 'berry', 19, 7,
                    ''.join(dot(x + a, b, 6, '#fff', 0.92) for a, b in ((-32, -268), (0, -268), (32, -268), (-16, -254), (16, -254))),
                )
                + box(x - 48, -250, 96, 13, 'white', 6, 4)
            )
        if choice == PAINT:
            legs_paint, seat = 'wood', ['coral', 'butter', 'sky'][i]
            art += (
                ''.join(body(f'M{x+a*26-8} -240h17L{x+a*54+8} 0h-17z', legs_paint, 4) for a in (-1, 1))
                + box(x - 42, -96, 84, 15, legs_paint, 7, 4)
                + box(x - 32, -170, 64, 14, legs_paint, 7, 4)
                + [
                    box(x - 56, -278, 112, 40, seat, 19, 7),
                    body(f'M{x-58} -252Q{x-56} -284 {x} -284T{x+58} -252Q{x} -226 {x-58} -252Z', seat, 6),
                    box(x - 50, -282, 100, 44, seat, 10, 7),
                ][i]
                + dot(x, -260, 9, '#fff', 0.85)
            )
        if choice == NIGHT:
            art += (
                ''.join(
                    line(f'M{x+a*30} -236Q{x+a*6} -120 {x+a*48} -4', f'{PAINTS["brass"][2]}', 13)
                    + line(f'M{x+a*30+2} -236Q{x+a*6+2} -120 {x+a*48+2} -6', '#FFF0B0', 4, 0.8)
                    for a in (-1, 1)
                )
                + box(x - 34, -100, 68, 12, 'brass', 6, 4)
                + body(f'M{x-58} -306Q{x-62} -334 {x-34} -330Q{x} -318 {x+34} -330Q{x+62} -334 {x+58} -306L{x+50} -262H{x-50}Z', 'night', 6)
                + star(x, -294, 11, '#FFDC7A')
                + box(x - 56, -274, 112, 38, 'plum', 18, 7)
                + box(x - 50, -244, 100, 10, 'brass', 5, 3)
            )
    return art


def fridge(choice):
    art = floor_shadow(0, 0, 200, 13)
    if choice == MINT:
        art += (
            box(-78, -18, 22, 18, 'iron', 5, 3)
            + box(56, -18, 22, 18, 'iron', 5, 3)
            + box(-95, -396, 190, 384, 'pink', 44, 11)
            + line('M-92 -262H92', PAINTS["pink"][3], 6, 0.7)
            + line('M-92 -257H92', '#fff', 4, 0.6)
            + box(-78, -330, 15, 56, 'white', 7, 4)
            + box(-78, -240, 15, 80, 'white', 7, 4)
            + bead(40, -324, 13, 'mint')
            + bead(12, -300, 10, 'sunny')
            + at(34, -206, turned(6, box(-30, -30, 60, 52, 'white', 5, 3) + cup(-3, 14, 26, 'mint', 20, coffee=0)))
        )
    if choice == PAINT:
        art += ''.join(box(x, -18, 22, 18, 'wood', 5, 3) for x in (-78, 56)) + box(-95, -262, 190, 250, 'pear', 18, 10) + box(-95, -388, 190, 128, 'pear', 18, 9)
        art += box(-76, -330, 14, 50, 'white', 7, 4) + box(-76, -234, 14, 78, 'white', 7, 4)
        art += star(20, -326, 21, '#fff', 0.95) + at(22, -196, turned(-6, box(-34, -30, 68, 60, 'white', 5, 3) + dot(-8, 2, 15, PAINTS['coral'][1]) + dot(14, -6, 9, PAINTS['sky'][1])))
        art += bead(22, -232, 8, 'butter')
    if choice == NIGHT:
        art += (
            box(-95, -390, 190, 380, 'night', 18, 10)
            + box(-84, -10, 168, 12, 'brass', 5, 4)
            + body('M-95 -352V-372Q-95 -404 -60 -404H60Q95 -404 95 -372V-352Z', 'brass', 6)
            + moon(0, -378, 13, '#33428F')
        )
        art += (
            clip(
                round_rect(-76, -338, 152, 310, 12),
                rect(-80, -340, 160, 320, 0, downwards(["#FFF9DA", "#BFE4F5"]))
                + ''.join(
                    ''.join(bottle(x, y, 76, paint, label=label) for x, paint, label in zip((-52, -18, 16, 50), paints, ['#FFF6E4', '#fff', '#FFF6E4', '#fff']))
                    + rect(-80, y, 160, 9, 0, '#D79C38')
                    for y, paints in (
                        (-248, ('leaf', 'pink', 'terra', 'plum')),
                        (-150, ('plum', 'sunny', 'leaf', 'pink')),
                        (-52, ('terra', 'plum', 'pink', 'leaf')),
                    )
                )
                + path('M26 -340h40l-90 320h-40z', '#fff', opacity=0.34),
            )
            + line(round_rect(-76, -338, 152, 310, 12), PAINTS['brass'][1], 7)
            + box(-90, -230, 12, 86, 'brass', 6, 3)
        )
    return art


def jukebox(choice):
    art = floor_shadow(0, 0, 220, 14)
    lights = [('#FFB3CB', '#B8F7E0', '#FFFFFF'), ('#FFE9A0', '#FFFFFF', '#FFD0A8'), ('#FFDC7A', '#D9A6FF', '#8FA6FF')][choice - 1]
    arch = {
        1: lambda i: f'M{-104+i} 0V{-214}Q{-104+i} {-336+i} 0 {-336+i}T{104-i} -214V0Z',
        2: lambda i: f'M{-106+i} 0V{-190+i*.4}H{-84+i}V{-262+i}H{-50+i*.7}V{-328+i}H{50-i*.7}V{-262+i}H{84-i}V{-190+i*.4}H{106-i}V0Z',
        3: lambda i: f'M{-104+i} 0L{-104+i} -200Q{-100+i} {-290+i} 0 {-344+i*1.25}Q{100-i} {-290+i} {104-i} -200L{104-i} 0Z',
    }[choice]
    paint = ['teal', 'coral', 'night'][choice - 1]
    art += soft(line(arch(0), lights[0], 26, 0.45), 11) + body(arch(0), paint, 9)
    for i, light in zip((17, 33), lights):
        art += soft(line(arch(i), light, 19, 0.55), 5) + line(arch(i), light, 11) + line(arch(i - 1), '#fff', 3.5, 0.9)
    window = 'M-56 -152V-208Q-56 -272 0 -272T56 -208V-152Z' if choice != 2 else round_rect(-54, -270, 108, 118, 12)
    art += clip(
        window,
        rect(-60, -280, 120, 140, 0, downwards(["#FFF6D0", "#FFC98A"]))
        + dot(0, -196, 40, '#2C2440')
        + dot(0, -196, 30, '#453A60')
        + dot(0, -196, 24, '#2C2440')
        + dot(0, -196, 15, lights[0])
        + dot(0, -196, 4, '#fff')
        + path('M24 -280h22l-60 140h-22z', '#fff', opacity=0.3),
    ) + line('M44 -244q10 24 -20 38', PAINTS['stone'][1], 8)
    art += box(-62, -150, 124, 26, ['white', 'butter', 'brass'][choice - 1], 9, 5) + ''.join(
        bead(x, -137, 7, key) for x, key in zip((-40, -20, 0, 20, 40), ['berry', 'sky', 'leaf', 'sky', 'berry'])
    )
    art += box(
        -60, -114, 120, 86,
        ['berry', 'coral', 'plum'][choice - 1],
        14,
        6,
        ''.join(rect(x, -120, 9, 100, 4, PAINTS[["white", "butter", "brass"][choice - 1]][1], 0.9) for x in range(-48, 60, 19)),
    ) + box(-112, -22, 224, 22, ['white', 'wood', 'brass'][choice - 1], 9, 6)
    return art


def cupboard(choice):
    art = floor_shadow(0, 0, 290, 14)
    lower = [('white', 'pink', 'white', 'pink'), ('white', 'butter', 'coral', 'white'), ('white', 'brass', 'pink', 'white')][choice - 1]
    upper = [('pink', 'white', 'pink', 'white'), ('butter', 'white', 'coral', 'white'), ('brass', 'white', 'brass', 'pink')][choice - 1]
    if choice == MINT:
        art += (
            box(-128, -30, 32, 30, 'white', 8, 4)
            + box(96, -30, 32, 30, 'white', 8, 4)
            + body('M-130 -140V-304Q-130 -330 -72 -328Q0 -356 72 -328Q130 -330 130 -304V-140Z', 'white', 9)
            + bead(0, -327, 9)
            + clip(
                round_rect(-113, -310, 226, 170, 12),
                rect(-120, -320, 240, 190, 0, downwards(["#B8F0DA", "#7FD3B6"]))
                + rect(-120, -232, 240, 12, 0, downwards(["#FFFFFF", "#EADDD3"]))
                + rect(-120, -220, 240, 10, 0, SHADOW, 0.2),
            )
        )
    if choice == PAINT:
        art += ''.join(body(f'M{x-12} -30h24l{lean} 30h-16z', paint, 4) for x, lean, paint in ((-104, -6, 'wood'), (104, 6, 'wood')))
        for x, y, w, h, paint in ((-140, -234, 280, 96, 'sky'), (-118, -326, 250, 94, 'sky')):
            art += box(x, y, w, h, paint, 14, 8) + path(
                round_rect(x + 12, y + 11, w - 24, h - 20, 9), downwards([PAINTS[paint][3], PAINTS[paint][2]]), opacity=0.75
            )
    if choice == NIGHT:
        art += (
            box(-126, -30, 30, 30, 'brass', 8, 4)
            + box(96, -30, 30, 30, 'brass', 8, 4)
            + body('M-132 -140V-226Q-132 -346 0 -346T132 -226V-140Z', 'night', 10)
            + line('M-120 -150V-226Q-120 -334 0 -334T120 -226V-150', PAINTS['brass'][1], 7)
            + clip(
                'M-106 -140V-226Q-106 -320 0 -320T106 -226V-140Z',
                rect(-110, -330, 220, 200, 0, downwards(["#FFD98A", "#A65D8F", "#5A3484"]))
                + rect(-110, -232, 220, 11, 0, downwards(PAINTS["brass"][:3]))
                + rect(-110, -221, 220, 10, 0, SHADOW, 0.25),
            )
        )
    for i, x in enumerate((-80, -27, 27, 80)):
        if not (choice == NIGHT and i in (0, 3)):
            art += china(x + (8 if choice == PAINT else 0), -232 if choice != PAINT else -241, upper[i], (0, 2, 0, 1)[i], 48)
        art += china(x, -146, lower[i], (1, 0, 1, 2)[i], 48)
    base = ['white', 'sky', 'night'][choice - 1]
    art += box(-142, -150, 284, 20, ['mint', 'wood', 'brass'][choice - 1], 9, 5) + box(-136, -132, 272, 112, base, 12, 8)
    for x in (-121, 7):
        art += box(x, -119, 114, 86, ['mint', 'white', 'plum'][choice - 1], 10, 6) + bead(
            x + (100 if x < 0 else 14), -78, 9, ['berry', 'coral', 'brass'][choice - 1]
        )
    return art


def china(x, y, paint, kind, w=34):
    colours = PAINTS[paint]
    return [
        f'{dot(x,y-w*.62,w*.62,gradient(colours[:3]))}{dot(x,y-w*.62,w*.36,"#fff",.6)}',
        cup(x - 4, y, w * 0.95, paint, w * 0.75, coffee=0),
        body(f'M{x-w*.5:g} {y-w*.1:g}Q{x-w*.62:g} {y-w*.9:g} {x:g} {y-w*.95:g}T{x+w*.5:g} {y-w*.1:g}Q{x:g} {y+w*.06:g} {x-w*.5:g} {y-w*.1:g}Z', paint, 3)
        + line(f'M{x+w*.5:g} {y-w*.4:g}q{w*.24:g} 0 {w*.28:g} {-w*.34:g}', colours[1], 6)
        + bead(x, y - w, 5, 'berry'),
    ][kind]
