#include "ui/people/RoundFace.h"
#include <algorithm>
#include <cmath>

// As the built-in faces are drawn.
static constexpr int side = 256;
static constexpr float middleX = 128, middleY = 132, inner = 97, outer = 105;

static float Cover(float distance, float radius) { return std::clamp(radius - distance + 0.5f, 0.0f, 1.0f); }

// The average of what lies below one pixel: photographs are often much larger.
static std::array<float, 4> Average(const Pixels& from, float x, float y, float size) {
    const int left = std::clamp(static_cast<int>(x), 0, from.width - 1), right = std::clamp(static_cast<int>(x + size), left + 1, from.width);
    const int top = std::clamp(static_cast<int>(y), 0, from.height - 1), bottom = std::clamp(static_cast<int>(y + size), top + 1, from.height);
    std::array<float, 4> sum{};
    for (int row = top; row < bottom; ++row)
        for (int column = left; column < right; ++column)
            for (size_t i = 0; i < 4; ++i) sum[i] += from.At(column, row)[i];
    for (float& value : sum) value /= static_cast<float>((right - left) * (bottom - top));
    return sum;
}

Pixels RoundFace(const Pixels& photograph) {
    if (photograph.IsEmpty()) return {};
    Pixels face(side, side);
    const auto square = static_cast<float>(std::min(photograph.width, photograph.height));
    const float startX = (static_cast<float>(photograph.width) - square) / 2, startY = (static_cast<float>(photograph.height) - square) / 2;
    const float step = square / (2 * inner);
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const float fromLeft = static_cast<float>(x) + 0.5f - middleX, fromTop = static_cast<float>(y) + 0.5f - middleY;
            const float distance = std::hypot(fromLeft, fromTop), badge = Cover(distance, outer), picture = Cover(distance, inner);
            if (badge == 0) continue;
            const auto colour = Average(photograph, startX + (fromLeft + inner) * step, startY + (fromTop + inner) * step, step);
            for (size_t i = 0; i < 4; ++i) face.At(x, y)[i] = static_cast<uint8_t>(std::lround((picture * (colour[i] + 255 - colour[3]) + (1 - picture) * 255) * badge));
        }
    }
    return face;
}
