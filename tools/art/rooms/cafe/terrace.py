"""Things on the terrace."""
from ..kit import *
from .style import MINT, PAINT, NIGHT
from .things import plank


def awning(choice):
    art = ''
    count = 12
    w = 600 / count
    if choice == 0:
        cloths = [downwards(['#D8CDBE', '#B9AB98']), downwards(['#A9A7A4', '#8D8A8A'])]
        for i in range(count):
            if i in (4, 9):
                continue
            h = [118, 96, 126, 70, 0, 104, 122, 60, 118, 0, 110, 124][i]
            x = -300 + i * w
            art += path(f'M{x:g} 10h{w:g}v{h}l-10 14l-8 -16l-10 26l-9 -22l-13 8z', cloths[i % 2])
        return art + line('M-124 14q24 60 -4 110t10 60', '#A99684', 8) + turned(2, box(-312, -6, 624, 24, 'dust', 9, 6))
    d = 'M-296 8H296L304 122H-304Z'
    if choice == MINT:
        cloths = [downwards(['#9FEBD0', '#5BCBA4']), downwards(['#FFFFFF', '#F7EFE2'])]
        pick = lambda i: cloths[i % 2]
    if choice == PAINT:
        cloths = [downwards(PAINTS[c][:3]) for c in ('coral', 'white', 'butter', 'white', 'sky', 'white')]
        pick = lambda i: cloths[i % 6]
    if choice == NIGHT:
        cloths = [downwards(['#4C5FB6', '#33428F'])]
        pick = lambda i: cloths[0]
    art += wall_shadow(d, 0.3, -6, 24)
    if choice == NIGHT:
        art += body(
            d,
            'night',
            7,
            ''.join(
                star(x, y, r, '#FFDC7A')
                for x, y, r in ((-250, 50, 13), (-180, 88, 8), (-110, 44, 10), (-30, 82, 13), (50, 46, 8), (120, 90, 10), (196, 50, 13), (262, 92, 8))
            )
            + moon(8, 36, 15, '#FFE9A0'),
        )
        for x in range(-304, 300, 152):
            art += body(f'M{x} 112H{x+152}V124Q{x+76} 204 {x} 124Z', 'plum', 6) + line(f'M{x+6} 128Q{x+76} 200 {x+146} 128', PAINTS['brass'][1], 9)
        art += ''.join(bead(x, 124, 12, 'brass') for x in range(-304, 305, 152))
    else:
        art += clip(
            d,
            ''.join(path(f'M{-296+i*592/count:g} 0H{-296+(i+1)*592/count:g}L{-304+(i+1)*608/count:g} 126H{-304+i*608/count:g}Z', pick(i)) for i in range(count))
            + rect(-310, 16, 620, 14, 0, '#fff', 0.35),
        )
        if choice == MINT:
            art += scallops(-304, 120, 608, count, 46, pick)
        else:
            art += ''.join(
                path(f'M{-304+i*608/count:g} 119h{608/count:g}L{-304+(i+.5)*608/count:g} 170Z', pick(i), PAINTS['white'][2], 2)
                + bead(-304 + (i + 0.5) * 608 / count, 170, 8, 'white' if i % 2 else 'coral')
                for i in range(count)
            )
    return art + box(-314, -8, 628, 24, ['white', 'wood', 'brass'][choice - 1], 11, 6)


