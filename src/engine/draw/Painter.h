#pragma once
#include <array>
#include <span>
#include <vector>
#include "engine/Math.h"
#include "engine/draw/Texture.h"

// A corner of a triangle, in device pixels from the upper left. It has the memory layout of SDL_Vertex.
struct Vertex {
    float x, y;
    uint8_t r, g, b, a; // premultiplied by a
    float u, v;
    bool operator==(const Vertex&) const = default;
};

// Collects triangles and sends them to the GPU in batches: consecutive triangles with the same texture take one draw call.
// The whole scene is drawn through one painter.
class Painter {
public:
    // Sets the matrix that converts local points to device pixels. Each drawable draws in its own local space.
    void SetSpace(const Matrix& toDevice) { space = toDevice; }
    const Matrix& Space() const { return space; }

    // The opacity of everything that is drawn, except by Triangles, whose corners have their final colours.
    float opacity = 1;

    void Quad(const Texture& texture, const Rect& place, const Rect& uv, const Color& color);
    void Quad(const Texture& texture, const std::array<Vec2, 4>& corners, const std::array<Vec2, 4>& uv, const Color& color);
    void Fill(const Rect& place, const Color& color);
    void Fill(const std::array<Vec2, 4>& corners, const std::array<Color, 4>& colors); // a gradient from corner to corner
    void Triangles(const Texture& texture, std::span<const Vertex> corners);           // `corners` are already in device pixels

    // Clips are convex polygons in device pixels, and may be rotated. All of them apply together.
    struct Clip {
        std::vector<Vec2> corners; // clockwise on the screen
        bool keepsOutside = false;
        static Clip Box(const Matrix& toDevice, const Rect& place, bool keepsOutside = false);
    };
    void PushClip(Clip clip) { clips.push_back(std::move(clip)); }
    void PopClip() { clips.pop_back(); }

    // Call it before drawing an opaque rectangle; it draws nothing itself. If the rectangle covers the whole screen, everything
    // collected so far is dropped, because it would be hidden.
    void Solid(const Rect& place, const Color& color);
    void Flush(); // sends what has been collected to the GPU; call it once, at the end
    bool HasSameAs(const Painter& other) { return Close(), batches == other.batches && waiting == other.waiting; }
    static const Texture& White();

    int drawCalls = 0, triangles = 0; // counted in this frame

private:
    struct Batch {
        const Texture* texture;
        size_t end; // index after the last corner of this batch
        bool operator==(const Batch&) const = default;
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
