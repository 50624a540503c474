"""Walls and floors: patterns, repeated three times to fill the café."""
from ..kit import *


def walls(choice):
    art = rect(
        0, 0, 500, FLOOR, 0, downwards({0: ("#D6CBBB", "#C3B49F"), 1: ("#FFF0E8", "#FFDCD6"), 2: ("#FFFBF0", "#FFEFD6"), 3: ("#2B3A85", "#6B62B8")}[choice])
    )
    if choice == 1:
        for r, y in enumerate(range(34, 480, 62)):
            for x in range(0, 501, 100):
                art += dot(x + (r % 2) * 50, y, 13, '#fff', 0.9)
    if choice == 2:
        dice = random.Random(11)
        for x, y, r, c in ((110, 176, 34, 'coral'), (352, 262, 38, 'butter'), (236, 100, 20, 'sky')):
            splash = dot(x, y, r, PAINTS[c][1])
            for i in range(9):
                a, far = i * math.tau / 9 + dice.random() * 0.4, r * (1.05 + 0.42 * dice.random())
                splash += dot(x + far * math.cos(a), y + far * math.sin(a), r * (0.12 + 0.16 * dice.random()), PAINTS[c][1])
            art += faded(splash, 0.5)
    if choice == 3:
        dice = random.Random(4)
        for i in range(26):
            art += dot(dice.random() * 480 + 10, dice.random() * 440 + 20, 2.5 + 2 * dice.random(), '#fff', 0.55)
        for x, y, r in ((70, 190, 15), (210, 110, 10), (330, 230, 17), (440, 120, 12), (150, 340, 12), (420, 380, 14), (270, 420, 9)):
            art += glow(x, y, r * 2.6, r * 2.6, '#FFE08A', 0.5) + star(x, y, r, '#FFDC7A')
    c = {0: 'dust', 1: 'white', 2: 'milk', 3: 'plum'}[choice]
    colours = PAINTS[c]
    y = FLOOR - 130
    art += rect(0, y, 500, 130, 0, downwards([colours[0], colours[1], colours[2]]))
    if choice in (1, 2):
        art += ''.join(rect(x, y, 4, 130, 0, colours[3], 0.3) + rect(x + 4, y, 3, 130, 0, '#fff', 0.8) for x in range(0, 500, 50))
    else:
        art += ''.join(
            path(round_rect(x + 10, y + 26, 105, 74, 10), colours[3], opacity=0.32)
            + path(round_rect(x + 14, y + 31, 101, 69, 9), colours[1] if choice == 0 else colours[2])
            for x in range(0, 500, 125)
        )
    rail = PAINTS[{0: 'dust', 1: 'mint', 2: 'wood', 3: 'brass'}[choice]]
    top = PAINTS[{0: 'dust', 1: 'white', 2: 'white', 3: 'night'}[choice]]
    return (
        art
        + rect(0, 0, 500, 36, 0, downwards([top[0], top[1], top[2]]))
        + rect(0, 36, 500, 9, 0, downwards([rail[0], rail[1], rail[2]]))
        + shade_below(45, 500, 34, 0.22)
        + rect(0, y - 8, 500, 18, 0, downwards([rail[0], rail[1], rail[2]]))
        + shade_below(y + 10, 500, 20, 0.26)
        + rect(0, FLOOR - 20, 500, 20, 0, downwards([rail[0], rail[2]]))
    )


def floor(choice):
    height = 1080 - FLOOR
    art = ''
    if choice in (0, 1):
        boards = ['#C9BBA8', '#B9AA97', '#D4C7B4', '#BFAF9A'] if choice == 0 else ['#F9D8A4', '#F4CC92', '#FBDFB2', '#F2C78A']
        edge = '#7F6E5C' if choice == 0 else '#C98F4E'
        art = rect(0, 0, 500, height, 0, edge)
        for i, x in enumerate(range(0, 500, 100)):
            if choice == 0:
                a = [6, -7, 4, 8, -6][i]
                art += (
                    path(f'M{x+5+a} 0H{x+96-a}L{x+96+a} {height}H{x+5-a*2}Z', boards[i % 4])
                    + dot(x + 24, 60, 5, edge)
                    + dot(x + 78, 66, 5, edge)
                    + dot(x + 30, 330, 5, edge)
                )
            else:
                art += rect(x + 1.5, 0, 97, height, 3, boards[i % 4]) + rect(x + 90, 0, 5, height, 0, '#fff', 0.35)
        if choice == 0:
            art += ''.join(line(f'M{x} {y}h84', edge, 6) for x, y in ((8, 250), (208, 140), (308, 330)))
        else:
            art += ''.join(line(f'M{x+2} {y}h96', '#C98F4E', 3.5, 0.7) for x, y in ((0, 300), (100, 130), (200, 390), (300, 210), (400, 60)))
    if choice == 2:
        wood, paint = ['#F8D5A4', '#F3CB95', '#FBDEB4', '#F0C48B'], ['#FBC9B4', '#FBE3A0', '#C4E3EA']
        art = rect(0, 0, 500, height, 0, '#CB9557')
        for row in range(5):
            for column in range(5):
                x, y = column * 100, row * 100
                for j in range(4):
                    colour = paint[(row + column) % 3] if (row * 2 + column) % 5 == 1 and j == row % 4 else wood[(row * 3 + column + j) % 4]
                    art += rect(
                        x + 2 + (j * 24.5 if (row + column) % 2 else 0),
                        y + 2 + (0 if (row + column) % 2 else j * 24.5),
                        22.5 if (row + column) % 2 else 96,
                        96 if (row + column) % 2 else 22.5,
                        5,
                        colour,
                    )
    if choice == 3:
        art = rect(0, 0, 500, height, 0, '#6A3F4C')
        for column in range(4):
            side = 1 if column % 2 else -1
            x = column * 125
            for j, y in enumerate(range(-90, height + 90, 46)):
                a, b = (y, y + 62) if side > 0 else (y + 62, y)
                art += path(f'M{x+3} {a+2}L{x+122} {b+2}V{b+43}L{x+3} {a+43}Z', ["#98616A", "#8C5763", "#A26C70"][(j + column * 2) % 3])
            art += rect(x - 2.5, 0, 5, height, 0, '#E3AE52', 0.75)
    return art + shade_below(0, 500, 64, 0.34)
