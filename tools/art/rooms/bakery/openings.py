"""Door and window, the bay behind them, and the curtains."""
from ..bay import by_day
from ..kit import *
from .baking import sprinkles
from .style import STYLES


def view(w, h):
    "The bay, scaled to cover at least this size."
    return at(0, 0, by_day(), max(w / 460, h / 400))


def glare(w, h, opacity=0.28):
    return path(
        f'M{w*.1:g} {-h/2-4:g}h{w*.13:g}L{-w*.2:g} {h/2+4:g}h{-w*.13:g}ZM{w*.3:g} {-h/2-4:g}h{w*.05:g}L{w*.05:g} {h/2+4:g}h{-w*.05:g}Z', '#fff', opacity=opacity
    )


def bell(x, y, paint='gold'):
    return (
        path(f'M{x-44} {y-6}Q{x-40} {y-30} {x} {y-26}V{y-18}', 'none', tones(paint)[3], 6)
        + edged(f'M{x-20} {y+16}Q{x-15} {y+10} {x-14} {y-4}Q{x-12} {y-19} {x} {y-19}Q{x+12} {y-19} {x+14} {y-4}Q{x+15} {y+10} {x+20} {y+16}Z', paint, 5)
        + ball(x, y + 19, 6, 'copper')
    )


def door(choice):
    art = floor_shadow(0, 2, 250, 9)
    if choice == 0:
        art += wall_shadow(round_rect(-122, -424, 244, 424, 10)) + edged_box(-122, -424, 244, 424, 'dust', 10, 8) + rect(-98, -400, 196, 400, 4, '#4E4250')
        art += turned(
            -2.5,
            ''.join(edged_box(-92 + i * 46, -392 + (i * 37) % 26, 43, 386 - (i * 37) % 26, 'oat', 5, 5) for i in range(4))
            + edged_box(-96, -320, 186, 34, 'oat', 5, 5)
            + edged_box(-96, -104, 186, 34, 'oat', 5, 5),
            -90,
            0,
        )
        return (
            art
            + turned(24, edged_box(-120, -226, 236, 32, 'wood', 5, 5) + ''.join(ellipse(x, -210, 5, 5, '#74431F') for x in (-104, 100)), 0, -210)
            + cobweb(-96, -398, 0.62)
        )
    frame = {
        1: 'M-125 0V-300Q-125 -430 0 -430Q125 -430 125 -300V0Z',
        2: round_rect(-125, -426, 250, 426, 14),
        3: 'M-125 0V-350Q-132 -400 -84 -402Q-62 -444 0 -444Q62 -444 84 -402Q132 -400 125 -350V0Z',
    }[choice]
    leaf = {
        1: 'M-99 0V-298Q-99 -404 0 -404Q99 -404 99 -298V0Z',
        2: round_rect(-99, -400, 198, 400, 8),
        3: 'M-99 0V-340Q-100 -376 -64 -378Q-48 -416 0 -416Q48 -416 64 -378Q100 -376 99 -340V0Z',
    }[choice]
    art += (
        wall_shadow(frame)
        + edged(frame, {1: 'oak', 2: 'white', 3: 'cream'}[choice], 9)
        + edged(
            leaf, {1: 'sage', 2: 'sky', 3: 'pink'}[choice], 8, ''.join(rect(x, -420, 4, 420, 0, '#566C40', 0.4) for x in (-52, -2, 48)) if choice == 1 else ''
        )
    )
    if choice == 1:
        glass = 'M-66 -222V-290Q-66 -368 0 -368Q66 -368 66 -290V-222Z'
        art += edged(glass, 'copper', 7) + put(
            0, -290, clip('M-54 58V-2Q-54 -66 0 -66Q54 -66 54 -2V58Z', view(150, 150) + path('M0 -80V70M-60 6H60', 'none', '#E0A365', 8) + glare(110, 140))
        )
        art += ''.join(edged(f'M-98 {y}H-30Q-14 {y+10} -30 {y+20}H-98Z', 'copper', 4) for y in (-190, -60)) + edged_box(58, -170, 18, 66, 'copper', 9, 4)
    if choice == 2:
        art += edged_box(-76, -376, 152, 236, 'white', 10, 6) + put(
            0,
            -258,
            clip(round_rect(-66, -108, 132, 216, 5), view(240, 240) + path('M0 -110V110M-70 -36H70M-70 38H70', 'none', '#fff', 8) + glare(140, 220)),
        )
        art += edged_box(-76, -60, 152, 42, 'steel', 7, 5) + edged_box(62, -132, 16, 66, 'steel', 8, 4)
    if choice == 3:
        art += edged_oval(0, -290, 68, 68, 'rose', 8, sprinkles(-66, -356, 132, 132, 26, 5, 1, 1.05, ('#fff', '#FFE36B', '#A6EBCF', '#BDEBFF'))) + put(
            0, -290, clip(ellipse_path(0, 0, 40, 40), view(120, 100) + glare(90, 90))
        )
        art += ''.join(edged_box(x, -186, 72, 150, 'pink', 16, 5) for x in (-84, 12)) + ball(74, -206, 12, 'gold')
    art += edged_box(-132, -10, 264, 16, STYLES[choice]['metal'], 6, 5)
    return art + bell(8, -446 if choice != 3 else -458, 'gold' if choice != 2 else 'steel')


