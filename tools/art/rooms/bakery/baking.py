"""Bread, cakes and icing."""
from ..kit import *


def sprinkles(x, y, w, h, count=20, seed=1, opacity=1, scale=1, colours=('#FF8FA3', '#FFD650', '#7FDCFA', '#8FE3B8', '#CFB6FC')):
    dice = random.Random(seed)
    art = ''
    places = []
    for i in range(count):
        for _ in range(30):
            a, b = x + dice.random() * w, y + dice.random() * h
            if all((a - p) ** 2 + (b - q) ** 2 > (17 * scale) ** 2 for p, q in places):
                break
        else:
            continue
        places.append((a, b))
        art += put(a, b, rect(-7 * scale, -2.6 * scale, 14 * scale, 5.2 * scale, 2.6 * scale, colours[i % len(colours)], opacity), dice.randrange(180))
    return art


def drip(x, y, w, count, h=26, seed=3, paint='cream', top=14):
    "Icing that runs down from an edge. It starts at x and is w wide."
    dice = random.Random(seed)
    step = w / count
    d = f'M{x:g} {y-top:g}H{x+w:g}V{y:g}'
    for i in range(count):
        a = x + w - i * step
        drop = h * (0.45 + 0.75 * dice.random())
        d += f'V{y+drop*.4:g}Q{a:g} {y+drop:g} {a-step/2:g} {y+drop:g}Q{a-step:g} {y+drop:g} {a-step:g} {y+drop*.4:g}'
    return edged(d + 'Z', paint, 5, edge=0.35)


def roll(x, y, r=15):
    return ball(x, y, r, 'bread', r * 0.8) + path(f'M{x-r*.5:g} {y-r*.1:g}Q{x:g} {y-r*.5:g} {x+r*.45:g} {y-r*.05:g}', 'none', '#FFF0C8', r * 0.2, 0.9)


def loaf(x, y, w=70, h=40, cuts=3):
    "x, y is the middle of its bottom."
    d = f'M{x-w/2:g} {y:g}Q{x-w/2-4:g} {y-h*.95:g} {x-w*.22:g} {y-h:g}H{x+w*.22:g}Q{x+w/2+4:g} {y-h*.95:g} {x+w/2:g} {y:g}Q{x:g} {y+5:g} {x-w/2:g} {y:g}Z'
    return edged(d, 'bread', 5) + ''.join(
        path(f'M{x+a-6:g} {y-h*.32:g}Q{x+a-2:g} {y-h*.66:g} {x+a+8:g} {y-h*.8:g}', 'none', '#FFF0C8', 5)
        for a in [(i - (cuts - 1) / 2) * w / (cuts + 0.6) for i in range(cuts)]
    )


def boule(x, y, r=34):
    return edged(
        f'M{x-r:g} {y:g}Q{x-r*1.08:g} {y-r*1.25:g} {x:g} {y-r*1.3:g}Q{x+r*1.08:g} {y-r*1.25:g} {x+r:g} {y:g}Q{x:g} {y+5:g} {x-r:g} {y:g}Z', 'bread', 5
    ) + path(f'M{x-r*.5:g} {y-r*.55:g}L{x+r*.5:g} {y-r*.95:g}M{x-r*.4:g} {y-r*.98:g}L{x+r*.42:g} {y-r*.5:g}', 'none', '#FFF0C8', 5)


def croissant(x, y, scale=1, turn=0):
    art = edged('M-40 16Q-46 -6 -24 -20Q0 -34 24 -20Q46 -6 40 16Q30 22 24 10Q0 -6 -24 10Q-30 22 -40 16Z', 'bread', 5)
    return put(
        x,
        y,
        art
        + ''.join(path(d, 'none', '#8A4718', 3, 0.45) for d in ('M-12 -24Q-16 -10 -10 -1', 'M12 -24Q16 -10 10 -1', 'M-30 -13Q-30 0 -22 9', 'M30 -13Q30 0 22 9'))
        + path('M6 -21Q24 -16 32 -4', 'none', '#fff', 4, 0.6),
        turn,
        scale,
    )


def cream_slice(x, y, paint='rose', w=46, h=42):
    "A cream slice. x, y is the middle of its bottom."
    colours = tones(paint)
    art = rect(x - w / 2, y - h, w, h, 6, '#FFFAEC') + rect(x - w / 2, y - 11, w, 11, 4, '#E9A95C') + rect(x - w / 2, y - h * 0.62, w, 8, 0, '#E9A95C')
    art += rect(x - w / 2, y - h, w, 11, 5, colours[1]) + rect(x - w / 2, y - h, w, 4, 2, '#fff', 0.5)
    return (
        f'<rect x="{x-w/2:g}" y="{y-h:g}" width="{w}" height="{h}" rx="6" fill="none" stroke="#9C5A2C" stroke-opacity=".45" stroke-width="5"/>'
        + art
        + ball(x, y - h - 4, 7.5, 'berry')
    )


def cake(x, y, paint='pink', w=92, h=48, plate='white'):
    art = edged(round_rect(x - w / 2, y - h - 10, w, h, 12), 'cream', 6)
    art += edged(
        (
            f'M{x-w/2:g} {y-h*.55-10:g}V{y-h:g}Q{x-w/2:g} {y-h-10:g} {x-w/2+12:g} {y-h-10:g}H{x+w/2-12:g}Q{x+w/2:g} {y-h-10:g} {x+w/2:g} {y-h:g}V{y-h*.45-10:g}q-10'
            f' 12 -{w/6:g} 0q-8 -10 -{w/6:g} 2q-8 12 -{w/6:g} 0q-8 -12 -{w/6:g} -2q-8 14 -{w/6:g} 0q-8 -10 -{w/6:g} 0Z'
        ),
        paint,
        5,
    )
    art += ''.join(ball(x + a, y - h - 15, 8, 'berry') for a in (-w * 0.3, 0, w * 0.3))
    return art + tile(x - w / 2 - 12, y - 11, w + 24, 9, plate, 4) + tile(x - 12, y - 4, 24, 4, plate, 2)


def cupcake(x, y, paint='pink'):
    return (
        path(f'M{x-17} {y-22}H{x+17}L{x+12} {y}H{x-12}Z', downwards(tones('copper')[:3]), '#9C5A2C', 2.5)
        + ball(x, y - 25, 20, paint, 12)
        + ball(x, y - 36, 13, paint, 9)
        + ball(x, y - 46, 6, 'berry')
    )


def wheat(x, y, colour='#F0BE84', scale=1, turn=0, opacity=1):
    art = (
        path('M0 34V-16', 'none', colour, 4)
        + ''.join(turned(side * 28, ellipse(side * 7, grain, 5, 10, colour), side * 7, grain) for grain in (-22, -8, 6) for side in (-1, 1))
        + ellipse(0, -34, 5, 10, colour)
    )
    return faded(put(x, y, art, turn, scale), opacity)
