# Choice 1 is mint like the cup on the roof, 2 the paint box with every piece another colour, 3 the night.
MINT, PAINT, NIGHT = 1, 2, 3
# Each piece has one of these colours, with white and wood: more would be noise.
PAINT_BOX = ['coral', 'butter', 'sky', 'pear', 'lilac', 'mint']
