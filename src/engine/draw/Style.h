#pragma once
#include <string_view>
#include "engine/Math.h"

// How a text looks. Sizes in the game's pixels; the outline lies outside the letter, the drop is the same text in the
// outline's colour moved straight down.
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

const Color* FindColor(std::string_view name);              // null when there is none
const TextLook* FindText(std::string_view name);
void Load();                                                // once, at the start; names work in Color::Parse from then on

}
