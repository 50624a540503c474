"""Walls and floors: patterns, repeated every 480 px."""
from ..kit import *
from .baking import wheat


def wallpaper(choice):
    art = rect(0, 0, 480, FLOOR, 0, downwards(('#DDD0BD', '#CBBBA6') if choice == 0 else ('#FFF8E8', '#FFEBD2')))
    if choice == 0:
        art += ''.join(rect(x, 0, 60, 470, 0, '#A58F78', 0.13) for x in (0, 120, 240, 360))
    if choice == 1:
        for row, y in enumerate(range(52, 470, 84)):
            art += ''.join(wheat(x + (row % 2) * 60, y, '#EDB987', 0.82, 0, 0.6) for x in (0, 120, 240, 360, 480))
    if choice == 2:
        for x in range(0, 480, 80):
            art += (
                rect(x, 0, 40, 470, 0, '#FFD9B8', 0.62)
                + rect(x + 46, 0, 4, 470, 0, '#fff', 0.9)
                + rect(x - 10, 0, 4, 470, 0, '#fff', 0.9)
                + ''.join(ellipse(x + 60, y, 5, 5, '#F9BE90', 0.8) for y in range(20, 470, 48))
            )
    if choice == 3:
        for row, y in enumerate(range(20, 470, 64)):
            for x in range(0, 481, 96):
                a = x + (row % 2) * 48
                art += (
                    path(f'M{a-48} {y}Q{a-48} {y+44} {a} {y+44}Q{a+48} {y+44} {a+48} {y}', 'none', '#FFFFFF', 9, 0.95)
                    + path(f'M{a-48} {y-8}Q{a-48} {y+36} {a} {y+36}Q{a+48} {y+36} {a+48} {y-8}', 'none', '#FFD2B4', 4, 0.9)
                    + ellipse(a, y + 14, 7, 7, '#FFC4A0', 0.75)
                )
    # the lower wall
    y = 474
    h = FLOOR - y
    if choice < 2:
        colours = tones('dust' if choice == 0 else 'sage')
        art += rect(0, y, 480, h, 0, downwards((colours[1], colours[2])))
        for x in range(0, 480, 60):
            art += (
                rect(x + 3, y, 54, h, 7, downwards((colours[0], colours[1])), 0.62)
                + rect(x + 47, y + 8, 5, h - 36, 2, '#fff', 0.5)
                + rect(x - 1, y, 4, h, 0, colours[3], 0.32)
            )
        if choice == 0:
            art += rect(423, y + 70, 54, 50, 4, '#5B4A48', 0.35)
        art += (
            rect(0, y - 10, 480, 18, 0, downwards((colours[0], colours[2])))
            + shade_below(y + 8, 480, 20, 0.26)
            + rect(0, FLOOR - 22, 480, 22, 0, downwards((colours[0], colours[2])))
        )
    if choice == 2:
        art += rect(0, y, 480, h, 0, '#BFDDF0')
        for row, b in enumerate(range(y + 4, FLOOR - 20, 32)):
            for x in range(-60, 480, 80):
                art += rect(x + (row % 2) * 40 + 2, b, 76, 28, 6, downwards(('#FFFFFF', '#EAF5FC'))) + rect(x + (row % 2) * 40 + 44, b + 5, 26, 4, 2, '#fff')
        art += (
            rect(0, y - 12, 480, 20, 0, downwards(('#A9E2FB', '#4DB1EA')))
            + rect(0, y - 9, 480, 4, 0, '#fff', 0.6)
            + shade_below(y + 8, 480, 20, 0.2)
            + rect(0, FLOOR - 22, 480, 22, 0, downwards(('#A9E2FB', '#4DB1EA')))
        )
    if choice == 3:
        art += rect(0, y, 480, h, 0, downwards(('#C9F5E0', '#93DDC0')))
        for x in range(0, 480, 120):
            art += edged(round_rect(x + 14, y + 46, 92, 66, 18), ['#E3FBF0', '#C4F2DE', '#9BE0C5', '#3F9A80'], 5, edge=0.25)
        d = (
            f'M0 {y-16}H480V{y+14}'
            + ''.join(
                f'Q{a} {y+14+drop} {a-20} {y+14+drop}Q{a-40} {y+14+drop} {a-40} {y+14}'
                for a, drop in zip(range(480, 0, -40), (22, 10, 26, 14, 8, 24, 12, 20, 9, 25, 13, 16))
            )
            + 'Z'
        )
        art += (
            at(-3, 7, path(d, SHADOW, opacity=0.16))
            + path(d, downwards(('#FFFFFF', '#FFF0D6')))
            + rect(0, y - 13, 480, 4, 0, '#fff')
            + rect(0, FLOOR - 22, 480, 22, 0, downwards(('#FFFDF4', '#F6DDB0')))
        )
    top, rail = tones(('dust', 'plaster', 'white', 'cream')[choice]), tones(('dust', 'sage', 'sky', 'pink')[choice])
    art += rect(0, 0, 480, 34, 0, downwards(top[:3])) + rect(0, 34, 480, 9, 0, downwards(rail[:3])) + shade_below(43, 480, 32, 0.2)
    return clip('M0 0H480V620H0Z', art)


