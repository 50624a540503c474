#include "engine/draw/Painter.h"
#include <SDL.h>
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"

static_assert(sizeof(Vertex) == sizeof(SDL_Vertex));

const Texture& Painter::White() {
    static Pixels pixels = [] {
        Pixels white(4, 4);
        std::ranges::fill(white.bytes, 255);
        return white;
    }();
    static std::unique_ptr<Texture> texture;
    if (!texture || !texture->IsOnGpu()) texture = std::make_unique<Texture>(pixels);
    return *texture;
}

static Vertex Corner(Vec2 at, Vec2 uv, const Color& color, float opacity) {
    float a = std::clamp(color.a * opacity, 0.0f, 1.0f);
    auto byte = [&](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * a * 255 + 0.5f); };
    return {at.x, at.y, byte(color.r), byte(color.g), byte(color.b), static_cast<uint8_t>(a * 255 + 0.5f), uv.x, uv.y};
}

Painter::Clip Painter::Clip::Box(const Matrix& toDevice, const Rect& r, bool keepsOutside) {
    Clip clip{
        {toDevice * Vec2{r.x, r.Top()}, toDevice * Vec2{r.Right(), r.Top()}, toDevice * Vec2{r.Right(), r.y}, toDevice * Vec2{r.x, r.y}},
        keepsOutside};
    // If the matrix mirrors, the corners are in the opposite order.
    Vec2 a = clip.corners[1] - clip.corners[0], b = clip.corners[2] - clip.corners[1];
    if (a.x * b.y - a.y * b.x < 0) std::ranges::reverse(clip.corners);
    return clip;
}

void Painter::Quad(const Texture& texture, const std::array<Vec2, 4>& corners, const std::array<Vec2, 4>& uv, const Color& color) {
    if (color.a * opacity <= 0.002f) return;
    Vertex v[4];
    for (int i = 0; i < 4; ++i) v[i] = Corner(space * corners[i], uv[i], color, opacity);
    Vertex both[6] = {v[0], v[1], v[2], v[0], v[2], v[3]};
    Add(texture, both, 6);
}
void Painter::Quad(const Texture& texture, const Rect& p, const Rect& t, const Color& color) {
    Quad(texture, {Vec2{p.x, p.y}, {p.x, p.Top()}, {p.Right(), p.Top()}, {p.Right(), p.y}},
         {Vec2{t.x, t.Top()}, {t.x, t.y}, {t.Right(), t.y}, {t.Right(), t.Top()}}, color);
}
void Painter::Fill(const Rect& place, const Color& color) { Solid(place, color), Quad(White(), place, {0.5f, 0.5f, 0, 0}, color); }
void Painter::Fill(const std::array<Vec2, 4>& corners, const std::array<Color, 4>& colors) {
    Vertex v[4];
    for (size_t i = 0; i < 4; ++i) v[i] = Corner(space * corners[i], {0.5f, 0.5f}, colors[i], opacity);
    const Vertex both[6] = {v[0], v[1], v[2], v[0], v[2], v[3]};
    Add(White(), both, 6);
}
void Painter::Triangles(const Texture& texture, std::span<const Vertex> corners) { Add(texture, corners.data(), corners.size()); }

void Painter::Add(const Texture& texture, const Vertex* corners, size_t count) {
    if (clips.empty()) {
        if (current != &texture) Close();
        current = &texture;
        waiting.insert(waiting.end(), corners, corners + count);
        return;
    }
    for (size_t i = 0; i + 2 < count; i += 3) AddClipped(texture, corners + i, 0);
}

static Vertex Between(const Vertex& a, const Vertex& b, float t) {
    auto mix = [t](uint8_t from, uint8_t to) { return static_cast<uint8_t>(Lerp(from, to, t) + 0.5f); };
    return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t), mix(a.r, b.r),     mix(a.g, b.g),
            mix(a.b, b.b),     mix(a.a, b.a),     Lerp(a.u, b.u, t), Lerp(a.v, b.v, t)};
}

// Cuts a convex polygon along one edge of a clip, into the part on the inner side and the part beyond the edge.
static void Cut(const std::vector<Vertex>& shape, Vec2 from, Vec2 to, std::vector<Vertex>& inner, std::vector<Vertex>& outer) {
    inner.clear();
    outer.clear();
    auto side = [&](const Vertex& v) { return (to.x - from.x) * (v.y - from.y) - (to.y - from.y) * (v.x - from.x); };
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
        float sa = side(a), sb = side(b);
        (sa >= 0 ? inner : outer).push_back(a);
        if ((sa >= 0) != (sb >= 0)) {
            Vertex cut = Between(a, b, sa / (sa - sb));
            inner.push_back(cut);
            outer.push_back(cut);
        }
    }
}

void Painter::AddClipped(const Texture& texture, const Vertex* triangle, size_t fromClip) {
    std::vector<Vertex> shape(triangle, triangle + 3), inner, outer;
    auto addFan = [&](const std::vector<Vertex>& convex, size_t nextClip) {
        for (size_t i = 2; i < convex.size(); ++i) {
            Vertex part[3] = {convex[0], convex[i - 1], convex[i]};
            if (nextClip < clips.size()) {
                AddClipped(texture, part, nextClip);
            } else {
                if (current != &texture) Close();
                current = &texture;
                waiting.insert(waiting.end(), part, part + 3);
            }
        }
    };
    const Clip& clip = clips[fromClip];
    for (size_t i = 0; i < clip.corners.size() && !shape.empty(); ++i) {
        Cut(shape, clip.corners[i], clip.corners[(i + 1) % clip.corners.size()], inner, outer);
        if (clip.keepsOutside) addFan(outer, fromClip + 1); // everything beyond one edge is outside the clip
        shape.swap(inner);
    }
    if (!clip.keepsOutside) addFan(shape, fromClip + 1);
}

void Painter::Solid(const Rect& place, const Color& color) {
    const Vec2 screen = Screen::DeviceSize();
    if (!clips.empty() || color.a * opacity < 1 || space.b != 0 || space.c != 0) return;
    const Vec2 a = space * Vec2{place.x, place.y}, b = space * Vec2{place.Right(), place.Top()};
    if (std::min(a.x, b.x) > 0 || std::min(a.y, b.y) > 0 || std::max(a.x, b.x) < screen.x || std::max(a.y, b.y) < screen.y) return;
    waiting.clear();
    batches.clear();
    current = nullptr;
}

void Painter::Close() {
    if (current && !waiting.empty()) batches.push_back({current, waiting.size()});
    current = nullptr;
}

void Painter::Flush() {
    Close();
    size_t start = 0;
    for (auto [texture, end] : batches) {
        ++drawCalls;
        triangles += static_cast<int>((end - start) / 3);
        if (SDL_Renderer* renderer = Window::Renderer())
            SDL_RenderGeometry(renderer, texture->handle, reinterpret_cast<const SDL_Vertex*>(&waiting[start]),
                               static_cast<int>(end - start), nullptr, 0);
        start = end;
    }
}
