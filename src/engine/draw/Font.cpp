#include "engine/draw/Font.h"
#include <cmath>
#include <ft2build.h>
#include <map>
#include <unordered_map>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <hb-ft.h>
#include "engine/Errors.h"
#include "engine/files/Resources.h"

namespace Font {

namespace {

constexpr int shapingSize = 1000; // letters are measured at this size, without hinting

struct Face {
    std::string file;
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Stroker stroker = nullptr;
    hb_font_t* shaping = nullptr;
    hb_buffer_t* buffer = nullptr;

    Face() {
        auto found = Resources::LoadText("font.ttf");
        if (!found) throw Error("The font is missing: font.ttf");
        file = std::move(*found);
        if (FT_Init_FreeType(&library) ||
            FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(file.data()), static_cast<FT_Long>(file.size()), 0, &face))
            throw Error("Can't read the font");
        FT_Stroker_New(library, &stroker);
        FT_Set_Char_Size(face, 0, shapingSize * 64, 72, 72);
        shaping = hb_ft_font_create(face, nullptr);
        hb_ft_font_set_load_flags(shaping, FT_LOAD_NO_HINTING);
        buffer = hb_buffer_create();
    }
};
Face& TheFace() {
    static Face* face = new Face(); // lives until the program ends
    return *face;
}

struct Key {
    uint32_t glyph;
    int size, outline, drop; // in quarters of a pixel
    auto operator<=>(const Key&) const = default;
};

// Letters are placed on pages row by row. When there are too many pages, all are released before the next frame, and
// letters are rendered again as they are needed. Each page is four times as high as the previous one: starting with a
// large one would delay the game's first frame.
class Pages {
public:
    static constexpr int side = 2048, firstHeight = 128, most = 5;
    const Texture* Add(const Pixels& pixels, Rect& place) {
        if (x + pixels.width + 1 > side) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (pages.empty() || y + pixels.height + 1 > pages.back()->height) {
            int height = pages.empty() ? firstHeight : std::min(4 * pages.back()->height, side);
            if (pixels.height >= height) height = side;
            Texture& page = *pages.emplace_back(std::make_unique<Texture>(side, height, false));
            const Pixels empty(side, 32);
            for (int row = 0; row < height; row += empty.height) page.Update(0, row, empty);
            x = y = rowHeight = 0;
        }
        place = {static_cast<float>(x), static_cast<float>(y), static_cast<float>(pixels.width), static_cast<float>(pixels.height)};
        pages.back()->Update(x, y, pixels);
        x += pixels.width + 1;
        rowHeight = std::max(rowHeight, pixels.height + 1);
        return pages.back().get();
    }
    bool IsFull() const { return pages.size() > most; }
    void Clear() { pages.clear(); }

private:
    std::vector<std::unique_ptr<Texture>> pages;
    int x = 0, y = 0, rowHeight = 0;
};
Pages pages;
std::map<Key, Image> drawn;
int drawnNow = 0; // new letters rendered in this frame
bool isLiveNow = false;

// Extends a letter (one byte per pixel) downwards by `drop` pixels: each pixel becomes as dark as the
// darkest one within that distance above it.
std::vector<uint8_t> Drag(const std::vector<uint8_t>& shape, int width, int height, float drop, int& newHeight) {
    int whole = static_cast<int>(std::ceil(drop));
    newHeight = height + whole;
    std::vector<uint8_t> dragged(static_cast<size_t>(width) * newHeight);
    for (int step = 0; step <= whole; ++step) {
        float part = step == whole ? 1 - (static_cast<float>(whole) - drop) : 1; // the last step may be a part of a pixel
        const uint8_t* from = shape.data(); // plain pointers, so that the compiler can vectorise the loops
        uint8_t* to = dragged.data() + static_cast<size_t>(step) * width;
        if (part == 1)
            for (size_t i = 0; i < shape.size(); ++i) to[i] = std::max(to[i], from[i]);
        else
            for (size_t i = 0; i < shape.size(); ++i) to[i] = std::max(to[i], static_cast<uint8_t>(from[i] * part));
    }
    return dragged;
}

Image Render(const Key& key) {
    Face& font = TheFace();
    FT_Set_Char_Size(font.face, 0, key.size * 16, 72, 72);
    FT_Glyph glyph = nullptr;
    bool loaded = !FT_Load_Glyph(font.face, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) && !FT_Get_Glyph(font.face->glyph, &glyph);
    if (loaded && key.outline > 0) {
        FT_Stroker_Set(font.stroker, key.outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, font.stroker, false, true);
    }
    Image image;
    if (loaded && !FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        auto* bitmap = reinterpret_cast<FT_BitmapGlyph>(glyph);
        int width = static_cast<int>(bitmap->bitmap.width), height = static_cast<int>(bitmap->bitmap.rows);
        if (width && height) {
            std::vector<uint8_t> shape(static_cast<size_t>(width) * height);
            for (int y = 0; y < height; ++y)
                std::memcpy(&shape[static_cast<size_t>(y) * width], bitmap->bitmap.buffer + y * bitmap->bitmap.pitch, width);
            if (key.drop > 0) shape = Drag(shape, width, height, static_cast<float>(key.drop) / 4, height);
            // A border of one empty pixel, so that filtering fades the edges out instead of cutting them off.
            Pixels pixels(width + 2, height + 2);
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x) std::memset(pixels.At(x + 1, y + 1), shape[static_cast<size_t>(y) * width + x], 4);
            image.page = pages.Add(pixels, image.place);
            image.offset = {static_cast<float>(bitmap->left - 1), static_cast<float>(-bitmap->top - 1)};
        }
    }
    if (glyph) FT_Done_Glyph(glyph);
    FT_Set_Char_Size(font.face, 0, shapingSize * 64, 72, 72);
    return image;
}

}