def flowerbed(choice):
    art = floor_shadow(0, 0, 430, 13)
    dice = random.Random(choice + 2)
    if choice == 0:
        for i in range(17):
            x = -190 + i * 24
            h = 60 + 70 * dice.random()
            lean = dice.choice([-26, -12, 10, 24])
            art += path(
                f'M{x-8} -44Q{x+lean*.2:g} {-44-h*.6:g} {x+lean} {-44-h:g}Q{x+lean*.4+10:g} {-44-h*.5:g} {x+9} -44Z', ["#8E9A5E", "#A3A86B", "#7C8A54"][i % 3]
            )
        for x, y in ((-120, -150), (40, -162), (150, -140)):
            art += ''.join(line(f'M{x} {y}l{14*math.cos(a):.0f} {14*math.sin(a):.0f}', '#F4EFE3', 4) for a in [i * 0.7 for i in range(9)]) + dot(
                x, y, 5, '#C9B98F'
            )
        return art + plank(-206, -58, 200, 50, 'dust', -2) + plank(0, -54, 206, 50, 'dust', 4)
    if choice == MINT:
        art += ''.join(bush(x, -44, 130, 80, 'leaf', i) for i, x in enumerate((-140, -46, 46, 140)))
        for i in range(11):
            x = -188 + i * 37.6
            y = -104 - (i * 37 % 44)
            art += line(f'M{x:g} -50V{y:g}', '#3F9F3E', 6) + tulip(x, y, 17, ['pink', 'white', 'berry'][i % 3])
        art += box(-210, -64, 420, 64, 'white', 14, 8, ''.join(rect(x, -64, 4, 64, 0, '#B7A3AC', 0.3) for x in range(-168, 200, 42))) + box(
            -216, -72, 432, 18, 'mint', 9, 5
        )
    if choice == PAINT:
        for i, (x, paint, blossom) in enumerate(((-170, 'coral', 'butter'), (-86, 'sky', 'coral'), (0, 'butter', 'lilac'), (86, 'sky', 'white'), (170, 'coral', 'butter'))):
            h = [0, 18, 4, 22, 6][i]
            art += bush(x, -66, 92, 64, 'leaf', i + 3, 6)
            for a, b in ((-26, -112), (22, -118), (-2, -140)):
                art += line(f'M{x} -66L{x+a} {b-h}', '#3F9F3E', 5) + petals(x + a, b - h, 22, blossom, '#FFF6C8' if blossom == 'butter' else '#FFD650')
            art += (
                cylinder(x - 39, -72, 78, 72, paint, 7, 6, rect(x - 40, -46, 80, 22, 0, '#fff', 0.85))
                + box(x - 43, -78, 86, 14, 'stone', 6, 4)
                + body(f'M{x-34} -70h30v18q0 10 -8 10t-8 -10v-6h-14z', blossom, 3)
            )
    if choice == NIGHT:
        art += ''.join(bush(x, -44, 120, 74, 'teal', i + 5) for i, x in enumerate((-140, -46, 46, 140)))
        for i in range(9):
            x = -184 + i * 46
            y = -150 - (i * 29 % 26)
            if i % 2:
                art += line(f'M{x} -50V{y+10}', '#2A9C8B', 6) + glow(x, y + 8, 40, 40, '#FFE08A', 0.6) + petals(x, y + 8, 24, 'sunny', '#fff')
            else:
                art += (
                    line(f'M{x} -50V{y}', '#2A9C8B', 6)
                    + ''.join(oval(x + a, y + b, 9, 8, 'lilac' if i % 4 else 'plum', 2) for b in range(0, 62, 13) for a in (-7, 7))
                    + oval(x, y - 9, 7, 9, 'lilac' if i % 4 else 'plum', 2)
                )
        art += body(
            'M-204 -66H204L190 0H-190Z',
            'night',
            8,
            ''.join(moon(x, -32, 11, '#FFDC7A') if i % 2 else star(x, -32, 10, '#FFDC7A') for i, x in enumerate(range(-150, 160, 50))),
        ) + box(-214, -74, 428, 18, 'brass', 9, 5)
    return art


def basket(choice):
    rope = ['#B8753C', '#B8753C', '#D79C38'][choice - 1]
    art = line('M0 0V26', rope, 7) + line('M0 26L-62 112M0 26L62 112M0 26V100', rope, 6)
    if choice == PAINT:
        art += body('M-70 112H70L56 178H-56Z', 'sky', 6, path('M-80 134H80V152H-80Z', '#fff', opacity=0.9)) + ''.join(
            body(f'M{x} 176l9 24l9 -24z', paint, 3) for x, paint in ((-42, 'coral'), (-9, 'sunny'), (24, 'leaf'))
        )
    elif choice == MINT:
        art += body(
            'M-70 112H70Q66 186 0 190T-70 112Z',
            'honey',
            7,
            ''.join(line(f'M{-80} {y}q10 12 20 0t20 0t20 0t20 0t20 0t20 0t20 0t20 0', '#A95A22', 5, 0.5) for y in (126, 144, 162)),
        )
    else:
        art += body('M-66 112H66L40 172Q0 206 -40 172Z', 'plum', 6) + moon(-3, 146, 14, '#FFDC7A') + bead(0, 196, 9, 'brass')
    art += bush(0, 124, 170, 76, 'leaf' if choice < 3 else 'teal', choice, 9) + line(
        'M-66 116q-26 30 -10 60M64 116q24 34 8 66', '#4FAF45' if choice < 3 else '#2A9C8B', 8
    )
    paints = [('pink', 'white', 'berry'), ('coral', 'sunny', 'lilac'), ('lilac', 'sunny', 'pink')][choice - 1]
    for i, (x, y) in enumerate(((-58, 100), (-22, 76), (20, 80), (56, 102), (-4, 108), (-36, 126), (34, 128), (-76, 168), (72, 174))):
        art += petals(x, y, 19 if i < 7 else 13, paints[i % 3], '#FFD650' if paints[i % 3] != 'sunny' else '#fff')
    return art


