# Choice 1 is the harbour, 2 the meadow, 3 the evening.
STYLES = {
    1: dict(main='navy', a='sky', b='white', w='white', p='#FFFFFF', acc='coral', leg='wood'),
    2: dict(main='meadow', a='meadow', b='butter', w='wood', p='#FFF9DC', acc='terra', leg='wood'),
    3: dict(main='berry', a='berry', b='gold', w='choc', p='#FFD650', acc='lilac', leg='choc'),
}
