"""The icons in the steps' circles: tools and materials for the work. Some are drawn here, the others are fluent-emoji icons."""
from .kit import *

SIZE = 132  # px; 0, 0 is the middle


def roller():
    "A paint roller for walls, with sky-blue paint."
    frame = 'M44 -26H54V0H0V20'
    return (
        line(frame, '#546B8C', 13) + line(frame, '#C9D8E8', 7)
        + edged_box(-11, 14, 22, 44, 'coral', 10, 5) + edged(round_rect(-52, -46, 96, 40, 14), 'sky', 6, rect(-60, -16, 120, 12, 0, '#2F78BB', 0.25))
        + gloss(18, -36, 16, 5, 0)
    )


def rug():
    "A rolled-up rug."
    cloth = ''.join(rect(x, -40, 9, 80, 0, colour) for x, colour in ((-36, '#FFE36B'), (-20, '#FFF6E4'), (4, '#FFE36B'), (20, '#FFF6E4')))
    roll = 'M4 -1Q7 -9 -1 -11Q-13 -11 -13 1Q-12 15 3 15Q19 14 19 -2Q17 -21 -3 -21'
    end = edged_oval(44, 0, 19, 27, 'rose', 4) + at(43, 2, line(roll, '#94305A', 4, 0.75), 0.85)
    return put(0, 2, ''.join(line(f'M-52 {y}h-10', '#F6CB62', 5) for y in (-18, -6, 6, 18)) + edged(round_rect(-56, -27, 104, 54, 16), 'berry', 6, cloth) + end, -24)


def pillow():
    dots = ''.join(clover(x, y, 4, '#FFFFFF', 0.9) for x, y in ((-22, -15), (16, -17), (-2, 4), (-24, 20), (22, 20)))
    return cushion(14, -12, 78, 64, 'sunny', turn=16) + cushion(-6, 12, 88, 72, 'rose', dots, -8)


def thread():
    "A reel of thread and a needle."
    rows = ''.join(line(f'M-40 {y}Q0 {y + 7} 40 {y - 4}', '#B5496F', 3, 0.55) for y in range(-22, 30, 9))
    needle = line('M52 -50L14 44', '#546B8C', 9) + line('M52 -50L14 44', '#E6EEF6', 5) + line('M50 -45L47 -38', '#546B8C', 2.5)
    reel = edged(round_rect(-33, -30, 58, 62, 8), 'pink', 6, rows) + edged_box(-41, -46, 74, 18, 'honey', 8, 4) + edged_box(-41, 30, 74, 18, 'honey', 8, 4)
    return reel + line('M24 20Q50 34 56 8Q60 -18 49 -42', '#F488AA', 4) + needle


def hanger():
    wood = 'M0 -18L56 22Q64 38 46 38H-46Q-64 38 -56 22ZM0 -1L-34 23H34Z'
    hook = 'M0 -18V-27Q16 -32 13 -45Q8 -58 -6 -53Q-13 -49 -12 -42'
    return line(hook, '#546B8C', 10) + line(hook, '#D5E2F0', 5) + path(wood, 'none', '#A2582A', 6, 0.6).replace('<path', '<path fill-rule="evenodd"') + path(wood, gradient(tones('honey')[:3])).replace(
        '<path', '<path fill-rule="evenodd"'
    ) + line('M-44 20L0 -11L30 10', '#FFF3CC', 4, 0.8)


def planks():
    def plank(y, x, paint):
        grain = line(f'M-40 {y + 3}Q-10 {y - 3} 18 {y + 4}', tones(paint)[3], 2.5, 0.35)
        return edged(round_rect(x - 56, y - 12, 112, 24, 6), paint, 5, grain) + ''.join(dot(x + a, y, 3, tones(paint)[3], 0.7) for a in (-46, 46))

    return put(0, 0, plank(28, 2, 'honey') + plank(2, -4, 'wood') + plank(-24, 3, 'bread'), -14)


