#pragma once
#include <string_view>
#include "engine/draw/Sprite.h"

// The atlas pages that contain all sprites, in groups: one for each part of the game ("ui", "board", "shop").
// content/art/recipes defines which group a sprite belongs to.
// A page is loaded when something on it is first drawn. Loading takes time, so load many pages while the curtain covers the screen, and
// release them when their screen has closed.
namespace Atlas {

bool LoadNextPage(std::string_view group, bool isDense); // loads one more page, or a part of it; false when all are loaded
// Requests the pages of a group. Returns the fraction of them that is on this machine already, 0 to 1.
float Fetch(std::string_view group, bool isDense);
// Releases the pages of a group and of all groups below it: for "town-1" also "town-1/hotel-broken". Sprites stay valid.
void Unload(std::string_view group);
void Unload(const Sprite& sprite);        // releases the sprite's pages, unless they also contain others
int64_t GpuBytes(std::string_view group); // GPU memory that the group's pages take now; "": all groups
void Forget();                            // releases all pages, when the window closes

// Used only by Sprite.cpp and Image.cpp.
const Sprite* Find(std::string_view pathOrName);
const Texture& Page(int page, const Rect& part); // loads at least this part of the page
bool IsLoaded(int page);                         // false: not loaded yet, so its sprites are drawn empty
bool IsDense(int page);                          // whether this screen needs the page's sprites in twice the size
Sprite::Source Grey(const Sprite::Drawn& look);  // returns a grey copy of this one sprite
Pixels Read(int page, const Rect& part);         // unpacks the pixels again; empty in a browser until the page is loaded
float OpacityAt(int page, Vec2 pixel);           // accurate to four pixels, which is enough for taps

}
