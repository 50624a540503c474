"""Lamps, flowers, pictures, rugs, and the cat."""
from ..bay import cloud, town
from ..kit import *
from .style import STYLES


def rug(w, h, choice):
    if choice == 1:
        d = ellipse_path(0, 0, w / 2, h / 2)
        return (
            wall_shadow(d, 0.3, -6, 8)
            + body(d, 'navy', 8)
            + body(ellipse_path(0, 0, w * 0.455, h * 0.43), 'white', 5)
            + ring(0, 0, w * 0.39, h * 0.36, '#58B5EB', h * 0.07)
            + ring(0, 0, w * 0.29, h * 0.255, '#EE6C6C', h * 0.05)
            + ellipse(0, 0, w * 0.2, h * 0.17, '#8FD9FB')
            + ellipse(0, 0, w * 0.12, h * 0.1, '#fff')
        )
    if choice == 2:
        count = 18
        art = ''.join(
            ellipse(w * 0.455 * math.cos(angle), h * 0.43 * math.sin(angle), w * 0.058, h * 0.1, gradient(PAINTS["meadow"][1:3]))
            for angle in [i * 2 * math.pi / count for i in range(count)]
        )
        return (
            wall_shadow(ellipse_path(0, 0, w / 2, h / 2), 0.3, -6, 8)
            + art
            + body(ellipse_path(0, 0, w * 0.455, h * 0.43), 'meadow', 7)
            + body(ellipse_path(0, 0, w * 0.385, h * 0.35), 'butter', 6)
            + ''.join(
                clover(x * w, y * h, h * 0.045, '#55B03F')
                for x, y in ((-0.28, 0), (-0.14, -0.16), (0, 0.0), (0.14, -0.16), (0.28, 0), (-0.14, 0.16), (0.14, 0.16))
            )
        )
    d = f'M{-w*.46:g} {-h/2:g}H{w*.46:g}L{w/2:g} {h/2:g}H{-w/2:g}Z'
    art = (
        wall_shadow(d, 0.32, -6, 9)
        + ''.join(line(f'M{x} {h/2-4:g}v14', '#FFD650', 7) for x in range(int(-w / 2) + 10, int(w / 2) - 4, 16))
        + body(d, 'berry', 8)
    )
    art += line(f'M{-w*.43:g} {-h*.38:g}H{w*.43:g}L{w*.46:g} {h*.37:g}H{-w*.46:g}Z', '#FFD650', 6) + path(
        f'M{-w*.41:g} {-h*.3:g}H{w*.41:g}L{w*.435:g} {h*.28:g}H{-w*.435:g}Z', '#821E46', opacity=0.4
    )
    return art + ''.join(
        diamond(x * w, 0, w * 0.06, h * 0.25, '#FFD650') + diamond(x * w, 0, w * 0.036, h * 0.15, '#C93A62') + diamond(x * w, 0, w * 0.014, h * 0.06, '#fff')
        for x in (-0.32, -0.16, 0, 0.16, 0.32)
    )


def lamp(choice):
    art = floor_shadow(0, 0, 120, 10)
    style = STYLES[choice]
    art += glow(0, -372, 156, 124, '#FFF1B8', 0.8)
    if choice == 2:
        art += body('M-8 -14Q-34 -140 4 -250L16 -340H2L-14 -250Q-52 -140 -16 -14Z', 'wood', 4) + leaves(-14, -200, 0.45, 'leaf', 3, 3, 60)
    else:
        art += box(-7, -350, 14, 344, 'gold' if choice == 3 else 'wood', 6, 4)
    if choice == 3:
        art += disc(0, -200, 13, 'gold', 4)
    art += box(-48, -16, 96, 18, style['wood'], 9, 5)
    d = {
        1: 'M-50 -452H50L84 -342Q0 -328 -84 -342Z',
        2: 'M-86 -342Q-92 -456 0 -460Q92 -456 86 -342Q0 -324 -86 -342Z',
        3: 'M-34 -458H34Q44 -390 92 -342Q68 -326 46 -340Q24 -322 0 -340Q-24 -322 -46 -340Q-68 -326 -92 -342Q-44 -390 -34 -458Z',
    }[choice]
    inside = {
        1: stripes('#EE6C6C', -100, -470, 200, 150, 40, 17, 0.85),
        2: ''.join(clover(x, y, 7, '#55B03F', 0.8) for x, y in ((-50, -420), (0, -400), (50, -420), (-26, -368), (28, -368), (0, -440))),
        3: ''.join(line(f'M{x*.36:g} -458Q{x*.45:g} -390 {x} -336', '#FFD650', 4, 0.7) for x in (-62, -24, 24, 62)),
    }[choice]
    art += body(d, ['white', 'butter', 'berry'][choice - 1], 8, inside + soft(ellipse(0, -340, 62, 46, '#FFF6C0', 0.6), 14))
    if choice == 3:
        art += ''.join(line(f'M{x} -330v14', '#FFD650', 7) for x in range(-80, 84, 16))
    return art


