"""Walls and floors: patterns, repeated every 480 px."""
from ..kit import *
from .baking import wheat


def wallpaper(choice):
    art = rect(0, 0, 480, FLOOR, 0, downwards(('#DDD0BD', '#CBBBA6') if choice == 0 else ('#FFF8E8', '#FFEBD2')))
    if choice == 0:
        art += ''.join(rect(x, 0, 60, 470, 0, '#A58F78', 0.13) for x in (0, 120, 240, 360))
        art += edged('M70 -10H190L176 120Q160 168 138 132Q120 170 104 128Q88 140 84 96Z', 'linen', 5, edge=0.3) + path(
            'M104 128Q112 196 138 132', '#B9A78F', opacity=0.9
        )
        d = 'M268 330Q290 300 330 312Q352 290 392 306Q424 324 410 356Q424 392 388 400Q352 420 322 402Q276 408 272 376Q256 352 268 330Z'
        art += (
            path(d, 'none', '#EDE2D0', 12)
            + clip(d, bricks(250, 284, 190, 140, ('#C99A80', '#BD8C74', '#D3A78C'), 54, 26, 3, '#A88F7C'))
            + path(d, 'none', '#8A7462', 3, 0.5)
        )
        art += cracks(236, 170, 1.1) + cracks(20, 300, 0.9)
    if choice == 1:
        for r, y in enumerate(range(52, 470, 84)):
            art += ''.join(wheat(x + (r % 2) * 60, y, '#EDB987', 0.82, 0, 0.6) for x in (0, 120, 240, 360, 480))
    if choice == 2:
        for x in range(0, 480, 80):
            art += (
                rect(x, 0, 40, 470, 0, '#FFD9B8', 0.62)
                + rect(x + 46, 0, 4, 470, 0, '#fff', 0.9)
                + rect(x - 10, 0, 4, 470, 0, '#fff', 0.9)
                + ''.join(ellipse(x + 60, y, 5, 5, '#F9BE90', 0.8) for y in range(20, 470, 48))
            )
    if choice == 3:
        for r, y in enumerate(range(20, 470, 64)):
            for x in range(0, 481, 96):
                a = x + (r % 2) * 48
                art += (
                    path(f'M{a-48} {y}Q{a-48} {y+44} {a} {y+44}Q{a+48} {y+44} {a+48} {y}', 'none', '#FFFFFF', 9, 0.95)
                    + path(f'M{a-48} {y-8}Q{a-48} {y+36} {a} {y+36}Q{a+48} {y+36} {a+48} {y-8}', 'none', '#FFD2B4', 4, 0.9)
                    + ellipse(a, y + 14, 7, 7, '#FFC4A0', 0.75)
                )
    # the lower wall
    y = 474
    h = FLOOR - y
    if choice < 2:
        c = tones('dust' if choice == 0 else 'sage')
        art += rect(0, y, 480, h, 0, downwards((c[1], c[2])))
        for x in range(0, 480, 60):
            art += (
                rect(x + 3, y, 54, h, 7, downwards((c[0], c[1])), 0.62) + rect(x + 47, y + 8, 5, h - 36, 2, '#fff', 0.5) + rect(x - 1, y, 4, h, 0, c[3], 0.32)
            )
        if choice == 0:
            art += rect(183, y + 16, 54, 104, 4, '#5B4A48', 0.7) + rect(423, y + 50, 54, 70, 4, '#5B4A48', 0.55)
        art += (
            rect(0, y - 10, 480, 18, 0, downwards((c[0], c[2])))
            + rect(0, y + 8, 480, 7, 0, SHADOW, 0.15)
            + rect(0, FLOOR - 22, 480, 22, 0, downwards((c[0], c[2])))
        )
    if choice == 2:
        art += rect(0, y, 480, h, 0, '#BFDDF0')
        for r, b in enumerate(range(y + 4, FLOOR - 20, 32)):
            for x in range(-60, 480, 80):
                art += rect(x + (r % 2) * 40 + 2, b, 76, 28, 6, downwards(('#FFFFFF', '#EAF5FC'))) + rect(x + (r % 2) * 40 + 44, b + 5, 26, 4, 2, '#fff')
        art += (
            rect(0, y - 12, 480, 20, 0, downwards(('#A9E2FB', '#4DB1EA')))
            + rect(0, y - 9, 480, 4, 0, '#fff', 0.6)
            + rect(0, y + 8, 480, 6, 0, SHADOW, 0.14)
            + rect(0, FLOOR - 22, 480, 22, 0, downwards(('#A9E2FB', '#4DB1EA')))
        )
    if choice == 3:
        art += rect(0, y, 480, h, 0, downwards(('#FFC3D4', '#F79BB8')))
        for x in range(0, 480, 120):
            art += edged(round_rect(x + 14, y + 46, 92, 66, 18), 'pink', 5, edge=0.3)
        d = (
            f'M0 {y-16}H480V{y+14}'
            + ''.join(
                f'Q{a} {y+14+q} {a-20} {y+14+q}Q{a-40} {y+14+q} {a-40} {y+14}'
                for a, q in zip(range(480, 0, -40), (22, 10, 26, 14, 8, 24, 12, 20, 9, 25, 13, 16))
            )
            + 'Z'
        )
        art += (
            at(-3, 7, path(d, SHADOW, opacity=0.16))
            + path(d, downwards(('#FFFFFF', '#FFF0D6')))
            + rect(0, y - 13, 480, 4, 0, '#fff')
            + rect(0, FLOOR - 22, 480, 22, 0, downwards(('#FFFDF4', '#F6DDB0')))
        )
    return clip('M0 0H480V620H0Z', art)


