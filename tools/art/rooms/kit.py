"""Functions to draw rooms with: paints, light, bodies, cloth. Each returns a piece of SVG.

A drawing is built piece by piece: art += box(…). 0, 0 is the middle of a thing's bottom, or the middle of a hanging thing.
The sun is at the upper right: a body has a pale rim there, is darker at the lower left, and has a blue shadow.
"""
import hashlib
import math
import random
from typing import Callable, NamedTuple

SHADOW = '#27406F'
FLOOR = 620  # px from the top of the room's picture

# Each paint has a light, a middle and a dark tone, and one for edges; all in its own hue, never black.
PAINTS = dict(
    white=['#FFFFFF', '#FFFBF2', '#EADDD3', '#B7A3AC'],
    milk=['#FFFFFB', '#FFF6E4', '#F3DCBE', '#C59C78'],
    cream=['#FFFFF8', '#FFF3D8', '#F6DDB0', '#BE935B'],
    linen=['#FFFBEE', '#F3E3C4', '#D9BE92', '#937043'],
    butter=['#FFF3B4', '#FFDF78', '#F7BE4A', '#C98532'],
    sunny=['#FFF7C0', '#FFE36B', '#FFBE3B', '#C97A20'],
    gold=['#FFF6B8', '#FFD650', '#F7A92E', '#AE6118'],
    brass=['#FFF6C8', '#F8D06A', '#D79C38', '#85541A'],
    honey=['#FFE9B0', '#FCC76E', '#ED9C47', '#A2582A'],
    bread=['#FFE3A6', '#F4B45C', '#D07F33', '#8A4718'],
    copper=['#FFD9B0', '#F29A5E', '#CB6537', '#7C341C'],
    brick=['#FFC39C', '#EE8F66', '#CC6145', '#84342A'],
    terra=['#FFB584', '#F9845A', '#DC5B43', '#983338'],
    coral=['#FFB9A8', '#FF9085', '#EE6C6C', '#B8465A'],
    pink=['#FFE5ED', '#FFB8CE', '#F488AA', '#B5496F'],
    rose=['#FFC6D2', '#F98AA8', '#DE5B84', '#94305A'],
    berry=['#FFA9BA', '#EE5E7E', '#C93A62', '#821E46'],
    plum=['#E3BDF5', '#AE72D2', '#7B46A6', '#45206B'],
    lilac=['#EFE2FF', '#CFB6FC', '#A788EA', '#7355BE'],
    night=['#7C8FDC', '#4C5FB6', '#33428F', '#1C2760'],
    navy=['#8FBFF8', '#5488DB', '#3A66BB', '#254486'],
    sky=['#CDF2FF', '#8FD9FB', '#58B5EB', '#2F78BB'],
    glass=['#FFFFFF', '#DDF5FF', '#A9DDF2', '#6BA8C8'],
    teal=['#A5EEDD', '#4FC7B0', '#2A9C8B', '#17695F'],
    mint=['#CFFBE3', '#93E8C5', '#5BCBA4', '#2F8F78'],
    meadow=['#E4F3AE', '#AFD76E', '#74B34F', '#3F7A3C'],
    sage=['#EFF4DC', '#C6D4A8', '#97AD7C', '#566C40'],
    plaster=['#FFFDF6', '#FBEFDC', '#E9D0B0', '#A87E58'],
    pear=['#F1F7C6', '#CFE288', '#9CC260', '#62893C'],
    leaf=['#D8F99A', '#93DD50', '#55B03F', '#27793A'],
    oak=['#F2BE84', '#CF8C50', '#9A5C30', '#562D12'],
    wood=['#FBD3A0', '#E0A365', '#B8753C', '#74431F'],
    choco=['#B9805A', '#8A5236', '#633522', '#3B1D12'],
    choc=['#D49A6C', '#A3623E', '#774329', '#48231A'],
    steel=['#FFFFFF', '#D5E2F0', '#9DB2CB', '#546B8C'],
    stone=['#EDE6E4', '#CFC6CB', '#A89FAE', '#6C6580'],
    slate=['#5C6A86', '#3F4C68', '#2C3750', '#1B2336'],
    iron=['#8D93A8', '#565C74', '#3A3F56', '#22263A'],
    oat=['#F3E2BF', '#D9B989', '#B08A5A', '#6E4F2C'],
    dust=['#E6DCCF', '#CBBBA8', '#A99684', '#76655A'],
    soot=['#9C93A0', '#736A7C', '#4E4659', '#2C2638'],
)


