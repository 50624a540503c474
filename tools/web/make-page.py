#!/usr/bin/env python3
"""Builds the web page: make-page.py PROGRAM SDK CONTENT… --out DIR [--all]

PROGRAM is the path of a .js and a .wasm file, without the ending. SDK is the folder with the sources of its libraries. If several CONTENT
folders have the same file, the first one wins. In DIR, index.html names all other files. Their names contain a hash of the content, so
browsers may cache them forever. Program and texts are compressed here, so that they are small on any web server. They end in .bin, which
all servers know: Apache may detect the type of an unknown ending from the content, and browsers would then unpack the file before boot.js
does. Pictures are WebP. --all makes all of them now; otherwise tools/web/serve.js makes those for high-density screens on request.
Files of earlier releases stay in DIR for two weeks, for players who still use them.
"""
import argparse, base64, csv, ctypes, glob, hashlib, json, os, re, shutil, struct, sys, time, zlib
from concurrent.futures import ProcessPoolExecutor

ROOT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
TOOLS = os.path.join(ROOT, 'tools', 'web')
QUALITY, SOFT_QUALITY = 75, 95
# Opacity is rounded to this many steps. That makes the pictures a tenth smaller, without a visible difference.
OPACITIES = 51
KEPT_DAYS = 14
# Approximate size of a piece in bytes. A weak connection may break before a larger one has arrived.
PIECE = 256_000
OWN_NAME = re.compile(r'-[0-9a-f]{12}\.\w+$|-[0-9a-f]{8}-\d+\.webp$')
MUSIC = 200_000                                                        # bytes; sounds of this size or more are music
# The page doesn't need files that only the build reads. Nor does it need Match3Levels/, because it reads the levels as text, which is
# smaller in total than the packs.
LEFT_OUT = ('art/', 'audio/effects.txt', 'audio/make-', 'audio/theme.abc', 'levels/bands.csv', 'levels/motifs/', 'levels/plan.csv',
            'levels/speed.json', 'made-from', 'Match3Levels/', 'packed.json', 'replays/', 'texts/boxes.csv', 'texts/glossary.csv',
            'texts/old-names.csv', 'towns/')
FIRST_LEVELS = 20                                                      # the other levels are loaded right after the start screen
# Groups of pictures, in the order in which players see them in the first hour; all others follow. SOUNDS and MUSIC aren't
# pictures: they are the places of the sound pack and the music pack in this order.
FIRST = ('start', 'start/background', 'questions', 'place-harbour/loading')                # for the start screen and the first loading screen
AHEAD = ('ui', 'board', 'place-harbour', 'events', 'rooms', 'people', 'SOUNDS', 'town', 'town-things', 'towns', 'town-1/ground',
         'materials', 'place-beach', 'MUSIC', 'town-1', 'place-square', 'shop', 'room-cards', 'room-1', 'avatars', 'event-popups',
         'event-screens', 'competitions', 'offers', 'effects')
BACK = ('events', 'rooms', 'event-screens', 'shop', 'board', 'materials', 'town-things', 'room-cards')  # first for players who return
OTHER_WORDS = {'universal.okBtn': 'ok', 'connection.error.retry_btn': 'again'}   # texts of the game that the page shows, too
RECEIVERS = ('gameServer', 'reportsServer', 'offersServer', 'profilesServer', 'avatarsServer', 'facebookServer', 'okServer')
# The scale of a screen's pictures, and of those that cover it: an ordinary screen, a dense one, an upright phone. Page.cpp and boot.js use
# the same order.
SCALES = ((1, 1), (2, 2), (1, 2))
LICENCES = {'libsdl2': 'LICENSE.txt', 'freetype': 'docs/FTL.TXT', 'harfbuzz': 'COPYING', 'zlib': 'README', 'lz4': 'lib/LICENSE',
            'fmtlib': 'LICENSE.rst', 'imgui': 'LICENSE.txt', 'libstb': 'LICENSE'}


def read(*path):
    with open(os.path.join(*path), 'rb') as file:
        return file.read()


