# A fault in a town's layout stops the build of the towns; the error names the file and the fault.
set -eu
/usr/bin/python3 - <<'PYTHON'
import importlib.util
spec = importlib.util.spec_from_file_location('towns', 'tools/art/make-towns.py')
towns = importlib.util.module_from_spec(spec)
spec.loader.exec_module(towns)

FILE = 'content/towns/town-1/layout.json'
good = open(FILE, encoding='utf-8').read()
hotel = next(line for line in good.splitlines() if '"hotel"' in line)
bridge = next(line for line in good.splitlines() if '"bridge"' in line)


def said(text):
    try:
        town = towns.Town('town-1', text)
        for region in range(len(town.regions)):
            town.region(region)
    except towns.Fault as fault:
        return str(fault)


def without(line, key):
    values = towns.json.loads(line.rstrip(','))
    del values[key]
    return towns.json.dumps(values) + ','


faults = [
    (hotel, without(hotel, 'pos'), 'hotel has no "pos"'),
    (hotel, without(hotel, 'tap'), 'hotel has no "tap"'),
    (hotel, without(hotel, 'picture'), ' has no "picture"'),
    (hotel, without(hotel, 'kind'), 'hotel: unknown kind "None"'),
    (hotel, hotel.replace('"id": 1,', '"id": 2,'), 'the buildings must have the ids 0 to 26, each once'),
    (hotel, hotel.replace('"region": 1,', '"region": "1",'), '"region" of hotel must be a number'),
    (hotel, hotel.replace('"pos": [', '"pos": [3, '), '"pos" of hotel must be 2 numbers'),
    (hotel, hotel.replace('[-11', '[-91'), 'hotel is far outside the map'),
    (hotel, hotel.replace('[-11', '[-31'), 'hotel is too far left'),
    (hotel, hotel.replace('"pos"', '"scal": 2, "pos"'), 'hotel has the unknown field "scal"'),
    (hotel, hotel.replace('"hotel"', '"motel"'), 'there is no picture content/towns/town-1/buildings/motel-locked.svg'),
    (bridge, without(bridge, 'region'), ' has no "region"'),
    ('"anchor"', '"ankor"', 'region 0 has no "anchor"'),
    (hotel, hotel.replace('{', '{,'), ':%d: ' % (good[:good.index(hotel)].count('\n') + 1))]
assert said(good) is None, said(good)
for old, new, expected in faults:
    answer = said(good.replace(old, new, 1))
    assert answer and answer.startswith(FILE) and expected in answer, f'{new}\nsaid {answer}\nand not {expected}'
PYTHON
