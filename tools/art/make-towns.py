"""Makes both towns from content/towns: looks, the ground's tiles, the houses' templates and the two scenes. build-art.py
calls it. The scenes aren't edited by hand; docs/town.md explains how to move a house."""
import json, os, re, shutil, sys
from concurrent.futures import ThreadPoolExecutor
from PIL import Image

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
TOWNS = os.path.join(ROOT, 'content', 'towns')
READS = ['content/towns']

UNIT = 100                                  # px in a unit of the scene
MAP = (64, 36)                              # units; the sky's tiles cover its upper part, the ground's tiles all of it
TILES = 4                                   # rows and columns of the finished tiles
CAMERA_Z, GROUND_Z, MIDDLE_Z = -40, 40, 18  # the z of things is MIDDLE_Z plus their y, so that lower ones are in front
ARROW_Z = -1                                # in front of the whole town, behind a highlighted house
STATES = ['locked', 'broken', 'available']  # in the order of BuildingState
# `sea`: px of sea that are added at the left, so that the camera can move the houses there out from under the event buttons.
TOWN = {'town-1': {'id': 1, 'first': 0, 'last': 26, 'scene': 'Town', 'sea': 480},
        'town-2': {'id': 2, 'first': 27, 'last': 43, 'scene': 'Towns/Town2', 'sea': 0}}
BUTTONS = 6.5                               # units at the left edge in which a house would be covered by the event buttons
LAMPS = {'town-1': {'lamp': 'lamp-off'},
         'town-2': {'lantern-post': 'lantern-post-off', 'lantern-post-teal': 'lantern-post-teal-off'}}
# The animations (in content/animations) of things that move by themselves. Each key is the beginning of the pictures' names.
LIVES = {'boat': 'town-afloat', 'rowboat': 'town-afloat', 'buoy': 'town-afloat', 'lily': 'town-afloat', 'palm': 'town-sways', 'reeds': 'town-sways',
         'tree-gold': 'town-sways', 'tree-blossom': 'town-sways', 'tree-orange': 'town-sways', 'sheep': 'town-sheep', 'fire-ring': 'town-fire'}


class Fault(Exception):
    pass


# The keys that an item of a layout must have, by kind, and those it may have. The number is the length of the key's list; 0: the
# key has a single number instead of a list.
MUST = {'building': {'id': 0, 'region': 0, 'tap': 4}, 'bridge': {'region': 0}, 'train': {'tap': 4}, 'lamp': {}, 'nature': {}, 'decor': {}}
MAY = {'scale': 0, 'depth': 0}


