#include "engine/draw/Image.h"
#include <cmath>
#include "engine/draw/Atlas.h"

bool AreSpritesLoaded(const SceneObject& object) {
    bool areThere = true;
    auto ask = [&](auto* picture) { areThere &= !picture || !picture->sprite || picture->sprite->IsLoaded(); };
    ask(object.Get<Image>());
    ask(object.Get<SpriteRenderer>());
    for (const Transform* child : object.transform->Children())
        if (child->object->IsActive()) areThere &= AreSpritesLoaded(*child->object);
    return areThere;
}

// The positions at which a nine-slice sprite is cut along one axis, in the target rectangle and on the atlas page.
struct Cuts {
    std::array<float, 4> place, page;
};

void DrawSprite(Painter& painter, const Sprite& sprite, const Rect& whole, float corner, bool grey, const Color& color, bool flipX,
                bool flipY) {
    auto [texture, drawn] = sprite.For(grey);
    const Rect& p = drawn->place;
    const float w = static_cast<float>(texture->width), h = static_cast<float>(texture->height);
    // x and y are measured from the sprite's upper left corner; y grows downwards.
    auto quad = [&](float x0, float x1, float y0, float y1, float u0, float u1, float v0, float v1) {
        if (x1 <= x0 || y1 <= y0) return;
        if (flipX) {
            x0 = whole.width - x0;
            x1 = whole.width - x1;
        }
        if (flipY) {
            y0 = whole.height - y0;
            y1 = whole.height - y1;
        }
        Vec2 a{whole.x + x0, whole.Top() - y0}, b{whole.x + x1, whole.Top() - y1};
        if (drawn->isSolid && Atlas::IsLoaded(drawn->page)) painter.Solid({a.x, a.y, b.x - a.x, b.y - a.y}, color);
        painter.Quad(*texture, {Vec2{a.x, a.y}, {a.x, b.y}, {b.x, b.y}, {b.x, a.y}},
                     {Vec2{u0 / w, v0 / h}, {u0 / w, v1 / h}, {u1 / w, v1 / h}, {u1 / w, v0 / h}}, color);
    };
    if (!sprite.nine) {
        float kx = whole.width / sprite.size.x / drawn->scale, ky = whole.height / sprite.size.y / drawn->scale;
        float x = drawn->trim.x * kx, y = drawn->trim.y * ky;
        quad(x, x + p.width * kx, y, y + p.height * ky, p.x, p.x + p.width, p.y, p.y + p.height);
        return;
    }
    // If both insets of an axis are 0, no part keeps its size: the whole sprite is scaled along this axis.
    auto cuts = [&](float from, float to, float place, float page) {
        float ends = (from + to) * corner, k = ends > place && ends > 0 ? place / ends : 1;
        if (from + to == 0) return Cuts{{0, 0, place, place}, {0, 0, page, page}};
        return Cuts{{0, from * corner * k, place - to * corner * k, place}, {0, from * drawn->scale, page - to * drawn->scale, page}};
    };
    auto [top, right, bottom, left] = *sprite.nine;
    Cuts x = cuts(left, right, whole.width, p.width), y = cuts(top, bottom, whole.height, p.height);
    // The corners keep their scale; the edges and the middle stretch.
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            quad(x.place[column], x.place[column + 1], y.place[row], y.place[row + 1], p.x + x.page[column], p.x + x.page[column + 1],
                 p.y + y.page[row], p.y + y.page[row + 1]);
}

void DrawSpritePart(Painter& painter, const Sprite& sprite, const Rect& place, const Rect& part, const Color& color) {
    auto [texture, drawn] = sprite.For();
    // The transparent border that was trimmed off isn't on the page: nothing is drawn there.
    const Rect &page = drawn->place, wanted{page.x + part.x * drawn->scale - drawn->trim.x, page.y + part.y * drawn->scale - drawn->trim.y,
                                            part.width * drawn->scale, part.height * drawn->scale};
    const float left = std::max(wanted.x, page.x), top = std::max(wanted.y, page.y);
    const float right = std::min(wanted.x + wanted.width, page.x + page.width),
                bottom = std::min(wanted.y + wanted.height, page.y + page.height);
    if (left >= right || top >= bottom) return;
    const float kx = place.width / wanted.width, ky = place.height / wanted.height;
    const float x0 = place.x + (left - wanted.x) * kx, x1 = place.x + (right - wanted.x) * kx;
    const float y0 = place.Top() - (top - wanted.y) * ky, y1 = place.Top() - (bottom - wanted.y) * ky;
    const float w = static_cast<float>(texture->width), h = static_cast<float>(texture->height);
    painter.Quad(*texture, {Vec2{x0, y0}, {x0, y1}, {x1, y1}, {x1, y0}},
                 {Vec2{left / w, top / h}, {left / w, bottom / h}, {right / w, bottom / h}, {right / w, top / h}}, color);
}

// Moves the edges of a rectangle to whole pixels of the screen, unless its canvas is rotated.
static Rect OnPixels(const Matrix& space, Rect r) {
    if (space.b != 0 || space.c != 0 || space.a == 0 || space.d == 0) return r;
    auto snap = [](float at, float scale, float offset) { return (std::round(at * scale + offset) - offset) / scale; };
    float x = snap(r.x, space.a, space.x), y = snap(r.y, space.d, space.y);
    return {x, y, snap(r.Right(), space.a, space.x) - x, snap(r.Top(), space.d, space.y) - y};
}

