"""Renders an SVG: librsvg draws the shapes, this code applies the filters.

librsvg processes every step of every filter on the whole canvas and in full colour, however small the element is. That takes
twenty times as long as all shapes. Here, an element with a filter gets a sheet of its own size, and a shadow is only a colour
and a mask. Only SVG features that our drawings and the icons use are supported; others cause an error that names the look.
"""
import ctypes, re
import xml.etree.ElementTree as ET
from math import ceil, cos, floor, hypot, radians, sin, tan

from PIL import Image, ImageChops, ImageFilter


# ---------------------------------------------------------------- the libraries
def library(name, **functions):
    found = ctypes.CDLL(name)
    for function, (result, *takes) in functions.items():
        getattr(found, function).restype, getattr(found, function).argtypes = result, takes
    return found


at, number, real = ctypes.c_void_p, ctypes.c_int, ctypes.c_double
rsvg = library('librsvg-2.so.2', rsvg_handle_new_with_flags=(at, number), rsvg_handle_write=(number, at, ctypes.c_char_p, ctypes.c_size_t, at),
               rsvg_handle_close=(number, at, at), rsvg_handle_render_document=(number, at, at, at, at),
               rsvg_handle_get_geometry_for_layer=(number, at, ctypes.c_char_p, at, at, at, at))
cairo = library('libcairo.so.2', cairo_image_surface_create_for_data=(at, ctypes.c_char_p, *[number] * 4), cairo_create=(at, at), cairo_destroy=(None, at),
                cairo_surface_flush=(None, at), cairo_surface_destroy=(None, at), cairo_rectangle=(None, at, *[real] * 4), cairo_clip=(None, at),
                cairo_save=(None, at), cairo_restore=(None, at), cairo_set_source_surface=(None, at, at, real, real), cairo_paint=(None, at))
gobject = library('libgobject-2.0.so.0', g_object_unref=(None, at))


class Document:
    def __init__(self, attributes, svg):
        text, unlimited = f'<svg xmlns="http://www.w3.org/2000/svg" {attributes}>{svg}</svg>'.encode(), 1
        self.handle = rsvg.rsvg_handle_new_with_flags(unlimited)
        if not (rsvg.rsvg_handle_write(self.handle, text, len(text), None) and rsvg.rsvg_handle_close(self.handle, None)):
            raise ValueError('no valid SVG')

    def __del__(self):
        gobject.g_object_unref(self.handle)


class Sheet:
    """A part of the canvas; its box is left, top, right, bottom. The pixels are in cairo's format: premultiplied alpha, blue
    first. Pillow gets them as RGBX, four bands that it doesn't convert."""

    def __init__(self, box, canvas):
        self.box, self.size = box, (box[2] - box[0], box[3] - box[1])
        self.pixels = ctypes.create_string_buffer(self.size[0] * self.size[1] * 4)
        self.surface = cairo.cairo_image_surface_create_for_data(self.pixels, 0, *self.size, self.size[0] * 4)
        self.context = cairo.cairo_create(self.surface)
        cairo.cairo_rectangle(self.context, -box[0], -box[1], *canvas)      # shapes are cut off at the canvas's edge
        cairo.cairo_clip(self.context)

    def __del__(self):
        cairo.cairo_destroy(self.context)
        cairo.cairo_surface_destroy(self.surface)

    def image(self, mode='RGBX', order='RGBX'):
        cairo.cairo_surface_flush(self.surface)
        return Image.frombuffer(mode, self.size, self.pixels, 'raw', order, 0, 1)

    def draw(self, svg):
        document = Document('viewBox="{} {} {} {}"'.format(*self.box[:2], *self.size), svg)
        if not rsvg.rsvg_handle_render_document(document.handle, self.context, (real * 4)(0, 0, *self.size), None):
            raise ValueError('librsvg cannot draw it')

    def lay(self, image, box):
        pixels = image.tobytes()
        surface = cairo.cairo_image_surface_create_for_data(pixels, 0, *image.size, image.width * 4)
        cairo.cairo_save(self.context)
        cairo.cairo_set_source_surface(self.context, surface, box[0] - self.box[0], box[1] - self.box[1])
        cairo.cairo_paint(self.context)
        cairo.cairo_restore(self.context)
        cairo.cairo_surface_destroy(surface)


