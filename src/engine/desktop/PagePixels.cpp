#include "engine/draw/PagePixels.h"
#include <cmath>
#include <fstream>
#include <lz4.h>
#include "engine/EngineLog.h"
#include "engine/files/Resources.h"

// Each strip of a page is compressed separately. Unpacking one takes a fraction of a millisecond, and happens when something on it is
// first drawn. So a screen that shows three sprites of a page doesn't wait for the hundred others.

// Keeps the last page file open, because usually several of its strips are read in a row.
static std::ifstream& Open(const std::string& file) {
    static std::string opened;
    static std::ifstream stream;
    if (std::exchange(opened, file) != file || !stream.good())
        stream = std::ifstream(Resources::FindFile(file).value_or(""), std::ios::binary);
    return stream;
}

void PagePixels::FindStrips() {
    std::ifstream& packed = Open(file);
    int64_t at = 0;
    uint32_t length = 0;
    while (std::ssize(strips) < Strips() && packed.seekg(at).read(reinterpret_cast<char*>(&length), sizeof length)) {
        strips.push_back({at + static_cast<int64_t>(sizeof length), length});
        at += static_cast<int64_t>(sizeof length) + length;
    }
}

const Pixels* PagePixels::Unpack(int strip) {
    static Pixels pixels; // shared by all pages: clearing new memory takes as long as unpacking
    static std::string packed;
    if (strips.empty()) FindStrips();
    if (strip >= std::ssize(strips)) return nullptr;
    const auto [at, length] = strips[static_cast<size_t>(strip)];
    packed.resize(std::max<size_t>(packed.size(), length));
    pixels.width = width;
    pixels.height = std::min(stripHeight, height - strip * stripHeight);
    const int bytes = 4 * pixels.width * pixels.height;
    pixels.bytes.resize(static_cast<size_t>(bytes));
    const bool isRead =
        Open(file).seekg(at).read(packed.data(), length) &&
        LZ4_decompress_safe(packed.data(), reinterpret_cast<char*>(pixels.bytes.data()), static_cast<int>(length), bytes) == bytes;
    return isRead ? &pixels : nullptr;
}

void PagePixels::Upload(Texture& texture, int strip) {
    isUploaded[static_cast<size_t>(strip)] = true;
    if (!texture.handle) return; // there is no window
    const Pixels* pixels = Unpack(strip);
    if (!pixels) {
        isUploaded.assign(isUploaded.size(), true); // so that the error is logged only once
        return EngineLog::Write(LogLevel::error, "Atlas", "Can't read the atlas page " + file);
    }
    texture.Update(0, strip * stripHeight, *pixels);
    if (opacity.empty() || opacity[static_cast<size_t>(strip)].empty()) KeepOpacity(strip * stripHeight, *pixels);
}

bool PagePixels::Fill(Texture& texture, const Rect& part) {
    isUploaded.resize(static_cast<size_t>(Strips()));
    constexpr int rim = 2; // filtering also reads pixels next to the sprite
    const int top = std::max(static_cast<int>(part.y) - rim, 0), bottom = std::min(static_cast<int>(part.Top()) + rim, height);
    for (int strip = top / stripHeight; strip * stripHeight < bottom; ++strip)
        if (!isUploaded[static_cast<size_t>(strip)]) Upload(texture, strip);
    return true;
}
bool PagePixels::FillMore(Texture& texture) {
    isUploaded.resize(static_cast<size_t>(Strips()));
    constexpr int atOnce = 8 << 20; // bytes; unpacking them takes two or three milliseconds
    int left = texture.handle ? std::max(1, atOnce / (4 * width * stripHeight)) : Strips();
    for (int strip = 0; strip < Strips() && left > 0; ++strip)
        if (!isUploaded[static_cast<size_t>(strip)]) {
            Upload(texture, strip);
            --left;
        }
    return true;
}

void PagePixels::Free() { isUploaded.clear(), opacity.clear(); }
bool PagePixels::IsFetched() const { return true; }
float PagePixels::SecondsOffline() { return 0; }

Pixels PagePixels::Read(const Rect& part, const Texture*) {
    const int left = static_cast<int>(part.x), top = static_cast<int>(part.y);
    Pixels look(static_cast<int>(part.width), static_cast<int>(part.height));
    for (int strip = top / stripHeight; strip * stripHeight < top + look.height; ++strip) {
        const Pixels* pixels = Unpack(strip);
        if (!pixels) return {};
        const int y = strip * stripHeight;
        for (int row = std::max(y, top); row < std::min(y + pixels->height, top + look.height); ++row)
            std::memcpy(look.At(0, row - top), pixels->At(left, row - y), static_cast<size_t>(look.width) * 4);
    }
    return look;
}

// Works strip by strip: allocating memory for all of a large sprite takes longer than unpacking it.
bool PagePixels::PutGrey(Texture& copy, const Rect& part, const Texture* filled) {
    for (float y = part.y, next; y < part.Top(); y = next) {
        next = std::min(std::floor(y / stripHeight + 1) * stripHeight, part.Top());
        const Pixels piece = Read({part.x, y, part.width, next - y}, filled);
        if (piece.IsEmpty()) return false;
        copy.Update(0, static_cast<int>(y - part.y), piece.Grey());
    }
    return true;
}

void PagePixels::KeepOpacity(const Texture*, int strip) {
    if (const Pixels* pixels = Unpack(strip)) KeepOpacity(strip * stripHeight, *pixels);
}
