"""Leo's bakery. From left to right: door and shop window, cake display, dough table, big oven, sink."""
from ..kit import Drawing, at, corners, pattern, thing
from . import furniture, lights, old, openings, oven, things, walls

STEPS = {
    'remove-old': thing(1000, 840, 805, old.old, [0]),
    'wallpaper': pattern(480, 620, walls.wallpaper),
    'floor': pattern(480, 460, walls.floor),
    'window': thing(470, 390, 200, lambda choice: at(0, 0, openings.window(choice), 0.92), [0, 1, 2, 3]),
    'door': thing(290, 526, 500, openings.door, [0, 1, 2, 3]),
    'forge': thing(480, 700, 675, lambda choice: at(0, 0, oven.forge(choice), 0.9), [0, 1, 2, 3]),
    'oven-handle': thing(190, 60, 222, lambda choice: at(0, 0, oven.oven_handle(choice), 0.9), [0]),
    'table': thing(490, 240, 215, furniture.table),
    'shelf': thing(250, 150, 100, lambda choice: at(0, 0, furniture.shelf(choice), 0.94)),
    'lamp': thing(250, 296, 50, lambda choice: at(0, 0, things.lamp(choice), 0.78)),
    'curtains': thing(490, 380, 205, lambda choice: at(0, 0, openings.curtains(choice), 0.92)),
    'small-carpet': thing(300, 120, 55, lambda choice: things.rug(262, 84, choice)),
    'basket': thing(200, 165, 150, things.basket),
    'showcase': thing(576, 416, 382, furniture.showcase),
    'cupboard': thing(280, 360, 340, lambda choice: at(0, 0, furniture.cupboard(choice), 0.86)),
    'sink': thing(260, 330, 312, lambda choice: at(0, 0, furniture.sink(choice), 0.92)),
    'tools': thing(240, 175, 20, lambda choice: at(0, 0, things.tools(choice), 0.88)),
    'towel': thing(110, 156, 22, lambda choice: at(0, 0, things.towel(choice), 0.92)),
    'bag': thing(300, 280, 258, lambda choice: at(0, 0, things.bag(choice), 0.9)),
    'big-carpet': thing(684, 164, 74, lambda choice: things.rug(640, 126, choice)),
    'clock': thing(140, 130, 60, lambda choice: at(0, 0, things.clock(choice), 0.92)),
    'mirror': thing(146, 182, 84, lambda choice: at(0, 0, things.mirror(choice), 0.88)),
    'hanger': thing(140, 190, 25, lambda choice: at(0, 0, things.hanger(choice), 0.9)),
    'dried-grass': thing(156, 146, 18, lambda choice: at(0, 0, things.herbs(choice), 0.88)),
    'vase': thing(130, 166, 152, things.vase),
    'garland': thing(860, 130, 20, lights.garland, piece=(96, -30, 190)),
    'light': thing(1500, 590, 20, lights.light, piece=(20, -52, 280)),
}
ALSO = {
    'shade': Drawing((480, 216), (0, 0), lambda: corners(0.24)),
    'embers': thing(150, 110, 55, oven.embers),
    'sun': Drawing((480, 216), (0, 0), openings.sun_patch),
    'air': Drawing((480, 216), (0, 0), openings.sunlight),
    'glow': Drawing((480, 216), (0, 0), lights.glow),
}