def tones(paint):
    "The four colours of a paint. The caller may also pass a list of four colours."
    return PAINTS[paint] if isinstance(paint, str) else paint


# ---------------------------------------------------------------- a drawing and its definitions
_shared = {}  # gradients, filters and clips of the current drawing


def define(tag, attributes, content):
    name = tag[0] + hashlib.md5((attributes + content).encode()).hexdigest()[:8]
    _shared[name] = f'<{tag} id="{name}" {attributes}>{content}</{tag}>'
    return f'url(#{name})'


def svg(size, origin, draw, view=None):
    "A complete SVG file with the art that draw() returns; origin is the place of 0, 0."
    _shared.clear()
    art = draw()
    width, height = size
    box = ' '.join(f'{v:g}' for v in view or (0, 0, width, height))
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{box}" width="{width}" height="{height}"><defs>{"".join(_shared.values())}</defs>'
        f'<g transform="translate({origin[0]:g} {origin[1]:g})">{art}</g></svg>'
    )


class Drawing(NamedTuple):
    """The drawing of a step or of another thing. All its looks have the same canvas and place."""

    size: tuple  # width and height, in px of the room's picture
    origin: tuple  # where the drawing's point 0, 0 is on the canvas
    # Returns the SVG. For a step of decorating the room, its argument is the player's choice: 1 to 3, or 0 for the old state.
    draw: Callable
    looks: tuple = (1, 2, 3)
    piece: tuple = None  # x, y, side: the part that the chooser shows, if the whole is too wide or too thin for an icon


def thing(width, height, foot, draw, looks=(1, 2, 3), piece=None):
    "A drawing in the middle of its canvas. foot: px from the upper edge to its 0, 0."
    return Drawing((width, height), (width / 2, foot), draw, looks, piece)


def pattern(width, height, draw, looks=(0, 1, 2, 3), piece=None):
    "A drawing that is repeated side by side, for walls and floors. The chooser shows its lowest part."
    side = min(width, height)
    return Drawing((width, height), (0, 0), draw, looks, piece or (0, height - side, side))


# ---------------------------------------------------------------- colour and light
def _stops(colours, fades=False):
    last = len(colours) - 1
    opacity = lambda i: f' stop-opacity="{1 - i / last:g}"' if fades else ''
    return ''.join(f'<stop offset="{i / last:g}" stop-color="{c}"{opacity(i)}/>' for i, c in enumerate(colours))


def gradient(colours, x1=0.85, y1=0, x2=0.15, y2=1):
    "A gradient from the light to the shade."
    return define('linearGradient', f'x1="{x1}" y1="{y1}" x2="{x2}" y2="{y2}"', _stops(colours))


def downwards(colours):
    return gradient(colours, 0, 0, 0, 1)


def sideways(colours):
    return gradient(colours, 0, 0, 1, 0)


def radial(colours, cx=0.62, cy=0.28, r=0.8, fades=False):
    return define('radialGradient', f'cx="{cx}" cy="{cy}" r="{r}"', _stops(colours, fades))


def blur(amount, room=60):
    "room: how far the blur may reach beyond the shape, in per cent of its size; less is faster."
    return define('filter', f'x="-{room}%" y="-{room}%" width="{100 + 2 * room}%" height="{100 + 2 * room}%"', f'<feGaussianBlur stdDeviation="{amount:g}"/>')


