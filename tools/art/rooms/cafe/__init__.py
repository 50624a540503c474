"""Nella's café: two thirds inside, the right third a terrace above the bay."""
from ..kit import Drawing, at, corners, pattern, thing
from . import counter, old, outside, signs, tables, terrace, walls

STEPS = {
    'remove-old': thing(1040, 800, 720, old.buckets, [0]),
    'walls': pattern(500, 620, walls.walls),
    'floor': pattern(500, 460, walls.floor),
    'bar1': thing(700, 250, 225, counter.bar1),
    'bar2': thing(700, 110, 55, counter.bar2, piece=(0, -32, 170)),
    'lamps': thing(620, 370, 0, lambda choice: at(0, 0, counter.lamps(choice), 0.88), piece=(60, 90, 170)),
    'coffee-machine': thing(340, 380, 365, lambda choice: at(0, 0, counter.machine(choice), 0.9)),
    'bar-cabinet': thing(260, 250, 130, lambda choice: at(0, 0, counter.cabinet(choice), 0.86)),
    'table': thing(360, 220, 196, tables.table, [0, 1, 2, 3]),
    'bar-chairs': thing(500, 360, 342, counter.stools),
    'chairs': thing(520, 300, 278, tables.chairs),
    'blind': thing(660, 240, 20, terrace.awning, [0, 1, 2, 3]),
    'wall-poster': thing(190, 220, 110, lambda choice: at(0, 0, signs.poster(choice), 0.88)),
    'fridge': thing(230, 430, 412, lambda choice: at(0, 0, counter.fridge(choice), 0.92)),
    'mat': thing(230, 110, 55, lambda choice: at(0, 0, terrace.mat(choice), 0.84)),
    'cupboard': thing(310, 380, 362, lambda choice: at(0, 0, counter.cupboard(choice), 0.92)),
    'food-table': thing(500, 370, 344, tables.foodtable),
    'menu': thing(210, 290, 272, terrace.menu),
    'flowerbed': thing(460, 220, 204, terrace.flowerbed, [0, 1, 2, 3]),
    'basket-of-flowers': thing(200, 230, 4, lambda choice: at(0, 0, terrace.basket(choice), 0.86)),
    'wine-barrels': thing(300, 260, 240, lambda choice: at(0, 0, tables.barrels(choice), 0.9)),
    'flowers': thing(130, 150, 140, lambda choice: at(0, 0, tables.flowers(choice), 0.9)),
    'icebucket': thing(140, 170, 158, tables.icebucket),
    'lamp-table': thing(250, 230, 215, tables.tablelamp),
    'jukebox': thing(320, 450, 430, counter.jukebox),
    'garlands': pattern(500, 130, signs.garland, [1, 2, 3], piece=(120, -20, 150)),
    'neon-sign': thing(390, 350, 175, lambda choice: at(0, 0, signs.neon(choice), 0.88)),
}
ALSO = {
    'bay': Drawing((900, 650), (0, 0), outside.bay),
    'terrace': Drawing((900, 460), (0, 0), outside.terrace),
    'sill': Drawing((50, 440), (0, 0), outside.sill),
    'railing': Drawing((880, 170), (20, 50), outside.railing),
    'post': Drawing((100, 680), (30, 0), outside.post),
    'shade': Drawing((480, 216), (0, 0), lambda: corners(0.2)),
    'sun': Drawing((480, 216), (0, 0), outside.evening_sun),
    'air': Drawing((480, 216), (0, 0), outside.evening_air),
}
