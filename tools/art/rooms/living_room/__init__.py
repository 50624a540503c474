"""Mila's living room. It was her grandma's, and nobody has used it for years."""
from ..bay import by_day
from ..kit import Drawing, at, corners, pattern, thing
from . import furniture, hearth, old, seats, things, walls, window

STEPS = {
    'remove-old-1': thing(900, 760, 728, lambda _: old.old_things(1), [0]),
    'wallpaper': pattern(walls.WALL_WIDTH, 620, walls.wallpaper),
    'remove-old-2': thing(1560, 820, 580, lambda _: old.old_things(2), [0]),
    'floor': pattern(walls.FLOOR_WIDTH, 460, walls.floor),
    'window': thing(350, 390, 184, lambda choice: at(0, 0, window.window(choice), 0.9), [0, 1, 2, 3]),
    'remove-old-3': thing(330, 226, 192, lambda _: old.old_things(3), [0]),
    'sofa': thing(640, 320, 296, lambda choice: at(0, 0, seats.sofa(choice), 0.95)),
    'curtains': thing(470, 480, 230, lambda choice: at(0, 0, window.curtains(choice), 0.84)),
    'small-carpet': thing(380, 120, 58, lambda choice: things.rug(306, 84, choice)),
    'fireplace': thing(366, 690, 656, lambda choice: at(0, 0, hearth.fireplace(choice), 0.92), [0, 1, 2, 3]),
    'big-carpet': thing(920, 170, 78, lambda choice: things.rug(880, 130, choice)),
    'coffee-table-1': thing(330, 234, 200, furniture.table),
    'floor-lamp': thing(260, 420, 400, lambda choice: at(0, 0, things.lamp(choice), 0.8), piece=(40, 14, 180)),
    'pillows': thing(460, 200, 190, lambda choice: at(0, 0, seats.pillows(choice), 0.95), piece=(8, -28, 170)),
    'chair': thing(300, 330, 296, lambda choice: at(0, 0, seats.chair(choice), 0.92)),
    'bookshelf': thing(230, 70, 14, lambda choice: at(0, 0, furniture.shelf(choice), 0.86)),
    'cupboard': thing(340, 326, 292, lambda choice: at(0, 0, furniture.cupboard(choice), 0.84)),
    'bookcase-things': thing(250, 480, 475, furniture.books),
    'bookshelf-things': thing(220, 100, 90, lambda choice: at(0, 0, furniture.treasures(choice), 0.84)),
    'big-picture': thing(350, 250, 122, lambda choice: at(0, 0, things.picture(choice), 0.9)),
    'tv-table': thing(300, 154, 124, lambda choice: at(0, 0, furniture.tvtable(choice), 0.8)),
    'coffee-table-2': thing(150, 150, 130, lambda choice: at(0, 0, furniture.side_table(choice), 0.84)),
    'tv': thing(240, 240, 226, lambda choice: at(0, 0, furniture.tvset(choice), 0.86)),
    'phone': thing(140, 110, 96, lambda choice: at(0, 0, things.phone(choice), 0.86)),
    'vase-1': thing(150, 170, 158, lambda choice: at(0, 0, things.vase(choice, second=False), 0.82)),
    'clock': thing(140, 166, 72, lambda choice: at(0, 0, things.clock(choice), 0.92)),
    'bra': thing(190, 190, 106, lambda choice: at(0, 0, things.wall_lamp(choice), 0.9)),
    'photo': thing(100, 130, 118, lambda choice: at(0, 0, things.photo(choice), 0.84)),
    'tree': thing(300, 390, 370, lambda choice: at(0, 0, things.tree(choice), 0.84)),
    'wall-decor': thing(110, 230, 112, lambda choice: at(0, 0, things.wall_decor(choice), 0.74)),
    'vase-2': thing(150, 170, 158, lambda choice: at(0, 0, things.vase(choice, second=True), 0.82)),
    'cat-house': thing(430, 326, 288, lambda choice: at(0, 0, things.cathouse(choice), 0.92)),
}
ALSO = {
    'bookcase': thing(286, 524, 498, furniture.bookcase),
    'view': thing(234, 294, 147, lambda: at(0, 0, by_day(), 0.84)),  # covers the panes; the frame hides its edges, even while that grows
    'marks': thing(84, 200, 190, walls.marks),
    'sun': Drawing((480, 216), (0, 0), window.sun_patch),
    'air': Drawing((480, 216), (0, 0), window.sunlight),
    'glow': thing(560, 240, 120, hearth.fire_glow),
    'fire-1': thing(160, 130, 124, lambda: at(0, 0, hearth.fire(1), 0.92)),
    'fire-2': thing(130, 160, 150, lambda: at(0, 0, hearth.fire(2), 0.92)),
    'fire-3': thing(110, 110, 100, lambda: at(0, 0, hearth.fire(3), 0.92)),
    'logs': thing(170, 70, 58, lambda: at(0, 0, hearth.fire(0), 0.92)),
    'steam': thing(70, 80, 70, things.steam),
    'shade': Drawing((480, 216), (0, 0), lambda: corners(0.24)),
}
