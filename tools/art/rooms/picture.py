"""Draws a whole room."""
from . import kit


def on_its_canvas(drawing, x, y, art, scale=1):
    "Art that is cut off at the edges of its drawing's canvas, as in the game."
    (w, h), (left, top) = drawing.size, drawing.origin
    return (
        f'<svg x="{x - left * scale:g}" y="{y - top * scale:g}" width="{w * scale:g}" height="{h * scale:g}" viewBox="0 0 {w} {h}">'
        f'<g transform="translate({left:g} {top:g})">{art}</g></svg>'
    )


def whole_room(room, choices):
    "choices: those of the finished steps, in order."
    items = []

    def put(thing, art):
        for x, y in room.places(thing):
            items.append((thing['order'], len(items), on_its_canvas(room.drawings[thing['name']], x, y, art, thing.get('scale', 1))))

    for i, step in enumerate(room.steps):
        drawing, choice = room.drawings[step['name']], choices[i] if i < len(choices) else 0
        if choice in drawing.looks:
            put(step, drawing.draw(choice))
    done = {step['name'] for step in room.steps[: len(choices)]}
    for thing in room.also:
        if thing.get('since') in done | {None}:
            put(thing, room.drawings[thing['name']].draw())
    return ''.join(svg for *_, svg in sorted(items, key=lambda item: item[:2]))


def part_of_room(room, choices, view, size):
    "A part of the room's picture (view: x, y, width, height), scaled to a size."
    x, y, w, h = view
    return kit.at(0, 0, f'<svg width="{size[0]}" height="{size[1]}" viewBox="{x} {y} {w} {h}">{whole_room(room, choices)}</svg>')
