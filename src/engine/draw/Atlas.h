#pragma once
#include <string_view>
#include "engine/draw/Sprite.h"

// The pages on which all looks lie, in groups: one for each part of the game ("ui", "board", "shop"). What is drawn of a page is
// read then. That takes its time: read many pages behind a curtain, and give them back when their screen has closed.
// content/art/recipes says which group a look belongs to.
namespace Atlas {

bool LoadNextPage(std::string_view group, bool isDense);        // one that is missing, or a part of it; false when all are there
float Fetch(std::string_view group, bool isDense);             // asks for its pages; the part of them that lies on this machine, 0 to 1
void GiveBack(std::string_view group);                    // with all groups below it: "town-1" with "town-1/hotel-broken". Sprites stay
int64_t BytesOnCard(std::string_view group);                    // what they take there now; "": all of them
void Forget();                                                  // all pages, when the window closes

// For Sprite.cpp.
const Sprite* Find(std::string_view pathOrName);
const Texture& Page(int page, const Rect& part);                // with at least this part of it filled
bool IsThere(int page);                                         // else it is drawn empty for now
Sprite::Source Grey(const Sprite::Drawn& look);                 // a grey copy of this one look
Pixels Read(int page, const Rect& part);                        // unpacks them once more; in a browser none before the page is there
float OpacityAt(int page, Vec2 pixel);                          // to four pixels; what taps need
bool IsSolid(int page, const Rect& part);                       // the same: nothing shines through it

}