def floor(choice):
    H = 1080 - FLOOR
    r = random.Random(4)
    art = ''
    if choice < 2:
        cols = ('#C2B3A3', '#B6A696', '#CBBDAD') if choice == 0 else ('#F8E3C6', '#F3D9B8', '#FBEAD2', '#F5DEC0')
        art = rect(0, 0, 480, H, 0, '#94867A' if choice == 0 else '#D9AE84')
        for i, y in enumerate(range(0, H, 66)):
            for j, x in enumerate(range(0, 480, 96)):
                if choice == 0 and (i, j) in ((1, 3), (3, 1), (4, 4), (5, 2)):
                    art += rect(x + 4, y + 4, 88, 58, 8, '#77695F') + ellipse(x + 44, y + 40, 30, 10, '#A5978A', 0.8)
                    continue
                art += rect(x + 3, y + 3, 90, 60, 10, r.choice(cols)) + rect(x + 10, y + 53, 76, 5, 2.5, '#7C341C', 0.1)
                art += rect(x + 46, y + 8, 38, 6, 3, '#fff', 0.5 if choice else 0.2)
                if choice == 0 and r.random() < 0.3:
                    art += cracks(x + 40, y + 6, 0.75, '#5E5148', 0.5)
        if choice == 0:
            art += ''.join(ellipse(x, y, a, a * 0.3, radial(('#FFFBF2', '#FFFBF2'), 0.5, 0.5, 0.5, True), 0.8) for x, y, a in ((130, 90, 120), (350, 230, 130)))
        else:  # small burnt tiles where four corners meet
            for y in range(0, H + 66, 66):
                art += ''.join(path(f'M{x - 19} {y}L{x} {y - 14}L{x + 19} {y}L{x} {y + 14}Z', '#DD8058', '#FBEAD2', 3) for x in range(0, 481, 96))
    if choice == 2:
        art = rect(0, 0, 480, H, 0, '#B9D6EA')
        for i, y in enumerate(range(0, H, 66)):
            for x in range(0, 480, 96):
                art += rect(x + 2, y + 2, 92, 62, 7, downwards(('#FFFFFF', '#EDF5FB'))) + rect(
                    x + 50, y + 9, 34, 5, 2.5, '#fff', 0.9
                )
        for i, y in enumerate(range(0, H + 66, 66)):
            for x in range(0, 481, 96):
                art += path(
                    f'M{x-20} {y}L{x} {y-14}L{x+20} {y}L{x} {y+14}Z', '#4AAFE8', '#fff', 3
                )
    if choice == 3:
        art = rect(0, 0, 480, H, 0, '#FFF1D8')
        for i, y in enumerate(range(-33, H + 66, 33)):
            for x in range(-60, 541, 120):
                a = x + (i % 2) * 60
                c = ('#FFCDD9', '#FFF6E6')[i % 2]
                art += path(f'M{a-57} {y}L{a} {y-31}L{a+57} {y}L{a} {y+31}Z', c, c, 3) + path(f'M{a+12} {y-20}L{a+34} {y-8}', 'none', '#fff', 5, 0.5)
    art += rect(0, 0, 480, 46, 0, downwards(('#27406F', '#27406F00')), 0.3)
    return clip(f'M0 0H480V{H}H0Z', art)