def wall_lamp(choice):
    "A lampshade on a brass candle."
    art = glow(0, -14, 96, 92, '#FFF1B8', 0.75) + wall_shadow(ellipse_path(0, 44, 17, 24), 0.3, -5, 6) + oval(0, 44, 16, 23, 'gold', 4)
    art += box(-5, -6, 10, 48, 'gold', 4, 3) + box(-17, 12, 34, 9, 'gold', 4, 3) + disc(0, 70, 6, 'gold', 2)
    d = {1: 'M-23 -58H23L42 4Q0 14 -42 4Z', 2: 'M-42 6Q-46 -50 0 -54Q46 -50 42 6Q21 18 0 6Q-21 18 -42 6Z', 3: 'M-16 -64H16Q18 -30 42 0Q22 14 0 4Q-22 14 -42 0Q-18 -30 -16 -64Z'}[choice]
    inside = {
        1: stripes('#58B5EB', -44, -60, 88, 80, 22, 9, 0.8),
        2: ''.join(clover(x, y, 4.5, '#74B34F', 0.9) for x, y in ((-18, -12), (18, -12), (0, -34))),
        3: ''.join(line(f'M{x * .3} -64Q{x * .4} -28 {x} 6', '#FFD650', 3.5, 0.8) for x in (-24, 0, 24)),
    }[choice]
    return art + body(d, ['white', 'butter', 'berry'][choice - 1], 6, inside + glow(0, 6, 46, 40, '#FFF6C0', 0.8))


def picture(choice):
    "An oil painting: harbour, meadow or evening."
    out = round_rect(-172, -116, 344, 232, [12, 20, 16][choice - 1])
    art = wall_shadow(out, 0.34, -9, 14) + body(out, ['wood', 'terra', 'gold'][choice - 1], 11)
    if choice == 3:
        art += ''.join(disc(x * 152, y * 96, 15, 'gold', 4) for x in (-1, 1) for y in (-1, 1))
    art += path(round_rect(-150, -94, 300, 188, 7), '#FFFBF0') + line(round_rect(-150, -94, 300, 188, 7), '#8F6A4A', 3, 0.35)
    return art + clip(round_rect(-136, -80, 272, 160, 4), (harbour, meadow, evening)[choice - 1]() + shade_below(-80, 280, 16, 0.3, -140))


def harbour():
    art = rect(-140, -84, 280, 100, 0, downwards(['#7CCBF5', '#DDF5FF'])) + cloud(66, -46, 15) + cloud(-92, -58, 11)
    art += path('M-140 14Q-60 -34 30 14Z', '#9BD8A2') + rect(-140, 10, 280, 76, 0, downwards(['#7FDCEE', '#2F93D6']))
    for name, x, h in (('house-8-mint', -116, 62), ('house-3-coral', -78, 76), ('house-2-butter', -38, 60), ('house-5-sky', 0, 74), ('house-6-pink', 40, 58)):
        art += town(name, x, 22, h)
    art += rect(-140, 18, 208, 12, 0, downwards(['#F6DDB4', '#C08A54'])) + ''.join(rect(x, 28, 7, 18, 2, '#9A6B3C') for x in range(-130, 66, 32))
    art += ''.join(line(f'M{x} {y}h{w}', '#fff', 3, 0.6) for x, y, w in ((-110, 56, 30), (-30, 48, 24), (-64, 70, 34), (20, 66, 26), (108, 44, 22)))
    return art + town('boat-butter', -58, 66, 46) + town('boat-coral', 92, 68, 92)


