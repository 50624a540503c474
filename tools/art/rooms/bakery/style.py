# Choice 1 is like a crust: honey wood, copper and a little sage; 2 like enamel: white, sky and steel; 3 like icing: pink, cream, sprinkles.
STYLES = {
    0: dict(a='dust', b='dust', w='dust', met='soot', acc='dust', line='#8F7A63'),
    1: dict(a='honey', b='cream', w='wood', met='copper', acc='sage', line='#E0803C'),
    2: dict(a='sky', b='white', w='white', met='steel', acc='coral', line='#3FA6E0'),
    3: dict(a='pink', b='cream', w='pink', met='gold', acc='mint', line='#F27A9E'),
}


def metal_of(choice):
    return STYLES[choice]['met']
