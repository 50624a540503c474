#pragma once
#include <string_view>
#include "engine/Math.h"

// The appearance of a text, in the game's pixels. Each letter is drawn on top of its edge: the same letter in the colour `edge`, widened
// by `outline` and extended downwards by `drop`.
struct TextLook {
    float size = 46;
    Color color{0.290f, 0.180f, 0.102f, 1};
    float outline = 0;
    Color edge;
    float drop = 0;
    FIELDS(size, color, outline, edge, drop)
};

// The style sheet, content/style.json: colours and text looks by name, for templates and code.
namespace Style {

const Color* FindColor(std::string_view name); // null when there is none
const TextLook* FindText(std::string_view name);
// Call it once, at the start. Color::Parse then also accepts the names of these colours.
void Load();

}
