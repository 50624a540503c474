"""The oven. Its door and handle are the same in each choice."""
from ..kit import *
from .baking import sprinkles, boule


def ovendoor(choice):
    paint = {0: 'soot', 1: 'iron', 2: 'steel', 3: 'copper'}[choice]
    d = 'M-118 -164V-282Q-118 -396 0 -396Q118 -396 118 -282V-164Z'
    opening = 'M-88 -232V-284Q-88 -368 0 -368Q88 -368 88 -284V-232Z'
    art = edged(d, paint, 8) + path(opening, downwards(('#4A2A3A', '#2C1B33')) if choice == 0 else downwards(('#7A2A34', '#B8412F', '#F28A3A')))
    if choice:
        art = ellipse(0, -290, 178, 130, radial(('#FFC85A', '#FF9A3A'), 0.5, 0.5, 0.5, True), 0.55) + art
        art += clip(
            opening,
            glow(0, -232, 130, 110, '#FFD36A', 0.95)
            + ''.join(put(x, -226, flame(30, h, downwards(['#FF9A3A', '#EE4F34'])), 0, 1, side) for x, h, side in ((-62, 86, 1), (62, 92, -1), (-22, 104, -1), (28, 98, 1)))
            + ''.join(put(x, -226, flame(23, h, downwards(['#FFD15A', '#FF9A2E'])), 0, 1, side) for x, h, side in ((-48, 66, 1), (46, 70, -1), (0, 94, 1)))
            + ''.join(put(x, -226, flame(13, h, '#FFF3B4')) for x, h in ((-28, 46), (2, 58), (30, 44)))
            + boule(-40, -232, 26)
            + boule(40, -232, 26)
            + boule(0, -230, 29),
        )
    else:
        art += cracks(-20, -340, 1, '#B9B0BC', 0.8) + cobweb(-84, -340, 0.5)
    return art + path(opening, 'none', tones(paint)[3], 6, 0.6) + path(opening, 'none', '#fff', 2.5, 0.35)


def handle(choice):  # the bright handle, under the dull one
    paint = 'gold' if choice else 'soot'
    return (
        ''.join(edged_box(x - 11, -208, 22, 26, paint, 7, 4) for x in (-56, 56))
        + wall_shadow(round_rect(-78, -200, 156, 22, 11), 0.35, -3, 6)
        + edged_box(-78, -204, 156, 22, paint, 11, 6)
        + (rect(-50, -200, 104, 5, 2.5, '#fff', 0.85) if choice else '')
    )