def mat(choice):
    if choice == MINT:
        return body(ellipse_path(0, 0, 104, 44), 'mint', 8) + ring(0, 0, 84, 31, '#fff', 9) + ''.join(bead(x, 0, 9) for x in (-44, -15, 15, 44))
    if choice == PAINT:
        art = ''
        for i, paint in enumerate(['coral', 'butter', 'pear', 'sky', 'lilac']):
            art += body(f'M{-106+i*18} 40a{106-i*18} {84-i*15} 0 0 1 {212-i*36} 0Z', paint, 4)
        return art
    return (
        fringe(-100, 34, 200)
        + body(round_rect(-104, -42, 208, 82, 9), 'night', 7)
        + line(round_rect(-88, -29, 176, 56, 6), PAINTS['brass'][1], 6)
        + moon(-6, -1, 16, '#FFDC7A')
        + star(-52, -1, 9, '#FFDC7A')
        + star(48, -1, 9, '#FFDC7A')
    )


def menu(choice):
    art = floor_shadow(0, 0, 150, 11)
    if choice == MINT:
        art += ''.join(body(f'M{a*50-9} -40h18l{a*10} 40h-18z', 'white', 4) for a in (-1, 1))
        d = round_rect(-72, -206, 144, 176, 20)
        slate = round_rect(-58, -192, 116, 148, 11)
        paint = 'mint'
    if choice == PAINT:
        art += line('M0 -226L0 -20', PAINTS['wood'][3], 12) + ''.join(body(f'M{a*16-9} -226h18L{a*66+9} 0h-18z', 'wood', 4) for a in (-1, 1))
        d = round_rect(-74, -198, 148, 156, 6)
        slate = round_rect(-61, -186, 122, 131, 4)
        paint = 'coral'
    if choice == NIGHT:
        art += box(-10, -60, 20, 56, 'brass', 6, 4) + oval(0, -6, 52, 12, 'brass', 4)
        d = 'M-70 -44V-140Q-70 -216 0 -216T70 -140V-44Z'
        slate = 'M-57 -57V-140Q-57 -202 0 -202T57 -140V-57Z'
        paint = 'brass'
    art += body(d, paint, 6) + clip(slate, rect(-90, -220, 180, 200, 0, gradient(["#46556F", "#2C3750"])))

    def drawn_cake(x, y, size, colour, is_flat):
        w = size * 0.82 if is_flat else size
        return (
            path(f'M{x-w:g} {y}V{y-size*.9:g}H{x+w:g}V{y}Z', colour, opacity=0.28)
            + line(
                (
                    f'M{x-size*1.25:g} {y}H{x+size*1.25:g}M{x-w:g} {y}V{y-size*.9:g}Q{x-w:g} {y-size*1.15:g} {x-w*.7:g} {y-size*1.15:g}H{x+w*.7:g}Q{x+w:g} {y-size*1.15:g} {x+w:g} {y-size*.9:g}V{y}M{x-w:g} {y-size*.62:g}q{w*.33:g} {size*.42:g} {w*.67:g} 0t{w*.67:g} 0t{w*.66:g} 0'
                ),
                colour,
                4.5,
            )
            + dot(x, y - size * 1.42, size * 0.24, '#FF9DB4')
        )

    art += drawn_cake(0, -128, 27, '#FFFDF6', 0) + drawn_cake(-27, -66, 18, '#FFE9A0', 1) + drawn_cake(27, -66, 18, '#BFF0DC', 0)
    if choice == PAINT:
        art += box(-80, -48, 160, 15, 'wood', 6, 4) + ''.join(box(x, -56, 22, 9, paint, 4, 2) for x, paint in ((-50, 'sunny'), (-20, 'pink'), (12, 'mint')))
    return art
