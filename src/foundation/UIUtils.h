#pragma once
#include <cstdint>
#include "engine/Math.h"

namespace UIUtils {

// Converts 0xRRGGBB to an opaque colour; the highest byte is ignored.
constexpr Color Int2Color(uint32_t color) {
    return {static_cast<float>(color >> 16 & 0xFF) / 255, static_cast<float>(color >> 8 & 0xFF) / 255,
            static_cast<float>(color & 0xFF) / 255, 1};
}

}
