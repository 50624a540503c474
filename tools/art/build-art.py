#!/usr/bin/env python3
"""Draws all looks and packs them into the pages that the game loads. The build runs it beside the compiler.

    /usr/bin/python3 tools/art/build-art.py                 draws what changed since the last time
    /usr/bin/python3 tools/art/build-art.py --out DIR       another folder than .cache/art

In the folder: the pages with the opacity multiplied in, as PNG files, or as bare pixels for the first frame; atlas.json,
which tells where each look lies; and the font. content/art/atlas.json says which looks share pages, paths.json what the
game calls them.
"""
import argparse, fcntl, glob, hashlib, json, os, re, shutil, subprocess, sys, tempfile

HERE = os.path.dirname(os.path.abspath(__file__))
ROOT = os.path.dirname(os.path.dirname(HERE))
ART = os.path.join(ROOT, 'content', 'art')
CACHE = os.environ.get('ART_CACHE', os.path.join(ROOT, '.cache'))
PADDING = 2           # px between two looks; filled with their edge, so that filtering shows no seam
PAGE = {1: 2048, 2: 4096}
LONE = 1_500_000      # px at scale 1 from which a look (a background) gets a page of its own


def sources():
    "Everything that the pictures depend on, as one number."
    files = [f for f in glob.glob(os.path.join(ART, '**'), recursive=True) if os.path.isfile(f)]
    files += [os.path.join(HERE, f) for f in ('draw.py', 'build-art.py', 'package.json')]
    mark = hashlib.sha1()
    for file in sorted(files):
        mark.update(os.path.relpath(file, ROOT).encode())
        with open(file, 'rb') as f:
            mark.update(f.read())
    return mark.hexdigest()


def fetch_packages():
    "Icons and font. The icons are a hundred megabytes: only those that the recipes name are kept."
    wanted = set()
    for file in glob.glob(os.path.join(ART, 'recipes', '*.json')):
        with open(file, encoding='utf-8') as f:
            wanted |= set(re.findall(r'"icon": "([^"]+)"', f.read()))
    icons, font = os.path.join(CACHE, 'icons.json'), os.path.join(CACHE, 'font.ttf')
    if os.path.exists(icons) and os.path.exists(font):
        with open(icons, encoding='utf-8') as f:
            kept = json.load(f)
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
        with open(os.path.join(modules, '@iconify-json/fluent-emoji/icons.json'), encoding='utf-8') as f:
            every = json.load(f)
        aliases = {name: every['aliases'][name] for name in wanted if name in every.get('aliases', {})}
        names = {aliases[name]['parent'] if name in aliases else name for name in wanted}
        with open(icons + '.new', 'w', encoding='utf-8') as f:
            json.dump({'icons': {name: every['icons'][name] for name in sorted(names)}, 'aliases': aliases}, f)
        shutil.copy(os.path.join(modules, '@expo-google-fonts/nunito/900Black/Nunito_900Black.ttf'), font)
        os.replace(icons + '.new', icons)


def pack(boxes, side):
    "Shelves: the tallest first. boxes: name -> (width, height); gives pages of name -> (x, y) with their heights."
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
    return pages


