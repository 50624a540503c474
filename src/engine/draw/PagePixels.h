#pragma once
#include <algorithm>
#include <string>
#include "engine/draw/Texture.h"

// How a page of pictures comes onto the graphics card: desktop/PagePixels.cpp unpacks the rows that are drawn, web/PagePixels.cpp
// has the browser fetch and unpack the whole page meanwhile. For Atlas.cpp.
class PagePixels {
public:
    PagePixels(std::string file, int width, int height) : file(std::move(file)), width(width), height(height) {}

    bool Fill(Texture& texture, const Rect& part);              // false: on its way, ask again in a later frame
    bool FillMore(Texture& texture);                            // the next rows, as many as a frame can bear; false: the same
    bool IsWhole() const { return !isOnCard.empty() && std::ranges::find(isOnCard, false) == isOnCard.end(); }
    bool IsFetched() const;                                     // asks for it; true when it lies on this machine
    static float SecondsWithoutLine();                          // since the last page that was asked for in vain
    Pixels Read(const Rect& part, const Texture* filled);       // slow; a browser needs the filled texture for it
    bool PutGrey(Texture& copy, const Rect& part, const Texture* filled);       // false when it can't be read
    float OpacityAt(Vec2 pixel, const Texture* filled);         // to four pixels
    bool IsSolid(const Rect& part, const Texture* filled);      // the same: nothing shines through it
    void Free() { isOnCard.clear(), opacity.clear(); }

private:
    static constexpr int stripHeight = 64;                      // rows that are packed together
    const std::string file;
    const int width, height;
    std::vector<std::vector<uint8_t>> opacity;                  // every fourth pixel's of each strip, kept for taps
    const uint8_t* OpacityOfRow(int y, const Texture* filled);  // null when it can't be read
    void KeepOpacity(const Texture* filled, int strip);         // of this one at least
    void KeepOpacity(int y, const Pixels& part);                // of rows that begin with a strip
    std::vector<bool> isOnCard;                                 // for each strip
    int Strips() const { return (height + stripHeight - 1) / stripHeight; }

    // ---- on a desktop
    struct Packed {
        int64_t at;                                             // in the file
        uint32_t length;
    };
    std::vector<Packed> strips;
    void FindStrips();
    void PutOnCard(Texture& texture, int strip);
    const Pixels* Unpack(int strip);                            // until the next one; null when it can't be read
};