def meadow():
    art = rect(-140, -84, 280, 170, 0, downwards(['#9EDCF8', '#FFF6D6'])) + dot(-96, -48, 15, '#FFE27A') + cloud(44, -54, 14)
    art += path('M-140 0Q-70 -54 10 -8T140 -22V90H-140Z', downwards(['#C3E8A4', '#8FCB7A'])) + path('M-140 34Q-40 -14 60 22T140 14V90H-140Z', downwards(['#CDEB86', '#7CBF56']))
    art += town('fir', -118, 12, 44) + town('fir', -94, 10, 34) + town('house-9-butter', -42, 20, 64) + town('tree', 2, 20, 44) + town('tree', 112, 10, 50)
    art += path('M26 90Q66 52 56 30Q60 24 66 30Q92 56 84 90Z', '#F6E0B0')
    art += town('sheep', 104, 48, 28) + town('sheep', -6, 58, 34) + town('sheep', 126, 72, 32)
    return art + ''.join(petals(x, y, 8, c) for x, y, c in ((-118, 56, 'coral'), (-92, 70, 'white'), (-62, 54, 'butter'), (-112, 76, 'butter'), (-44, 74, 'coral'), (32, 74, 'white')))


def evening():
    art = rect(-140, -84, 280, 170, 0, downwards(['#5A4FB0', '#C86FA8', '#FFB98A'])) + glow(34, 4, 130, 90, '#FFE7A0', 0.95) + dot(34, 4, 24, '#FFF3C4')
    art += ''.join(dot(x, y, 2, '#fff', 0.9) for x, y in ((-110, -66), (-70, -56), (-28, -70), (60, -64), (104, -58), (124, -72)))
    art += path('M-140 8Q-80 -26 0 8Z', '#7A4F9E') + rect(-140, 6, 280, 80, 0, downwards(['#E88A9A', '#6A4BA6', '#3F3A86']))
    art += ''.join(line(f'M{34 - w / 2} {y}h{w}', '#FFE9A8', 5, 0.85) for w, y in ((66, 16), (44, 27), (56, 38), (24, 49)))
    far = ''.join(town(name, x, 16, h) for name, x, h in (('house-7-lilac', -114, 52), ('house-6-pink', -80, 62), ('house-5-sky', -44, 54)))
    art += faded(far, 0.7) + path('M-140 14H0Q-20 26 -140 28Z', '#43306E')
    return art + town('boat-sky', 98, 62, 78)


def photo(choice):
    frame = {1: round_rect(-42, -104, 84, 104, 10), 2: round_rect(-42, -104, 84, 104, 24), 3: round_rect(-42, -106, 84, 106, 42)}[choice]
    inside = {1: round_rect(-30, -92, 60, 80, 6), 2: round_rect(-30, -92, 60, 80, 16), 3: round_rect(-30, -93, 60, 80, 30)}[choice]
    return (
        ellipse(-2, 0, 42, 5, SHADOW, 0.3)
        + body(frame, ['white', 'wood', 'gold'][choice - 1], 7)
        + clip(
            inside,
            rect(-40, -100, 80, 100, 0, '#BFE6F7')
            + path('M-28 0Q-28 -30 0 -30T28 0Z', '#A788EA')
            + dot(0, -46, 17, '#F9D2AE')
            + path('M-17 -48Q-20 -28 -12 -30Q-16 -44 -10 -52H10Q16 -44 12 -30Q20 -28 17 -48Z', '#EDEAF0')
            + path('M-32 -52Q0 -66 32 -52Q20 -46 0 -48Q-20 -46 -32 -52Z', '#F7BE4A')
            + path('M-18 -56Q-16 -76 0 -76Q16 -76 18 -56Q0 -62 -18 -56Z', '#FFDF78')
            + path('M-18 -57Q0 -63 18 -57L18 -62Q0 -68 -18 -62Z', '#EE5E7E')
            + line('M-9 -44q3 -4 6 0M3 -44q3 -4 6 0M-5 -36q5 5 10 0', '#4A2E1A', 2.6),
        )
    )


