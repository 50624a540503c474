"""The café as it is found: buckets instead of chairs, holes in the plaster."""
from ..kit import *
from .things import steam, cup, plank


def handle(x, y):
    "A bucket's handle, which hangs down to the floor and has a wooden grip."
    wire = f'M{x - 84} {y - 26}Q{x - 78} {y + 26} {x} {y + 28}Q{x + 78} {y + 26} {x + 84} {y - 26}'
    ears = ''.join(dot(x + side * 84, y - 27, 8, gradient(PAINTS['steel'][:3])) for side in (-1, 1))
    return line(wire, PAINTS['steel'][3], 8) + line(wire, PAINTS['steel'][1], 4) + ears + cylinder(x - 24, y + 19, 48, 18, 'wood', 8, 4)


def buckets(_):
    art = bare_wall(-340, -560, 260, 170, 4) + bare_wall(250, -520, 190, 140, 9) + cracks(-214, -640, 1.2, '#8F7A63') + cracks(150, -600, 1.1, '#8F7A63') + cracks(420, -660, 1, '#8F7A63')
    for x, y, paint, turn in ((-150, -60, 'stone', 0), (150, -56, 'terra', 0), (-400, 20, 'sky', 0), (-30, 40, 'sunny', 0), (390, 34, 'stone', -9)):
        art += floor_shadow(x, y, 200, 16) + turned(
            turn,
            round_body(
                f'M{x-66} {y-146}H{x+66}L{x+90} {y-8}Q{x} {y+16} {x-90} {y-8}Z',
                paint,
                9,
                rect(x - 110, y - 44, 220, 13, 0, '#fff', 0.4) + rect(x - 110, y - 122, 220, 9, 0, '#fff', 0.3),
            )
            + oval(x, y - 146, 67, 16, paint, 4)
            + handle(x, y),
            x,
            y,
        )
        if y < 0 and x > 0:
            art += (
                turned(-2, plank(-270, -236, 540, 32, 'wood', 0), 0, -220)
                + cup(110, -238, 60, 'white', plate='mint')
                + steam(104, -292, 52)
                + cup(-6, -234, 48, 'pink')
                + body(
                    'M-176 -230Q-190 -300 -150 -316H-106Q-66 -300 -80 -230Z',
                    'mint',
                    6,
                    rect(-200, -284, 140, 24, 0, '#fff') + ''.join(bead(a, -272, 6) for a in (-164, -146, -128, -110, -92)),
                )
                + line('M-80 -290q34 4 26 30t-30 14', PAINTS['mint'][1], 10)
                + line('M-178 -262l-30 -34', PAINTS['mint'][1], 13)
                + bead(-128, -322, 9)
            )
    return art + at(-400, -128, box(-66, -32, 132, 32, 'coral', 14, 6))
