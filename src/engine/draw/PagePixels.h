#pragma once
#include <algorithm>
#include <string>
#include "engine/draw/Texture.h"

// Loads an atlas page onto the GPU. desktop/PagePixels.cpp unpacks only the rows that are drawn; web/PagePixels.cpp has the browser fetch
// and unpack the whole page in the background. Used by Atlas.cpp.
class PagePixels {
public:
    PagePixels(std::string file, int width, int height) : file(std::move(file)), width(width), height(height) {}

    bool Fill(Texture& texture, const Rect& part); // loads this part; false: still being fetched, try again later
    bool FillMore(Texture& texture);               // loads as many more rows as one frame has time for; false: not fetched
    bool IsWhole() const { return !isUploaded.empty() && std::ranges::find(isUploaded, false) == isUploaded.end(); }
    bool IsFetched() const;                                               // requests the page; true when it is on this machine
    static float SecondsOffline();                                        // seconds since the connection was lost; 0 while it works
    Pixels Read(const Rect& part, const Texture* filled);                 // slow; in a browser it needs the filled texture
    bool PutGrey(Texture& copy, const Rect& part, const Texture* filled); // copies `part` in grey; false: can't be read
    float OpacityAt(Vec2 pixel, const Texture* filled);                   // accurate to four pixels
    void Free();

private:
    static constexpr int stripHeight = 64; // number of rows that are compressed together
    const std::string file;
    const int width, height;
    std::vector<std::vector<uint8_t>> opacity;                 // opacity of every fourth pixel, by strip: shows what a tap hits
    const uint8_t* OpacityOfRow(int y, const Texture* filled); // null when it can't be read
    void KeepOpacity(const Texture* filled, int strip);        // stores the opacity of one strip; in a browser, of all strips
    void KeepOpacity(int y, const Pixels& part);               // `part` begins at the first row of a strip
    std::vector<bool> isUploaded;                              // for each strip: whether the GPU has it
    int Strips() const { return (height + stripHeight - 1) / stripHeight; }

    // ---- desktop only
    struct Packed {
        int64_t at; // offset of the strip in the file
        uint32_t length;
    };
    std::vector<Packed> strips;
    void FindStrips();
    void Upload(Texture& texture, int strip);
    const Pixels* Unpack(int strip); // valid until the next call; null when it can't be read
};