def faded(art, opacity):
    return f'<g opacity="{opacity}">{art}</g>'


def soft(art, amount):
    return f'<g filter="{blur(amount)}">{art}</g>'


def promise(art):
    "The silhouette of a thing that isn't there yet, without shadow and glow. The rim is visible on white walls, the cream on dark floors."
    table = ''.join(f'<feFunc{channel} type="table" tableValues="{values}"/>' for channel, values in (('R', '.95 1'), ('G', '.87 .98'), ('B', '.72 .93')))
    effects = (
        '<feComponentTransfer in="SourceAlpha" result="solid"><feFuncA type="linear" slope="6" intercept="-4"/></feComponentTransfer>'
        f'<feColorMatrix in="SourceGraphic" values=".3 .59 .11 0 0 .3 .59 .11 0 0 .3 .59 .11 0 0 0 0 0 1 0"/><feComponentTransfer>{table}</feComponentTransfer>'
        '<feComposite in2="solid" operator="in" result="cream"/><feMorphology in="solid" operator="dilate" radius="4"/><feComposite in2="solid" operator="out" result="rim"/>'
        '<feFlood flood-color="#9A6A38"/><feComposite in2="rim" operator="in"/><feMerge><feMergeNode/><feMergeNode in="cream"/></feMerge>'
    )
    everywhere = 'x="-2400" y="-1080" width="4800" height="2160" filterUnits="userSpaceOnUse" color-interpolation-filters="sRGB"'
    return f'<g filter="{define("filter", everywhere, effects)}">{art}</g>'


