#!/usr/bin/env python3
"""Draws all looks (pictures) and packs them into the pages (texture atlases) that the game loads. The build runs it while the
compiler works.

    /usr/bin/python3 tools/art/build-art.py                 draws what has changed since the last time
    /usr/bin/python3 tools/art/build-art.py --out DIR       writes to another folder than .cache/art
    /usr/bin/python3 tools/art/build-art.py --draft         draws in a third of the time, for ordinary screens only, to .cache/draft-art

The folder gets the pages, as compressed pixels with premultiplied alpha; atlas.json, which says where each look is; and the
font. Each group of looks has its own pages, which are packed again only if one of these looks has changed.

PICTURES FROM A PROGRAM. Drawings that are too many to write by hand come from a make-NAME.py in this folder. It has
    READS                 files and folders below the project's root: the program runs again if one of them or the program changes
    make(folder, jobs)    fills the folder .cache/made/NAME, which has the same structure as content/art and still contains the
                          files of the last run. The game finds files in its subfolder game/, such as scenes, as if they were in content/.
"""
import argparse, ctypes, difflib, fcntl, glob, hashlib, importlib.util, inspect, json, os, re, shutil, struct, subprocess, sys, tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(HERE))
CACHE = os.environ.get('ART_CACHE', os.path.join(ROOT, '.cache'))
MADE = os.path.join(CACHE, 'made')
PADDING = 2           # px around each picture, filled with the colours of its edge, so that texture filtering shows no seam
PAGE = {1: 2048, 2: 4096}
LONE = 1_500_000      # px at scale 1; a picture with at least this many, such as a background, gets a page of its own
LONE_COVER = 40_000   # the same for looks with "covers", because their pages are loaded only when they are drawn


def mark_of(*paths):
    "One hash of all files in these paths."
    mark = hashlib.sha1()
    for path in paths:
        below = glob.glob(os.path.join(ROOT, path, '**'), recursive=True) if os.path.isdir(os.path.join(ROOT, path)) else [os.path.join(ROOT, path)]
        for file in sorted(f for f in below if os.path.isfile(f)):
            mark.update(os.path.relpath(file, ROOT).encode())
            with open(file, 'rb') as f:
                mark.update(f.read())
    return mark.hexdigest()


def read_json(file):
    if not os.path.exists(file):
        return {}
    with open(file, encoding='utf-8') as f:
        return json.load(f)


def write(file, text):
    os.makedirs(os.path.dirname(file), exist_ok=True)
    with open(file + '.new', 'w', encoding='utf-8') as f:
        f.write(text)
    os.replace(file + '.new', file)


def run_makers(jobs):
    "Runs the make-*.py whose files have changed. Returns the hashes of everything that they read."
    marks = {}
    for file in sorted(glob.glob(os.path.join(HERE, 'make-*.py'))):
        name = os.path.basename(file)[len('make-'):-len('.py')]
        spec = importlib.util.spec_from_file_location('make_' + name.replace('-', '_'), file)
        maker = importlib.util.module_from_spec(spec)
        spec.loader.exec_module(maker)
        marks[name] = mark_of(file, *maker.READS)
        folder, done = os.path.join(MADE, name), os.path.join(MADE, name + '.made-from')
        if not os.path.exists(done) or open(done).read() != marks[name]:
            os.makedirs(folder, exist_ok=True)
            maker.make(folder, jobs)
            write(done, marks[name])
    for folder in glob.glob(os.path.join(MADE, '*', '')):
        if os.path.basename(folder[:-1]) not in marks:
            shutil.rmtree(folder)
    return json.dumps(marks)


def fetch_packages():
    "Downloads icons and font. All icons together are a hundred megabytes, so only those in recipes are kept."
    wanted = set()
    for file in glob.glob(os.path.join(ROOT, 'content', 'art', 'recipes', '*.json')) + glob.glob(os.path.join(MADE, '*', 'recipes', '*.json')):
        with open(file, encoding='utf-8') as f:
            wanted |= set(re.findall(r'"icon": "([^"]+)"', f.read()))
    icons, font = os.path.join(CACHE, 'icons.json'), os.path.join(CACHE, 'font.ttf')
    if os.path.exists(icons) and os.path.exists(font):
        kept = read_json(icons)
        if wanted <= set(kept['icons']) | set(kept['aliases']):
            return
    with tempfile.TemporaryDirectory(dir=CACHE) as folder:
        for file in ('package.json', 'package-lock.json', '.npmrc'):
            if os.path.exists(os.path.join(HERE, file)):
                shutil.copy(os.path.join(HERE, file), folder)
        done = subprocess.run(['npm', 'ci', '--no-audit', '--no-fund', '--ignore-scripts'], cwd=folder, capture_output=True, text=True)
        if done.returncode:
            sys.exit('The icons and the font could not be fetched:\n' + done.stderr[-2000:])
        modules = os.path.join(folder, 'node_modules')
        every = read_json(os.path.join(modules, '@iconify-json/fluent-emoji/icons.json'))
        known = {*every['icons'], *every['aliases']}
        if unknown := sorted(wanted - known):
            sys.exit('\n'.join(f'There is no icon "{name}". Similar ones: {", ".join(difflib.get_close_matches(name, known, 9, 0.5))}'
                               for name in unknown))
        aliases = {name: every['aliases'][name] for name in wanted if name in every['aliases']}
        names = {aliases[name]['parent'] if name in aliases else name for name in wanted}
        shutil.copy(os.path.join(modules, '@expo-google-fonts/nunito/900Black/Nunito_900Black.ttf'), font)
        write(icons, json.dumps({'icons': {name: every['icons'][name] for name in sorted(names)}, 'aliases': aliases}))


