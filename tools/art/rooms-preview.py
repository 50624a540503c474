#!/usr/bin/env python3
"""Draws a whole room as one picture of 1920 x 1080, without the game.

    /usr/bin/python3 tools/art/rooms-preview.py living-room done-1 mixed      writes to .cache/rooms
    /usr/bin/python3 tools/art/rooms-preview.py cafe choices:chairs:table     all choices for these steps; without names: for all

States: found, gift (the first six steps), half, done-1, done-2, done-3, mixed. With "+ui" after a state, areas covered by the
counters and the chooser are shaded, and each step's circle is marked.
"""
import os, random, subprocess, sys
from concurrent.futures import ThreadPoolExecutor

sys.path.insert(0, os.path.dirname(os.path.abspath(__file__)))
from rooms import kit
from rooms.picture import on_its_canvas, whole_room
from rooms.plan import FOLDER, HEIGHT, ROOT, WIDTH, Room

OUT = os.path.join(ROOT, '.cache', 'rooms')


def room_picture(room, choices, ui=False):
    def draw():
        art = whole_room(room, choices)
        if ui:
            art += kit.path('M240 0H2160V116H240ZM708 889H1692V1080H708Z', '#12305E', opacity=0.35) + kit.line('M480 0V1080M1920 0V1080', '#f00', 3)
            art += ''.join(kit.ring(*step['circle'], 62, 62, '#fff', 6) for step in room.steps[len(choices) :])
        return art

    return kit.svg((1920, 1080), (0, 0), draw, view=((WIDTH - 1920) / 2, 0, 1920, HEIGHT))


def sheet(room, names):
    "All choices for these steps, side by side."
    rows = [(name, drawing) for name, drawing in room.step_drawings.items() if not names or name in names]
    size = [2400, 0]

    def draw():
        art, x, y, row = '', 20, 20, 0
        for name, drawing in rows:
            for look in drawing.looks:
                w, h = drawing.size
                if x + w > 2380:
                    x, y, row = 20, y + row + 20, 0
                art += kit.rect(x, y, w, h, 0, '#FFEBD2') + on_its_canvas(drawing, x + drawing.origin[0], y + drawing.origin[1], drawing.draw(look))
                x, row = x + w + 16, max(row, h)
        size[1] = y + row + 20
        return kit.rect(0, 0, 2400, size[1], 0, '#FFF6E4') + art

    text = kit.svg((2400, 10), (0, 0), draw)
    return text.replace('viewBox="0 0 2400 10" width="2400" height="10"', f'viewBox="0 0 2400 {size[1]}" width="2400" height="{size[1]}"')


def one_of(known, word):
    if word not in known:
        sys.exit(f'There is no "{word}". Choose one of: {", ".join(known)}')


def main():
    if len(sys.argv) < 2:
        sys.exit(__doc__)
    one_of(sorted(file[:-5] for file in os.listdir(FOLDER)), sys.argv[1])
    room, wishes = Room(sys.argv[1]), sys.argv[2:] or ['found', 'done-1', 'done-2', 'done-3', 'mixed']
    dice, count = random.Random(room.number + 2), len(room.steps)
    mixed = [dice.randint(1, 3) for _ in room.steps]
    known = {'found': [], 'gift': mixed[:6], 'half': mixed[: count // 2], 'mixed': mixed, **{f'done-{i}': [i] * count for i in (1, 2, 3)}}
    os.makedirs(OUT, exist_ok=True)
    texts = {}
    for wish in wishes:
        what, *names = wish.split(':')
        if what == 'choices':
            for name in names:
                one_of(room.step_drawings, name)
            texts[wish] = sheet(room, names)
        else:
            one_of(known, what.removesuffix('+ui'))
            texts[wish] = room_picture(room, known[what.removesuffix('+ui')], what.endswith('+ui'))

    def save(wish):
        file = os.path.join(OUT, f'{room.name}-{wish.replace(":", "-")}.png')
        subprocess.run(['rsvg-convert', '--unlimited', '-o', file], input=texts[wish].encode(), check=True)
        print(file)

    with ThreadPoolExecutor(3) as pool:
        list(pool.map(save, texts))


if __name__ == '__main__':
    main()
