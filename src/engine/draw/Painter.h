#pragma once
#include <array>
#include <span>
#include <vector>
#include "engine/Math.h"
#include "engine/draw/Texture.h"

// A corner of a triangle, in pixels of the device from the upper left. The layout is the graphics library's own.
struct Vertex {
    float x, y;
    uint8_t r, g, b, a;                         // multiplied by a
    float u, v;
};

// Collects triangles and sends as many as possible at once: all that use one texture in a row. Everything drawn in a frame
// goes through one.
class Painter {
public:
    // Local points → pixels of the device. Drawables draw in their own space.
    void SetSpace(const Matrix& toDevice) { space = toDevice; }
    const Matrix& Space() const { return space; }

    // All triangles are drawn with this opacity, and only inside the clips below.
    float opacity = 1;

    void Quad(const Texture& texture, const Rect& place, const Rect& uv, const Color& color);
    void Quad(const Texture& texture, const std::array<Vec2, 4>& corners, const std::array<Vec2, 4>& uv, const Color& color);
    void Fill(const Rect& place, const Color& color);
    void Fill(const std::array<Vec2, 4>& corners, const std::array<Color, 4>& colors);          // the colour flows from corner to corner
    void Triangles(const Texture& texture, std::span<const Vertex> corners);         // in pixels of the device already

    // Clips are convex and may be turned: corners in pixels of the device. They add up.
    struct Clip {
        std::vector<Vec2> corners;              // counter-clockwise as seen with y down
        bool keepsOutside = false;
        static Clip Box(const Matrix& toDevice, const Rect& place, bool keepsOutside = false);
    };
    void PushClip(Clip clip) { clips.push_back(std::move(clip)); }
    void PopClip() { clips.pop_back(); }

    // To be called before something without holes is drawn: if that covers the whole screen, what was drawn beneath is never sent.
    void Solid(const Rect& place, const Color& color);
    void Flush();                               // sends what has been collected
    static const Texture& White();

    int drawCalls = 0, triangles = 0;           // of this frame

private:
    struct Batch {
        const Texture* texture;
        size_t end;                             // of its corners
    };
    void Close();
    void Add(const Texture& texture, const Vertex* corners, size_t count);
    void AddClipped(const Texture& texture, const Vertex* triangle, size_t fromClip);
    Matrix space;
    std::vector<Clip> clips;
    const Texture* current = nullptr;
    std::vector<Vertex> waiting;
    std::vector<Batch> batches;
};
