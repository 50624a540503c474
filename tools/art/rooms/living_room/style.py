# Choice 1 has the colours of the harbour, 2 those of a meadow, 3 those of the evening.
STYLES = {
    1: dict(main='navy', trim='white', wood='white', pattern='#FFFFFF', accent='coral', leg='wood'),
    2: dict(main='meadow', trim='butter', wood='wood', pattern='#FFF9DC', accent='terra', leg='wood'),
    3: dict(main='berry', trim='gold', wood='choc', pattern='#FFD650', accent='lilac', leg='choc'),
}