# ---------------------------------------------------------------- coordinates
def numbers(text):
    return [float(v) for v in re.findall(r'[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?', text)]


def moved(matrix, transform):
    "The matrix combined with an element's transform=."
    for kind, values in re.findall(r'(\w+)\s*\(([^)]*)\)', transform or ''):
        v = numbers(values)
        if kind == 'rotate':
            s, c, (x, y) = sin(radians(v[0])), cos(radians(v[0])), v[1:] or (0, 0)
            v = c, s, -s, c, x - c * x + s * y, y - s * x - c * y
        elif kind != 'matrix':
            v = {'translate': (1, 0, 0, 1, v[0], v[-1] if v[1:] else 0), 'scale': (v[0], 0, 0, v[-1], 0, 0),
                 'skewX': (1, 0, tan(radians(v[0])), 1, 0, 0), 'skewY': (1, tan(radians(v[0])), 0, 1, 0, 0)}[kind]
        a, b, c, d, e, f = matrix
        matrix = (a * v[0] + c * v[1], b * v[0] + d * v[1], a * v[2] + c * v[3], b * v[2] + d * v[3], a * v[4] + c * v[5] + e, b * v[4] + d * v[5] + f)
    return matrix


# ---------------------------------------------------------------- filters: each step returns a picture, or (colour, mask)
def alpha(value):
    return value[1] if isinstance(value, tuple) else value.getchannel('X')


def each(value, change):
    "Applies a change to the mask, or to all bands of the picture."
    return (value[0], change(value[1])) if isinstance(value, tuple) else change(value)


def four(band):
    return Image.merge('RGBX', [band] * 4)


def within(value, mask):
    return each(value, lambda image: ImageChops.multiply(image, mask if image.mode == 'L' else four(mask)))


def over(top, below):
    below = picture(below).copy()
    if isinstance(top, tuple):
        below.paste((*top[0], 255), mask=top[1])
        return below
    below.paste((0, 0, 0, 0), mask=alpha(top))
    return ImageChops.add(below, top)


def picture(value):
    return over(value, Image.new('RGBX', value[1].size)) if isinstance(value, tuple) else value


def blurred(image, radius, down=None):
    "Matches librsvg's blur, which is narrower than the radius below 2 px, and otherwise three box blurs of whole pixels."
    if down and down != radius:                                            # wider in one direction: blurred while squeezed
        less = min(radius, down)
        size = ceil(image.width * less / radius), ceil(image.height * less / down)
        return blurred(image.resize(size, Image.BOX), less).resize(image.size, Image.BICUBIC)
    d = floor(radius * 1.88 + .5)
    spread = max(0, radius - .4) ** 2 if radius < 2 else (d * d - 1) / 4 if d % 2 else (3 * d * d + 2 * d - 2) / 12
    less = 1 if radius < 4 else 2 if radius < 8 else 4                     # a wide blur looks the same if made from a smaller picture
    if less == 1:
        return image.filter(ImageFilter.GaussianBlur(spread ** .5))
    small = image.reduce(less).filter(ImageFilter.GaussianBlur((spread - less * less / 4) ** .5 / less))
    return small.resize(image.size, Image.BILINEAR, (0, 0, image.width / less, image.height / less))


def shifted(image, x, y, canvas):
    "Moves the picture. Parts that leave the canvas are cut off."
    all_of_it, kept = image.transform(image.size, Image.AFFINE, (1, 0, -x, 0, 1, -y), Image.BILINEAR), Image.new(image.mode, image.size)
    kept.paste(all_of_it.crop(canvas), canvas)
    return kept


def blend(top, below, mode):
    if mode == 'normal':
        return over(top, below)
    (colour, mask), below = top, picture(below)                            # top has one colour and darkens or lightens
    factors = [{'multiply': c / 255, 'color-dodge': 255 / max(1, 255 - c)}[mode] for c in colour] + [1]
    changed = below.point([min(255, round(v * f)) for f in factors for v in range(256)])
    return Image.composite(ImageChops.darker(changed, four(alpha(below))), below, mask)


