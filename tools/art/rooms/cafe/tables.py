"""Tables, seats and the things on them."""
from ..kit import *
from .style import MINT, PAINT, NIGHT
from .things import steam, cup, bottle, plank, crate


def table(choice):
    return at(0, 0, table_at_size(choice), 1.12)


def table_at_size(choice):
    if choice == 0:
        return floor_shadow(0, 0, 300, 15) + crate(-62, 0, 136, 112) + crate(74, 2, 124, 104) + turned(-2, plank(-150, -134, 300, 26, 'dust', 0), 0, -120)
    art = floor_shadow(0, 0, 200, 14)
    if choice == MINT:
        art += (
            body('M-70 0Q-66 -18 -22 -24L-13 -122H13L22 -24Q66 -18 70 0Z', 'white', 6)
            + oval(0, -128, 134, 26, 'teal', 5)
            + oval(0, -137, 134, 25, 'white', 6)
            + ring(0, -138, 108, 17, PAINTS["mint"][1], 7)
        )
    if choice == PAINT:
        art += (
            ''.join(
                body(f'M{x} -116h26l{lean} 116h-18z', paint, 5)
                for x, lean, paint in ((-104, -10, 'wood'), (-52, -2, 'wood'), (28, 4, 'wood'), (78, 16, 'wood'))
            )
            + body('M-112 -158H112L138 -124H-138Z', 'butter', 6, ''.join(dot(x, -140, 7, '#fff', 0.8) for x in range(-110, 120, 36)))
            + box(-138, -128, 276, 20, 'butter', 9, 5)
        )
    if choice == NIGHT:
        art += body(
            'M-128 -134Q0 -106 128 -134L142 -22Q112 4 84 -18Q56 8 28 -12Q0 10 -28 -12Q-56 8 -84 -18Q-112 4 -142 -22Z',
            'plum',
            9,
            ''.join(line(f'M{x*.8} -118L{x} 0', '#45206B', 9, 0.3) for x in (-98, -56, -14, 30, 70, 108))
            + ''.join(star(x, y, 10, '#FFDC7A') for x, y in ((-84, -70), (-30, -50), (30, -74), (88, -52))),
        )
        art += oval(0, -134, 131, 25, 'brass', 5) + oval(0, -138, 124, 21, 'plum', 5)
    return art


def chairs(choice):
    return at(0, 0, seats(choice), 1.12)


def seats(choice):
    art = ''
    for i, x in enumerate((-144, 144)):
        art += floor_shadow(x, 0, 150, 13)
        paint = ['white', ['coral', 'sky'][i], 'brass'][choice - 1]
        art += ''.join(box(x + a * 52 - 9, -90, 18, 90, 'wood' if choice == PAINT else paint, 6, 4) for a in (-1, 1))
        if choice == MINT:
            art += (
                line(f'M{x-56} -88V-150Q{x-56} -226 {x} -226T{x+56} -150V-88', PAINTS['milk'][2], 19)
                + line(f'M{x-55} -88V-150Q{x-55} -226 {x+1} -226T{x+56} -150V-88', '#FFFDF6', 14)
                + ''.join(
                    line(f'M{x-31+shift} -92V-148Q{x-31+shift} -196 {x+shift} -196T{x+31+shift} -148V-92', colour, w)
                    for shift, colour, w in ((0, PAINTS['mint'][2], 15), (1, PAINTS['mint'][1], 10))
                )
                + bead(x, -208, 9)
                + box(x - 66, -112, 132, 32, 'mint', 16, 7)
                + box(x - 60, -88, 120, 13, 'white', 6, 4)
            )
        if choice == PAINT:
            if i == 0:
                art += (
                    ''.join(cylinder(x + a * 54 - 10, -222, 20, 140, paint, 8, 4) for a in (-1, 1))
                    + ''.join(box(x - 56, y, 112, 24, 'coral', 11, 5) for y in (-208, -172, -136))
                    + ''.join(bead(x + a * 54, -226, 13, 'white') for a in (-1, 1))
                )
            else:
                art += body(f'M{x-50} -96L{x-66} -176Q{x-60} -232 {x} -196Q{x+60} -232 {x+66} -176L{x+50} -96Z', paint, 7, star(x, -152, 24, '#fff', 0.9))
            art += box(x - 68, -112, 136, 32, 'milk', 13, 7)
        if choice == NIGHT:
            d = f'M{x-50} -84Q{x-92} -150 {x-66} -186Q{x-56} -212 {x-34} -206Q{x} -244 {x+34} -206Q{x+56} -212 {x+66} -186Q{x+92} -150 {x+50} -84Z'
            art += (
                body(d, 'night', 8, ''.join(line(f'M{x} -80Q{x+a*.5} -150 {x+a} -230', '#1C2760', 6, 0.4) for a in (-78, -40, 0, 40, 78)))
                + box(x - 68, -114, 136, 36, 'plum', 17, 7)
                + box(x - 62, -86, 124, 13, 'brass', 6, 4)
            )
    return art


