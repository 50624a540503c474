"Writes the files of the rooms: drawings, recipes and scenes."
import json, os
from . import icons, interface, kit, photos, plan, scene
from .plan import Room


def write(file, text):
    os.makedirs(os.path.dirname(file), exist_ok=True)
    with open(file, 'w', encoding='utf-8') as f:
        f.write(text)


def make_room(folder, name):
    room, looks, smaller = Room(name), {}, {}

    def add(look, drawing, layers, **more):
        (w, h), (x, y) = drawing.size, drawing.origin
        looks[look] = {'canvas': [2 * w, 2 * h], 'pivot': [round(x / w, 5), round(1 - y / h, 5)], 'covers': True, 'layers': layers, **more}

    def draw(look, drawing, art):
        write(f'{folder}/room-{room.number}/{look}.svg', kit.svg(drawing.size, drawing.origin, art))
        add(look, drawing, [{'part': look}])

    for step, drawing in room.step_drawings.items():
        for choice in drawing.looks:
            draw(room.look(step, choice), drawing, lambda: drawing.draw(choice))
            if choice and drawing.piece:
                (x, y, side), piece = drawing.piece, room.icon(step, choice)
                view = (x - drawing.origin[0], y - drawing.origin[1], side, side)
                write(f'{folder}/room-{room.number}/{piece}.svg', kit.svg((160, 160), (0, 0), lambda: drawing.draw(choice), view))
                looks[piece] = {'canvas': [320, 320], 'covers': True, 'layers': [{'part': piece}]}
        if room.has_outline(step):
            outline = room.look(step) + '-empty'
            draw(outline, drawing, lambda: kit.promise(drawing.draw(1)))
            smaller[outline] = 0.5
    for thing in room.also:
        draw(room.look(thing['name']), room.drawings[thing['name']], room.drawings[thing['name']].draw)
    recipe = {'pages': f'room-{room.number}', 'larger': smaller, 'looks': looks}
    write(f'{folder}/recipes/room-{room.number}.json', json.dumps(recipe, indent=1))
    write(f'{folder}/game/scenes/{room.plan["scene"]}.json', json.dumps(scene.scene(room), indent=1))


def drawn(folder, name, look):
    "Writes the drawings of a look, and returns its recipe."
    layers, canvas = [], {}
    for layer in look['layers']:
        if isinstance(layer, kit.Drawing):
            part = name + (f'-layer-{len(layers)}' if layers else '')
            write(f'{folder}/{part}.svg', kit.svg(layer.size, layer.origin, layer.draw))
            canvas, layer = {'canvas': [2 * v for v in layer.size]}, {'part': part}
        layers.append(layer)
    return {**canvas, **look, 'layers': layers}


def make_pictures(folder):
    "Makes the pictures that all rooms share, and those of the room list."
    for group, pictures in (('rooms', {**interface.SHARED, **icons.LOOKS}), ('room-cards', {**interface.cards(), **photos.photos()})):
        looks = {name: drawn(f'{folder}/{group}', name, look) for name, look in pictures.items()}
        paths = {f'{room.plan["scene"]}/MiniPicture': f'room-{room.number}-card' for room in plan.all_rooms()} if group == 'room-cards' else {}
        larger = {name: 1.5 for name in looks if name in icons.LOOKS}  # drawn larger, because icons grow while they are dragged
        write(f'{folder}/recipes/{group}.json', json.dumps({'pages': group, 'paths': paths, 'larger': larger, 'looks': looks}, indent=1))
