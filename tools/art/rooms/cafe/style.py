# Choice 1 is mint like the cup on the roof, 2 the paint box with every piece another colour, 3 the night.
MINT, PAINT, NIGHT = 1, 2, 3
PAINT_BOX = ['coral', 'sunny', 'sky', 'leaf', 'lilac', 'mint']