def foodtable(choice):
    return at(0, 0, cakes(choice), 1.05)


def cakes(choice):
    art = floor_shadow(0, 0, 360, 16)
    if choice == MINT:
        art += (
            body('M-170 -112H170L180 -6Q0 10 -180 -6Z', 'white', 9, ''.join(line(f'M{x*.94} -100L{x} 0', '#C59C78', 8, 0.18) for x in range(-150, 170, 50)))
            + scallops(-176, -112, 352, 11, 44, lambda i, f=gradient(PAINTS['mint'][:3]): f)
            + ''.join(bead(-160 + i * 32, -84, 6) for i in range(11))
            + box(-180, -124, 360, 20, 'mint', 10, 5)
        )
        art += (
            stand(-112, -122, 112, 'pink', 34)
            + cake(-112, -158, 92, 54, 'butter', 'white', 'berry')
            + stand(2, -122, 126, 'white', 64)
            + cake(2, -188, 104, 62, 'pink', 'white', 'berry', 0)
            + stand(118, -122, 108, 'pink', 30)
        )
        for x, y in ((90, -156), (118, -156), (146, -156), (104, -178), (132, -178)):
            art += disc(x, y - 8, 14, 'mint' if (x // 14) % 2 else 'white', 3)
    if choice == PAINT:
        art += (
            ''.join(body(f'M{x-15} -104h30l{lean} 104h-22z', paint, 5) for x, lean, paint in ((-138, -8, 'wood'), (138, 8, 'wood')))
            + box(-132, -56, 264, 18, 'wood', 8, 5)
            + box(-180, -126, 360, 34, 'sky', 14, 7, ''.join(rect(x, -130, 24, 40, 0, '#fff', 0.8) for x in range(-170, 190, 48)))
        )
        for x, paint in ((-80, 'butter'), (0, 'coral'), (80, 'pear')):
            art += box(x - 30, -98, 60, 42, paint, 10, 5) + bead(x, -76, 6, 'white')
        art += stand(-112, -124, 112, 'white', 40) + cake(-112, -166, 94, 60, 'coral', 'butter', 'sky', 1) + stand(4, -124, 122, 'white', 22)
        for i, paint in enumerate(['lilac', 'sky', 'pear', 'butter', 'coral']):
            art += box(-46 + i * 5, -170 - i * 19, 100 - i * 10, 23, paint, 9, 4)
        art += bead(4, -262, 12, 'berry') + stand(120, -124, 108, 'white', 36) + cake(120, -162, 88, 50, 'butter', 'sky', 'coral', 2)
    if choice == NIGHT:
        art += (
            ''.join(box(x - 7, -118, 14, 96, 'brass', 5, 4) + disc(x, -21, 21, 'brass', 5) + disc(x, -21, 9, 'plum', 3) for x in (-142, 142))
            + line('M166 -114q38 -8 34 -48', PAINTS['brass'][2], 13)
            + line('M168 -116q34 -8 31 -44', '#FFF0B0', 4, 0.8)
            + box(-160, -56, 320, 16, 'plum', 7, 5)
            + ''.join(cup(x, -57, 34, 'night', 25, coffee=0) for x in (-96, -44, 8))
            + ''.join(bottle(x, -56, 56, paint) for x, paint in ((64, 'leaf'), (96, 'pink')))
            + box(-178, -126, 356, 24, 'plum', 10, 6)
            + line('M-170 -106H170', PAINTS['brass'][1], 6)
        )
        art += (
            stand(-110, -124, 116, 'brass', 52)
            + cake(-110, -178, 94, 52, 'choco', 'pink', 'brass', 1)
            + stand(10, -124, 122, 'brass', 28)
            + cake(10, -154, 108, 56, 'choco', 'lilac', 'brass', 1)
            + cake(10, -208, 70, 40, 'choco', 'lilac', 'brass', 1)
        )
        art += (
            stand(122, -124, 104, 'brass', 26)
            + body('M82 -152Q82 -222 122 -222T162 -152Z', ['#FFFFFF', '#E5F6FF', '#C6E6F5', '#7FB3CF'], 5, cake(122, -152, 56, 24, 'choco', 'sunny', 'berry'))
            + line('M136 -206q16 12 16 40', '#fff', 7)
            + bead(122, -228, 9, 'brass')
        )
    return art


def stand(x, y, w, paint, h=44):
    return body(f'M{x-w*.24:g} {y:g}Q{x-6:g} {y-6:g} {x-6:g} {y-h+6:g}H{x+6:g}Q{x+6:g} {y-6:g} {x+w*.24:g} {y:g}Z', paint, 3) + oval(
        x, y - h + 2, w / 2, 9, paint, 4
    )


def cake(x, y, w, h, dough, ice, top, kind=0):
    art = box(x - w / 2, y - h, w, h, dough, 12, 6, rect(x - w / 2, y - h * 0.5, w, h * 0.16, 0, PAINTS[ice][0]))
    drips = 5
    d = (
        f'M{x-w/2-3:g} {y-h+10:g}Q{x-w/2:g} {y-h-12:g} {x-w/2+16:g} {y-h-12:g}H{x+w/2-16:g}Q{x+w/2:g} {y-h-12:g} {x+w/2+3:g} {y-h+10:g}'
        + ''.join(f'q0 {[20,12,24,14,18][i]} {-(w+6)/drips/2:g} {[20,12,24,14,18][i]}t{-(w+6)/drips/2:g} {-[20,12,24,14,18][i]}' for i in range(drips))
        + 'Z'
    )
    art += body(d, ice, 4)
    count = 3 if w < 100 else 4
    for i in range(count):
        a = x - w * 0.32 + i * w * 0.64 / (count - 1)
        art += (
            bead(a, y - h - 18, 10, top)
            if kind == 0
            else star(a, y - h - 18, 9, PAINTS[top][1]) if kind == 1 else body(f'M{a-12:g} {y-h-10:g}q0 -18 12 -24q12 6 12 24z', top, 3)
        )
    return art


def barrels(choice):
    art = ''
    for i, (x, y) in enumerate(((-66, -16), (66, 0))):
        paint, hoops = [('honey', 'mint'), (('sky', 'white') if i else ('coral', 'white')), ('choc', 'brass')][choice - 1]
        d = f'M{x-54} {y-170}H{x+54}Q{x+80} {y-86} {x+54} {y}H{x-54}Q{x-80} {y-86} {x-54} {y-170}Z'
        art += floor_shadow(x, y, 150, 13) + round_body(
            d,
            paint,
            8,
            ''.join(line(f'M{x+a*.78} {y-170}Q{x+a*1.16} {y-86} {x+a*.78} {y}', PAINTS[paint][3], 4, 0.35) for a in (-46, -16, 16, 46))
            + ''.join(
                path(
                    f'M{x-90} {hoop}Q{x} {hoop+13} {x+90} {hoop}v17Q{x} {hoop+30} {x-90} {hoop+17}z',
                    sideways([PAINTS[hoops][2], PAINTS[hoops][0], PAINTS[hoops][1]]),
                )
                for hoop in (y - 142, y - 42)
            ),
        )
        if choice == PAINT:
            art += dot(x, y - 84, 20, '#fff', 0.92) + dot(x, y - 84, 9, PAINTS[paint][2])
        if choice == NIGHT:
            art += star(x, y - 84, 17, '#FFDC7A')
        art += oval(x, y - 170, 70, 16, ['white', 'honey', 'brass'][choice - 1], 5) + oval(
            x, y - 174, 62, 11, ['milk', 'white', 'plum'][choice - 1], 3
        )
    art += cup(-84, -196, 38, ['mint', 'sky', 'night'][choice - 1], plate='white') + steam(-88, -230, 30, 6)
    return (
        art
        + oval(62, -178, 42, 9, 'white', 3)
        + ''.join(
            disc(x, y, 9.5, ['leaf', 'lilac', 'plum'][choice - 1], 2) for x, y in ((40, -190), (58, -190), (76, -190), (49, -204), (67, -204), (58, -217))
        )
        + body('M80 -184L106 -184V-204Z', 'sunny', 3)
    )


def flowers(choice):
    art = floor_shadow(0, 0, 64, 6)
    paints = [('pink', 'white'), ('coral', 'sunny'), ('lilac', 'brass')][choice - 1]
    art += bush(0, -58, 84, 52, 'leaf' if choice < 3 else 'teal', choice + 1, 6)
    for i, (x, y) in enumerate(((-28, -94), (2, -116), (30, -96), (2, -84))):
        art += line(f'M0 -48L{x} {y}', '#3F9F3E', 5) + (
            tulip(x, y, 14, paints[i % 2])
            if choice == 1
            else petals(x, y, 18, paints[i % 2], '#fff')
            if choice == 2
            else petals(x, y, 18, paints[i % 2], '#FFF6C8')
        )
    return (
        art
        + {
            1: lambda: cup(-2, 0, 50, 'mint', 46, 'berry', coffee=0),
            2: lambda: cylinder(-23, -52, 46, 52, 'sky', 6, 5, rect(-30, -34, 60, 15, 0, '#FFE36B')) + box(-26, -56, 52, 10, 'stone', 4, 3),
            3: lambda: round_body('M-14 -58H14Q8 -40 22 -26Q28 0 10 0H-10Q-28 0 -22 -26Q-8 -40 -14 -58Z', 'brass', 5),
        }[choice]()
    )


def icebucket(choice):
    art = floor_shadow(0, 0, 90, 8) + turned(14, bottle(8, -30, 104, ['leaf', 'berry', 'plum'][choice - 1], ['white', 'sunny', 'brass'][choice - 1]), 8, -30)
    for x, y, turn in ((-26, -72, 12), (-8, -82, -14), (16, -76, 20), (30, -70, -6)):
        art += turned(turn, box(x - 13, y - 13, 26, 26, 'glass', 6, 4), x, y)
    art += {
        1: lambda: round_body('M-46 -68H46L36 0H-36Z', 'white', 6, path('M-60 -44H60V-22H-60Z', '#93E8C5')) + box(-50, -74, 100, 13, 'mint', 6, 4),
        2: lambda: round_body('M-46 -68H46L32 0H-32Z', 'coral', 6, ''.join(dot(x, -34, 8, '#fff', 0.9) for x in (-26, 0, 26))) + box(
            -50, -74, 100, 13, 'sunny', 6, 4
        ),
        3: lambda: round_body('M-48 -68H48Q46 -18 16 -12L24 0H-24L-16 -12Q-46 -18 -48 -68Z', 'brass', 6) + box(-52, -74, 104, 12, 'night', 6, 4),
    }[choice]()
    return art + ''.join(disc(side * 51, -56, 9, ['mint', 'sunny', 'brass'][choice - 1], 3) for side in (-1, 1))


def tablelamp(choice):
    art = glow(0, -100, 120, 110, '#FFE58A', 0.95)
    if choice == MINT:
        art += round_body('M-30 0Q-30 -14 -10 -16L-8 -72H8L10 -16Q30 -14 30 0Z', 'white', 4) + round_body(
            'M-62 -70Q-62 -142 0 -142T62 -70Q0 -54 -62 -70Z',
            'mint',
            6,
            ''.join(dot(x, y, 9, '#fff', 0.95) for x, y in ((-34, -92), (0, -84), (34, -92), (-17, -116), (17, -116))),
        )
    if choice == PAINT:
        art += (
            bead(0, -14, 18, 'sky')
            + bead(0, -42, 16, 'leaf')
            + bead(0, -66, 13, 'lilac')
            + round_body('M-26 -146H26L58 -76H-58Z', 'sunny', 6, ''.join(path(f'M{x*.45} -146h10l{x*.55} 70h-14z', '#FF9085') for x in (-52, -18, 16, 50)))
            + bead(0, -152, 9, 'coral')
        )
    if choice == NIGHT:
        art += (
            box(-36, -14, 72, 14, 'brass', 6, 4)
            + clip('M-30 -14V-96H30V-14Z', rect(-40, -100, 80, 100, 0, downwards(["#FFF9DA", "#FFDC7A"])))
            + glow(0, -48, 30, 40, '#FFFFFF', 1)
            + body('M-10 -20Q-14 -46 0 -70Q14 -46 10 -20Z', 'sunny', 3)
            + ''.join(box(x - 5, -98, 10, 88, 'brass', 4, 3) for x in (-31, 0, 31) if x)
            + body('M-46 -94L-16 -128H16L46 -94Z', 'brass', 5)
            + ring(0, -140, 13, 13, '#D79C38', 7)
        )
    return art + moth(-70, -160, -20) + moth(66, -172, 20, 'pink') + moth(92, -104, -14, 'sunny')


def moth(x, y, turn, paint='milk'):
    wing = lambda side: body(
        f'M{x} {y+2}Q{x+side*8} {y-24} {x+side*25} {y-19}T{x+side*15} {y+4}Q{x+side*24} {y+16} {x+side*11} {y+17}T{x} {y+2}Z', paint, 3
    ) + dot(x + side * 15, y - 9, 4, '#C98F4E', 0.8)
    return turned(turn, wing(-1) + wing(1) + line(f'M{x} {y-7}v17', '#8A5236', 6) + line(f'M{x-7} {y-20}L{x} {y-8}L{x+7} {y-20}', '#8A5236', 3), x, y)
