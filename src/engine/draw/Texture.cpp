#include "engine/draw/Texture.h"
#include <SDL.h>
#include <cstdlib>
#include <stb_image_write.h>
#include "engine/EngineLog.h"
#include "engine/draw/Window.h"

// Damaged pictures crash the stb_image library of Debian 12. So this file compiles its own copy, which knows only PNG and JPG, and whose
// memory begins with zeros instead of random values.
#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_MALLOC(size) std::calloc(1, size)
#define STBI_REALLOC std::realloc
#define STBI_FREE std::free
#include <stb_image.h>

Pixels Pixels::Grey() const {
    Pixels grey = *this;
    // Without this local copy of the pointer, the compiler would read it from the vector again after each byte that is written.
    uint8_t* const all = grey.bytes.data();
    for (size_t i = 0, end = grey.bytes.size(); i < end; i += 4) {
        const auto light = static_cast<uint8_t>((all[i] * 77 + all[i + 1] * 151 + all[i + 2] * 28) >> 8);
        all[i] = all[i + 1] = all[i + 2] = light;
    }
    return grey;
}

Pixels Pixels::Part(int x, int y, int partWidth, int partHeight) const {
    Pixels part(partWidth, partHeight);
    for (int row = 0; row < partHeight; ++row) std::memcpy(part.At(0, row), At(x, y + row), static_cast<size_t>(partWidth) * 4);
    return part;
}

Pixels DecodePicture(std::string_view file, bool alreadyMultiplied) {
    int width = 0, height = 0, channels = 0;
    auto data = reinterpret_cast<const stbi_uc*>(file.data());
    constexpr int longestSide = 8192; // some GPUs don't support larger textures
    if (!stbi_info_from_memory(data, static_cast<int>(file.size()), &width, &height, &channels) || std::max(width, height) > longestSide)
        return {};
    stbi_uc* read = stbi_load_from_memory(data, static_cast<int>(file.size()), &width, &height, &channels, 4);
    if (!read) return {};
    Pixels pixels;
    pixels.width = width;
    pixels.height = height;
    pixels.bytes.assign(read, read + static_cast<size_t>(width) * height * 4);
    stbi_image_free(read);
    if (!alreadyMultiplied && channels != 3 && channels != 1) {
        for (size_t i = 0; i < pixels.bytes.size(); i += 4) {
            uint8_t* p = &pixels.bytes[i];
            for (int c = 0; c < 3; ++c) p[c] = static_cast<uint8_t>((p[c] * p[3] + 127) / 255);
        }
    }
    return pixels;
}

static void Append(void* context, void* data, int size) {
    static_cast<std::string*>(context)->append(static_cast<const char*>(data), static_cast<size_t>(size));
}

Pixels Pixels::Plain() const {
    Pixels plain = *this;
    for (size_t i = 0; i < plain.bytes.size(); i += 4) {
        uint8_t* p = &plain.bytes[i];
        if (p[3] == 0 || p[3] == 255) continue;
        for (int c = 0; c < 3; ++c) p[c] = static_cast<uint8_t>(std::min(255, (p[c] * 255 + p[3] / 2) / p[3]));
    }
    return plain;
}
std::string EncodePng(const Pixels& pixels) {
    std::string file;
    Pixels plain = pixels.Plain();
    stbi_write_png_to_func(Append, &file, plain.width, plain.height, 4, plain.bytes.data(), plain.width * 4);
    return file;
}
std::string EncodeJpg(const Pixels& pixels) {
    std::string file;
    Pixels plain = pixels.Plain();
    stbi_write_jpg_to_func(Append, &file, plain.width, plain.height, 4, plain.bytes.data(), 90);
    return file;
}

// Colours are premultiplied: with SDL's own blend mode, scaled images would get a dark line around them.
static SDL_BlendMode MultipliedBlend() {
    static const SDL_BlendMode mode =
        SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                   SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return mode;
}

static SDL_Texture* Create(int width, int height, int access) {
    SDL_Renderer* renderer = Window::Renderer();
    if (!renderer) return nullptr;
    SDL_Texture* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, access, width, height);
    if (!texture) {
        EngineLog::Write(LogLevel::error, "Texture", SDL_GetError());
        return nullptr;
    }
    SDL_SetTextureBlendMode(texture, MultipliedBlend());
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    Window::isOutdated = true;
    return texture;
}

Texture::Texture(const Pixels& pixels)
    : width(pixels.width),
      height(pixels.height),
      handle(Create(pixels.width, pixels.height, SDL_TEXTUREACCESS_STATIC)),
      rendererNumber(Window::RendererNumber()) {
    Update(0, 0, pixels);
}
Texture::Texture(int width, int height, bool isTarget)
    : width(width),
      height(height),
      handle(Create(width, height, isTarget ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC)),
      rendererNumber(Window::RendererNumber()) {}
Texture::~Texture() {
    if (handle && IsOnGpu()) SDL_DestroyTexture(handle);
}
bool Texture::IsOnGpu() const { return rendererNumber == Window::RendererNumber(); }
void Texture::Update(int x, int y, const Pixels& part) {
    if (!handle || part.IsEmpty()) return;
    SDL_Rect place{x, y, part.width, part.height};
    SDL_UpdateTexture(handle, &place, part.bytes.data(), part.width * 4);
    Window::isOutdated = true;
}
