#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/draw/Sprite.h"

// Text with tags: <color=#rrggbb>…</color>, <size=30>…</size>, <sprite="coin" index=0>. Anything that isn't one of these tags is text.
struct TextRun {
    std::string text;
    std::optional<Color> color;
    std::optional<float> size;
    SpriteRef sprite; // drawn instead of the text, and counts as one letter
};
std::vector<TextRun> ParseRichText(std::string_view text);