def forge(choice):
    art = floor_shadow(0, 0, 420, 15)
    colours = ('#EE9468', '#E5835A', '#F3A67C', '#DF7A55')
    if choice == 0:
        art += wall_shadow(round_rect(-62, -760, 124, 370, 4), 0.2) + edged_box(
            -62, -770, 124, 380, 'dust', 4, 8, bricks(-62, -770, 124, 390, ('#B7A798', '#AA9A8C', '#C3B4A5'), 56, 28, 2, '#8F8074')
        )
        d = 'M-200 0V-240Q-200 -318 -160 -372L-118 -352L-96 -420L-40 -398L-10 -446L36 -420L86 -436L104 -380L150 -390Q200 -330 200 -240V0Z'
        art += wall_shadow(d) + edged(
            d,
            'dust',
            10,
            bricks(-205, -450, 410, 460, ('#B7A798', '#A99A8D', '#C6B8AA', '#9C8D83'), 62, 30, 7, '#8A7B70') + ellipse(0, -400, 150, 60, '#3A3040', 0.45),
        )
        art += path('M-86 0V-66Q-86 -118 0 -118Q86 -118 86 -66V0Z', downwards(('#4E4250', '#372D3C'))) + ''.join(
            edged_box(x, y, 60, 28, 'dust', 6, 4) for x, y in ((-196, -26), (-150, -22), (146, -26))
        )
        return art + ellipse(-10, -4, 76, 16, '#8F8390') + ovendoor(0) + handle(0) + cracks(150, -240, 1.6) + cracks(-170, -230, 1.3)
    if choice == 1:  # whitewashed, with brick where it gets hot
        some = lambda x, y, rows: ''.join(rect(x + i % 2 * 18, y + i * 27, 50 - i % 3 * 8, 22, 6, colours[i % 4], 0.85) for i in range(rows))
        art += wall_shadow(round_rect(-70, -760, 140, 380, 4), 0.2) + edged_box(-66, -770, 132, 370, 'plaster', 4, 9, some(14, -720, 3) + some(-62, -590, 2))
        art += edged_box(-82, -508, 164, 26, 'copper', 8, 6)
        d = 'M-196 -130V-250Q-196 -466 0 -466Q196 -466 196 -250V-130Z'
        art += wall_shadow(d) + edged(d, 'plaster', 12, some(-190, -214, 2) + some(128, -372, 2) + some(-128, -412, 1))
        for i in range(1, 10):
            a = math.pi * (i / 10)
            x, y = math.cos(a) * 142, -282 - math.sin(a) * 138
            art += put(x, y, tile(-19, -21, 38, 42, 'brick', 8), 90 - math.degrees(a))
        art += ''.join(tile(x - 21, y, 42, 36, 'brick', 8) for x in (-142, 142) for y in (-270, -230, -190)) + edged_box(
            -205, -124, 410, 124, 'brick', 12, 9, bricks(-205, -124, 410, 130, colours, 62, 30, 5)
        )
        opening = 'M-120 -6V-56Q-120 -102 0 -102Q120 -102 120 -56V-6Z'
        art += path(opening, downwards(('#6A3A34', '#3C2028')), tones('brick')[3], 5) + clip(
            opening,
            ''.join(
                ball(x, y, 21, 'wood') + ring(x, y, 10, 10, '#9C5520', 3, 0.5)
                for x, y in ((-86, -24), (-43, -24), (0, -24), (43, -24), (86, -24), (-64, -61), (-21, -61), (21, -61), (64, -61))
            ),
        )
        art += wall_shadow(round_rect(-216, -136, 432, 14, 7), 0.3, -3, 9) + edged_box(-218, -158, 436, 30, 'oak', 10, 7)
    if choice == 2:
        art += edged_box(-38, -770, 76, 330, 'steel', 6, 9) + ''.join(edged_box(-48, y, 96, 20, 'sky', 8, 5) for y in (-610, -520))
        d = 'M-150 -394L-70 -500Q-64 -508 -52 -508H52Q64 -508 70 -500L150 -394Z'
        art += wall_shadow(d) + edged(d, 'white', 9) + edged_box(-162, -418, 324, 26, 'steel', 10, 6)
        art += (
            ''.join(edged_box(x, -22, 34, 22, 'steel', 7, 5) for x in (-180, 146))
            + wall_shadow(round_rect(-204, -404, 408, 388, 34))
            + edged_box(-204, -404, 408, 390, 'white', 34, 11)
        )
        art += (
            ''.join(edged_box(x, -372, 44, 236, 'sky', 14, 6) for x in (-190, 146))
            + ''.join(ball(x, y, 14, 'steel') + path(f'M{x} {y}l0 -9', 'none', '#546B8C', 4) for x in (-168, 168) for y in (-336, -290))
            + ''.join(edged_oval(x, -226, 15, 15, 'white', 3) + path(f'M{x} -226l7 -7', 'none', '#EE6C6C', 4) for x in (-168, 168))
        )
        art += edged_box(-186, -118, 372, 84, 'sky', 18, 8) + edged_box(-70, -92, 140, 16, 'steel', 8, 4) + edged_box(-214, -150, 428, 22, 'steel', 10, 6)
    if choice == 3:
        art += edged_box(-40, -770, 80, 340, 'cream', 6, 8, ''.join(path(f'M-50 {y}L50 {y-44}V{y-18}L-50 {y+26}Z', '#F58EAE') for y in range(-742, -400, 52)))
        art += ''.join(ball(x, -14, 20, 'gold', 16) for x in (-150, 150))
        d = 'M-176 -22Q-214 -70 -204 -160Q-206 -330 -150 -410Q-104 -476 0 -478Q104 -476 150 -410Q206 -330 204 -160Q214 -70 176 -22Z'
        art += wall_shadow(d) + edged(d, 'copper', 14)
        art += ''.join(ball(x, y, 6, 'gold') for x, y in ((-178, -172), (178, -172), (-180, -230), (180, -230), (-172, -290), (172, -290)))
        icing = (
            'M-166 -384Q-108 -494 0 -496Q108 -494 166 -384Q172 -340 148 -340Q130 -342 128 -372Q118 -408 92 -396Q72 -420 40 -414Q0 -430 -40 -414Q-72 -424 -92'
            ' -396Q-106 -396 -110 -366Q-114 -322 -138 -324Q-164 -326 -166 -384Z'
        )
        art += wall_shadow(icing, 0.3, -3, 8) + edged(
            icing, 'pink', 10, sprinkles(-170, -494, 340, 150, 52, 8, 1, 1.3, ('#FFFFFF', '#FFD650', '#8FE3B8', '#7FDCFA', '#C93A62'))
        )
        art += (
            edged_box(-186, -112, 372, 70, 'pink', 24, 8)
            + ''.join(ball(x, -77, 10, 'cream') for x in range(-150, 160, 50))
            + edged_box(-214, -150, 428, 26, 'gold', 12, 6)
        )
    return art + ovendoor(choice) + handle(choice)


def oven_handle(_):  # the dull old handle, which covers the bright one
    art = ''.join(edged_box(x - 13, -210, 26, 30, 'soot', 7, 4) for x in (-56, 56)) + edged_box(-82, -207, 164, 28, 'stone', 12, 7)
    return art + ''.join(ellipse(x, y, a, b, '#A5623C', 0.75) for x, y, a, b in ((-50, -192, 12, 5), (-6, -197, 16, 5), (44, -190, 13, 5), (20, -186, 8, 3)))


def embers():
    "The fire's light on and around the oven, drawn at a third of its size."
    return glow(0, 0, 74, 54, '#FF9A4A', 0.3)
