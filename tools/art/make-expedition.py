"""Draws the island of the expedition, and the clouds that hide it, from a map of letters in content/scenes/Expedition.json:
s sand, b a path on sand, g grass, p a path on grass, h the hill, q a path on the hill."""
import json
import math
import os
import random
import re
import sys

from PIL import Image

HERE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(HERE))
MAP = 'content/scenes/Expedition.json'
READS = [MAP, 'tools/art/rooms/kit.py']
sys.path.insert(0, HERE)
from rooms import kit
from rooms.kit import at, define, dot, downwards, ellipse, gradient, path, soft

TILE, FINE, RIM = 72, 8, 3  # px per tile; grid points per tile for outlines; tiles of sea around the map


class Land:
    "The map. rows: from the top, one letter per tile."

    def __init__(self, rows):
        self.rows, self.width, self.height = rows, max(map(len, rows)), len(rows)
        self.size = [(n + 2 * RIM) * TILE for n in (self.width, self.height)]
        self.dice = random.Random(7)

    def letter(self, x, y):
        "y counts from the top."
        return self.rows[y][x] if 0 <= y < self.height and 0 <= x < len(self.rows[y]) else ' '

    def field(self, letters, smooth):
        "For each grid point, how much it belongs to tiles with these letters, from 0 to 1."
        w, h = (self.width + 2 * RIM) * FINE, (self.height + 2 * RIM) * FINE
        mask = Image.new('F', (w, h), 0)
        for y in range(self.height):
            for x in range(self.width):
                if self.letter(x, y) in letters:
                    mask.paste(1, [(x + RIM) * FINE, (y + RIM) * FINE, (x + RIM + 1) * FINE, (y + RIM + 1) * FINE])
        pixels, reach = list(mask.getdata()), max(1, round(smooth * FINE))
        for _ in range(3):  # three box blurs are nearly a Gaussian blur
            pixels = blur_rows(pixels, w, h, reach)
            pixels = transpose(blur_rows(transpose(pixels, w, h), h, w, reach), h, w)
        return pixels, w, h

    def outline(self, letters, smooth=0.45, level=0.5, wobble=0.0):
        "The outline of these tiles as a smooth path. A lower level makes it larger."
        pixels, w, h = self.field(letters, smooth)
        if wobble:
            a, b, c = (self.dice.random() * 6.28 for _ in range(3))
            wave = lambda x, y: math.sin(1.1 * x + a) * math.sin(1.3 * y + b) + 0.5 * math.sin(1.7 * (x + y) + c)
            pixels = [v + wobble * wave(i % w / FINE, i // w / FINE) if 0.02 < v < 0.98 else v for i, v in enumerate(pixels)]
        return ''.join(smooth_path(ring) for ring in contours(pixels, w, h, level))


def blur_rows(pixels, w, h, k):
    out = []
    for y in range(h):
        row = pixels[y * w:(y + 1) * w]
        total = sum(row[0] if i < 0 else row[min(i, w - 1)] for i in range(-k, k + 1))
        for x in range(w):
            out.append(total / (2 * k + 1))
            total += row[min(x + k + 1, w - 1)] - row[max(x - k, 0)]
    return out


def transpose(pixels, w, h):
    return [pixels[y * w + x] for x in range(w) for y in range(h)]


def contours(pixels, w, h, level):
    "Closed rings of points in px where the field crosses the level."
    after = {}

    def cross(x1, y1, x2, y2):
        a, b = pixels[y1 * w + x1], pixels[y2 * w + x2]
        t = (level - a) / (b - a)
        return x1 + (x2 - x1) * t, y1 + (y2 - y1) * t

    for y in range(h - 1):
        for x in range(w - 1):
            corners = ((x, y), (x + 1, y), (x + 1, y + 1), (x, y + 1))
            inside = [pixels[cy * w + cx] > level for cx, cy in corners]
            if all(inside) or not any(inside):
                continue
            enters, leaves = [], []
            for i in range(4):
                a, b = corners[i], corners[(i + 1) % 4]
                if inside[i] != inside[(i + 1) % 4]:
                    (leaves if inside[i] else enters).append((a, b) if a < b else (b, a))
            for start, end in zip(leaves, enters):
                after[start] = end
    rings = []
    while after:
        edge, ring = next(iter(after)), []
        while edge in after:
            ring.append(cross(*edge[0], *edge[1]))
            edge = after.pop(edge)
        if len(ring) > 12:
            rings.append([((x + 0.5) * TILE / FINE, (y + 0.5) * TILE / FINE) for x, y in ring])
    return rings


def smooth_path(ring):
    "A curve along the points of a ring."
    points = ring[::3]  # every third point is enough, because the curve is smooth between them
    middle = lambda a, b: ((a[0] + b[0]) / 2, (a[1] + b[1]) / 2)
    first = middle(points[-1], points[0])
    d = f'M{first[0]:.1f} {first[1]:.1f}'
    for a, b in zip(points, points[1:] + points[:1]):
        m = middle(a, b)
        d += f'Q{a[0]:.1f} {a[1]:.1f} {m[0]:.1f} {m[1]:.1f}'
    return d + 'Z'


def moved(d, x, y, fill, **more):
    return at(x, y, path(d, fill, **more))


def raised(d, height, side, edge):
    "Draws the side of a thick object below its outline `d`, `height` px high."
    return moved(d, 0, height, edge, stroke=edge, width=5) + ''.join(moved(d, 0, height * i / 6, side) for i in range(6, 0, -1))


def clipped(d, art):
    return f'<g clip-path="{define("clipPath", "", path(d))}">{art}</g>'


def draw(land):
    shore = land.outline(set('sbgphq'), 0.55, 0.5, 0.05)
    grass = land.outline(set('gphq'), 0.42, 0.56, 0.07)
    hill = land.outline(set('hq'), 0.42, 0.52, 0.05)
    way = land.outline(set('bpq'), 0.4, 0.43, 0.05)
    art = ''
    # water: shallow, then foam
    art += soft(path(shore, '#7FE3E6', '#7FE3E6', 150, 0.55), 26)
    art += soft(path(shore, '#B9F4E6', '#B9F4E6', 74, 0.7), 12)
    art += path(shore, '#FFFFFF', '#FFFFFF', 40, 0.55)
    art += at(0, 10, path(shore, '#FFFFFF', '#FFFFFF', 20))
    # sand
    art += raised(shore, 13, '#D99A5B', '#A86A38')
    art += path(shore, gradient(['#FFF6D6', '#FFE7AE', '#F8CE86'], 0.8, 0, 0.2, 1))
    art += clipped(shore, soft(path(shore, 'none', '#E9B068', 26, 0.5), 6))
    art += clipped(shore, soft(at(-8, 14, path(grass, '#C08A4A', opacity=0.55)), 7))
    # grass
    art += raised(grass, 15, '#4E9A35', '#2F6D2C')
    art += path(grass, gradient(['#C4EE6E', '#9ADB55', '#6FC247'], 0.8, 0, 0.2, 1))
    art += clipped(grass, soft(path(grass, 'none', '#E6FB9C', 9, 0.8), 2) + patches(land, 'g'))
    # the hill
    art += clipped(grass, soft(at(-22, 84, path(hill, '#27506F', opacity=0.34)), 12))
    art += cliff(hill, 62)
    art += path(hill, gradient(['#D6F67E', '#ABE45E', '#7FCC4C'], 0.8, 0, 0.2, 1))
    art += clipped(hill, soft(path(hill, 'none', '#F0FFB0', 10, 0.85), 2) + patches(land, 'h'))
    # the path
    art += trail(land, way)
    art += details(land)
    return art


def cliff(d, height):
    "A cliff with rows of round stones, like the towns' banks."
    steps, art = 18, at(0, height, path(d, '#4F457C', '#4F457C', 7))
    tones = ['#7568A6', '#8579B6', '#948AC6', '#A299D2', '#B1A9DE', '#C0B9E9']
    wall = ''.join(moved(d, 0, height * (steps - i) / steps, tones[i * len(tones) // steps]) for i in range(steps))
    stones = ''
    for row in range(3):
        y = height * (row + 0.5) / 3
        dashes = f'stroke-dasharray="{30 + 7 * row} {15 + 3 * row} {44 - 6 * row} 14" stroke-dashoffset="{row * 23}"'  # gaps between the stones
        stones += f'<path d="{d}" transform="translate(0 {y:g})" fill="none" stroke="#DAD4F8" stroke-width="11" stroke-linecap="round" opacity=".5" {dashes}/>'
        stones += f'<path d="{d}" transform="translate(0 {y + 4:g})" fill="none" stroke="#5D528F" stroke-width="3" stroke-linecap="round" opacity=".4" {dashes}/>'
    return art + wall + stones


def patches(land, letters):
    art = ''
    for y in range(land.height):
        for x in range(land.width):
            if land.letter(x, y) in letters and land.dice.random() < 0.35:
                cx, cy = (x + RIM + land.dice.random()) * TILE, (y + RIM + land.dice.random()) * TILE
                art += ellipse(cx, cy, 40 + 50 * land.dice.random(), 16 + 16 * land.dice.random(), '#D2F47E' if land.dice.random() < 0.6 else '#5DB33F', 0.22)
    return soft(art, 5)


def trail(land, way):
    art = at(0, 6, path(way, '#B57A41', '#B57A41', 5, 0.9))
    art += path(way, gradient(['#FFF0CE', '#FBDDAA', '#EFC283'], 0.8, 0, 0.2, 1), '#C98F52', 4)
    stones = ''
    for y in range(land.height * 3):
        for x in range(land.width * 2):
            if land.letter(x // 2, y // 3) in 'bpq' and land.dice.random() < 0.5:
                sx, sy = (x / 2 + RIM + 0.1 + (y % 2) * 0.2) * TILE, (y / 3 + RIM + 0.1) * TILE
                stones += kit.rect(sx, sy, 22 + 8 * land.dice.random(), 12, 6, '#FFF9E6' if land.dice.random() < 0.5 else '#E5B478', 0.8)
    return art + clipped(way, stones)


def tuft(x, y, s=1):
    d = 'M-9 0Q-12 -9 -15 -13Q-6 -10 -4 -3Q-3 -13 0 -18Q3 -13 4 -3Q6 -10 15 -13Q12 -9 9 0Z'
    return f'<g transform="translate({x:.0f} {y:.0f}) scale({s:g})">{path(d, "#4FA338")}</g>'


def flower(x, y, colour):
    petals = ''.join(dot(x + 5 * math.cos(i * 1.257), y + 5 * math.sin(i * 1.257), 4, colour) for i in range(5))
    return ellipse(x - 1, y + 5, 9, 5, '#2F7A33', 0.3) + petals + dot(x, y, 3.4, '#FFC93D')


def details(land):
    art = ''
    dice = land.dice
    for y in range(land.height):
        for x in range(land.width):
            letter, cx, cy = land.letter(x, y), (x + RIM + 0.2 + 0.6 * dice.random()) * TILE, (y + RIM + 0.25 + 0.6 * dice.random()) * TILE
            luck = dice.random()
            near = {land.letter(x + i, y + j) for i in (-1, 0, 1) for j in (-1, 0, 1)}
            under_cliff = letter == 'g' and near & set('hq')
            if letter in 'gh' and not near & set('s ') and not under_cliff and not (letter == 'h' and 'g' in near):
                if luck < 0.3:
                    art += tuft(cx, cy, 0.8 + 0.4 * dice.random())
                elif luck < 0.48:
                    colour = dice.choice(['#FFFFFF', '#FFD7E6', '#FF9DBB', '#FFF3B4'])
                    art += ''.join(flower(cx + dx, cy + dy, colour) for dx, dy in ((0, 0), (17, 6), (5, 14))[: 1 + int(3 * dice.random())])
            elif letter == 's' and not near & set(' gp') and luck < 0.5:
                art += ellipse(cx, cy + 3, 8, 4, '#C98F52', 0.4) + ellipse(cx, cy, 7, 5, '#FFFBEF')
    return art


# ---------------------------------------------------------------- clouds over unexplored parts
def puffs(number):
    "Circles around a block of 4 x 4 tiles, which make it a little larger."
    dice, half = random.Random(number), 2 * TILE
    ring = [(-0.95, -0.8, 56), (-0.35, -1, 66), (0.4, -0.98, 60), (0.95, -0.78, 54), (1.02, -0.1, 62), (0.96, 0.62, 58),
            (0.4, 0.86, 62), (-0.25, 0.9, 58), (-0.9, 0.72, 62), (-1.02, 0.02, 58)]
    return [(x * half + 14 * (dice.random() - 0.5), y * half + 14 * (dice.random() - 0.5), r + 12 * (dice.random() - 0.5)) for x, y, r in ring]


def cloud(number):
    "A cloud over one block. Side by side they form a closed cover."
    all_ = puffs(number)
    shape = lambda fill, grow=0: ''.join(dot(x, y, r + grow, fill) for x, y, r in all_) + kit.rect(-2 * TILE, -2 * TILE, 4 * TILE, 4 * TILE, 60, fill)
    art = soft(at(-10, 24, shape('#1B4A7C')), 12).replace('<g', '<g opacity=".28"', 1)
    art += at(0, 5, shape('#A9CDEC')) + shape('#CFE5F8') + at(1, -6, shape('#E9F4FE', -2)) + at(3, -13, shape('#FFFFFF', -5))
    for x, y, r in ((-62, -62, 46), (36, -74, 52), (88, -6, 46), (-10, -4, 56), (-92, 22, 44), (46, 58, 54), (-42, 66, 50)):
        art += soft(dot(x - 5, y + 11, r, '#B9D6F0', 0.75), 5) + dot(x, y, r, downwards(['#FFFFFF', '#FFFFFF', '#F6FBFF']))
    return art


def haze(number):
    return soft(''.join(dot(x * 0.9, y * 0.9, r * 0.9, '#F6FCFF') for x, y, r in puffs(number)) + kit.rect(-110, -110, 220, 220, 60, '#F6FCFF'), 20)


# ---------------------------------------------------------------- files
def make(folder, jobs):
    with open(os.path.join(ROOT, MAP), encoding='utf-8') as f:
        scene = json.loads(re.sub(r'^\s*//.*', '', f.read(), flags=re.M))
    land = Land(next(child['GridCtl']['ground'] for child in scene['children'] if 'GridCtl' in child))
    middle, cover = lambda w, h: (w / 2, h / 2), (6.5 * TILE, 6.5 * TILE)
    pictures = {
        'expedition-island': (land.size, (0, 0), lambda: draw(land)),
        'expedition-cloud': (cover, middle(*cover), lambda: cloud(1)),
        'expedition-haze': (cover, middle(*cover), lambda: haze(1)),
    }
    looks = {}
    for name, (size, origin, art) in pictures.items():
        write(f'{folder}/expedition-ground/{name}.svg', kit.svg(size, origin, art))
        looks[name] = {'canvas': [2 * v for v in size], 'unit': TILE, 'layers': [{'part': name}]}
    write(f'{folder}/recipes/expedition-ground.json', json.dumps({'pages': 'expedition', 'looks': looks}, indent=1))


def write(file, text):
    os.makedirs(os.path.dirname(file), exist_ok=True)
    with open(file, 'w', encoding='utf-8') as f:
        f.write(text)
