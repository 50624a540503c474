"""The backgrounds of levels show houses of the towns. For each house, this writes a look that covers the finished picture with the
ruin until the player has restored the house, and tells the game which building it is.
"""
import json, os

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
READS = ['content/towns', 'content/art/recipes/places.json']
MOMENTS = {'loading': '', 'board': '-board', 'win': '-win'}


def read(*path):
    with open(os.path.join(ROOT, *path), encoding='utf-8') as f:
        return json.load(f)


def make(folder, jobs):
    ids = {}                                            # look of the finished house -> id of the building
    for town in sorted(os.listdir(os.path.join(ROOT, 'content', 'towns'))):
        if os.path.exists(os.path.join(ROOT, 'content', 'towns', town, 'layout.json')):
            buildings = [item for item in read('content', 'towns', town, 'layout.json')['items'] if item['kind'] == 'building']
            ids.update({f'{town}-{item["picture"]}-available': item['id'] for item in buildings})
    recipes = read('content', 'art', 'recipes', 'places.json')
    looks, houses = {}, {}
    for place in recipes['places']:
        whole = [layer['look'] for layer in recipes['looks'][f'place-{place}']['layers'] if layer.get('look') in ids]
        houses[place] = [ids[look] for look in whole]
        for look in whole:
            for moment, ending in MOMENTS.items():
                whole_place = f'place-{place}{ending}'
                ruin = {look: look.replace('-available', '-broken')}
                looks[f'{whole_place}-{ids[look]}'] = {'pages': f'place-{place}/{moment}', 'of': whole_place, 'with': ruin}
    for file, content in (('recipes/unrestored.json', {'looks': looks}), ('game/place-houses.json', houses)):
        os.makedirs(os.path.dirname(os.path.join(folder, file)), exist_ok=True)
        with open(os.path.join(folder, file), 'w', encoding='utf-8') as f:
            json.dump(content, f, indent=1)
