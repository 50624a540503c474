"""Leo's bakery. From left to right: door and shop window, cake display, dough table, big oven, sink."""
from ..kit import Drawing, at, corners, pattern, sunbeam, thing
from . import furniture, lights, old, openings, oven, things, walls

STEPS = {
    'remove-old': thing(1000, 420, 385, old.old, [0]),
    'wallpaper': pattern(480, 620, walls.wallpaper),
    'floor': pattern(480, 460, walls.floor),
    'window': thing(470, 390, 200, openings.window, [0, 1, 2, 3]),
    'door': thing(290, 520, 500, openings.door, [0, 1, 2, 3]),
    'forge': thing(480, 700, 675, oven.forge, [0, 1, 2, 3]),
    'oven-handle': thing(190, 60, 222, oven.oven_handle, [0]),
    'table': thing(490, 240, 215, furniture.table),
    'shelf': thing(250, 150, 100, furniture.shelf),
    'lamp': thing(310, 330, 20, things.lamp),
    'curtains': thing(490, 380, 205, openings.curtains),
    'small-carpet': thing(300, 120, 55, lambda choice: things.rug(262, 84, choice)),
    'basket': thing(200, 165, 150, things.basket),
    'showcase': thing(576, 416, 382, furniture.showcase),
    'cupboard': thing(280, 360, 340, furniture.cupboard),
    'sink': thing(260, 330, 312, furniture.sink),
    'tools': thing(240, 175, 20, things.tools),
    'towel': thing(110, 156, 22, things.towel),
    'bag': thing(300, 280, 258, things.bag),
    'big-carpet': thing(684, 164, 74, lambda choice: things.rug(640, 126, choice)),
    'clock': thing(140, 130, 60, things.clock),
    'mirror': thing(146, 182, 84, things.mirror),
    'hanger': thing(140, 190, 25, things.hanger),
    'dried-grass': thing(156, 146, 18, things.herbs),
    'vase': thing(130, 166, 152, things.vase),
    'garland': thing(1780, 120, 20, lights.garland),
    'light': thing(1780, 580, 80, lights.light),
}
ALSO = {
    'shade': Drawing((480, 216), (0, 0), lambda: corners(0.24)),
    'sun': Drawing((480, 216), (0, 0), lambda: sunbeam('M760 700H910L690 1010H510ZM930 700H1080L860 1010H680Z')),
    'glow': Drawing((480, 216), (0, 0), lambda: at(0, 0, lights.glow(), 0.2)),
}
