"""Makes the scene of a room, with all objects for the game, from its plan."""
import math

from .plan import HEIGHT, WIDTH

UNIT = 110  # px per world unit
CAMERA = HEIGHT / 2 / UNIT
POPUP = (460, 330)  # width and height of the card that shows a decoration step's text and price
FREE = (480, 150, 1920, 925)  # left, top, right, bottom of the area that is visible on every screen and free of counters and buttons


def world(x, y):
    return [round((x - WIDTH / 2) / UNIT, 4), round((HEIGHT / 2 - y) / UNIT, 4)]


def popup_place(circle):
    "The place of a step's popup: beside its ring, towards the room's middle."
    x, y = circle
    left, top, right, bottom = FREE
    half_width, half_height = POPUP[0] / 2, POPUP[1] / 2
    x += (half_width + 140) * (1 if x < WIDTH / 2 else -1)
    return [min(max(x, left + half_width), right - half_width), min(max(y, top + half_height), bottom - half_height)]


def picture(room, thing, look):
    "The object of a thing. If it has several places, the other copies are its children."
    first, *more = room.places(thing)
    scale = thing.get('scale', 1)
    node = {'sprite': look, 'order': round(thing['order'] * 10)}
    here = {'at': world(*first), **({'scale': scale} if scale != 1 else {})}
    if 'repeat' in thing:
        # Each copy of a pattern overlaps the one before by the same fraction of a pixel. With a gap, a dark line would sometimes appear.
        width = math.floor(room.drawings[thing['name']].size[0] / UNIT * 1e4) / 1e4
        copies = [{'at': [round(width * i, 4), 0], **node} for i in range(1, len(more) + 1)]
    else:
        copies = [{'at': [round((x - first[0]) / UNIT, 4), round((first[1] - y) / UNIT, 4)], **node} for x, y in more]
    return {**here, **node, **({'children': copies} if copies else {})}


def moved(thing):
    return {'Animator': {'animation': 'room-' + thing['moves']}} if 'moves' in thing else {}


def step(room, thing):
    name = thing['name']
    drawing = room.drawings[name]
    choices = [look for look in drawing.looks if look]
    flat = 'repeat' in thing  # a wall or a floor: it flashes when it is new, while other things grow into place
    children = [
        {'name': 'actionPos', 'at': world(*thing['circle'])},
        {'name': 'popupArrowPos', 'at': world(*thing.get('popup', popup_place(thing['circle'])))},
        {'use': 'Decor/StepEffects', 'at': world(*thing['circle'])},
    ]
    if 0 in drawing.looks:
        children.append({'name': 'removeObject', **picture(room, thing, room.look(name, 0))})
    elif room.has_outline(name):
        outline = picture(room, thing, room.look(name) + '-empty')
        children.append({'name': 'placeholder', 'active': False, **outline, 'SpriteRenderer': {'color': '#FFFFFFA6'}})
    for choice in choices:
        # One collider covers all copies of a thing. The last copy is at the lower right.
        (w, h), (left, above), places = drawing.size, drawing.origin, room.places(thing)
        w, h = w + places[-1][0] - places[0][0], h + places[-1][1] - places[0][1]
        box = {'size': [round(w / UNIT, 4), round(h / UNIT, 4)], 'offset': [round((w / 2 - left) / UNIT, 4), round((above - h / 2) / UNIT, 4)]}
        node = picture(room, thing, room.look(name, choice))
        node = {'name': 'variant', 'active': False, **node, 'BoxCollider': box, 'DecorVariant': {'isSurface': flat, 'hasPanes': 'panes' in thing}}
        children.append(node)
    for other in room.also:
        if other.get('since') == name:
            children.append({'name': 'since', 'active': False, **picture(room, other, room.look(other['name'])), **moved(other)})
    fields = {'cost': thing['cost'], 'actionIcon': 'room-icon-' + thing['icon'], 'decorIcons': [room.icon(name, choice) for choice in choices]}
    if flat:
        fields['scaleAnim'] = False
    return {'name': name, 'DecorStep': fields, 'children': children}


def scene(room):
    top, groups = [], []
    for group in room.groups:
        steps = [step(room, thing) for thing in group]
        if len(steps) > 1:
            names = [thing['name'] for thing in group]
            steps = [{'name': 'group-' + names[0], 'DecorStepList': {'steps': names}, 'children': steps}]
        top += steps
        groups.append(steps[0]['name'])
    always = [{'name': thing['name'], **picture(room, thing, room.look(thing['name'])), **moved(thing)} for thing in room.also if 'since' not in thing]
    fields = {'roomDecorId': room.number, 'finalRewards': room.plan['reward']}
    if 'tutorial' in room.plan:
        fields['tutorialStep'] = room.plan['tutorial']
    camera = {'name': 'camera', 'tag': 'MainCamera', 'z': -10, 'Camera': {'orthographicSize': CAMERA}}
    camera['RoomCamera'] = {'sceneRect': [WIDTH, HEIGHT], 'camOrthoRef': CAMERA}
    room_object = {'name': 'Room', 'layer': 'Room', 'RoomDecorScene': fields}
    room_object['children'] = [camera, *always, {'name': 'decorStepList', 'DecorStepList': {'steps': groups}, 'children': top}]
    return {'pages': [f'room-{room.number}', 'rooms', 'ui'], 'children': [room_object]}
