#include "engine/Math.h"
#include <charconv>
#include "engine/Errors.h"

static std::function<const Color*(std::string_view)> findName;
void Color::SetNames(std::function<const Color*(std::string_view)> find) { findName = std::move(find); }

Color Color::Parse(std::string_view hex) {
    if (!hex.starts_with('#') && findName)
        if (const Color* named = findName(hex)) return *named;
    uint32_t value = 0;
    bool hasAlpha = hex.size() == 9;
    if ((hex.size() == 7 || hasAlpha) && hex[0] == '#') {
        auto [end, error] = std::from_chars(hex.data() + 1, hex.data() + hex.size(), value, 16);
        if (error == std::errc() && end == hex.data() + hex.size()) {
            if (!hasAlpha) value = value << 8 | 0xFF;
            auto part = [&](int shift) { return static_cast<float>(value >> shift & 0xFF) / 255.0f; };
            return {part(24), part(16), part(8), part(0)};
        }
    }
    throw ArgumentError("\"" + std::string(hex) + "\" isn't a colour; write #ffcc00, #ffcc0080 or a name from style.json");
}

Rect Rect::Intersection(const Rect& other) const {
    float left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::max(0.0f, std::min(Right(), other.Right()) - left), std::max(0.0f, std::min(Top(), other.Top()) - bottom)};
}

Matrix Matrix::Of(Vec2 position, float angle, Vec2 scale) {
    if (angle == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
    float radians = angle * std::numbers::pi_v<float> / 180;
    float sine = std::sin(radians), cosine = std::cos(radians);
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, position.x, position.y};
}

Matrix Matrix::Inverse() const {
    float determinant = a * d - b * c;
    if (determinant == 0) return {0, 0, 0, 0, 0, 0};
    float k = 1 / determinant;
    return {d * k, -b * k, -c * k, a * k, (c * y - d * x) * k, (b * x - a * y) * k};
}