def recoloured(image, change):
    "Applies a change to the colours without premultiplied alpha."
    b, g, r, a = Image.frombytes('RGBa', image.size, image.tobytes()).convert('RGBA').split()
    r, g, b = change(Image.merge('RGB', (r, g, b))).split()
    return Image.frombytes('RGBX', image.size, Image.merge('RGBA', (b, g, r, a)).convert('RGBa').tobytes())


def colour_matrix(value, kind, v):
    if isinstance(value, tuple):                                           # icons use this to colour black masks
        return tuple(round(255 * v[i]) for i in (14, 9, 4)), value[1].point([min(255, round(a * v[18])) for a in range(256)])
    if kind == 'matrix':
        rows = [v[i:i + 3] + [255 * v[i + 4]] for i in (0, 5, 10)]
    else:
        grey, turn = (.213, .715, .072), ((-.213, -.715, .928), (.143, .140, -.283), (-.787, .715, .072))
        s, c = {'saturate': (0, v[0]), 'hueRotate': (sin(radians(v[0])), cos(radians(v[0])))}[kind]
        rows = [[grey[j] + c * ((i == j) - grey[j]) + s * turn[i][j] for j in range(3)] + [0] for i in range(3)]
    return recoloured(value, lambda image: image.convert('RGB', sum(rows, [])))