def window(choice):
    if choice == 0:
        art = (
            wall_shadow(round_rect(-205, -155, 410, 310, 10))
            + edged_box(-205, -155, 410, 310, 'dust', 10, 9)
            + clip(
                round_rect(-178, -128, 356, 256, 4),
                rect(-180, -130, 360, 260, 0, downwards(('#7E93AC', '#5F7390')))
                + ellipse(40, 60, 150, 70, '#C9D3DC', 0.35)
                + path('M-60 -130L-30 -60L-80 -10L-20 30L-40 130M-30 -60L60 -90M-20 30L70 60', 'none', '#DCE8F2', 5, 0.8)
                + path('M-30 -60L60 -90L90 10L-20 30L-80 -10Z', '#3B4560', opacity=0.75),
            )
        )
        art += path('M0 -130V130', 'none', tones('dust')[2], 14)
        for y, a in ((-78, -5), (56, 4)):
            art += turned(
                a,
                edged_box(-214, y - 25, 428, 50, 'wood', 6, 6)
                + ''.join(ellipse(x, y + d, 5, 5, '#74431F') for x in (-196, 196) for d in (-9, 9))
                + path(f'M-150 {y-6}h90M20 {y+8}h120', 'none', '#74431F', 4, 0.3),
                0,
                y,
            )
        return art + edged_box(-218, 146, 436, 26, 'dust', 8, 6)
    frame = {
        1: 'M-205 155V-90Q-205 -155 -140 -157Q0 -176 140 -157Q205 -155 205 -90V155Z',
        2: round_rect(-205, -155, 410, 310, 12),
        3: 'M-205 155V-96Q-208 -148 -150 -148Q-128 -174 -68 -166Q0 -186 68 -166Q128 -174 150 -148Q208 -148 205 -96V155Z',
    }[choice]
    glass = {
        1: 'M-179 130V-84Q-179 -130 -132 -132Q0 -150 132 -132Q179 -130 179 -84V130Z',
        2: round_rect(-180, -130, 360, 260, 6),
        3: round_rect(-178, -126, 356, 256, 54),
    }[choice]
    paint = {1: 'oak', 2: 'white', 3: 'pink'}[choice]
    colours = tones(paint)
    bars = {
        1: path('M-62 -150V132M62 -150V132', 'none', colours[1], 13),
        2: path('M-90 -130V132M0 -130V132M90 -130V132M-182 -52H182', 'none', '#FFFDF8', 9) + path('M-182 -47H182', 'none', '#9DB2CB', 2.5, 0.7),
        3: path('M0 -130V132', 'none', '#FFD3E0', 13),
    }[choice]
    art = wall_shadow(frame) + edged(frame, paint, 10) + clip(glass, view(364, 290) + bars + glare(364, 280)) + path(glass, 'none', colours[3], 4, 0.35)
    art += wall_shadow(round_rect(-222, 148, 444, 22, 9), 0.25, -4, 8) + edged_box(-222, 146, 444, 28, paint if choice != 2 else 'sky', 10, 6)
    return art


def curtains(choice):
    style = STYLES[choice]
    paint = {1: 'cream', 2: 'white', 3: 'cream'}[choice]
    colour = {1: '#E8743C', 2: '#3FA6E0', 3: '#F0658F'}[choice]
    checks = gingham(-230, -190, 460, 380, colour, 34)
    fold = lambda places, y1, y2: ''.join(path(f'M{x} {y1}Q{x+5} {(y1+y2)/2} {x} {y2}', 'none', tones(style['main'])[3], 7, 0.22) for x in places)
    art = ''
    if choice == 1:  # a valance and short café curtains, which leave the view free
        for x in (-1, 1):
            d = f'M{x*212} -2H{x*64}Q{x*74} 70 {x*60} 146Q{x*136} 156 {x*212} 146Z'
            art += wall_shadow(d, 0.22) + edged(d, paint, 7, checks + fold([x * a for a in (92, 122, 152, 182)], 0, 150))
        art += edged_box(-218, -12, 436, 12, 'copper', 6, 4) + ''.join(edged_oval(x, -5, 7, 9, 'copper', 3) for x in range(-196, 200, 28) if abs(x) > 62)
        d = 'M-214 -176H214V-126' + ''.join(f'Q{a-26:g} -100 {a-53.5:g} -126' for a in [214 - i * 53.5 for i in range(8)]) + 'Z'
    if choice == 2:
        for x in (-1, 1):
            d = f'M{x*100} -170H{x*214}V150H{x*152}Q{x*176} 20 {x*100} -170Z'
            art += (
                wall_shadow(d, 0.22)
                + edged(d, paint, 7, checks + fold([x * a for a in (136, 160, 186)], -170, 150))
                + edged_box(x * 182 - 36, 20, 72, 16, 'sky', 8, 4)
            )
        d = 'M-214 -176H214V-130H-214Z'
    if choice == 3:
        for x in (-1, 1):
            d = f'M{x*40} -170H{x*214}V154H{x*144}Q{x*206} 60 {x*176} 16Q{x*70} -20 {x*40} -170Z'
            art += (
                wall_shadow(d, 0.22)
                + edged(d, paint, 7, checks + fold([x * a for a in (110, 144, 178)], -170, 150))
                + edged_oval(x * 172 - 18, 22, 19, 12, 'mint', 4)
                + edged_oval(x * 172 + 18, 22, 19, 12, 'mint', 4)
                + ball(x * 172, 22, 9, 'mint')
            )
        d = 'M-214 -176H214V-112' + ''.join(f'Q{a-36:g} -62 {a-71.33:g} -112' for a in [214 - i * 71.33 for i in range(6)]) + 'Z'
    art += (
        wall_shadow(d, 0.25, -3, 8)
        + edged(d, paint, 7, checks)
        + edged_box(-226, -190, 452, 16, style['metal'], 8, 5)
        + ball(-228, -182, 14, style['metal'])
        + ball(228, -182, 14, style['metal'])
    )
    return art


def sun_patch():
    return panes(768, 628, 330, 380, 470, 3, 2)


def sunlight():
    return air([sun_through(768, 216, 1096, 628)])
