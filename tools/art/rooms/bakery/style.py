# Choice 1 is like a crust: honey wood, copper and a little sage; 2 like enamel: white, sky and steel; 3 like icing: pink, cream, sprinkles.
STYLES = {
    0: dict(main='dust', metal='soot'),
    1: dict(main='honey', metal='copper'),
    2: dict(main='sky', metal='steel'),
    3: dict(main='pink', metal='gold'),
}


def metal_of(choice):
    return STYLES[choice]['metal']