def shelves(boxes, side):
    "Packs boxes into rows, the tallest first. boxes: name -> (width, height); returns a list of pages: name -> (x, y)."
    pages = []
    for name, (w, h) in sorted(boxes.items(), key=lambda b: (-b[1][1], -b[1][0], b[0])):
        for page in pages:
            shelf = next((s for s in page['shelves'] if s['height'] >= h and s['x'] + w <= side), None)
            if not shelf and page['y'] + h <= side:
                shelf = {'x': 0, 'y': page['y'], 'height': h}
                page['shelves'].append(shelf)
                page['y'] += h
            if shelf:
                break
        else:
            shelf = {'x': 0, 'y': 0, 'height': h}
            page = {'y': h, 'shelves': [shelf], 'places': {}}
            pages.append(page)
        page['places'][name] = (shelf['x'], shelf['y'])
        shelf['x'] += w
    return [page['places'] for page in pages]


def lay(page, look, x, y):
    "Puts a look on its page and fills the padding around it with its edge."
    w, h = look.size
    for i in range(1, PADDING + 1):
        page.paste(look.crop((0, 0, w, 1)), (x, y - i))
        page.paste(look.crop((0, h - 1, w, h)), (x, y + h - 1 + i))
    page.paste(look, (x, y))
    for i in range(1, PADDING + 1):
        page.paste(page.crop((x, y - PADDING, x + 1, y + h + PADDING)), (x - i, y - PADDING))
        page.paste(page.crop((x + w - 1, y - PADDING, x + w, y + h + PADDING)), (x + w - 1 + i, y - PADDING))


def save(page, file):
    "Compresses the page in strips of rows, which the game unpacks one by one."
    lz4, thorough, strip = ctypes.CDLL('liblz4.so.1'), 6, 64
    pixels, row = page.tobytes(), page.width * 4
    packed = ctypes.create_string_buffer(lz4.LZ4_compressBound(row * strip))
    with open(file, 'wb') as f:
        for at in range(0, len(pixels), row * strip):
            part = pixels[at:at + row * strip]
            length = lz4.LZ4_compress_HC(part, packed, len(part), len(packed), thorough)
            f.write(struct.pack('<I', length) + packed.raw[:length])


def pack(task):
    "Packs one group at one scale. Returns its pages, and the page and place of each look."
    import draw
    from PIL import Image
    out, group, scale, names, mark, looks = task
    images, trims, pages, places, solid = {}, {}, [], {}, set()
    covers = {n for n in names if 'covers' in draw.LOOKS[n]}
    finished = [n for n in names if 'picture' in draw.LOOKS[n]]             # the same for both scales
    for name in names:
        if name in finished and scale == 2:
            continue
        image = Image.open(draw.finished(name) if name in finished else os.path.join(looks, f'{scale}x', name + '.png')).convert('RGBA')
        trims[name] = [0, 0]
        if 'nine' not in draw.LOOKS[name] and image.getchannel('A').getextrema()[0] == 255:
            solid.add(name)
        if name not in finished and 'nine' not in draw.LOOKS[name]:
            box = image.getchannel('A').getbbox() or (0, 0, 1, 1)
            image, trims[name] = image.crop(box), list(box[:2])
        # Premultiplied alpha, but marked as plain RGBA, so that Pillow doesn't convert it back.
        images[name] = Image.frombytes('RGBA', image.size, image.convert('RGBa').tobytes())
    alone = [n for n, i in images.items() if n in finished or i.width * i.height >= (LONE_COVER if n in covers else LONE) * scale * scale]
    shared = {n: (i.width + 2 * PADDING, i.height + 2 * PADDING) for n, i in images.items() if n not in alone}
    for on_it in shelves(shared, PAGE[scale]) + [{n: (-PADDING, -PADDING)} for n in alone]:
        size = [max(at[i] + images[n].size[i] + 2 * PADDING for n, at in on_it.items()) for i in (0, 1)]
        lone = images[next(iter(on_it))] if min(on_it.values()) < (0, 0) else None
        page = lone or Image.new('RGBA', size)
        for name, (x, y) in on_it.items():
            x, y = x + PADDING, y + PADDING
            if not lone:
                lay(page, images[name], x, y)
            places[name] = {'page': len(pages), 'rect': [x, y, *images[name].size], 'trim': trims[name]}
            if name in draw.BOOK['larger']:
                places[name]['larger'] = draw.BOOK['larger'][name]
            if name in solid:
                places[name]['solid'] = True
        # Named after its pixels, since browsers cache pages by name, and another system may draw the same looks slightly differently.
        file = f'{group.replace("/", "-")}-{scale}x-{hashlib.sha1(page.tobytes()).hexdigest()[:8]}-{len(pages)}.page'
        save(page, os.path.join(out, file))
        pages.append({'file': file, 'group': group, 'scale': 0 if next(iter(on_it)) in finished else scale, 'size': list(page.size), 'covers': covers >= set(on_it)})
    return f'{group} {scale}x', {'made-from': mark, 'pages': pages, 'places': places}


