"""Reads content/rooms: the places of things, the order in which they are bought, and their prices."""
import importlib, json, os, re

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__)))))
FOLDER = os.path.join(ROOT, 'content', 'rooms')
WIDTH, HEIGHT = 2400, 1080


class Room:
    def __init__(self, name):
        with open(os.path.join(FOLDER, name + '.json'), encoding='utf-8') as f:
            plan = json.loads(re.sub(r'^\s*//.*', '', f.read(), flags=re.M))
        drawn = importlib.import_module('.' + name.replace('-', '_'), __package__)
        self.name, self.number, self.plan = name, plan['room'], plan
        self.groups = plan['steps']
        self.steps = [step for group in self.groups for step in group]
        self.also = plan['also']
        self.drawings = {**drawn.STEPS, **drawn.ALSO}
        self.step_drawings = drawn.STEPS
        wanted, there = [thing['name'] for thing in self.steps + self.also], list(self.drawings)
        if sorted(wanted) != sorted(there):
            raise SystemExit(f'{name}: these things have a place but no drawing, or a drawing but no place: {set(wanted) ^ set(there)}')

    def look(self, name, choice=None):
        "The name of a thing's look, unique in the whole game."
        return f'room-{self.number}-{name}' + ('' if choice is None else f'-{choice or "old"}')

    def has_outline(self, name):
        "Whether a step shows a silhouette while it can be bought. It does if there is nothing old in its place."
        drawing = self.drawings[name]
        return 0 not in drawing.looks and drawing.size[0] <= 1000

    def icon(self, name, choice):
        return self.look(name, choice) + ('-piece' if self.drawings[name].piece else '')

    def places(self, thing):
        "The places of a thing's 0, 0, one for each copy."
        if 'repeat' in thing:
            x, y, times = thing['repeat']
            return [(x + i * self.drawings[thing['name']].size[0], y) for i in range(times)]
        return thing['at'] if isinstance(thing['at'][0], list) else [thing['at']]


def all_rooms():
    return [Room(file[:-5]) for file in sorted(os.listdir(FOLDER))]