def address(page):
    return f"pictures/{page['file'][:-5]}.webp"


def look(page):
    """A CSS variable with the picture, which boot.js sets once it has loaded the picture for the game. If the CSS requested the same file
    again at that time, the browser might wait for 20 seconds."""
    return f"var(--{re.sub('[^a-z0-9]', '-', address(page))})"


def waiting_look(atlas, screen):
    """The CSS of the loading screen: the start screen's backdrop, and the logo, cut out of its atlas page."""
    # Draft pictures exist only at scale 1.
    place = lambda name, scale: atlas['looks'][name]['at'].get(str(scale)) or atlas['looks'][name]['at']['1']
    scale, cover_scale = SCALES[screen]

    def logo(name, reader=''):
        at = place(name, scale)
        page, (x, y, width, height) = atlas['pages'][at['page']], at['rect']
        em = lambda *values: ' '.join(f'{20 * value / width:.2f}em' for value in values)      # the logo is 20 em wide
        return f'.screen-{screen}{reader} h1 {{ width: 20em; height: {em(height)}; background: {look(page)} {em(-x, -y)} / {em(*page["size"])} }}'
    backdrop = atlas['pages'][place('place-harbour', cover_scale)['page']]
    return '\n'.join([f'.screen-{screen} .panel {{ background-image: {look(backdrop)} }}', logo('logo'), logo('logo-ru', ':lang(ru)')])


def soft_groups(pages):
    """Groups of blurred pictures. They exist in one size for all screens, and are enlarged so much that low WebP quality would show."""
    return {page['group'] for page in pages} - {page['group'] for page in pages if page['scale'] != 1}


def shown(pages, scale, cover_scale):
    """The pages that screens with these scales show."""
    soft, largest = soft_groups(pages), max(page['scale'] for page in pages)    # 1 for draft pictures
    return [page for page in pages if page['scale'] in (0, min(largest, cover_scale if page['covers'] else scale)) or page['group'] in soft]


