#pragma once
#include <vector>
#include "engine/draw/Canvas.h"

class SpriteRenderer;

// Draws the world: camera by camera, then the canvases on top.
namespace SceneDrawing {

bool Draw();                               // draws the whole frame into the window; false: the window shows the same already
Pixels DrawPicture(int width, int height); // draws the whole frame into an image; empty without a window
Pixels DrawCamera(const Camera& camera, int width, int height, int layers = Layers::all); // draws what one camera sees

struct Counts {
    int drawCalls = 0, triangles = 0;
};
Counts LastFrame();

// Everything on canvases that the pointer can hit at this point of the screen, topmost first.
std::vector<Drawable*> HitsAt(Vec2 screenPoint);

// The boxes in the world at this point, frontmost first. A box is sorted like the drawable of its object. If the object has none,
// the frontmost drawable of its children counts.
std::vector<BoxCollider*> BoxesAt(Vec2 screenPoint);

// As seen by the main camera: the place of a box on the screen, and whether a sprite is opaque at this point.
Rect ScreenRect(const BoxCollider& box);
bool IsSolidAt(const SpriteRenderer& picture, Vec2 screenPoint);

}
