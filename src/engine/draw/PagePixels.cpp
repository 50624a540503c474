#include "engine/draw/PagePixels.h"

static constexpr int step = 4; // distance between the pixels whose opacity is stored

void PagePixels::KeepOpacity(int top, const Pixels& part) {
    opacity.resize(static_cast<size_t>(Strips()));
    for (int y = 0; y < part.height; y += step) {
        auto& kept = opacity[static_cast<size_t>((top + y) / stripHeight)];
        const uint8_t* const row = part.At(0, std::min(y + step / 2, part.height - 1));
        const size_t before = kept.size();
        kept.resize(before + static_cast<size_t>((part.width + step - 1) / step));
        uint8_t* to = kept.data() + before;
        for (int x = 0; x < part.width; x += step) *to++ = row[4 * std::min(x + step / 2, part.width - 1) + 3];
    }
}

const uint8_t* PagePixels::OpacityOfRow(int y, const Texture* filled) {
    const int strip = y / stripHeight;
    if (opacity.empty() || opacity[static_cast<size_t>(strip)].empty()) KeepOpacity(filled, strip);
    if (opacity.empty()) return nullptr;
    const auto& kept = opacity[static_cast<size_t>(strip)];
    const auto across = static_cast<size_t>((width + step - 1) / step), at = static_cast<size_t>(y % stripHeight / step) * across;
    return at + across > kept.size() ? nullptr : kept.data() + at;
}

float PagePixels::OpacityAt(Vec2 pixel, const Texture* filled) {
    const int x = static_cast<int>(pixel.x), y = static_cast<int>(pixel.y);
    if (x < 0 || y < 0 || x >= width || y >= height) return 0;
    const uint8_t* row = OpacityOfRow(y, filled);
    return row ? static_cast<float>(row[x / step]) / 255 : 0;
}
