#pragma once
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

// Draws a sprite into `whole`, which includes its margin. corner: scale of the parts of a nine-slice sprite that don't stretch.
void DrawSprite(Painter& painter, const Sprite& sprite, const Rect& whole, float corner, bool grey, const Color& color, bool flipX,
                bool flipY);
// Draws only the rectangle `part` of a sprite, for sprites that contain many tiles. `part` is measured from the sprite's upper
// left corner, in the same unit as Sprite::size.
void DrawSpritePart(Painter& painter, const Sprite& sprite, const Rect& place, const Rect& part, const Color& color);

// Requests all visible sprites of an object and its children. Returns false while one is still being downloaded (in a browser).
bool AreSpritesLoaded(const SceneObject& object);

// A sprite in its rectangle on a canvas. Nine-slice sprites are stretched, others are scaled. The shadow in a sprite's margin lies
// outside the rectangle, so aligning two rectangles aligns what is visible.
class Image : public Drawable {
public:
    SpriteRef sprite; // empty: a rectangle filled with `color`
    float scale = 1;  // scale of a nine-slice sprite's corners
    bool grey = false;
    bool keepAspect = false; // the sprite is as large as fits, without distortion
    bool mirrored = false;
    bool repeats = false; // repeated side by side at its own width: for patterns, which stretching would distort
    // Taps pass through pixels that are less opaque than this (0: through none). Not for nine-slice sprites.
    float tapThreshold = 0;
    enum class Fill { whole, fromLeft, fromRight, fromBottom, fromTop, clockwise } fill = Fill::whole;
    float fillAmount = 1;

    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override;
    void SetNativeSize();
    FIELDS_ON(Drawable, sprite, scale, grey, keepAspect, mirrored, repeats, tapThreshold, fill, fillAmount)

private:
    struct Placed;
    Placed Place(const Matrix& toDevice) const;
};
ENUM_NAMES(Image::Fill, whole, fromLeft, fromRight, fromBottom, fromTop, clockwise)

// A sprite in the world, drawn with its pivot at its object's position. One cell of the board is one unit.
class SpriteRenderer : public Drawable {
public:
    SpriteRef sprite;
    bool flipX = false, flipY = false, grey = false;
    Vec2 stretched; // size in units, for nine-slice sprites; 0: the sprite's own size

    static constexpr float pixelsPerUnit = 110;
    void Draw(Painter& painter) override;
    Rect Bounds() const override;
    FIELDS_ON(Drawable, sprite, flipX, flipY, grey, ("stretch", stretched))
};
