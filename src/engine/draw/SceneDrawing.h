#pragma once
#include <vector>
#include "engine/draw/Canvas.h"

class SpriteRenderer;

// Draws the world: camera by camera, then the canvases on top.
namespace SceneDrawing {

void Draw();                                    // the whole frame, into the window
Pixels DrawPicture(int width, int height);      // the same into a picture; empty without a window
Pixels DrawCamera(const Camera& camera, int width, int height, int layers = Layers::all);      // what one camera sees

struct Counts {
    int drawCalls = 0, triangles = 0;
};
Counts LastFrame();

// Everything on canvases that the pointer can hit at this point of the screen, topmost first.
std::vector<Drawable*> HitsAt(Vec2 screenPoint);

// The boxes in the world at this point, frontmost first: each stands where its object is drawn or, if that has no picture of
// its own, where the frontmost one below it is.
std::vector<BoxCollider*> BoxesAt(Vec2 screenPoint);

// As the main camera shows them: where a box lies on the screen, and whether a picture is solid at this point of it.
Rect ScreenRect(const BoxCollider& box);
bool IsSolidAt(const SpriteRenderer& picture, Vec2 screenPoint);

}