def clock(choice):
    d = {1: round_rect(-46, -46, 92, 92, 46), 2: 'M-46 48V-8L-60 -2L0 -58L60 -2L46 -8V48Z', 3: 'M-36 -50H36V40L0 70L-36 40Z'}[choice]
    art = wall_shadow(d) + body(d, ['navy', 'wood', 'gold'][choice - 1], 8) + disc(0, 0 if choice < 3 else -12, 32, 'white', 4)
    y = 0 if choice < 3 else -12
    return (
        art
        + ''.join(dot(24 * math.cos(a), y + 24 * math.sin(a), 2.6, '#27406F') for a in (0, math.pi / 2, math.pi, -math.pi / 2))
        + line(f'M0 {y}v-17M0 {y}l12 6', '#27406F', 5)
        + dot(0, y, 4.5, '#EE5E7E')
    )


def phone(choice):
    paint = ['coral', 'mint', 'gold'][choice - 1]
    return (
        ellipse(-2, 0, 50, 6, SHADOW, 0.3)
        + body('M-48 0Q-46 -24 -28 -48H28Q46 -24 48 0Z', paint, 7)
        + disc(0, -22, 17, 'white', 4)
        + ''.join(dot(10 * math.cos(a), -22 + 10 * math.sin(a), 2.6, PAINTS[paint][3]) for a in [i * 0.9 for i in range(7)])
        + wall_shadow('M-58 -54Q0 -84 58 -54L54 -34H30L26 -46H-26L-30 -34H-54Z', 0.3, -2, 5)
        + body('M-60 -56Q0 -88 60 -56L56 -34Q42 -28 30 -36L26 -50H-26L-30 -36Q-42 -28 -56 -34Z', paint, 6)
    )


def flowers(paints, seed=1):
    art = leaves(0, -52, 0.85, 'leaf', seed, 7, 62)
    for (x, y), paint in zip(((-30, -98), (2, -120), (32, -96), (-12, -84), (16, -84)), paints * 2):
        art += ''.join(dot(x + 10 * math.cos(a), y + 10 * math.sin(a), 8.5, PAINTS[paint][1]) for a in [i * 1.2566 + 0.3 for i in range(5)]) + dot(
            x, y, 6.5, "#FFD650" if paint != "gold" else "#DC5B43"
        )
    return art


def vase(choice, second):
    paints = (
        [['coral', 'white'], ['coral', 'butter'], ['lilac', 'gold']][choice - 1]
        if not second
        else [['sky', 'white'], ['gold', 'white'], ['berry', 'lilac']][choice - 1]
    )
    d = {1: round_rect(-25, -62, 50, 62, 18), 2: 'M-15 -64H15Q44 -22 22 0H-22Q-44 -22 -15 -64Z', 3: 'M-24 -62H24L10 -34L26 0H-26L-10 -34Z'}[choice]
    return (
        ellipse(-4, 0, 34, 6, SHADOW, 0.3)
        + flowers(paints, choice)
        + body(
            d,
            ['navy', 'terra', 'gold'][choice - 1] if not second else ['coral', 'mint', 'lilac'][choice - 1],
            6,
            {1: path('M-30 -40h60v14h-60z', '#fff', opacity=0.9), 2: '', 3: ''}[choice],
        )
        + gloss(10, -42, 4, 9, 10, 0.55)
    )


