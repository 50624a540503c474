"""The old things that the player removes."""
from ..kit import *

SHEET = ['#FFFFFB', '#F6EDE0', '#D9CBBB', '#8A7A78']
CARDBOARD = ['#F6DDB4', '#DDB27C', '#B98550', '#74502E']


def old_things(i):
    return (sheets, dust, last_corner)[i - 1]()


def box_of(w, h, tape=26):
    return box(-w / 2, -h, w, h, CARDBOARD, 6, 7, rect(-tape / 2, -h, tape, h * 0.42, 0, '#FFF3DC', 0.7) + rect(-w / 2, -h, w, 5, 0, '#fff', 0.35))


def sheets():
    "Sheets over the sofa, boxes, a rolled-up rug, and the pale place on the wall where a picture hung."
    art = rect(-150, -590, 300, 190, 4, '#EFE5D3', 0.75) + line(round_rect(-150, -590, 300, 190, 4), '#8F7A63', 3, 0.28)
    art += dot(0, -606, 6, '#6E5E55') + dot(2, -608, 2, '#fff', 0.8)
    rug = box(-29, -236, 58, 236, 'terra', 24, 9, ''.join(line(f'M-30 {y}q30 14 60 0', '#FFF3B4', 6, 0.7) for y in (-190, -40)))
    art += floor_shadow(0, 0, 640, 18, 0.4) + at(-322, 0, turned(12, rug))
    back = 'M-232 -60V-196Q-230 -226 -196 -222Q-100 -240 0 -228Q110 -242 196 -222Q232 -226 232 -192V-60Z'
    folds = ''.join(line(f'M{x} -214Q{x + a} -160 {x - a * 0.5:g} -96', SHEET[3], 11, 0.16) for x, a in ((-176, 12), (-92, -16), (4, 14), (96, -12), (180, 14)))
    art += body(back, SHEET, 11, folds)
    for x in (-1, 1):
        arm = f'M{x * 196} 0V-122Q{x * 198} -168 {x * 250} -166Q{x * 304} -164 {x * 300} -116Q{x * 300} -60 {x * 312} -6Q{x * 270} 8 {x * 196} 0Z'
        art += wall_shadow(arm, 0.22, -4, 5) + body(arm, SHEET, 11, ''.join(line(f'M{x * a} -120Q{x * (a + 10)} -60 {x * (a + 2)} 0', SHEET[3], 9, 0.18) for a in (226, 262)))
    seat = 'M-208 -112Q-100 -126 0 -114Q100 -126 208 -112V-8Q176 8 150 -4Q108 10 70 -4Q28 10 -14 -4Q-56 10 -98 -4Q-146 10 -208 -6Z'
    art += wall_shadow(seat, 0.2, 0, -8) + body(
        seat, SHEET, 11, line('M-196 -74Q0 -56 196 -74', SHEET[3], 8, 0.14) + ''.join(line(f'M{x} -70Q{x + 9} -34 {x - 3} 0', SHEET[3], 10, 0.18) for x in (-160, -98, -34, 30, 96, 158))
    )
    return art + at(376, 0, box_of(136, 104)) + at(362, -104, turned(-6, box_of(98, 72, 20)))


def dust():
    "Heaps of dust on the floor, cobwebs in the corners of ceiling and chimney."
    heap = 'M-104 0Q-108 -16 -80 -20Q-66 -40 -40 -36Q-20 -58 8 -46Q38 -52 48 -30Q84 -30 104 0Q60 7 0 6Q-60 7 -104 0Z'
    art = ''
    for x, y, size in ((-400, 126, 0.8), (-96, 214, 1.15), (470, 176, 0.95)):
        specks = ''.join(dot(a, b, r, '#CBBBA8') for a, b, r in ((-124, 2, 5), (118, -2, 6), (134, 4, 4), (-112, 10, 3.5)))
        crumbs = line('M-52 -20q14 -9 28 0M4 -32q14 -9 28 1M-8 -10q12 -7 26 0', '#8F7E70', 4, 0.26)
        art += at(x, y, floor_shadow(0, 0, 200, 9, 0.28) + specks + body(heap, ['#F4ECE2', '#DDD1C4', '#BDAD9E', '#8F7E70'], 7) + crumbs, size)
    return art + ''.join(cobweb(x, y, size, side) for side, x, y, size in ((1, -315, -560, 1.15), (-1, -505, -560, 0.8), (-1, -604, -444, 0.5), (-1, 770, -560, 1.3)))


def last_corner():
    "Newspapers and cracked pots."
    pot = body('M-52 -70H52L36 0H-36Z', 'terra', 7) + box(-58, -84, 116, 22, 'terra', 9, 5)
    pot += line('M14 -62l-10 24l16 12l-8 20', '#5E2430', 5, 0.7) + line('M-20 -84q-10 -30 -34 -36M-6 -84q4 -26 -4 -48', '#8F7E70', 7)
    papers = ''
    for j, tilt in enumerate((0, 2, -2, 2, -1, 1)):
        lines = ''.join(line(f'M{x} {-10 - 19 * j}h{w}', '#A89FAE', 4, 0.8) for x, w in ((-56, 34), (-12, 50)))
        papers += turned(tilt, box(-74, -20 - 19 * j, 148, 19, 'milk', 4, 4) + lines)
    string = line('M-4 -116V0', '#C4707A', 5, 0.9) + line('M-4 -116q-18 -14 -22 0t22 0q18 -14 22 0t-22 0', '#C4707A', 4.5)
    return floor_shadow(0, 0, 280, 13, 0.4) + at(-84, 0, pot) + at(56, 0, papers + string)
