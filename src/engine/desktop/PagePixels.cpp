#include "engine/draw/PagePixels.h"
#include <lz4.h>
#include "engine/EngineLog.h"
#include "engine/Resources.h"

// Hands the page over from its top to its bottom, in strips that are packed each for itself: so it is unpacked in a few
// milliseconds, twenty times as fast as a PNG, and never lies in memory as a whole. Strips off `rows` stay packed.
bool PagePixels::Unpack(const std::function<void(int y, const Pixels& part)>& use, std::pair<int, int> rows) {
    const auto packed = Resources::LoadText(file);
    if (!packed) return false;
    std::string_view rest = *packed;
    Pixels strip(width, 64);
    for (int y = 0; y < height; y += strip.height) {
        strip.height = std::min(strip.height, height - y);
        uint32_t length = 0;
        if (rest.size() < sizeof length) return false;
        std::memcpy(&length, rest.data(), sizeof length);
        rest.remove_prefix(sizeof length);
        const int bytes = 4 * strip.width * strip.height;
        const bool isWanted = y < rows.second && y + strip.height > rows.first;
        if (length > rest.size() || (isWanted && LZ4_decompress_safe(rest.data(), reinterpret_cast<char*>(strip.bytes.data()), static_cast<int>(length), bytes) != bytes)) return false;
        rest.remove_prefix(length);
        if (isWanted) use(y, strip);
    }
    return true;
}

bool PagePixels::Fill(Texture& texture) {
    opacity.clear();
    const bool isRead = Unpack([&](int y, const Pixels& part) {
        texture.Update(0, y, part);
        KeepOpacity(part);
    });
    if (!isRead) EngineLog::Write(LogLevel::error, "Atlas", "Can't read the page " + file);
    return true;
}

bool PagePixels::IsFetched() const { return true; }
float PagePixels::SecondsWithoutLine() { return 0; }

Pixels PagePixels::Read(const Rect& part, const Texture*) {
    const int left = static_cast<int>(part.x), top = static_cast<int>(part.y);
    Pixels look(static_cast<int>(part.width), static_cast<int>(part.height));
    const bool isRead = Unpack([&](int y, const Pixels& strip) {
        for (int row = std::max(y, top); row < std::min(y + strip.height, top + look.height); ++row)
            std::memcpy(look.At(0, row - top), strip.At(left, row - y), static_cast<size_t>(look.width) * 4);
    }, {top, top + look.height});
    return isRead ? look : Pixels();
}

void PagePixels::KeepOpacity(const Texture*) {
    Unpack([&](int, const Pixels& part) { KeepOpacity(part); });
}