def floor(choice):
    height = 1080 - FLOOR
    dice = random.Random(4)
    art = ''
    if choice < 2:
        colours = ('#CDBDA9', '#C3B29D', '#D5C7B4') if choice == 0 else ('#F8E3C6', '#F3D9B8', '#FBEAD2', '#F5DEC0')
        art = rect(0, 0, 480, height, 0, '#94867A' if choice == 0 else '#E2BF98')
        for i, y in enumerate(range(0, height, 66)):
            for j, x in enumerate(range(0, 480, 96)):
                if choice == 0 and (i, j) in ((2, 3),):
                    art += rect(x + 4, y + 4, 88, 58, 8, '#77695F') + ellipse(x + 44, y + 40, 30, 10, '#A5978A', 0.8)
                    continue
                art += rect(x + 3, y + 3, 90, 60, 10, dice.choice(colours)) + rect(x + 10, y + 53, 76, 5, 2.5, '#7C341C', 0.1)
                art += rect(x + 46, y + 8, 38, 6, 3, '#fff', 0.5 if choice else 0.2)
                if choice == 0 and dice.random() < 0.1:
                    art += cracks(x + 40, y + 6, 0.75, '#5E5148', 0.5)
        if choice:  # small terracotta tiles where the corners of four tiles meet
            for y in range(0, height + 66, 66):
                art += ''.join(path(f'M{x - 19} {y}L{x} {y - 14}L{x + 19} {y}L{x} {y + 14}Z', '#DD8058', '#FBEAD2', 3) for x in range(0, 481, 96))
    if choice == 2:
        art = rect(0, 0, 480, height, 0, '#B9D6EA')
        for i, y in enumerate(range(0, height, 66)):
            for x in range(0, 480, 96):
                art += rect(x + 2, y + 2, 92, 62, 7, downwards(('#FFFFFF', '#EDF5FB'))) + rect(
                    x + 50, y + 9, 34, 5, 2.5, '#fff', 0.9
                )
        for i, y in enumerate(range(0, height + 66, 66)):
            for x in range(0, 481, 96):
                art += path(
                    f'M{x-20} {y}L{x} {y-14}L{x+20} {y}L{x} {y+14}Z', '#4AAFE8', '#fff', 3
                )
    if choice == 3:
        art = rect(0, 0, 480, height, 0, '#FFF1D8')
        for i, y in enumerate(range(-33, height + 66, 33)):
            for x in range(-60, 541, 120):
                a = x + (i % 2) * 60
                colour = ('#FFDCE3', '#FFF8EA')[i % 2]
                art += path(f'M{a-57} {y}L{a} {y-31}L{a+57} {y}L{a} {y+31}Z', colour, colour, 3) + path(f'M{a+12} {y-20}L{a+34} {y-8}', 'none', '#fff', 5, 0.5)
    art += shade_below(0, 480, 64, 0.34)
    return clip(f'M0 0H480V{height}H0Z', art)