def make_picture(source, size, target, quality):
    from PIL import Image
    lz4 = ctypes.CDLL('liblz4.so.1')
    width, height = map(int, size)
    packed = read(source)
    strip, pixels, at = ctypes.create_string_buffer(width * 4 * 64), [], 0
    while at < len(packed):
        length = struct.unpack_from('<I', packed, at)[0]
        unpacked = lz4.LZ4_decompress_safe(packed[at + 4:at + 4 + length], strip, length, len(strip))
        pixels.append(strip.raw[:unpacked])
        at += 4 + length
    image = Image.frombuffer('RGBa', (width, height), b''.join(pixels), 'raw', 'RGBa', 0, 1).convert('RGBA')
    image.putalpha(image.getchannel('A').point(lambda opacity: round(opacity / 255 * OPACITIES) * 255 // OPACITIES))
    unfinished = f'{target}.{os.getpid()}'                              # another process may be making the same picture
    image.save(unfinished, format='WEBP', quality=quality, method=4)
    os.replace(unfinished, target)


def make_pictures(pages, soft, art, folder, jobs):
    """Skips those that exist: their names contain a hash of their source."""
    os.makedirs(folder, exist_ok=True)
    with ProcessPoolExecutor(jobs) as pool:
        made = []
        for page in pages:
            target = os.path.join(folder, os.path.basename(address(page)))
            if not os.path.exists(target):
                quality = SOFT_QUALITY if page['group'] in soft else QUALITY
                made.append(pool.submit(make_picture, os.path.join(art, page['file']), page['size'], target, quality))
        for one in made:
            one.result()


def packed(data):
    """In gzip format. The gzip module's header changes with Python's newer releases, and players would download the same files again."""
    return zlib.compress(data, 9, wbits=31)


class Folder:
    """The finished page."""
    def __init__(self, path):
        self.path, self.kept = path, set()
        os.makedirs(path, exist_ok=True)
        # The time of the release that is replaced now: that of its oldest file, because its index.html may be a copy that was put back later.
        index = os.path.join(path, 'index.html')
        page = read(index).decode() if os.path.exists(index) else ''
        files = [index, *(os.path.join(path, name) for name in re.findall(r'[\w-]+-[0-9a-f]{12}\.\w+', page))]
        self.replaced = min((os.path.getmtime(file) for file in files if os.path.exists(file)), default=0)

    def put(self, name, data):
        stem, ending = os.path.splitext(name)
        name = f'{stem}-{hashlib.sha256(data).hexdigest()[:12]}{ending}'
        self.write(name, data)
        return name

    def write(self, name, data):
        path = os.path.join(self.path, name)
        with open(path + '.new', 'wb') as file:
            file.write(data)
        os.replace(path + '.new', path)                                 # in one step: a browser may be downloading the old file
        self.kept.add(name)

    def pack(self, name, files):
        index = json.dumps([[path, len(data)] for path, data in files]).encode()
        return self.put_pieces(name, struct.pack('<I', len(index)) + index + b''.join(data for _, data in files))

    def put_pieces(self, name, data):
        """Compresses each piece separately and returns their names."""
        size = -(-len(data) // -(-len(packed(data)) // PIECE))
        return [self.put(name, packed(data[at:at + size])) for at in range(0, len(data), size)]

    def clear_old(self):
        """Deletes files of old releases. A file's time is when it was last part of a release, however long that release lasted."""
        now = time.time()
        pictures = [] if os.path.islink(os.path.join(self.path, 'pictures')) else os.listdir(os.path.join(self.path, 'pictures'))
        for name in os.listdir(self.path) + [f'pictures/{picture}' for picture in pictures]:
            file = os.path.join(self.path, name)
            if name in self.kept:                                       # files of this release
                os.utime(file, (now, now))
            elif not OWN_NAME.search(name):                             # such as files that the site's owner has added
                continue
            elif os.path.getmtime(file) >= self.replaced:               # files that this release has just replaced
                os.utime(file, (now - 1, now - 1))
            elif os.path.getmtime(file) < now - KEPT_DAYS * 86400:
                os.remove(file)


def content_files(folders):
    files = {}
    for folder in reversed(folders):
        for file in glob.glob(os.path.join(folder, '**'), recursive=True):
            path = os.path.relpath(file, folder)
            is_left_out = path.endswith(('.page', '.md')) or path.startswith(LEFT_OUT) and path != 'art/motion/motion.json'
            if os.path.isfile(file) and not is_left_out:
                files[path] = file
    return files


def comes_later(path):
    level = re.fullmatch(r'levels/campaign/(\d+)\.level', path)
    return int(level[1]) > FIRST_LEVELS if level else path == 'developer.ttf'


def order(pages, sounds, music):
    """Two lists of addresses, in the order of prefetching: what returning players need first, and everything."""
    back = [address(page) for group in BACK for page in pages if page['group'] == group]
    addresses = []
    for group in AHEAD:
        if group in ('SOUNDS', 'MUSIC'):
            addresses.append(tuple(sounds if group == 'SOUNDS' else music))
        addresses += [address(page) for page in pages if page['group'] == group or page['group'].startswith(group + '/')]
    return back, list(dict.fromkeys(addresses + [address(page) for page in pages]))


def licences(sdk):
    """The licences of everything in the program that isn't ours."""
    texts = [read(ROOT, 'NOTICES').decode()]
    for library, file in LICENCES.items():
        texts.append(f'{library}\n\n' + read(glob.glob(os.path.join(sdk, 'src', library + '-[0-9]*', file))[0]).decode(errors='replace'))
    texts.append('The compiler\'s own libraries\n\n' + read(sdk, 'licences').decode())
    return ('\n\n' + '-' * 100 + '\n\n').join(texts).encode()


def words(texts):
    """The page's own texts, by language."""
    with open(texts, encoding='utf-8-sig') as file:
        rows = {row['key']: row for row in csv.DictReader(file)}
    names = {key: key[5:] for key in rows if key.startswith('page.')} | OTHER_WORDS
    return {language: {name: rows[key][language] for key, name in names.items()} for language in rows['universal.okBtn'] if language != 'key'}


def policy(page, program, settings):
    """The Content-Security-Policy: the page may load only its own files, and connect to the servers in settings.json."""
    mark = lambda text: f"'sha256-{base64.b64encode(hashlib.sha256(text.encode()).digest()).decode()}'"
    own = lambda tag: ' '.join(map(mark, re.findall(rf'<{tag}>(.*?)</{tag}>', page, re.S)))
    servers = {'/'.join(value.split('/')[:3]) for value in settings.values() if isinstance(value, str) and value.startswith('http')}
    return '; '.join(["default-src 'none'", f"script-src 'wasm-unsafe-eval' {own('script')} {mark(program)}", f"style-src {own('style')}",
                      "img-src 'self' data: blob:", ' '.join(["connect-src 'self'", *sorted(servers)]), "base-uri 'none'", "form-action 'none'"])


def check_privacy(settings):
    """The privacy pages that ship say that nothing is sent. With a server that receives data of players, they would be wrong."""
    servers = [name for name in RECEIVERS if settings.get(name)]
    pages = glob.glob((settings.get('privacyPolicyUrl') or '').replace('{lang}', '*'), root_dir=os.path.join(ROOT, 'content'))
    for page in sorted(pages):
        if servers and b'<!-- Nothing is sent' in read(ROOT, 'content', page):
            sys.exit(f'The {servers[0]} in content/settings.json receives data of players, but content/{page} says that nothing is sent.\n'
                     'You need a privacy page of your own: docs/reports.md')


def check_store(settings):
    """A scripted store is for tests: it delivers everything, but nobody pays."""
    store = settings.get('store') or 'none'
    if store != 'none':
        sys.exit(f'The store in content/settings.json is "{store}": players would get everything without paying.\n'
                 'Write "none", or plug in a real store: docs/shop.md')


def make_wanted_pictures(pages, art, args):
    """Makes the pictures that are needed now. Returns their folder."""
    # Draft pictures get a folder of their own: some have the same pixels, and thus the same names, as finished
    # ones, but are compressed less.
    is_draft = all(page['scale'] < 2 for page in pages)
    folder = os.path.join(ROOT, '.cache', 'web', f'{QUALITY}-{SOFT_QUALITY}-{OPACITIES}{"-drafts" if is_draft else ""}')
    is_wanted = lambda page: os.path.basename(address(page)) == args.only if args.only else args.all or page['scale'] < 2
    make_pictures([page for page in pages if is_wanted(page)], soft_groups(pages), art, folder, args.jobs)
    return folder


def pack_sounds(out, files):
    """Returns the pieces of the sound pack and of the music pack, and the length of each sound in samples."""
    oggs = {path: read(file) for path, file in sorted(files.items()) if path.endswith('.ogg')}
    sounds = out.pack('sounds.bin', [(path, data) for path, data in oggs.items() if len(data) < MUSIC])
    music = out.pack('music.bin', [(path, data) for path, data in oggs.items() if len(data) >= MUSIC])
    # The last page of an OGG file contains its length.
    lengths = {os.path.basename(path)[:-4]: struct.unpack_from('<q', data, data.rfind(b'OggS') + 6)[0] for path, data in oggs.items()}
    return sounds, music, lengths


def pack_content(out, program, files, pages):
    """Packs everything but the pictures. Returns the list of files that boot.js loads."""
    sounds, music, lengths = pack_sounds(out, files)
    ahead = [order(shown(pages, *scales), sounds, music) for scales in SCALES]
    texts = [(path, read(file)) for path, file in sorted(files.items()) if not path.endswith('.ogg')]
    later = out.pack('levels.bin', [text for text in texts if comes_later(text[0])])
    texts = [text for text in texts if not comes_later(text[0])]
    # Sounds arrive after the start. Until then the game needs only their lengths.
    texts += [('late-sounds.json', json.dumps(lengths).encode()), ('ahead.json', json.dumps(ahead).encode()),
              ('program.js', read(program + '.js'))]

    start = [out.put_pieces('cloverbay.bin', read(program + '.wasm')), out.pack('texts.bin', texts)]
    first = [[address(page) for page in shown(pages, *scales) if page['group'] in FIRST] for scales in SCALES]
    size = sum(os.path.getsize(os.path.join(out.path, name)) for name in sum(start, []))
    listing = {'start': start, 'size': size, 'first': first, 'levels': later}
    listing['release'] = hashlib.sha256(json.dumps(listing).encode()).hexdigest()[:12]
    return listing


def filled_page(out, atlas, listing, texts):
    """index.html with everything but its policy."""
    page = read(TOOLS, 'index.html').decode()
    for mark, text in {
        'ICON': out.put('icon.svg', read(ROOT, 'content', 'art', 'parts', 'load-clover.svg')),
        'NOTICES': 'NOTICES.txt',
        '>STYLE<': f">\n{read(TOOLS, 'page.css').decode()}<",
        'LOOKS': '\n'.join(waiting_look(atlas, screen) for screen in range(len(SCALES))),
        '>FILES<': f'>{json.dumps(listing)}<',
        '>TEXTS<': f">{json.dumps(words(texts), ensure_ascii=False)}<",
        '>SCRIPT<': f">\n{''.join(read(TOOLS, f'{part}.js').decode() for part in ('disk', 'downloads', 'boot'))}<",
    }.items():
        page = page.replace(mark, text)
    return page


def place_pictures(out, pages, made, is_release):
    """A release contains its pictures. A page for this machine only links to their folder."""
    pictures = os.path.join(out.path, 'pictures')
    if is_release:
        os.makedirs(pictures, exist_ok=True)
        out.kept |= {address(page) for page in pages}
        for name in {os.path.basename(address(page)) for page in pages} - set(os.listdir(pictures)):
            shutil.copy(os.path.join(made, name), pictures)
    elif os.path.islink(pictures) or not os.path.exists(pictures):
        os.symlink(made, f'{pictures}.{os.getpid()}')
        os.replace(f'{pictures}.{os.getpid()}', pictures)               # the old link may lead to pictures made with other settings


def main():
    args = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    args.add_argument('program')
    args.add_argument('sdk')
    args.add_argument('content', nargs='+')
    args.add_argument('--out', required=True)
    args.add_argument('--all', action='store_true')
    args.add_argument('--check', action='store_true', help='only check the settings of a release')
    args.add_argument('--only', help='make this picture')
    args.add_argument('--jobs', type=int, default=len(os.sched_getaffinity(0)))
    args = args.parse_args()

    settings = json.loads(read(ROOT, 'content', 'settings.json'))
    if args.all or args.check:
        check_privacy(settings)
        check_store(settings)
    if args.check:
        return
    art = next(c for c in args.content if os.path.exists(os.path.join(c, 'atlas.json')))
    atlas = json.loads(read(art, 'atlas.json'))
    made = make_wanted_pictures(atlas['pages'], art, args)
    if args.only:
        return

    out, files = Folder(args.out), content_files(args.content)
    listing = pack_content(out, args.program, files, atlas['pages'])
    page = filled_page(out, atlas, listing, files['texts/texts.csv'])
    out.write('NOTICES.txt', licences(args.sdk))
    shutil.copytree(os.path.join(ROOT, 'content', 'legal'), os.path.join(args.out, 'legal'), dirs_exist_ok=True)
    place_pictures(out, atlas['pages'], made, args.all)
    # Written last, when all files that it names exist.
    out.write('index.html', page.replace('POLICY', policy(page, read(args.program + '.js').decode(), settings)).encode())
    out.clear_old()
    if args.all:
        build = f"build {json.loads(read(files['BuildInfo.txt']))['buildNum']}" if 'BuildInfo.txt' in files else "a developer's build"
        size = sum(os.path.getsize(os.path.join(args.out, name)) for name in out.kept)
        print(f"Cloverbay {settings['version']} ({build}) is in {args.out}: {size / 1e6:.0f} MB")


if __name__ == '__main__':                                             # worker processes import this file, too
    main()
