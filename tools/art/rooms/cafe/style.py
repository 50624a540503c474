# Choice 1 is mint green, like the cup on the roof. 2 has a different colour for every piece. 3 has the colours of the night.
MINT, PAINT, NIGHT = 1, 2, 3
# Each piece has only one of these colours, with white and wood: more would look restless.
PAINT_BOX = ['coral', 'butter', 'sky', 'pear', 'lilac', 'mint']
