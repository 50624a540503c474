#pragma once
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>
#include "engine/Math.h"

struct SDL_Texture;

// Pixels in memory: red, green, blue, opacity. Rows start at the top; colours are premultiplied by the opacity.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), bytes(static_cast<size_t>(width) * height * 4) {}
    uint8_t* At(int x, int y) { return &bytes[(static_cast<size_t>(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return const_cast<Pixels*>(this)->At(x, y); }
    bool IsEmpty() const { return bytes.empty(); }
    Pixels Grey() const;
    Pixels Plain() const; // a copy without premultiplied colours, for files and the window's icon
    Pixels Part(int x, int y, int partWidth, int partHeight) const;
};

// Read and write PNG and JPG. A file that can't be read gives empty Pixels.
Pixels DecodePicture(std::string_view file, bool alreadyMultiplied = false);
std::string EncodePng(const Pixels& pixels);
std::string EncodeJpg(const Pixels& pixels);

// Pixels on the GPU. Without a window, a texture has only a size.
class Texture {
public:
    explicit Texture(const Pixels& pixels);
    Texture(int width, int height, bool isTarget);
    ~Texture();
    Texture(const Texture&) = delete;
    void Update(int x, int y, const Pixels& part);

    bool IsOnGpu() const; // false: the renderer was closed, and the pixels are lost

    const int width, height;
    SDL_Texture* const handle;

private:
    const int rendererNumber;
};