class Town:
    def __init__(self, name, text=None):                # text: another layout, for tests
        self.name, self.info, self.file = name, TOWN[name], f'content/towns/{name}/layout.json'
        if text is None:
            with open(os.path.join(ROOT, self.file), encoding='utf-8') as f:
                text = f.read()
        try:
            layout = json.loads(text)
        except json.JSONDecodeError as error:
            raise Fault(f'{self.file}:{error.lineno}: {error.msg}')
        self.regions, self.items = (layout.get(part, []) for part in ('regions', 'items'))
        self.looks, self.larger, self.templates, self.drawings = {}, {}, {}, {}
        self.of = lambda kind: [i for i in self.items if i['kind'] == kind]
        self.check()

    def check(self):
        for number, region in enumerate(self.regions):
            self.check_values(f'region {number}', region, {'anchor': 2}, {'place'})
        for item in self.items:
            what = item.get('picture') or json.dumps(item)
            if item.get('kind') not in MUST:
                self.fail(f'{what}: unknown kind "{item.get("kind")}"')
            self.check_values(what, item, {'pos': 2, **MUST[item['kind']]}, {'kind', 'picture'})
            if not all(abs(v) <= half + 3 for v, half in zip(item['pos'], (MAP[0] / 2, MAP[1] / 2))):
                self.fail(f'{what} is far outside the map, at {item["pos"]}')
            if item['kind'] == 'lamp' and what not in LAMPS[self.name]:
                self.fail(f'{what} has no picture of it unlit in LAMPS')
        self.houses = sorted(self.of('building'), key=lambda h: h['id'])
        if [h['id'] for h in self.houses] != list(range(self.info['first'], self.info['last'] + 1)):
            self.fail(f'the buildings must have the ids {self.info["first"]} to {self.info["last"]}, each once')
        for house in self.houses:
            if house['pos'][0] + MAP[0] / 2 + self.info['sea'] / UNIT < BUTTONS:
                self.fail(f'{house["picture"]} is too far left: the event buttons would cover it')
        if any(a['region'] > b['region'] for a, b in zip(self.houses, self.houses[1:])):
            self.fail('the ids of the buildings must follow the regions')
        if {h['region'] for h in self.houses} != set(range(len(self.regions))):
            self.fail('each region needs a building, and each building a region')
        if sorted(b['region'] for b in self.of('bridge')) != list(range(1, len(self.regions))):
            self.fail('each region but the first needs a bridge')

    def check_values(self, what, values, must, texts=frozenset()):
        for key in (*must, *sorted(texts)):
            if key not in values:
                self.fail(f'{what} has no "{key}"')
        for key, value in values.items():
            count = {**must, **MAY}.get(key)
            if key not in texts and count is None:
                self.fail(f'{what} has the unknown field "{key}"')
            numbers = value if isinstance(value, list) and len(value) == count else [value]
            if key not in texts and (len(numbers) != max(count, 1) or not all(type(n) in (int, float) for n in numbers)):
                self.fail(f'"{key}" of {what} must be {f"{count} numbers" if count else "a number"}')

    def fail(self, what):
        raise Fault(f'{self.file}: {what}')

    def look(self, picture, folder='parts', pages=None):
        "Makes a look of a drawing and returns its name. The drawing's 0, 0 is the point where the thing touches the ground."
        file = f'{self.name}/{folder}/{picture}.svg'
        look = f'{self.name}-{picture}'
        if look not in self.looks:
            if not os.path.exists(os.path.join(TOWNS, file)):
                self.fail(f'there is no picture content/towns/{file}')
            self.drawings[look] = file
            self.looks[look] = {**drawn(file, look), **({'pages': pages} if pages else {})}
        return look

    def template(self, name, content):
        self.templates[f'Towns/{name}'] = content
        return f'Towns/{name}'

    # ---- things and their places

    def place(self, item):
        scale = {'scale': [item['scale']] * 2 + [1]} if item.get('scale', 1) != 1 else {}
        return {'at': item['pos'], 'z': round(MIDDLE_Z + item.get('depth', item['pos'][1]), 2), **scale}

    def plain(self, item):
        look, (x, y) = self.look(item['picture']), item['pos']
        lives = next((move for name, move in LIVES.items() if item['picture'].startswith(name)), None)
        if not lives:
            return {**self.place(item), 'sprite': look}
        own_speed = round(0.75 + abs(7.3 * x + 3.1 * y) % 1 / 2, 2)             # so that things with the same animation don't move in step
        light = [{'name': 'light', 'at': [0, -0.7], 'z': 0.01, 'sprite': 'town-highlight'}] if lives == 'town-fire' else []
        return {**self.place(item), 'Animator': {'animation': lives, 'speed': own_speed}, 'children': [*light, {'name': 'it', 'sprite': look}]}

    def lamp(self, item):
        return {**self.place(item), 'BoxCollider': {'size': [0.7, 1.7], 'offset': [0, 0.8]}, 'LampLight': {'animators': ['.']}, 'Animator': {'animation': 'lamp'},
                'children': [{'name': 'off', 'active': False, 'sprite': self.look(LAMPS[self.name][item['picture']])},
                             {'name': 'on', 'sprite': self.look(item['picture'])}]}

    def tapped(self, item, selector):
        """An object that can be tapped, highlighted and pointed at. Its position is the middle of its tap box, so that the camera centres
        on that; its pictures are moved back down to the ground."""
        left, bottom, right, top = item['tap']
        middle = [round((left + right) / 2, 3), round((bottom + top) / 2, 3)]
        place, feet = self.place(item), [-middle[0], -middle[1]]
        return {**place, 'name': item['picture'], 'at': [round(item['pos'][0] + middle[0], 3), round(item['pos'][1] + middle[1], 3)],
                'BoxCollider': {'size': [round(right - left, 2), round(top - bottom, 2)]},
                'children': [{'name': 'highlight', 'active': False, 'Animator': {'animation': 'town-highlight'}, 'children': [
                                 {'name': 'glow', 'children': [{'at': [0, -2.1], 'sprite': 'town-highlight'}]},
                                 {'name': 'hand', 'at': [0.9, -1.1], 'angle': 22, 'order': 5, 'sprite': 'hand'}]},
                             {**selector, 'at': feet},
                             {'name': 'arrowContainer', 'active': False, 'at': [0, round(top - middle[1] + 0.25, 2)], 'z': round(ARROW_Z - place['z'], 2),
                              'BoxCollider': {'size': [0.9, 1.2], 'offset': [0, 0.5]}, 'EventSystemListener': {'childListener': '..'},
                              'Animator': {'animation': 'town-arrow'}, 'children': [{'name': 'arrow', 'sprite': self.look('arrow')}]}]}

    def around(self, name):
        "Things around a house, which are hidden while the house is highlighted. Most houses have none."
        if not os.path.exists(os.path.join(TOWNS, self.name, 'buildings', name + '-around.svg')):
            return {}
        look = self.look(name + '-around', 'buildings', f'{self.name}/{name}')
        return {'TownBuildingAvailable': {}, 'children': [{'name': 'external', 'z': 0.01, 'sprite': look}]}

    def house(self, item):
        templates = []
        for state in STATES:
            name = f'{item["picture"]}-{state}'
            look = self.look(name, 'buildings', f'{self.name}/{name}')
            templates.append(self.template(look, {'sprite': look, **self.around(name)}))
        white = f'{self.name}-{item["picture"]}-white'  # a white flash, which hides the change from one picture to the next
        self.looks[white] = {**self.looks[look], 'pages': f'{self.name}/{item["picture"]}-white', 'layers': [{'part': look, 'tint': {'map': ['#FFF6DC', '#FFF6DC']}}]}
        self.larger[white] = 0.5
        return {**self.tapped(item, {
                    'name': 'selector', 'AssetSelectorTemplate': {'templates': templates, 'targetContainer': 'house'}, 'Animator': {'animation': 'house-whole'},
                    'children': [{'name': 'house', 'children': [{'name': 'white', 'active': False, 'z': -0.01, 'sprite': white}]}]}),
                'TownBuildingObject': {'id': item['id'], 'targetContainer': 'house'}}

    def bridge(self, item):
        looks = [self.look(f'{item["picture"]}-{state}') for state in ('broken', 'restored')]
        templates = [self.template(look, {'sprite': look}) for look in looks]
        return {**self.place(item), 'name': 'bridge', 'TownBridge': {},
                'children': [{'name': 'selector', 'AssetSelectorTemplate': {'templates': templates, 'targetContainer': '.'}},
                             {'name': 'particles', 'active': False, 'at': [0, 0.4], 'z': -2, 'Particles': {'effect': 'bridge-whole'}}]}

    def train(self, item):
        return {**self.tapped(item, {'name': 'targetContainer', 'children': [{'sprite': self.look(item['picture'])}]}),
                'TownPointOfInterestObject': {'id': 'train'}}

    def region(self, number):
        "A region contains its houses, its bridge, and all other things whose nearest house is one of its own."
        near = lambda item: min(self.houses, key=lambda h: sum((a - b) ** 2 for a, b in zip(h['pos'], item['pos'])))['region'] == number
        group = lambda name, kind, make: {'name': name, 'children': [make(i) for i in self.of(kind) if near(i)]}
        mine = [h for h in self.houses if h['region'] == number]
        return {'name': f'region {number}', 'TownRegion': {'id': number, 'buildings': [h['picture'] for h in mine]},
                'children': [{'name': 'areaCameraAnchor', 'at': self.regions[number]['anchor']}, *map(self.house, mine),
                             *(self.bridge(b) for b in self.of('bridge') if b['region'] == number),
                             group('decorCity', 'decor', self.plain), group('decorNature', 'nature', self.plain), group('lamps', 'lamp', self.lamp)]}

    # ---- files for the game

    def ground(self, folder):
        "Combines sky and ground into one picture and cuts it into tiles."
        sea = self.info['sea']
        whole = Image.new('RGB', (sea + MAP[0] * UNIT, MAP[1] * UNIT))
        files = sorted(os.listdir(os.path.join(TOWNS, self.name, 'ground')), reverse=True)     # the sky first, so that the ground covers it
        for file in files:
            *layer, column = re.findall(r'\d+', file)
            tile = Image.open(os.path.join(TOWNS, self.name, 'ground', file)).convert('RGBA')
            whole.paste(tile, (sea + int(column) * tile.width, int(layer[0]) * tile.height if layer else 0), tile)
        if sea:                                                     # repeats the left edge, where the railway's sleepers are 30 px apart
            whole.paste(whole.crop((sea, 0, sea + 1, whole.height)).resize((sea, whole.height)))
            for x in range(0, sea, 30):
                whole.paste(whole.crop((sea, 2950, sea + 30, 3030)), (x, 2950))
        width, height = whole.width // TILES, whole.height // TILES
        for row in range(TILES):
            for column in range(TILES):
                name = f'{self.name}-ground-{row}-{column}'
                x, y = column * width, row * height
                whole.crop((x, y, x + width, y + height)).save(os.path.join(folder, 'pictures', name + '.jpg'), quality=92, subsampling=0)
                self.looks[name] = {'pages': f'{self.name}/ground', 'canvas': [2 * width, 2 * height], 'unit': UNIT, 'picture': f'pictures/{name}.jpg'}
                yield {'at': [(x - sea + width / 2) / UNIT - MAP[0] / 2, MAP[1] / 2 - (y + height / 2) / UNIT], 'sprite': name}

    def scene(self, folder):
        sea = self.info['sea'] / UNIT
        return {
            'pages': ['ui', 'towns', self.name, f'{self.name}/ground'],
            'children': [{
                'name': 'Town', 'TownManager': {'townId': self.info['id'], 'regions': [f'region {n}' for n in range(len(self.regions))]},
                'children': [
                    # Half a unit smaller than the picture on each side, because the player can drag the map half a unit beyond this box.
                    {'name': 'scrollView', 'z': GROUND_Z, 'BoxCollider': {'size': [sea + MAP[0] - 1, MAP[1] - 1], 'offset': [-sea / 2, 0]},
                     'DragZoom2dCamera': {'startZoomSize': 7.5},
                     'children': [{'name': 'ground', 'children': list(self.ground(folder))},
                                  {'name': 'camera', 'z': CAMERA_Z - GROUND_Z, 'tag': 'MainCamera', 'Camera': {'orthographicSize': 7.5},
                                   'children': [{'name': 'sunlight', 'z': 5, 'sprite': 'town-sunlight', 'SpriteRenderer': {'color': '#FFFFFF73'}}]}]},
                    *map(self.region, range(len(self.regions))), *map(self.train, self.of('train'))]}]}