def transfer(value, functions):
    curves = {}
    for f in functions:
        if f.get('type') == 'table':
            table = numbers(f.get('tableValues'))
            steps = len(table) - 1
            curve = [table[i * steps // 255] + (i * steps / 255 % 1) * (table[min(steps, i * steps // 255 + 1)] - table[i * steps // 255]) for i in range(256)]
        else:
            curve = [i / 255 * float(f.get('slope', 1)) + float(f.get('intercept', 0)) for i in range(256)]
        curves[f.tag[-1]] = [max(0, min(255, round(255 * v))) for v in curve]
    if 'A' in curves:
        colour, mask = value
        return colour, mask.point(curves['A'])
    return recoloured(value, lambda image: image.point([v for band in 'RGB' for v in curves.get(band, range(256))]))


def filtered(image, steps, matrix, canvas):
    a, b, c, d = matrix[:4]
    zoom = abs(a * d - b * c) ** .5
    values = {None: image, 'SourceGraphic': image, 'SourceAlpha': ((0, 0, 0), alpha(image))}     # None: the previous step's result
    for step in steps:
        one, two = values[step.get('in')], values[step.get('in2')]
        kind = step.tag[2:] + ' ' + step.get('operator', '')
        if kind == 'GaussianBlur ':
            value = each(one, lambda i: blurred(i, *(zoom * v for v in numbers(step.get('stdDeviation')))))
        elif kind == 'Offset ':
            x, y = float(step.get('dx', 0)), float(step.get('dy', 0))
            value = each(one, lambda i: shifted(i, a * x + c * y, b * x + d * y, canvas))
        elif kind == 'Flood ':
            colour = step.get('flood-color', '#000000')
            value = tuple(int(colour[i:i + 2], 16) for i in (5, 3, 1)), Image.new('L', image.size, round(255 * float(step.get('flood-opacity', 1))))
        elif kind == 'Composite in':
            value = within(one, alpha(two))
        elif kind == 'Composite out':
            value = within(one, ImageChops.invert(alpha(two)))
        elif kind == 'Composite arithmetic':                               # icons use it only to subtract one mask from another
            value = two[0], ImageChops.subtract(two[1], one[1])
        elif kind == 'Merge ':
            value, *more = (values[node.get('in')] for node in step)
            for top in more:
                value = over(top, value)
        elif kind == 'Blend ':
            value = blend(one, two, step.get('mode', 'normal'))
        elif kind == 'ColorMatrix ':
            value = colour_matrix(one, step.get('type', 'matrix'), numbers(step.get('values')))
        elif kind == 'ComponentTransfer ':
            value = transfer(one, step)
        elif kind == 'Morphology dilate':
            value = each(one, lambda i: i.filter(ImageFilter.MaxFilter(2 * round(zoom * float(step.get('radius'))) + 1)))
        else:
            raise ValueError(f'tools/art/paint.py does not know fe{kind}')
        values[None] = values[step.get('result')] = value
    return picture(value)


def reach(steps):
    "How far a filter paints beyond its shape."
    most = lambda key: max((abs(v) for step in steps for v in numbers(step.get(key, '0'))), default=0)
    return 3 * most('stdDeviation') + hypot(most('dx'), most('dy')) + most('radius')


# ---------------------------------------------------------------- the drawing
APART = 'filter', 'clip-path', 'mask', 'opacity'    # a busy element with one of these is drawn separately, then put into the picture
UNSEEN = 'defs', 'filter', 'clipPath', 'mask', 'linearGradient', 'radialGradient'
SHAPES = 'path', 'rect', 'circle', 'ellipse', 'polygon'
ROOM = {'x': '-10%', 'y': '-10%', 'width': '120%', 'height': '120%'}    # the region of a filter that doesn't define one


def text(node):
    return ET.tostring(node, 'unicode')


class Painter:
    """Walks through the drawing. Elements that have or contain a filter are "busy" and drawn here. All others are drawn by librsvg,
    as many as possible in one call."""

    def __init__(self, svg, view, canvas):
        x, y, w, h = view
        self.canvas, self.matrix = canvas, (canvas[0] / w, 0, 0, canvas[1] / h, -x * canvas[0] / w, -y * canvas[1] / h)
        self.root = ET.fromstring(f'<svg>{svg.replace("xlink:href", "href")}</svg>')
        self.named = {node.get('id'): node for node in self.root.iter() if node.get('id')}
        self.texts = {}
        for i, node in enumerate(list(self.root.iter('svg'))[1:]):
            self.unframe(node, f'frame-{i}')
        self.busy = {}                              # node -> how far its filters paint beyond its shapes, in pixels
        self.prepare(self.root, self.matrix, {})
        for i, node in enumerate(self.busy):
            node.set('id', node.get('id', f'busy-{i}'))
        bare = re.sub(rf' (?:{"|".join(APART)})="[^"]*"', '', text(self.root)[5:-6])
        self.shapes = Document('', f'<g transform="matrix{self.matrix}">{bare}</g>')

    def unframe(self, node, name):
        "Turns a nested <svg> into a group that is clipped to its frame."
        x, y, w, h = (float(node.attrib.pop(key, 0)) for key in ('x', 'y', 'width', 'height'))
        left, top, wide, tall = numbers(node.attrib.pop('viewBox'))
        node.tag = 'g'
        node.set('transform', f'translate({x + w / 2} {y + h / 2}) scale({min(w / wide, h / tall)}) translate({-left - wide / 2} {-top - tall / 2})')
        node.set('clip-path', f'url(#{name})')
        self.named[name] = ET.fromstring(f'<clipPath id="{name}"><rect x="{left}" y="{top}" width="{wide}" height="{tall}"/></clipPath>')

    def prepare(self, node, matrix, style):
        if node.tag in UNSEEN:
            return
        matrix, style = moved(matrix, node.get('transform')), {**style, **node.attrib}
        if node.tag in SHAPES and 'opacity' in node.attrib and 'filter' not in node.attrib and 'none' in (style.get('stroke', 'none'), style.get('fill')):
            opacity = float(node.attrib.pop('opacity'))                    # a single fill or stroke can take the opacity, which is faster
            for key in ('fill-opacity', 'stroke-opacity'):
                node.set(key, str(opacity * float(style.get(key, 1))))
        for child in node:
            self.prepare(child, matrix, style)
        inside = [self.busy[child] for child in node if child in self.busy]
        if inside or node.get('filter'):
            self.busy[node] = max(inside, default=0) + reach(self.filter(node)) * max(hypot(*matrix[:2]), hypot(*matrix[2:4]))

    def filter(self, node):
        return self.named[node.get('filter')[5:-1]] if node.get('filter') else ET.Element('filter')

    def box(self, node):
        "The pixels that an element covers, including its filters; None if it isn't visible."
        ink, body = (real * 4)(), (real * 4)()
        rsvg.rsvg_handle_get_geometry_for_layer(self.shapes.handle, b'#' + node.get('id').encode(), (real * 4)(0, 0, *self.canvas), ink, body, None)
        (x, y, w, h), more = ink, ceil(self.busy[node]) + 2
        box = [max(0, floor(x)) - more, max(0, floor(y)) - more, min(self.canvas[0], ceil(x + w)) + more, min(self.canvas[1], ceil(y + h)) + more]
        if node.get('filter') and self.filter(node).get('filterUnits') != 'userSpaceOnUse':
            (x, y, w, h), (left, top, wide, tall) = body, (float(self.filter(node).get(key, usual).strip('%')) / 100 for key, usual in ROOM.items())
            if not (w and h):
                return None                                                # in SVG, a horizontal or vertical line has no filter region
            box = [max(box[0], floor(x + left * w)), max(box[1], floor(y + top * h)), min(box[2], ceil(x + (left + wide) * w)), min(box[3], ceil(y + (top + tall) * h))]
        return box if box[0] < box[2] and box[1] < box[3] else None

    def needed(self, svg, known):
        "Gradients and other definitions that the SVG text refers to."
        for name in re.findall(r'(?:url\(|href=")#([^")]+)', svg):
            if name not in known:
                known[name] = self.texts.get(name) or self.texts.setdefault(name, text(self.named[name]))
                self.needed(known[name], known)
        return ''.join(known.values())

    def draw(self, svg, sheet, matrix, style):
        style = ''.join(f' {key}="{value}"' for key, value in style.items())
        sheet.draw(f'<defs>{self.needed(svg + style, {})}</defs><g transform="matrix{matrix}"{style}>{svg}</g>')

    def paint(self, nodes, sheet, matrix, style):
        "Draws the nodes on the sheet, in their order. `style` is what they inherit from their groups."
        simple = ''
        for node in nodes:
            if node in self.busy:
                if simple:
                    self.draw(simple, sheet, matrix, style)
                    simple = ''
                self.paint_busy(node, sheet, matrix, style)
            elif node.tag not in UNSEEN:
                simple += text(node)
        if simple:
            self.draw(simple, sheet, matrix, style)

    def paint_busy(self, node, sheet, matrix, style):
        inner = moved(matrix, node.get('transform'))
        own = {key: value for key, value in node.attrib.items() if key not in APART}
        group_style = {**style, **{key: value for key, value in own.items() if key not in ('id', 'transform')}}
        if not any(key in node.attrib for key in APART):
            return self.paint(node, sheet, inner, group_style)
        box = self.box(node)
        if not box:
            return
        piece = Sheet(box, self.canvas)
        if node.tag == 'g':
            self.paint(node, piece, inner, group_style)
        else:
            self.draw(text(ET.Element(node.tag, own)), piece, matrix, style)
        image = piece.image()
        if node.get('filter'):
            (left, top, right, bottom), (w, h) = box, self.canvas
            image = filtered(image, self.filter(node), inner, (max(0, -left), max(0, -top), min(right, w) - left, min(bottom, h) - top))
        cut = ''.join(f' {key}="{node.get(key)}"' for key in ('clip-path', 'mask') if node.get(key))
        if cut:
            stencil = Sheet(box, self.canvas)
            self.draw(f'<g{cut}><path d="M-9999-9999h19998v19998h-19998z"/></g>', stencil, inner, {})
            image = within(image, alpha(stencil.image()))
        if node.get('opacity'):
            image = image.point([round(v * float(node.get('opacity'))) for v in range(256)] * 4)
        sheet.lay(image, box)


def paint(name, svg, view, size):
    "Renders the part [x, y, width, height] of a drawing at a size in pixels, with premultiplied alpha."
    try:
        painter, sheet = Painter(svg, view, size), Sheet((0, 0, *size), size)
        painter.paint(painter.root, sheet, painter.matrix, {})
    except Exception as fault:
        raise RuntimeError(f'{name} cannot be drawn: {fault!r}') from fault
    return sheet.image('RGBa', 'BGRa')