def build(out, jobs, is_draft):
    fetch_packages()
    sys.path.insert(0, HERE)
    import draw
    for path, look in draw.BOOK['paths'].items():
        if look not in draw.LOOKS:
            sys.exit(f'{draw.BOOK["paths"].file[path]}: "{path}" names a look that doesn\'t exist: "{look}"')
    looks, scales, kind = ('drafts', (1,), draw.Draft) if is_draft else ('looks', (1, 2), draw.Drawing)
    looks = os.path.join(CACHE, looks)
    draw.draw(scales=scales, out=looks, jobs=jobs, kind=kind)

    os.makedirs(out, exist_ok=True)
    groups, packed_file = {}, os.path.join(out, 'packed.json')
    looks_of_game = [name for name in draw.LOOKS if draw.pages(name) != 'none']
    for name in looks_of_game:
        groups.setdefault(draw.pages(name), []).append(name)
    before, packed, tasks = read_json(packed_file), {}, []
    method = ''.join(map(inspect.getsource, (shelves, lay, save, pack)))
    for group, names in sorted(groups.items()):
        is_soft = all('blur' in draw.LOOKS[n] for n in names)                # one scale is enough: blurred looks can be enlarged
        for scale in (1,) if is_soft else scales:
            mark = hashlib.sha1(json.dumps([method, PAGE, LONE, LONE_COVER, PADDING, [(n, draw.mark(n), 'nine' in draw.LOOKS[n], 'covers' in draw.LOOKS[n], draw.BOOK['larger'].get(n)) for n in names]]).encode()).hexdigest()
            there = before.get(f'{group} {scale}x')
            if there and there['made-from'] == mark and all(os.path.exists(os.path.join(out, p['file'])) for p in there['pages']):
                packed[f'{group} {scale}x'] = there
            else:
                tasks.append((out, group, scale, names, mark, looks))
    packed.update(draw.in_turn(jobs, pack, sorted(tasks, key=lambda t: -t[2] * len(t[3]))) if tasks else ())

    atlas = {'pages': [], 'looks': {}, 'paths': draw.BOOK['paths']}
    for name in looks_of_game:
        look = draw.LOOKS[name]
        atlas['looks'][name] = {'size': [v / 2 for v in draw.canvas(name)], 'at': {}, **{k: look[k] for k in ('nine', 'margin', 'pivot', 'unit') if k in look}}
    for key, part in sorted(packed.items()):
        for name, place in part['places'].items():
            atlas['looks'][name]['at'][key[-2]] = {**place, 'page': len(atlas['pages']) + place['page']}
        atlas['pages'] += part['pages']

    keep = {'atlas.json', 'packed.json', 'made-from', 'font.ttf'} | {p['file'] for parts in (before, packed) for part in parts.values() for p in part['pages']}
    for folder in glob.glob(os.path.join(MADE, '*', 'game', '')):
        for file in glob.glob(os.path.join(folder, '**', '*'), recursive=True):
            if os.path.isfile(file):
                keep.add(os.path.relpath(file, folder))
                with open(file, encoding='utf-8') as f:
                    write(os.path.join(out, os.path.relpath(file, folder)), f.read())
    shutil.copy(os.path.join(CACHE, 'font.ttf'), out)
    write(os.path.join(out, 'atlas.json'), json.dumps(atlas, separators=(',', ':')))
    write(packed_file, json.dumps(packed))
    # Deletes old files, except the previous pages, which a running game may still need.
    for file in glob.glob(os.path.join(out, '**', '*'), recursive=True):
        if os.path.isfile(file) and os.path.relpath(file, out) not in keep:
            os.remove(file)
    return len(looks_of_game), len(atlas['pages'])


if __name__ == '__main__':
    args = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    args.add_argument('--out')
    args.add_argument('--draft', action='store_true')
    args.add_argument('--jobs', type=int, default=len(os.sched_getaffinity(0)))
    args = args.parse_args()
    args.out = args.out or os.path.join(CACHE, 'draft-art' if args.draft else 'art')
    os.makedirs(CACHE, exist_ok=True)
    with open(os.path.join(CACHE, 'art.lock'), 'w') as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)             # a second build waits here, and then finds everything drawn
        mark, done = run_makers(args.jobs) + mark_of('content/art', *(f'tools/art/{f}' for f in ('draw.py', 'paint.py', 'build-art.py', 'package.json'))), os.path.join(args.out, 'made-from')
        if os.path.exists(done) and open(done).read() == mark:
            sys.exit()
        looks, pages = build(args.out, args.jobs, args.draft)
        write(done, mark)
        print(f'Pictures: {looks} looks on {pages} pages')