void Image::SetNativeSize() {
    if (!sprite) return;
    auto [top, right, bottom, left] = sprite->margin;
    GetRectTransform().SetSize(sprite->size - Vec2{left + right, top + bottom});
}

// The place of a sprite: its visible part, and the whole sprite with its margin.
struct Image::Placed {
    Rect seen, whole;
    float corner; // scale of a nine-slice sprite's corners
};
Image::Placed Image::Place(const Matrix& toDevice) const {
    Rect area = Drawable::Bounds();
    if (!sprite) {
        area = OnPixels(toDevice, area);
        return {area, area, 1};
    }
    auto [top, right, bottom, left] = sprite->margin;
    Vec2 seen = sprite->size - Vec2{left + right, top + bottom};
    if (keepAspect && seen.x > 0 && seen.y > 0) {
        float k = std::min(area.width / seen.x, area.height / seen.y);
        Vec2 size = seen * k, at = area.Center() - size / 2;
        area = {at.x, at.y, size.x, size.y};
    }
    Vec2 margin = sprite->nine ? Vec2{scale, scale} : Vec2{area.width / seen.x, area.height / seen.y};
    if (sprite->nine && (*sprite->nine)[0] + (*sprite->nine)[2] == 0) margin = {margin.x, area.height / seen.y};
    if (sprite->nine && (*sprite->nine)[1] + (*sprite->nine)[3] == 0) margin = {area.width / seen.x, margin.y};
    float corner = scale;
    if (sprite->nine && (*sprite->nine)[0] + (*sprite->nine)[2] == 0) {
        corner = area.height / seen.y;
        margin.x = corner;
    }
    area = OnPixels(toDevice, area);
    return {area,
            {area.x - left * margin.x, area.y - bottom * margin.y, area.width + (left + right) * margin.x,
             area.height + (top + bottom) * margin.y},
            corner};
}

void Image::Draw(Painter& painter) {
    const Matrix& space = painter.Space();
    if (Drawable::Bounds().IsEmpty()) return;
    const auto [area, whole, corner] = Place(space);
    auto drawAll = [&] {
        if (sprite) DrawSprite(painter, *sprite.sprite, whole, corner, grey, color, mirrored, false);
        else painter.Fill(whole, color);
    };
    auto drawInside = [&](std::vector<Vec2> clip) {
        for (Vec2& at : clip) at = space * at;
        painter.PushClip({std::move(clip), false});
        drawAll();
        painter.PopClip();
    };
    const float amount = std::max(fillAmount, 0.0f);
    if (repeats && sprite) {
        const float width = sprite->size.x * corner;
        for (float x = whole.x; x < whole.Right(); x += width)
            DrawSprite(painter, *sprite.sprite, {x, whole.y, width, whole.height}, corner, grey, color, mirrored, false);
    } else if (fill == Fill::whole || amount >= 1) {
        drawAll();
    } else if (fill == Fill::clockwise) {
        // Draws a part of a circle, like a piece of a pie. Clips must be convex, so it is drawn in triangles that each cover at
        // most an eighth of the circle.
        const float radius = whole.width + whole.height;
        auto edge = [&](float part) {
            const float a = part * 2 * std::numbers::pi_v<float>;
            return area.Center() + Vec2{std::sin(a), std::cos(a)} * radius;
        };
        for (float from = 0, to; from < amount - 1e-4f; from = to) {
            to = std::min(amount, from + 0.125f);
            drawInside({area.Center(), edge(from), edge(to)});
        }
    } else {
        float left = whole.x, right = whole.Right(), bottom = whole.y, top = whole.Top();
        if (fill == Fill::fromLeft) right = area.x + area.width * amount;
        if (fill == Fill::fromRight) left = area.Right() - area.width * amount;
        if (fill == Fill::fromBottom) top = area.y + area.height * amount;
        if (fill == Fill::fromTop) bottom = area.Top() - area.height * amount;
        drawInside({{left, top}, {right, top}, {right, bottom}, {left, bottom}});
    }
}

bool Image::Hits(Vec2 worldPoint) const {
    if (!Drawable::Hits(worldPoint)) return false;
    if (tapThreshold <= 0 || !sprite || sprite->nine) return true;
    const Rect whole = Place(Matrix()).whole;
    const Vec2 point = transform->LocalPoint(worldPoint);
    const float across = (point.x - whole.x) / whole.width, down = (whole.Top() - point.y) / whole.height;
    return sprite->OpacityAt(Vec2{mirrored ? 1 - across : across, down} * sprite->size) >= tapThreshold;
}

Rect SpriteRenderer::Bounds() const {
    if (!sprite) return {};
    const Vec2 size = stretched.x > 0 ? stretched : sprite->size / sprite->unit, pivot = sprite->pivot;
    return {-size.x * (flipX ? 1 - pivot.x : pivot.x), -size.y * (flipY ? 1 - pivot.y : pivot.y), size.x, size.y};
}
void SpriteRenderer::Draw(Painter& painter) {
    if (sprite) DrawSprite(painter, *sprite.sprite, Bounds(), 1 / sprite->unit, grey, color, flipX, flipY);
}
