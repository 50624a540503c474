#include "engine/motion/Ease.h"
#include <cmath>
#include <numbers>

static constexpr float pi = std::numbers::pi_v<float>;

static float Bounce(float t) {
    constexpr float k = 7.5625f, d = 2.75f;
    if (t < 1 / d) return k * t * t;
    if (t < 2 / d) return k * (t - 1.5f / d) * (t - 1.5f / d) + 0.75f;
    if (t < 2.5f / d) return k * (t - 2.25f / d) * (t - 2.25f / d) + 0.9375f;
    return k * (t - 2.625f / d) * (t - 2.625f / d) + 0.984375f;
}

// The accelerating curve of each family. Out and InOut are calculated by mirroring this curve.
static float In(int family, float t) {
    switch (family) {
    case 0: return 1 - std::cos(t * pi / 2);
    case 1: return t * t;
    case 2: return t * t * t;
    case 3: return t * t * t * t;
    case 4: return t * t * t * t * t;
    case 5: return t <= 0 ? 0 : std::pow(2.0f, 10 * (t - 1));
    case 6: return 1 - std::sqrt(1 - t * t);
    case 7: return t * t * (2.70158f * t - 1.70158f);
    case 8: return t <= 0 || t >= 1 ? t : -std::pow(2.0f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * pi / 0.3f);
    default: return 1 - Bounce(1 - t);
    }
}

float Eased(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    int number = static_cast<int>(ease) - 1, family = number / 3;
    switch (number % 3) {
    case 0: return In(family, t);
    case 1: return 1 - In(family, 1 - t);
    default: return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
    }
}