def glow(x, y, rx, ry, colour='#FFE9A0', opacity=0.7):
    stops = ((0, opacity), (0.45, opacity * 0.45), (1, 0))
    fill = define('radialGradient', 'r=".5"', ''.join(f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{o:g}"/>' for at, o in stops))
    return ellipse(x, y, rx, ry, fill)


# ---------------------------------------------------------------- outlines, as path data
def round_rect(x, y, w, h, r=10):
    r = min(r, w / 2, h / 2)
    return (
        f'M{x + r:g} {y:g}H{x + w - r:g}Q{x + w:g} {y:g} {x + w:g} {y + r:g}V{y + h - r:g}Q{x + w:g} {y + h:g} {x + w - r:g} {y + h:g}'
        f'H{x + r:g}Q{x:g} {y + h:g} {x:g} {y + h - r:g}V{y + r:g}Q{x:g} {y:g} {x + r:g} {y:g}Z'
    )


def hole(x, y, w, h, r=10):
    "A round_rect in the opposite direction: after another outline in the same path, it cuts a hole into that."
    return (
        f'M{x + r:g} {y:g}Q{x:g} {y:g} {x:g} {y + r:g}V{y + h - r:g}Q{x:g} {y + h:g} {x + r:g} {y + h:g}H{x + w - r:g}'
        f'Q{x + w:g} {y + h:g} {x + w:g} {y + h - r:g}V{y + r:g}Q{x + w:g} {y:g} {x + w - r:g} {y:g}Z'
    )


def ellipse_path(x, y, rx, ry):
    return f'M{x - rx:g} {y:g}a{rx:g} {ry:g} 0 1 0 {2 * rx:g} 0a{rx:g} {ry:g} 0 1 0 {-2 * rx:g} 0Z'


# ---------------------------------------------------------------- flat shapes
def _faded(opacity):
    return '' if opacity == 1 else f' opacity="{opacity:g}"'


def path(d, fill='none', stroke=None, width=0, opacity=1):
    line_ = f' stroke="{stroke}" stroke-width="{width:g}" stroke-linecap="round" stroke-linejoin="round"' if stroke else ''
    return f'<path d="{d}" fill="{fill}"{line_}{_faded(opacity)}/>'


def line(d, colour, width=4, opacity=1):
    return path(d, 'none', colour, width, opacity)


def rect(x, y, w, h, r, fill, opacity=1):
    return f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" fill="{fill}"{_faded(opacity)}/>'


def ellipse(x, y, rx, ry, fill, opacity=1):
    return f'<ellipse cx="{x:g}" cy="{y:g}" rx="{rx:g}" ry="{ry:g}" fill="{fill}"{_faded(opacity)}/>'


def ring(x, y, rx, ry, colour, width, opacity=1):
    return line(ellipse_path(x, y, rx, ry), colour, width, opacity)


def dot(x, y, r, fill, opacity=1):
    return ellipse(x, y, r, r, fill, opacity)


# ---------------------------------------------------------------- placing
def at(x, y, art, scale=1):
    return f'<g transform="translate({x:g} {y:g})' + (f' scale({scale:g})' if scale != 1 else '') + f'">{art}</g>'


def put(x, y, art, turn=0, scale=1, flip=1):
    "Like at(), but can also turn and mirror."
    return f'<g transform="translate({x:g} {y:g}) rotate({turn:g}) scale({scale * flip:g} {scale:g})">{art}</g>'


def turned(angle, art, x=0, y=0):
    "Turns the art around x, y."
    return f'<g transform="rotate({angle:g} {x:g} {y:g})">{art}</g>'


def clip(d, art):
    return f'<g clip-path="{define("clipPath", "", f"<path d={chr(34)}{d}{chr(34)}/>")}">{art}</g>'


# ---------------------------------------------------------------- shadows
def floor_shadow(x, y, w, h=13, opacity=0.34):
    "A wide soft shadow to the left, and a dark one where the thing touches the floor."
    wide = f'<ellipse cx="{x - 10:g}" cy="{y - 1:g}" rx="{w / 2:g}" ry="{h:g}" fill="{SHADOW}" opacity="{opacity * .8:g}" filter="{blur(4.5)}"/>'
    return wide + f'<ellipse cx="{x - 3:g}" cy="{y - 1:g}" rx="{w * .46:g}" ry="{h * .5:g}" fill="{SHADOW}" opacity="{opacity:g}" filter="{blur(2.5)}"/>'


def wall_shadow(d, opacity=0.28, dx=-7, dy=10):
    return f'<path d="{d}" fill="{SHADOW}" opacity="{opacity}" transform="translate({dx} {dy})" filter="{blur(6)}"/>'


def shade_below(y, width, height=30, opacity=0.24, x=0):
    "The shadow below a ledge or a skirting board."
    stops = f'<stop offset="0" stop-color="{SHADOW}" stop-opacity="{opacity}"/><stop offset="1" stop-color="{SHADOW}" stop-opacity="0"/>'
    return rect(x, y, width, height, 0, define('linearGradient', 'x1="0" y1="0" x2="0" y2="1"', stops))


# ---------------------------------------------------------------- bodies
def body(d, paint, rim=7, inside='', light=0.8, shade=0.42, fill=None):
    "A solid thing with this outline. inside: art that is painted on it."
    colours = tones(paint)
    soft = lambda amount: blur(amount, 12 if rim >= 7 else 60)
    pale = f' filter="{soft(rim * .2)}"' if rim > 4 else ''
    return path(d, fill or gradient(colours[:3])) + clip(
        d,
        inside
        + f'<path d="{d}" fill="none" stroke="{colours[3]}" stroke-opacity="{shade}" stroke-width="{rim * 1.7:g}" '
        f'transform="translate({rim * .5:g} {-rim * .5:g})" filter="{soft(rim * .5)}"/>'
        f'<path d="{d}" fill="none" stroke="#fff" stroke-opacity="{light}" stroke-width="{rim * .5:g}" '
        f'transform="translate({-rim * .5:g} {rim * .5:g})"{pale}/>',
    )


def box(x, y, w, h, paint, r=8, rim=6, inside=''):
    return body(round_rect(x, y, w, h, r), paint, rim, inside)


def oval(x, y, rx, ry, paint, rim=5, inside=''):
    return body(ellipse_path(x, y, rx, ry), paint, rim, inside)


def disc(x, y, r, paint, rim=5, inside=''):
    return oval(x, y, r, r, paint, rim, inside)


def round_body(d, paint, rim=5, inside=''):
    "A body that curves away to the left and right, like a jug."
    light, middle, dark = tones(paint)[:3]
    return body(d, paint, rim, inside, fill=sideways([dark, middle, light, middle]))


def cylinder(x, y, w, h, paint, r=8, rim=5, inside=''):
    return round_body(round_rect(x, y, w, h, r), paint, rim, inside)


def edged(d, paint, rim=7, inside='', edge=0.55, width=3, fill=None):
    "A body with a thin edge in its own hue."
    return path(d, 'none', tones(paint)[3], width * 2, edge) + body(d, paint, rim, inside, fill=fill)


def edged_box(x, y, w, h, paint, r=8, rim=6, inside=''):
    return edged(round_rect(x, y, w, h, r), paint, rim, inside)


def edged_oval(x, y, rx, ry, paint, rim=5, inside=''):
    return edged(ellipse_path(x, y, rx, ry), paint, rim, inside)


# ---- small things, without blurred light
def tile(x, y, w, h, paint, r=4, edge=0.5):
    colours = tones(paint)
    return (
        f'<rect x="{x:g}" y="{y:g}" width="{w:g}" height="{h:g}" rx="{r:g}" fill="{gradient(colours[:3])}" stroke="{colours[3]}" stroke-opacity="{edge}"'
        ' stroke-width="2.5"/>'
    )


def ball(x, y, r, paint, ry=None, edge=0.5):
    colours, ry = tones(paint), ry or r
    return (
        f'<ellipse cx="{x:g}" cy="{y:g}" rx="{r:g}" ry="{ry:g}" fill="{radial(colours[:3])}" stroke="{colours[3]}" stroke-opacity="{edge}" stroke-width="2.5"/>'
        + ellipse(x + r * 0.34, y - ry * 0.42, r * 0.26, ry * 0.16, '#fff', 0.75)
    )


def bead(x, y, r, paint='berry'):
    return dot(x, y, r, gradient(tones(paint)[:3])) + dot(x + r * 0.3, y - r * 0.35, r * 0.28, '#fff', 0.75)


def gloss(x, y, rx, ry, turn=-28, opacity=0.55):
    return turned(turn, ellipse(x, y, rx, ry, '#fff', opacity), x, y)


def legs(x, y, h, paint, width=20):
    "Two legs, left and right of the middle."
    return ''.join(body(f'M{a - width / 2:g} {y}H{a + width / 2:g}L{a + width * .32:g} {y + h}H{a - width * .32:g}Z', paint, 4) for a in (-x, x))


def cushion(x, y, w, h, paint, inside='', turn=0, rim=7):
    a, b, r, bulge = w / 2, h / 2, min(w, h) * 0.2, min(w, h) * 0.09
    d = (
        f'M{-a} {-b + r}Q{-a - 2} {-b - 2} {-a + r} {-b}Q0 {-b - bulge} {a - r} {-b}Q{a + 2} {-b - 2} {a} {-b + r}Q{a + bulge} 0 {a} {b - r}'
        f'Q{a + 2} {b + 2} {a - r} {b}Q0 {b + bulge} {-a + r} {b}Q{-a - 2} {b + 2} {-a} {b - r}Q{-a - bulge} 0 {-a} {-b + r}Z'
    )
    return put(x, y, wall_shadow(d, 0.25, -4, 5) + body(d, paint, rim, inside), turn)


# ---------------------------------------------------------------- marks and cloth
def spread(start, end, step):
    "range() for fractions."
    while start < end:
        yield start
        start += step


def clover(x, y, r, colour, opacity=1):
    return ''.join(dot(x + a * r, y + b * r, r * 1.15, colour, opacity) for a in (-1, 1) for b in (-1, 1))


def diamond(x, y, w, h, colour, opacity=1):
    return path(f'M{x:g} {y - h:g}L{x + w:g} {y:g}L{x:g} {y + h:g}L{x - w:g} {y:g}Z', colour, opacity=opacity)


def star(x, y, r, colour, opacity=1):
    corner = lambda i: (r if i % 2 == 0 else r * 0.48, math.radians(36 * i - 90))
    points = 'L'.join(f'{x + length * math.cos(a):.1f} {y + length * math.sin(a):.1f}' for length, a in map(corner, range(10)))
    return path(f'M{points}Z', colour, colour, r * 0.28, opacity)


def moon(x, y, r, colour):
    return path(f'M{x + r * .35:g} {y - r:g}a{r:g} {r:g} 0 1 0 {r * .62:g} {r * 1.35:g}a{r * .82:g} {r * .82:g} 0 0 1 {-r * .62:g} {-r * 1.35:g}Z', colour)


def stripes(colour, x, y, w, h, step=34, width=14, opacity=0.9):
    return ''.join(rect(x + i * step + (step - width) / 2, y, width, h, 0, colour, opacity) for i in range(int(w / step) + 1))


def clover_cloth(colour, x, y, w, h):
    rows = enumerate(range(int(y) + 14, int(y + h), 30))
    return ''.join(clover(a, b, 4, colour, 0.75) for row, b in rows for a in range(int(x) + (row % 2) * 22 + 12, int(x + w), 44))


def diamond_cloth(colour, x, y, w, h):
    rows = enumerate(range(int(y) + 12, int(y + h), 26))
    return ''.join(diamond(a, b, 6, 9, colour, 0.7) for row, b in rows for a in range(int(x) + (row % 2) * 19 + 10, int(x + w), 38))


def gingham(x, y, w, h, colour, step=22):
    return ''.join(rect(a, y, step / 2, h, 0, colour, 0.5) for a in spread(x, x + w, step)) + ''.join(
        rect(x, b, w, step / 2, 0, colour, 0.5) for b in spread(y, y + h, step)
    )


def scallops(x, y, w, count, length, fill_of):
    "A row of cloth tongues. fill_of(i) returns the colour of each."
    q = w / count
    return ''.join(
        path(f'M{x + i * q:g} {y:g}h{q:g}v{length * .35:g}q0 {length * .65:g} {-q / 2:g} {length * .65:g}t{-q / 2:g} {-length * .65:g}z', fill_of(i))
        for i in range(count)
    )


def fringe(x, y, w, colour='#F6CB62', length=14, step=13):
    return ''.join(line(f'M{a} {y:g}v{length}', colour, 6) for a in range(int(x) + 6, int(x + w) - 2, step))


# ---------------------------------------------------------------- plants
def leaves(x, y, scale, paint='leaf', seed=1, count=9, length=60, rim=4):
    "A fan of leaves, from left to right."
    dice, art = random.Random(seed), ''
    for i in range(count):
        h = length * (0.8 + 0.4 * dice.random())
        leaf = body(f'M0 0Q{-h * .34:g} {-h * .6:g} 0 {-h:g}Q{h * .34:g} {-h * .6:g} 0 0Z', paint, rim)
        art += put(x, y, leaf + path(f'M0 0V{-h * .8:g}', stroke='#27793A', width=2.5, opacity=0.4), 90 - 180 * i / (count - 1), scale)
    return art


def stem(x1, y1, x2, y2, width=5):
    return line(f'M{x1:g} {y1:g}Q{x1:g} {(y1 + y2) / 2:g} {x2:g} {y2:g}', '#4A9A3E', width)


def petals(x, y, r, paint, middle='#FFD650'):
    "A flower with five petals."
    fill = gradient(tones(paint)[:3])
    ring = [(x + r * 0.62 * math.cos(a), y + r * 0.62 * math.sin(a)) for a in (i * math.tau / 5 - 1.57 for i in range(5))]
    return ''.join(dot(a, b, r * 0.5, fill) for a, b in ring) + dot(x, y, r * 0.36, middle) + ellipse(x + r * 0.5, y - r * 0.7, r * 0.2, r * 0.14, '#fff', 0.7)


def tulip(x, y, r, paint):
    d = (
        f'M{x - r:g} {y - r * .9:g}Q{x - r * .5:g} {y - r * .6:g} {x - r * .45:g} {y - r * .5:g}Q{x - r * .2:g} {y - r * 1.3:g} {x:g} {y - r * 1.5:g}'
        f'Q{x + r * .2:g} {y - r * 1.3:g} {x + r * .45:g} {y - r * .5:g}Q{x + r * .5:g} {y - r * .6:g} {x + r:g} {y - r * .9:g}'
        f'Q{x + r * 1.1:g} {y + r * .7:g} {x:g} {y + r * .8:g}Q{x - r * 1.1:g} {y + r * .7:g} {x - r:g} {y - r * .9:g}Z'
    )
    return body(d, paint, 3)


def bush(x, y, w, h, paint='leaf', seed=1, count=9):
    dice, fill, art = random.Random(seed), gradient(tones(paint)[:3]), ''
    for i in range(count):
        t, r = i / (count - 1), h * (0.36 + 0.1 * dice.random())
        art += dot(x - w / 2 + r * 0.7 + t * (w - r * 1.4), y - r * 0.6 - (h - r * 1.5) * math.sin(t * math.pi) * (0.55 + 0.45 * dice.random()), r, fill)
    return art


def flame(w, h, fill):
    "A flame that rises from 0, 0 and leans a little to the right."
    return path(
        f'M0 0Q{-w * 1.15:g} {-h * .06:g} {-w:g} {-h * .36:g}Q{-w * .8:g} {-h * .58:g} {-w * .34:g} {-h * .66:g}Q{-w * .2:g} {-h * .86:g} {w * .1:g} {-h:g}'
        f'Q{w * .1:g} {-h * .78:g} {w * .62:g} {-h * .6:g}Q{w * 1.2:g} {-h * .34:g} {w * .9:g} {-h * .12:g}Q{w * .6:g} 0 0 0Z',
        fill,
    )


# ---------------------------------------------------------------- age
def cracks(x, y, scale=1, colour='#4E4659', opacity=0.5):
    "A crack that runs down and branches, thinner towards its ends."
    long, short = 'M0 -30l7 19l-9 13l11 17l-5 20l8 16', 'M-2 2l-17 9l-4 15M9 19l15 6l5 12'
    return at(x, y, line('M0 -30l7 19l-9 13l11 17', colour, 4, opacity) + line(long, colour, 2.2, opacity) + line(short, colour, 2, opacity * 0.8), scale)


def cobweb(x, y, scale=1, flip=1):
    "A cobweb for an upper left corner."
    threads = 'M0 0L170 12M0 0L140 96M0 0L64 156M0 0L6 150M52 4Q58 28 43 29Q40 46 20 48Q16 56 2 50M104 8Q112 50 86 59Q78 88 40 97Q28 108 4 100'
    return put(x, y, line(threads + 'M150 10Q160 66 124 85Q112 124 56 138Q34 150 6 140', '#fff', 3.2, 0.7), 0, scale, flip)


def bricks(x, y, w, h, colours, width=58, height=26, seed=1, joint='#FFE2BE'):
    dice, art = random.Random(seed), rect(x, y, w, h, 0, joint)
    for row, b in enumerate(spread(y + 2, y + h, height)):
        for a in spread(x - (row % 2) * width / 2, x + w, width):
            art += rect(a + 2, b + 1, width - 4, height - 4, 7, dice.choice(colours))
            art += rect(a + 9, b + 3, width - 18, 4, 2, '#fff', 0.35) + rect(a + 6, b + height - 8, width - 12, 4, 2, '#6A2A24', 0.16)
    return art


def bare_wall(x, y, width, height, seed=1, colours=('#D99A7E', '#CF8C72', '#E2A88C', '#C98268'), joint='#B49A88'):
    "A hole in the plaster: bricks inside a pale rim."
    dice, points = random.Random(seed), []
    for i in range(13):
        angle, far = i * math.tau / 13, 0.62 + 0.42 * dice.random()
        points.append((x + math.cos(angle) * width / 2 * far, y + math.sin(angle) * height / 2 * far))
    middle = lambda a, b: f'{(a[0] + b[0]) / 2:.0f} {(a[1] + b[1]) / 2:.0f}'
    d = f'M{middle(points[-1], points[0])}' + ''.join(f'Q{a[0]:.0f} {a[1]:.0f} {middle(a, b)}' for a, b in zip(points, points[1:] + points[:1])) + 'Z'
    wall = bricks(x - width / 2, y - height / 2, width, height, colours, 52, 25, seed, joint)
    return path(d, '#FBF3E6', '#FBF3E6', 13) + path(d, 'none', '#8F7A63', 2, 0.3) + clip(d, wall + soft(at(5, -5, line(d, SHADOW, 12, 0.4)), 4))


# ---------------------------------------------------------------- the light of a whole room, drawn at a fifth of its size
DUSK = '#5C3358'  # the colour of dark corners: purple, because a plain blue would make wood look grey


def whole(art):
    "Scales art in px of the whole picture down to a drawing of 480 x 216."
    return at(0, 0, art, 0.2)


def corners(opacity=0.3):
    "Darkens the picture towards the corners, most of all far from the window."
    stops = f'<stop offset=".5" stop-color="{DUSK}" stop-opacity="0"/><stop offset="1" stop-color="{DUSK}" stop-opacity="{opacity}"/>'
    return rect(0, 0, 480, 216, 0, define('radialGradient', 'cx=".58" cy=".42" r=".74"', stops))


def panes(x, y, w, h, lean, columns=2, rows=2, colour='#FFF8D8', opacity=0.6, bar=0.13):
    "The light of a window on the floor: its panes, starting at x, y and leaning to the left."
    at_ = lambda u, v: f'{x + w * u - lean * v:.0f} {y + h * v:.0f}'
    art = ''
    for i in range(columns):
        for j in range(rows):
            u, v, du, dv = (i + bar / 2) / columns, (j + bar / 2) / rows, (1 - bar) / columns, (1 - bar) / rows
            art += path(f'M{at_(u, v)}L{at_(u + du, v)}L{at_(u + du, v + dv)}L{at_(u, v + dv)}Z', colour)
    return whole(faded(soft(art, 5), opacity))


def sun_through(left, top, right, foot, length=380, lean=470):
    "The outline of a beam of light, from a window of this size to its panes on the floor."
    return f'M{left} {top}H{right}V{foot}L{right - lean} {foot + length}H{left - lean}L{left - 20} {foot}Z'


def air(beams, colour='#FFF4C8', opacity=0.22, shade=0.12):
    "Covers the whole room: beams of light, given as outlines, and dusk at the lower left. So any mix of choices looks like one room."
    stops = f'<stop offset=".55" stop-color="{DUSK}" stop-opacity="0"/><stop offset="1" stop-color="{DUSK}" stop-opacity="{shade}"/>'
    dusk = rect(0, 0, 2400, 1080, 0, define('radialGradient', 'cx=".66" cy=".3" r=".82"', stops))
    fading = define('linearGradient', 'x1="1" y1="0" x2="0" y2="1"', f'<stop offset="0" stop-color="{colour}"/><stop offset="1" stop-color="{colour}" stop-opacity="0"/>')
    return whole(dusk + ''.join(soft(path(d, fading, opacity=opacity), 22) for d in beams))