def tree(choice):
    art = floor_shadow(0, 0, 140, 12)
    pot = ['navy', 'terra', 'gold'][choice - 1]
    if choice == 1:
        art += (
            body('M-8 -60Q-14 -150 2 -226H14Q4 -150 10 -60Z', 'wood', 4)
            + leaves(4, -212, 0.98, 'leaf', 4, 9, 98, 6)
            + leaves(4, -204, 0.8, 'mint', 8, 5, 72, 5)
        )
    if choice == 2:
        art += (
            box(-8, -190, 16, 130, 'wood', 6, 4)
            + disc(-36, -226, 52, 'leaf', 9)
            + disc(38, -222, 50, 'leaf', 9)
            + disc(0, -266, 58, 'leaf', 10)
            + ''.join(disc(x, y, 12, 'gold', 3) for x, y in ((-44, -236), (4, -214), (46, -246), (-8, -288), (26, -276), (-22, -196), (54, -206)))
        )
    if choice == 3:
        art += ''.join(
            put(0, -70, body(f'M0 0Q{-w} {-h*.55:g} 0 {-h}Q{w} {-h*.55:g} 0 0Z', 'mint', 7, line(f'M0 -10V{-h+24}', '#FFF3B4', 6, 0.8)), a)
            for a, h, w in ((-46, 170, 34), (46, 170, 34), (-24, 224, 36), (24, 220, 36), (0, 262, 38))
        )
    d = {1: 'M-58 -84H58L46 -4Q0 8 -46 -4Z', 2: 'M-58 -84H58Q66 -30 32 0H-32Q-66 -30 -58 -84Z', 3: 'M-54 -84H54L58 -4Q0 8 -58 -4Z'}[choice]
    return (
        art
        + body(
            d,
            pot,
            8,
            {
                1: path('M-60 -56H60V-34H-60Z', '#fff', opacity=0.9),
                2: ''.join(clover(x, -44, 6, '#FFF3B4') for x in (-30, 0, 30)),
                3: ''.join(diamond(x, -42, 11, 18, '#C93A62') for x in (-30, 0, 30)),
            }[choice],
        )
        + box(-64, -96, 128, 22, pot, 10, 6)
    )


def wall_decor(choice):
    if choice == 1:
        return turned(
            9,
            wall_shadow('M-7 -96H7V40H26V110H-26V40H-7Z', 0.25)
            + box(-7, -104, 14, 170, 'wood', 6, 4)
            + box(-15, -112, 30, 16, 'wood', 8, 4)
            + body(
                'M-10 30Q-30 44 -28 80Q-28 116 0 118Q28 116 28 80Q30 44 10 30Z',
                'white',
                6,
                path('M-32 62h64v18h-64z', '#EE6C6C') + path('M-32 92h64v10h-64z', '#58B5EB'),
            ),
        )
    if choice == 2:
        return ''.join(
            wall_shadow(round_rect(x - r, y - r, 2 * r, 2 * r, r), 0.25, -4, 7)
            + disc(x, y, r, paint, 6)
            + ring(x, y, r * 0.62, r * 0.62, PAINTS[middle][2], 4.5)
            + clover(x, y, r * 0.15, PAINTS[middle][2])
            for x, y, r, paint, middle in ((-6, -74, 35, 'white', 'leaf'), (10, 0, 31, 'butter', 'terra'), (-8, 68, 33, 'white', 'sky'))
        )
    return (
        line('M0 -116V96', '#F7A92E', 5)
        + disc(0, -114, 9, 'gold', 3)
        + ''.join(
            wall_shadow(f'M0 {y-h}L{w} {y}L0 {y+h}L{-w} {y}Z', 0.25, -4, 6)
            + body(f'M0 {y-h}L{w} {y}L0 {y+h}L{-w} {y}Z', paint, 5)
            + diamond(0, y, w * 0.36, h * 0.36, '#fff', 0.8)
            for y, w, h, paint in ((-74, 24, 30, 'berry'), (-14, 28, 34, 'gold'), (50, 24, 30, 'lilac'))
        )
        + ''.join(line(f'M{x*.4:g} 92L{x} 118', '#FFD650', 6) for x in (-12, -4, 4, 12))
    )