const Shape& ShapeOf(std::string_view text) {
    static std::unordered_map<std::string, Shape> known;
    auto [entry, isNew] = known.try_emplace(std::string(text));
    if (!isNew) return entry->second;
    if (known.size() > 5000) { // limits the memory, because counters keep producing new texts
        known.clear();
        return ShapeOf(text);
    }
    Face& font = TheFace();
    hb_buffer_reset(font.buffer);
    hb_buffer_add_utf8(font.buffer, text.data(), static_cast<int>(text.size()), 0, static_cast<int>(text.size()));
    hb_buffer_guess_segment_properties(font.buffer);
    hb_shape(font.shaping, font.buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(font.buffer, &count);
    const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(font.buffer, &count);
    constexpr float toSize = 1.0f / (shapingSize * 64);
    Shape& shape = entry->second;
    for (unsigned i = 0; i < count; ++i) {
        shape.letters.push_back({info[i].codepoint, shape.width + static_cast<float>(place[i].x_offset) * toSize, info[i].cluster});
        shape.width += static_cast<float>(place[i].x_advance) * toSize;
    }
    return shape;
}

bool HasLetter(char32_t letter) { return FT_Get_Char_Index(TheFace().face, letter) != 0; }
bool CanWrite(std::string_view text) { return std::ranges::all_of(ShapeOf(text).letters, &Letter::glyph); }

Image Draw(uint32_t glyph, float size, float outline, float drop) {
    auto quarters = [](float pixels) { return static_cast<int>(std::lround(pixels * 4)); };
    Key key{glyph, std::max(1, quarters(size)), quarters(outline), quarters(drop)};
    auto found = drawn.find(key);
    if (found == drawn.end()) {
        found = drawn.emplace(key, Render(key)).first;
        ++drawnNow;
    }
    return found->second;
}

bool IsBusy() { return isLiveNow && drawnNow >= 30; } // rendering 30 letters takes about a millisecond
void BeginFrame(bool isLive) {
    isLiveNow = isLive;
    drawnNow = 0;
    if (pages.IsFull()) Forget();
}
void Forget() {
    drawn.clear();
    pages.Clear();
}

}
