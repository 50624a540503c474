#include "engine/draw/PagePixels.h"

static constexpr int step = 4;                              // of the pixels whose opacity is kept

void PagePixels::KeepOpacity(const Pixels& part) {
    for (int y = 0; y < part.height; y += step)
        for (int x = 0; x < part.width; x += step)
            opacity.push_back(part.At(std::min(x + step / 2, part.width - 1), std::min(y + step / 2, part.height - 1))[3]);
}

float PagePixels::OpacityAt(Vec2 pixel, const Texture* filled) {
    if (opacity.empty()) KeepOpacity(filled);
    const size_t row = static_cast<size_t>((width + step - 1) / step);
    const size_t at = static_cast<size_t>(pixel.y) / step * row + static_cast<size_t>(pixel.x) / step;
    return at < opacity.size() ? static_cast<float>(opacity[at]) / 255 : 0;
}
