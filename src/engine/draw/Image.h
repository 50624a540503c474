#pragma once
#include "engine/draw/Drawable.h"
#include "engine/draw/Sprite.h"

// Lays a sprite into a rectangle that holds all of it, its margin too. corner: the scale of what a stretched look keeps.
void DrawSprite(Painter& painter, const Sprite& sprite, const Rect& whole, float corner, bool grey, const Color& color, bool flipX,
                bool flipY);
// Only a part of it, in the game's pixels from its upper left: for looks that hold many tiles.
void DrawSpritePart(Painter& painter, const Sprite& sprite, const Rect& place, const Rect& part, const Color& color);

// Asks for all pictures that are to be seen below an object. False while one is on its way (in a browser).
bool ArePicturesThere(const SceneObject& object);

// A sprite in its rectangle on a canvas. Looks with nine-slice insets stretch; others are scaled. The baked shadow round a
// look lies outside of the rectangle, so rectangles can be aligned by what is seen.
class Image : public Drawable {
public:
    SpriteRef sprite;                           // empty: a plain rectangle in its colour
    float scale = 1;                            // of a stretched look's corners
    bool grey = false;
    bool keepAspect = false;                    // as large as fits, never squeezed
    bool mirrored = false;
    bool repeats = false;                       // side by side at its own width, where a stretched look would lose its pattern
    float tapThreshold = 0;                     // taps on less opaque pixels go through; 0, or a stretched look: all of it counts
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

// A sprite in the world, drawn with its pivot on its object's place: one cell of the board is one unit.
class SpriteRenderer : public Drawable {
public:
    SpriteRef sprite;
    bool flipX = false, flipY = false, grey = false;
    Vec2 stretched;                             // in units, for looks with nine-slice insets; 0: its own size

    static constexpr float pixelsPerUnit = 110;
    void Draw(Painter& painter) override;
    Rect Bounds() const override;
    FIELDS_ON(Drawable, sprite, flipX, flipY, grey, ("stretch", stretched))
};
