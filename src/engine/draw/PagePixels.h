#pragma once
#include <string>
#include "engine/draw/Texture.h"

// How a page of pictures comes onto the graphics card: desktop/PagePixels.cpp reads it at once, web/PagePixels.cpp has the
// browser fetch and unpack it meanwhile. For Atlas.cpp.
class PagePixels {
public:
    PagePixels(std::string file, int width, int height) : file(std::move(file)), width(width), height(height) {}

    bool Fill(Texture& texture);                                // false: on its way, ask again in a later frame
    bool IsFetched() const;                                     // asks for it; true when it lies on this machine
    static float SecondsWithoutLine();                          // since the last page that was asked for in vain
    Pixels Read(const Rect& part, const Texture* filled);       // slow; a browser needs the filled texture for it
    float OpacityAt(Vec2 pixel, const Texture* filled);         // to four pixels
    void Free() { opacity = {}; }

private:
    const std::string file;
    const int width, height;
    std::vector<uint8_t> opacity;                               // every fourth pixel's, kept for taps
    bool Unpack(const std::function<void(int y, const Pixels& part)>& use, std::pair<int, int> rows = {0, 1 << 20});   // desktop
    void KeepOpacity(const Texture* filled);                    // of the whole page
    void KeepOpacity(const Pixels& part);                       // of its next rows
};
