"""Cups, glasses, bottles, boxes."""
from ..kit import *


def steam(x, y, h, w=7, opacity=0.85):
    return line(f'M{x:g} {y:g}q{-h*.22:g} {-h*.25:g} 0 {-h*.5:g}t0 {-h*.5:g}', '#fff', w, opacity)


def machine_steam():
    "Steam from a locomotive's chimney."
    heaps = ((2, -20, 13), (-8, -42, 17), (12, -46, 15), (-2, -70, 20), (20, -76, 15), (12, -100, 14))
    blue = ''.join(dot(x - 3, y + 5, r + 1.5, '#8FBDE0') for x, y, r in heaps)
    return faded(faded(blue, 0.6) + ''.join(dot(x, y, r, gradient(['#FFFFFF', '#F8FCFF', '#D9EBF8'])) for x, y, r in heaps), 0.92)


def cup(x, y, w, paint, h=None, band=None, coffee=1, plate=None):
    h = h or w * 0.72
    art = ''
    if plate:
        art += oval(x, y, w * 0.78, w * 0.12, plate, 3)
    art += line(f'M{x+w*.4:g} {y-h*.82:g}q{w*.36:g} {-h*.08:g} {w*.32:g} {h*.28:g}q{-w*.05:g} {h*.3:g} {-w*.42:g} {h*.26:g}', PAINTS[paint][1], w * 0.11)
    d = f'M{x-w/2:g} {y-h:g}H{x+w/2:g}Q{x+w*.5:g} {y-h*.1:g} {x+w*.22:g} {y:g}H{x-w*.22:g}Q{x-w*.5:g} {y-h*.1:g} {x-w/2:g} {y-h:g}Z'
    inside = ''
    if band:
        inside = rect(x - w, y - h * 0.66, 2 * w, h * 0.34, 0, '#fff', 0.92) + ''.join(
            bead(x + a * w, y - h * 0.49, w * 0.06, band) for a in (-0.3, -0.1, 0.1, 0.3)
        )
    art += round_body(d, paint, max(3, w * 0.06), inside)
    if coffee:
        art += (
            ellipse(x, y - h, w * 0.5, w * 0.1, PAINTS[paint][0])
            + ellipse(x, y - h, w * 0.42, w * 0.07, '#7A4226')
            + ellipse(x + w * 0.08, y - h, w * 0.2, w * 0.035, '#F0CFA0')
        )
    return art


def goblet(x, y, h, paint):
    return path(
        (
            f'M{x-h*.26:g} {y-h:g}H{x+h*.26:g}Q{x+h*.3:g} {y-h*.42:g} {x+3:g} {y-h*.38:g}V{y-5:g}H{x+h*.2:g}V{y:g}H{x-h*.2:g}V{y-5:g}H{x-3:g}V{y-h*.38:g}Q{x-h*.3:g} {y-h*.42:g} {x-h*.26:g} {y-h:g}Z'
        ),
        gradient([PAINTS[paint][0], PAINTS[paint][1], PAINTS[paint][2]]),
    ) + path(f'M{x+h*.08:g} {y-h*.92:g}h{h*.08:g}v{h*.3:g}h{-h*.08:g}z', '#fff', opacity=0.8)


def tumbler(x, y, h, paint):
    return body(f'M{x-h*.36:g} {y-h:g}H{x+h*.36:g}L{x+h*.27:g} {y:g}H{x-h*.27:g}Z', paint, 3)


def bottle(x, y, h, paint, cap='brass', label='#FFF6E4'):
    return body(
        (
            f'M{x-h*.06:g} {y-h:g}h{h*.12:g}v{h*.24:g}q{h*.11:g} {h*.06:g} {h*.11:g} {h*.2:g}V{y-4:g}q0 4 -4 4H{x-h*.17+4:g}q-4 0 -4 -4V{y-h*.56:g}q0'
            f' {-h*.14:g} {h*.11:g} {-h*.2:g}Z'
        ),
        paint,
        3,
        rect(x - h * 0.2, y - h * 0.42, h * 0.4, h * 0.22, 0, label),
    ) + box(x - h * 0.075, y - h * 1.03, h * 0.15, h * 0.1, cap, 2, 2)


def plank(x, y, w, h, paint='wood', turn=0, nails=1):
    art = box(x, y, w, h, paint, 5, 5)
    if nails:
        art += dot(x + 12, y + h / 2, 4, PAINTS[paint][3]) + dot(x + w - 12, y + h / 2, 4, PAINTS[paint][3])
    return turned(turn, art, x + w / 2, y + h / 2)


def crate(x, y, w, h):
    art = path(round_rect(x - w / 2, y - h, w, h, 8), PAINTS["wood"][3])
    count = max(2, round(h / 42))
    height = h / count
    for i in range(count):
        art += box(x - w / 2, y - h + i * height + 2, w, height - 5, 'wood', 5, 5)
    return art + ''.join(
        box(a, y - h - 2, 24, h + 4, 'honey', 5, 5) + dot(a + 12, y - h + 12, 4, '#8A4A17') + dot(a + 12, y - 12, 4, '#8A4A17')
        for a in (x - w / 2 - 2, x + w / 2 - 22)
    )
