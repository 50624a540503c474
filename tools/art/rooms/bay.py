"""The bay, drawn with the boats and houses of the town. It is the same behind every window and on the television."""
import os, re

from .kit import *

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', '..', 'content', 'art', 'town')


def town(name, x, y, height):
    "A drawing from the town. x, y is the middle of its bottom."
    with open(os.path.join(FOLDER, name + '.svg'), encoding='utf-8') as f:
        art = f.read()
    w, h = map(float, re.search(r'viewBox="0 0 ([\d.]+) ([\d.]+)"', art).groups())
    scale = height / h
    own = f'{name}-{x}-'  # makes ids unique if a drawing is used twice
    art = re.sub(r'(\bid="|url\(#|href="#)', lambda m: m[1] + own, re.search(r'<svg[^>]*>(.*)</svg>', art, re.S).group(1))
    return at(x - w * scale / 2, y - height, art, scale)


def cloud(x, y, r, shade='#BFE3F7', opacity=1):
    "A cloud that is round above and flat below."
    heaps = ((-1.45, 0.3, 0.6), (-0.62, -0.12, 0.82), (0.42, -0.3, 1), (1.35, 0.22, 0.68))
    puffs = ''.join(dot(x + a * r, y + b * r, r * size, '#fff') for a, b, size in heaps)
    return faded(clip(f'M{x - 3 * r:g} {y - 2 * r:g}H{x + 3 * r:g}V{y + r * .56:g}H{x - 3 * r:g}Z', puffs + ellipse(x - r * 0.1, y + r * 0.64, r * 1.8, r * 0.36, shade, 0.85)), opacity)


def by_day():
    "460 x 400 px; 0, 0 is the middle. A narrow window shows lighthouse and boat, a wide one the houses, too."
    art = rect(-230, -200, 460, 232, 0, downwards(['#58B4F0', '#A4DFFB', '#E9F9FF'])) + glow(150, -190, 230, 200, '#FFFBE0', 0.9)
    art += cloud(74, -104, 25) + cloud(-104, -132, 18) + cloud(-30, -38, 12, opacity=0.8) + cloud(196, -60, 16, opacity=0.9)
    art += path('M-230 30V2Q-160 -30 -96 6Q-30 -26 40 30Z', '#A9DFDB') + path('M20 30Q110 -62 230 -36V30Z', gradient(['#C5EE8C', '#7FCB68', '#4FAE66'], 0.8, 0, 0.2, 1))
    art += town('house-5-sky', 118, 8, 46) + town('house-2-butter', 154, 2, 42) + town('house-3-coral', 192, 2, 46) + town('tree', 84, 16, 28) + town('tree', 218, 4, 32)
    art += rect(-230, 28, 460, 172, 0, downwards(['#8FE3F2', '#3FB4E4', '#2788CF'])) + rect(-230, 27, 460, 3, 0, '#fff', 0.75)
    art += path('M-140 56Q-112 30 -78 32Q-44 32 -22 56Q-80 66 -140 56Z', gradient(['#C5EE8C', '#5DBB58'])) + ellipse(-82, 58, 64, 5, '#fff', 0.7)
    art += town('lighthouse', -82, 46, 118)
    waves = ((-206, 84, 40), (-120, 96, 44), (-18, 74, 30), (112, 70, 34), (-66, 132, 36), (-200, 150, 44), (106, 144, 40), (180, 100, 36), (-10, 168, 50), (150, 178, 40))
    art += ''.join(line(f'M{x} {y}h{w}', '#fff', 4, 0.5) for x, y, w in waves) + ellipse(54, 128, 50, 7, '#1B5FA0', 0.25)
    return art + town('boat-coral', 52, 130, 108)