def steam():
    return line('M0 0q-13 -13 0 -26t-2 -26', '#fff', 9, 0.85) + line('M18 -8q-8 -9 1 -18', '#fff', 7, 0.7)


GINGER = ['#FFD6A0', '#F7B066', '#E08A40', '#A4521E']


def cat():
    "The cat's head and shoulders."
    stripe, ink = '#C9702E', '#4A2E1A'
    head = 'M-48 14V-34Q-54 -78 -44 -86Q-34 -88 -18 -70Q0 -76 18 -70Q34 -88 44 -86Q54 -78 48 -34V14Z'
    art = line('M-62 -2Q-92 -40 -70 -64', stripe, 15) + body(head, GINGER, 7, line('M0 -74v16M-14 -72l2 13M14 -72l-2 13', stripe, 6))
    art += path('M-38 -76l4 20l12 -10zM38 -76l-4 20l-12 -10z', '#FF9F97') + ellipse(0, -18, 25, 17, '#FFF3DC')
    art += line('M-30 -34q9 -9 18 0M12 -34q9 -9 18 0', ink, 5) + path('M-6 -25h12l-6 7z', '#E0566C') + line('M0 -18q-6 8 -12 2M0 -18q6 8 12 2', ink, 3.5)
    return art + line('M-34 -18l-20 -4M-34 -11l-20 3M34 -18l20 -4M34 -11l20 3', '#fff', 3, 0.9)


def cathouse(choice):
    style = STYLES[choice]
    walls = ['navy', 'meadow', 'berry'][choice - 1]
    roof = ['coral', 'terra', 'gold'][choice - 1]
    art = floor_shadow(20, 0, 360, 15, 0.42)
    # the cat's palace
    art += (
        box(128, -178, 58, 178, walls, 8, 7)
        + body('M116 -172L157 -240L198 -172Z', roof, 6)
        + line('M157 -240v-22', '#B8753C', 5)
        + path('M158 -264l26 9l-26 10z', PAINTS[style["accent"]][1])
    )
    art += box(8, -150, 136, 150, ['white', 'butter', 'lilac'][choice - 1], 10, 9) + body(
        {1: 'M-10 -144L76 -222L162 -144Z', 2: 'M-8 -142Q-2 -226 76 -228Q154 -226 160 -142Z', 3: 'M-6 -144Q40 -160 56 -204Q76 -262 96 -204Q112 -160 158 -144Z'}[
            choice
        ],
        roof,
        8,
    )
    art += path('M38 0V-52Q38 -98 76 -98Q114 -98 114 -52V0Z', downwards(["#74431F", "#48231A"]), PAINTS[walls][2], 8) + cushion(
        76, -8, 66, 20, style['accent'], '', 0, 4
    )
    art += at(
        76,
        -164,
        ''.join(ellipse(x, y, 6, 7.5, '#fff') for x, y in ((-15, -8), (-5, -17), (6, -17), (16, -8)))
        + path('M-13 6Q-12 -8 0 -8Q13 -8 13 6Q6 12 0 8Q-7 12 -13 6Z', '#fff'),
    )
    art += path(round_rect(146, -136, 22, 34, 11), '#48231A', opacity=0.75) + path(round_rect(146, -76, 22, 34, 11), '#48231A', opacity=0.75)
    art += at(-92, -74, cat())  # in the box that the cat house came in
    art += (
        body('M-166 -74L-188 -100L-150 -92L-146 -74Z', 'wood', 5)
        + body('M-18 -74L4 -100L-34 -92L-38 -74Z', 'wood', 5)
        + box(-166, -78, 148, 78, 'wood', 7, 8, path('M-106 -80h28v30h-28z', '#FFF3DC', opacity=0.6))
    )
    paw = body('M-14 4Q-16 -12 0 -12Q16 -12 14 4Q0 12 -14 4Z', GINGER, 3)
    return art + at(-124, -76, paw) + at(-60, -76, paw)
