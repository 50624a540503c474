#pragma once
#include <string_view>
#include <vector>
#include "engine/draw/Texture.h"

// The game's typeface. Letters are shaped in fractions of their size, so that a text is measured once for all sizes, and
// drawn at exactly the pixels that the screen has.
namespace Font {

struct Letter {
    uint32_t glyph;
    float x;                                    // from the start of the text
    size_t at;                                  // its first byte in the text
};
struct Shape {
    std::vector<Letter> letters;
    float width = 0;
};
const Shape& ShapeOf(std::string_view text);    // one line; kept, since labels ask again and again
bool HasLetter(char32_t letter);
bool CanWrite(std::string_view text);           // or there would be boxes among its letters

// A drawn letter on a shared page: place in its pixels, offset from the pen to its upper left (y down).
struct Image {
    const Texture* page = nullptr;              // null: nothing to see, a blank
    Rect place;
    Vec2 offset;
};
// All in pixels of the device. With an outline it is the wider letter, dragged down by the drop.
Image Draw(uint32_t glyph, float size, float outline = 0, float drop = 0);

void MakeRoom(bool isLive);                     // before each frame, and before a picture that stands alone
bool IsBusy();                                  // a live frame has drawn as many new letters as it can bear: the next one has time, too
void Forget();                                  // drawn letters, when the window closes

}