def flour():
    "A sack of flour."
    d = 'M-34 -26Q-58 10 -48 44Q-40 54 0 54Q40 54 48 44Q58 10 34 -26Q20 -34 0 -34Q-20 -34 -34 -26Z'
    ear = line('M0 38V-2', '#C98532', 4) + ''.join(put(s * 7, y, ellipse(0, 0, 5, 9, '#F7A92E'), s * 34) for s in (-1, 1) for y in (26, 12, -2)) + ellipse(0, -13, 5, 9, '#F7A92E')
    neck = edged('M-30 -50Q-14 -58 0 -50Q14 -58 30 -50L22 -30H-22Z', 'linen', 5)
    return neck + edged(d, 'milk', 8) + edged_box(-30, -36, 60, 11, 'sky', 5, 3) + at(0, 2, ear)


def whisk():
    loops = ''.join(f'M0 16C{-x} 0 {-x} -54 0 -56C{x} -54 {x} 0 0 16' for x in (46, 28, 10))
    return put(2, 0, line(loops, '#546B8C', 8) + line(loops, '#E6EEF6', 4) + edged_box(-9, 12, 18, 48, 'coral', 9, 5) + rect(-11, 10, 22, 9, 4, '#9DB2CB'), 32)


def plug():
    cord = 'M0 30Q0 52 -22 50Q-46 46 -44 26'
    prongs = ''.join(edged_box(x - 5, -54, 10, 28, 'steel', 4, 3) for x in (-15, 15))
    return put(4, -2, line(cord, '#2A1B50', 12, 0.5) + line(cord, '#7FB4EE', 7) + prongs + edged('M-32 -28H32V0Q32 26 10 34H-10Q-32 26 -32 0Z', 'sky', 7) + gloss(14, -16, 9, 4, 0), 18)


# Our own drawings and ready-made icons, each with the dark colour of its edge. None: the drawing includes its edge.
DRAWN = dict(
    roller=(roller, '#13527F'), rug=(rug, '#7E163F'), bed=(pillow, None), thread=(thread, '#7A2F55'), hook=(hanger, '#874319'), plank=(planks, '#74431F'),
    wheat=(flour, '#937043'), spoon=(whisk, '#2F4A70'), plug=(plug, '#13527F'),
)
READY = dict(
    bread=('bread', '#8A4A17'), brick=('brick', '#7A2B22'), broom=('broom', '#7A4A1A'), box=('package', '#7A4A1A'), bulb=('light-bulb', '#9A6212'),
    cake=('birthday-cake', '#8A3A55'), cat=('cat-face', '#8A4A17'), chair=('chair', '#7A3B1A'), clock=('mantelpiece-clock', '#7A3B1A'), coffee=('hot-beverage', '#5E3A2A'),
    cup=('teapot', '#3A5A8A'), books=('books', '#5E2A55'), door=('door', '#6A3A1A'), flower=('bouquet', '#8A3A55'), glass=('wine-glass', '#5A3A6A'), hammer=('hammer', '#6A3A1A'),
    ice=('ice', '#2F78BB'), mirror=('mirror', '#8A5A1A'), note=('musical-note', '#4A3A7A'), pencil=('pencil', '#9A5A1A'), phone=('telephone', '#8A1F2F'),
    picture=('framed-picture', '#8A5A1A'), plant=('potted-plant', '#27592A'), shell=('spiral-shell', '#8A4A2A'), sofa=('couch-and-lamp', '#7A2F2A'), sponge=('sponge', '#8A6A12'),
    window=('window', '#3A5A8A'), wrench=('wrench', '#4A4A5A'),
)
GLOSSY = {'box', 'bread', 'bulb', 'cat', 'coffee', 'ice', 'phone', 'sponge'}  # smooth things, which get a highlight
LOOKS = {
    **{f'room-icon-{name}': {'layers': [Drawing((SIZE, SIZE), (SIZE / 2, SIZE / 2), lambda draw=draw: at(0, 0, draw(), 0.88))], **({'edge': edge, 'finish': 'icon'} if edge else {})} for name, (draw, edge) in DRAWN.items()},
    **{
        f'room-icon-{name}': {'canvas': [2 * SIZE] * 2, 'edge': edge, 'layers': [{'icon': icon, 'size': 224, **({'gloss': [[21, 8, 3.4, 1.8, -30, 0.5]]} if name in GLOSSY else {})}]}
        for name, (icon, edge) in READY.items()
    },
}
