#include "engine/draw/PagePixels.h"
#include <SDL.h>
#include <emscripten.h>
#include "engine/draw/Window.h"

// The browser fetches an atlas page as WebP and unpacks it in a thread of its own; we only upload it to the GPU. Its pixels aren't kept
// in the game's memory: if they are needed later, they are read back from the GPU.

// clang-format off
EM_JS(int, IsPictureFetched, (const char* file), { return Module.page.isFetched(UTF8ToString(file)); });
EM_JS(float, LineIsDownFor, (), { return Module.boot.cutAt ? (performance.now() - Module.boot.cutAt) / 1000 : 0; });
EM_JS(int, IsPictureHere, (const char* file, bool isDrawn), { return Module.page.hasPicture(UTF8ToString(file), isDrawn); });
EM_JS(void, PutPicture, (const char* file), {
    const picture = Module.page.takePicture(UTF8ToString(file));
    GLctx.texSubImage2D(GLctx.TEXTURE_2D, 0, 0, 0, GLctx.RGBA, GLctx.UNSIGNED_BYTE, picture);
    picture.close();
});
EM_JS(void, DropPicture, (const char* file), { Module.page.dropPicture(UTF8ToString(file)); });
// Reads from the texture that is bound.
EM_JS(void, ReadPixels, (int x, int y, int width, int height, uint8_t* to), {
    const before = GLctx.getParameter(GLctx.FRAMEBUFFER_BINDING), frame = GLctx.createFramebuffer();
    GLctx.bindFramebuffer(GLctx.FRAMEBUFFER, frame);
    GLctx.framebufferTexture2D(GLctx.FRAMEBUFFER, GLctx.COLOR_ATTACHMENT0, GLctx.TEXTURE_2D, GLctx.getParameter(GLctx.TEXTURE_BINDING_2D), 0);
    GLctx.readPixels(x, y, width, height, GLctx.RGBA, GLctx.UNSIGNED_BYTE, HEAPU8.subarray(to, to + width * height * 4));
    GLctx.bindFramebuffer(GLctx.FRAMEBUFFER, before);
    GLctx.deleteFramebuffer(frame);
});
// clang-format on

static Pixels ReadBack(const Texture& texture, const Rect& part) {
    Pixels pixels(static_cast<int>(part.width), static_cast<int>(part.height));
    if (!texture.handle || SDL_GL_BindTexture(texture.handle, nullptr, nullptr) != 0) return {};
    ReadPixels(static_cast<int>(part.x), static_cast<int>(part.y), pixels.width, pixels.height, pixels.bytes.data());
    SDL_GL_UnbindTexture(texture.handle);
    return pixels;
}

bool PagePixels::Fill(Texture& texture, const Rect& part) {
    if (!isUploaded.empty()) return true;
    if (!IsPictureHere(file.c_str(), part.width > 0)) return false;
    isUploaded.assign(static_cast<size_t>(Strips()), true);
    if (SDL_GL_BindTexture(texture.handle, nullptr, nullptr) != 0) return true;
    PutPicture(file.c_str());
    SDL_GL_UnbindTexture(texture.handle);
    Window::isOutdated = true;
    return true;
}
bool PagePixels::FillMore(Texture& texture) { return Fill(texture, {}); }
void PagePixels::Free() {
    isUploaded.clear(), opacity.clear();
    DropPicture(file.c_str());
}
bool PagePixels::IsFetched() const { return IsPictureFetched(file.c_str()); }
float PagePixels::SecondsOffline() { return LineIsDownFor(); }

Pixels PagePixels::Read(const Rect& part, const Texture* filled) { return filled ? ReadBack(*filled, part) : Pixels(); }
bool PagePixels::PutGrey(Texture& copy, const Rect& part, const Texture* filled) {
    const Pixels look = Read(part, filled);
    copy.Update(0, 0, look.Grey());
    return !look.IsEmpty();
}

// Reads 256 rows with each call of ReadBack, because each call has to wait for the GPU.
void PagePixels::KeepOpacity(const Texture* filled, int) {
    constexpr int rows = 256;
    for (int y = 0; filled && y < height; y += rows)
        KeepOpacity(
            y, ReadBack(*filled, {0, static_cast<float>(y), static_cast<float>(width), static_cast<float>(std::min(rows, height - y))}));
}
