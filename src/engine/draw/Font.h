#pragma once
#include <string_view>
#include <vector>
#include "engine/draw/Texture.h"

// The game's font. Text is shaped in fractions of the font size, so that it is measured once for all sizes. Letters are
// rendered for the exact resolution of the screen.
namespace Font {

struct Letter {
    uint32_t glyph;
    float x;   // distance from the start of the text
    size_t at; // index of its first byte in the text
};
struct Shape {
    std::vector<Letter> letters;
    float width = 0;
};
const Shape& ShapeOf(std::string_view text); // the shape of one line; cached, because labels need it repeatedly
bool HasLetter(char32_t letter);
bool CanWrite(std::string_view text); // false: the font lacks a letter, which would appear as a box

// A rendered letter on a shared page: its place in the page's pixels, and the offset from the pen to its upper left corner (y down).
struct Image {
    const Texture* page = nullptr; // null if the letter is a blank
    Rect place;
    Vec2 offset;
};
// Renders a letter, or returns the one rendered earlier. outline widens it, drop extends it downwards. All sizes are in device pixels.
Image Draw(uint32_t glyph, float size, float outline = 0, float drop = 0);

// Releases all rendered letters if there are too many. Call it before each frame of the window (isLive), and before drawing into an image.
void BeginFrame(bool isLive);
// True once a live frame has rendered as many new letters as it has time for. All further letters should wait for the next frame.
bool IsBusy();
void Forget(); // releases all rendered letters, when the window closes

}
