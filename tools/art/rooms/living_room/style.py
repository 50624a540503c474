# Choice 1 has the colours of the harbour, 2 those of a meadow, 3 those of the evening.
STYLES = {
    1: dict(main='navy', a='sky', b='white', w='white', p='#FFFFFF', acc='coral', leg='wood'),
    2: dict(main='meadow', a='meadow', b='butter', w='wood', p='#FFF9DC', acc='terra', leg='wood'),
    3: dict(main='berry', a='berry', b='gold', w='choc', p='#FFD650', acc='lilac', leg='choc'),
}