def build(out, jobs):
    fetch_packages()
    sys.path.insert(0, HERE)
    import draw
    from PIL import Image
    with open(os.path.join(ART, 'atlas.json'), encoding='utf-8') as f:
        plan = json.load(f)
    with open(os.path.join(ART, 'paths.json'), encoding='utf-8') as f:
        paths = json.load(f)
    group = lambda name: 'start' if name in plan['start'] else plan['groups'][os.path.basename(draw.LOOKS.file[name])[:-5]]
    larger = lambda name: plan['larger'].get(name, 1)
    looks = os.path.join(CACHE, 'looks')
    by_scale = {}
    for name in draw.LOOKS:
        for scale in (1, 2):
            by_scale.setdefault(round(scale * larger(name), 3), []).append(name)
    for scale, names in sorted(by_scale.items()):
        draw.draw([re.escape(n) for n in names], [scale], looks, jobs)

    atlas = {'pages': [], 'looks': {}, 'paths': {path: look for path, look in paths.items() if look in draw.LOOKS}}
    for name, look in draw.LOOKS.items():
        atlas['looks'][name] = {'group': group(name), 'size': [v / 2 for v in draw.canvas(name)], 'at': {},
                                **{k: look[k] for k in ('nine', 'margin') if k in look}}
    fresh = tempfile.mkdtemp(dir=CACHE)
    for scale in (1, 2):
        images = {}
        for name in draw.LOOKS:
            image = Image.open(os.path.join(looks, f'{scale * larger(name):g}x', name + '.png')).convert('RGBA')
            left, top = 0, 0
            if 'nine' not in draw.LOOKS[name]:
                left, top, right, bottom = image.getchannel('A').getbbox() or (0, 0, 1, 1)
                image = image.crop((left, top, right, bottom))
            images[name] = image, left, top
        for which in sorted({group(n) for n in images}):
            mine = {n: i[0].size for n, i in images.items() if group(n) == which}
            alone = [{n: s} for n, s in mine.items() if s[0] * s[1] >= LONE * scale * scale]
            shared = {n: (s[0] + 2 * PADDING, s[1] + 2 * PADDING) for n, s in mine.items() if not any(n in a for a in alone)}
            pages = [p['places'] for p in pack(shared, PAGE[scale])] + [{n: (-PADDING, -PADDING) for n in a} for a in alone]
            for number, places in enumerate(pages):
                width = max(x + mine[n][0] + 2 * PADDING for n, (x, y) in places.items())
                height = max(y + mine[n][1] + 2 * PADDING for n, (x, y) in places.items())
                if min(x for x, y in places.values()) < 0:
                    width, height = next(mine[n] for n in places)
                page = Image.new('RGBA', (width, height))
                for name, (x, y) in places.items():
                    image, left, top = images[name]
                    # Multiplied by its opacity; the bytes stand for themselves from here on.
                    flat = Image.frombytes('RGBA', image.size, image.convert('RGBa').tobytes())
                    w, h = flat.size
                    x, y = x + PADDING, y + PADDING
                    if x >= PADDING:
                        for i in range(1, PADDING + 1):
                            page.paste(flat.crop((0, 0, w, 1)), (x, y - i))
                            page.paste(flat.crop((0, h - 1, w, h)), (x, y + h - 1 + i))
                        page.paste(flat, (x, y))
                        for i in range(1, PADDING + 1):
                            page.paste(page.crop((x, y - PADDING, x + 1, y + h + PADDING)), (x - i, y - PADDING))
                            page.paste(page.crop((x + w - 1, y - PADDING, x + w, y + h + PADDING)), (x + w - 1 + i, y - PADDING))
                    else:
                        page.paste(flat, (x, y))
                    atlas['looks'][name]['at'][str(scale)] = {'page': len(atlas['pages']), 'rect': [x, y, w, h], 'trim': [left, top]}
                    if larger(name) != 1:
                        atlas['looks'][name]['at'][str(scale)]['larger'] = larger(name)
                if which == 'start':            # bare, so that nothing has to be unpacked before the first frame
                    file = f'{which}-{scale}x-{number}.pixels'
                    with open(os.path.join(fresh, file), 'wb') as bare:
                        bare.write(page.tobytes())
                else:
                    file = f'{which}-{scale}x-{number}.png'
                    page.save(os.path.join(fresh, file), compress_level=6)
                atlas['pages'].append({'file': file, 'group': which, 'scale': scale, 'size': list(page.size)})
    shutil.copy(os.path.join(CACHE, 'font.ttf'), fresh)
    with open(os.path.join(fresh, 'atlas.json'), 'w') as f:
        json.dump(atlas, f, separators=(',', ':'))
    os.chmod(fresh, 0o755)
    old = out + '.old'
    shutil.rmtree(old, ignore_errors=True)
    if os.path.exists(out):
        os.rename(out, old)
    os.rename(fresh, out)
    shutil.rmtree(old, ignore_errors=True)
    return len(draw.LOOKS), len(atlas['pages'])


if __name__ == '__main__':
    args = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    args.add_argument('--out', default=os.path.join(CACHE, 'art'))
    args.add_argument('--jobs', type=int, default=os.cpu_count())
    args = args.parse_args()
    os.makedirs(CACHE, exist_ok=True)
    with open(os.path.join(CACHE, 'art.lock'), 'w') as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)             # who starts at the same time waits and then finds all done
        mark, done = sources(), os.path.join(args.out, 'made-from')
        if os.path.exists(done) and open(done).read() == mark:
            sys.exit()
        looks, pages = build(args.out, args.jobs)
        with open(done, 'w') as f:
            f.write(mark)
        print(f'Pictures: {looks} looks on {pages} pages')
