#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "engine/draw/Sprite.h"

// Text with tags: <color=#rrggbb>…</color>, <size=30>…</size>, <sprite="coin" index=0>. What is no tag is text.
struct TextRun {
    std::string text;
    std::optional<Color> color;
    std::optional<float> size;
    SpriteRef sprite;                           // stands for one letter as wide as it is
};
std::vector<TextRun> ParseRichText(std::string_view text);
