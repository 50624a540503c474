#include "ui/people/RoundAvatar.h"
#include <algorithm>
#include <cmath>

// The picture's size, and the middle and the radii of the circle in it, in pixels: the same as in the built-in avatar pictures.
static constexpr int side = 256;
static constexpr float middleX = 128, middleY = 132, inner = 97, outer = 105;

static float Cover(float distance, float radius) { return std::clamp(radius - distance + 0.5f, 0.0f, 1.0f); }

// The average colour of a square of this size. Pixels that are only partly inside count partly, so that photographs of any size look
// smooth.
static std::array<float, 4> Average(const Pixels& from, float x, float y, float size) {
    std::array<float, 4> sum{};
    float weights = 0;
    for (int row = std::max(0, static_cast<int>(y)); row < std::min(from.height, static_cast<int>(std::ceil(y + size))); ++row) {
        const float high = std::min(y + size, static_cast<float>(row + 1)) - std::max(y, static_cast<float>(row));
        for (int column = std::max(0, static_cast<int>(x)); column < std::min(from.width, static_cast<int>(std::ceil(x + size)));
             ++column) {
            const float weight = high * (std::min(x + size, static_cast<float>(column + 1)) - std::max(x, static_cast<float>(column)));
            weights += weight;
            for (size_t i = 0; i < 4; ++i) sum[i] += weight * from.At(column, row)[i];
        }
    }
    for (float& value : sum) value = weights > 0 ? value / weights : 255;
    return sum;
}

Pixels RoundAvatar(const Pixels& photograph) {
    if (photograph.IsEmpty()) return {};
    Pixels face(side, side);
    const auto square = static_cast<float>(std::min(photograph.width, photograph.height));
    const float startX = (static_cast<float>(photograph.width) - square) / 2, startY = (static_cast<float>(photograph.height) - square) / 2;
    const float step = square / (2 * inner), size = std::max(step, 1.0f);
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const float fromLeft = static_cast<float>(x) + 0.5f - middleX, fromTop = static_cast<float>(y) + 0.5f - middleY;
            const float distance = std::hypot(fromLeft, fromTop), badge = Cover(distance, outer), picture = Cover(distance, inner);
            if (badge == 0) continue;
            const auto colour =
                Average(photograph, startX + (fromLeft + inner) * step - size / 2, startY + (fromTop + inner) * step - size / 2, size);
            for (size_t i = 0; i < 4; ++i)
                face.At(x, y)[i] =
                    static_cast<uint8_t>(std::lround((picture * (colour[i] + 255 - colour[3]) + (1 - picture) * 255) * badge));
        }
    }
    return face;
}
