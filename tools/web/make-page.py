#!/usr/bin/env python3
"""Puts the browser's page together: make-page.py BUILD CONTENT… --out DIR [--pictures]

BUILD holds cloverbay.js and cloverbay.wasm; earlier CONTENT folders win. In DIR: index.html, which names all others; they bear the
hash of what is inside, so a browser may keep them for ever. Text and program lie there packed as well (NAME.br, NAME.gz).
Pictures: as WebP from the finished pages, --pictures: all of them now; else tools/web/serve.js makes each when it is asked for.
"""
import argparse, ctypes, glob, hashlib, io, json, os, shutil, struct, subprocess
from concurrent.futures import ProcessPoolExecutor

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
QUALITY = 75
LEFT_OUT = ('art/', 'levels/motifs/', 'levels/plan.csv', 'Match3Levels/', 'towns/', 'players/', 'replays/', 'packed.json', 'made-from')      # only the build reads them


def picture(task):
    page, source, target = task
    from PIL import Image
    lz4 = ctypes.CDLL('liblz4.so.1')
    width, height = map(int, page['size'])
    with open(source, 'rb') as f:
        packed = f.read()
    strip, pixels, at = ctypes.create_string_buffer(width * 4 * 64), [], 0
    while at < len(packed):
        length = struct.unpack_from('<I', packed, at)[0]
        size = lz4.LZ4_decompress_safe(packed[at + 4:at + 4 + length], strip, length, len(strip))
        pixels.append(strip.raw[:size])
        at += 4 + length
    image = Image.frombuffer('RGBa', (width, height), b''.join(pixels), 'raw', 'RGBa', 0, 1).convert('RGBA')
    image.save(target + '.new', format='WEBP', quality=QUALITY, method=4)
    os.replace(target + '.new', target)


def main():
    args = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    args.add_argument('build'), args.add_argument('content', nargs='+'), args.add_argument('--out', required=True)
    args.add_argument('--pictures', action='store_true'), args.add_argument('--only', help='make this picture'), args.add_argument('--jobs', type=int, default=os.cpu_count())
    args = args.parse_args()
    art = next(c for c in args.content if os.path.exists(os.path.join(c, 'atlas.json')))
    with open(os.path.join(art, 'atlas.json')) as f:
        pages = json.load(f)['pages']
    shots = os.path.join(ROOT, '.cache', 'web')                       # their names hold what they were made from
    os.makedirs(shots, exist_ok=True), os.makedirs(args.out, exist_ok=True)
    target = lambda page: os.path.join(shots, f"{page['file'][:-5]}-q{QUALITY}.webp")
    tasks = [(p, os.path.join(art, p['file']), target(p)) for p in pages if not os.path.exists(target(p)) and (args.pictures or os.path.basename(target(p)) == args.only)]
    with ProcessPoolExecutor(args.jobs) as jobs:
        list(jobs.map(picture, tasks))
    if args.only:
        return

    def put(name, data):
        stem, ending = os.path.splitext(name)
        name = f'{stem}-{hashlib.sha256(data).hexdigest()[:12]}{ending}'
        file = os.path.join(args.out, name)
        kept.add(name)
        if not os.path.exists(file):
            with open(file, 'wb') as f:
                f.write(data)
        return {'name': name, 'size': len(data)}

    kept, files = set(), {}
    for folder in reversed(args.content):
        for file in glob.glob(os.path.join(folder, '**'), recursive=True):
            path = os.path.relpath(file, folder)
            if os.path.isfile(file) and (not path.startswith(LEFT_OUT) or path == 'art/motion/motion.json') and not path.endswith('.page'):
                files[path] = file

    def pack(name, wanted):
        names = sorted(p for p in files if wanted(p))
        parts = [open(files[p], 'rb').read() for p in names]
        index = json.dumps([[p, len(d)] for p, d in zip(names, parts)]).encode()
        return put(name, struct.pack('<I', len(index)) + index + b''.join(parts))

    # Sounds may come after the start: until then the game knows their lengths, which stand in their last page.
    frames = {}
    for path in files:
        if path.startswith('audio/') and path.endswith('.ogg'):
            data = open(files[path], 'rb').read()
            frames[os.path.basename(path)[:-4]] = struct.unpack_from('<q', data, data.rfind(b'OggS') + 6)[0]
    files['late-sounds.json'] = os.path.join(args.out, 'late-sounds.json')
    with open(files['late-sounds.json'], 'w') as f:
        json.dump(frames, f)
    of = lambda scale, *groups: [p['file'] for g in groups for p in pages if p['group'] == g and p['scale'] in (0, scale)]
    start = ('start', 'place-harbour/loading')                        # with what the first curtain shows
    farPlaces = sorted({p['group'] for p in pages if p['group'].startswith('place-') and 'harbour' not in p['group']})
    firstHour = ('ui', 'board', 'place-harbour/board', 'place-harbour/win', 'town', 'town-things', 'towns', 'town-1', 'town-1/ground', 'people', 'events', *farPlaces)

    read = lambda name: open(os.path.join(args.build, name), 'rb').read()
    listing = {'start': [put('cloverbay.wasm', read('cloverbay.wasm')), pack('texts.data', lambda p: not p.startswith('audio/'))],
               'later': [pack('sounds.data', lambda p: p.startswith('audio/'))],
               'first': [of(1, *start), of(2, *start)], 'ahead': [of(1, *firstHour), of(2, *firstHour)],
               'script': put('cloverbay.js', read('cloverbay.js'))['name'],
               'pages': {p['file']: 'pictures/' + os.path.basename(target(p)) for p in pages}}
    with open(os.path.join(ROOT, 'tools', 'web', 'index.html'), encoding='utf-8') as f:
        page = f.read().replace('<script src="disk.js"></script>', '<script>\n' + open(os.path.join(ROOT, 'tools', 'web', 'disk.js')).read() + '</script>').replace('/*FILES*/null', json.dumps(listing))
    with open(os.path.join(args.out, 'index.html'), 'w', encoding='utf-8') as f:
        f.write(page)
    shutil.copytree(os.path.join(ROOT, 'content', 'legal'), os.path.join(args.out, 'legal'), dirs_exist_ok=True)
    if not os.path.exists(os.path.join(args.out, 'pictures')):
        os.symlink(shots, os.path.join(args.out, 'pictures'))
    for name in os.listdir(args.out):
        if name.split('.br')[0] not in kept | {'index.html', 'pictures', 'legal'}:
            os.remove(os.path.join(args.out, name))


main()