def drawn(file, part):
    "The recipe for a look that shows one drawing, with 100 px per unit."
    with open(os.path.join(TOWNS, file), encoding='utf-8') as f:
        x, y, w, h = map(float, re.search(r'viewBox="([^"]+)"', f.read())[1].split())
    return {'canvas': [2 * w, 2 * h], 'pivot': [round(-x / w, 4), round((y + h) / h, 4)], 'unit': UNIT, 'layers': [{'part': part}]}


def write(folder, file, content):
    path = os.path.join(folder, file)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path, 'w', encoding='utf-8') as f:
        json.dump(content, f, indent=1)


def make(folder, jobs):
    for old in os.listdir(folder):
        shutil.rmtree(os.path.join(folder, old)) if os.path.isdir(os.path.join(folder, old)) else os.remove(os.path.join(folder, old))
    for inside in ('drawings', 'pictures'):
        os.makedirs(os.path.join(folder, inside))
    drawings = {'town-highlight': 'parts/highlight.svg', 'town-sunlight': 'parts/sunlight.svg'}
    both = {look: drawn(file, look) for look, file in drawings.items()}
    both['town-sunlight']['pivot'] = [0.958, 1]         # the point where the rays start
    write(folder, 'recipes/towns.json', {'pages': 'towns', 'larger': {'town-sunlight': 0.25}, 'looks': both})

    places = {}                                         # for each building, the background of its levels

    def one(name):
        town = Town(name)
        places.update({h['id']: town.regions[h['region']]['place'] for h in town.houses})
        write(folder, f'game/scenes/{town.info["scene"]}.json', town.scene(folder))
        for path, template in town.templates.items():
            write(folder, f'game/templates/{path}.json', template)
        write(folder, f'recipes/{name}.json', {'pages': name, 'larger': town.larger, 'looks': town.looks})
        return town.drawings
    try:
        with ThreadPoolExecutor(jobs) as pool:
            for more in pool.map(one, TOWN):
                drawings.update(more)
    except Fault as fault:
        sys.exit(str(fault))
    write(folder, 'game/places.json', [places[house] for house in sorted(places)])
    for look, file in drawings.items():
        shutil.copyfile(os.path.join(TOWNS, file), os.path.join(folder, 'drawings', look + '.svg'))
