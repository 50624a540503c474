#include "engine/draw/Sprite.h"
#include <cmath>
#include <fstream>
#include <map>
#include "engine/EngineLog.h"
#include "engine/JsonRead.h"
#include "engine/Resources.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"

namespace {

struct Page {
    std::string file, group;
    int scale = 1;
    Vec2 size;
    std::unique_ptr<Texture> plain, grey;
};

struct Book {
    std::vector<Page> pages;
    std::map<std::string, Sprite, std::less<>> looks;
    std::map<std::string, const Sprite*, std::less<>> paths;        // in small letters
};

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}

void ReadLook(Sprite& sprite, const JsonValue& json) {
    ReadJson(json["size"], sprite.size);
    auto four = [](const JsonValue& list) {
        std::array<float, 4> values{};
        for (size_t i = 0; i < 4; ++i) values[i] = static_cast<float>(list.Items().at(i).Number());
        return values;
    };
    if (const JsonValue* margin = json.Find("margin")) sprite.margin = four(*margin);
    if (const JsonValue* nine = json.Find("nine")) sprite.nine = four(*nine);
    for (auto& [scale, at] : json["at"].Members()) {
        Sprite::Drawn& drawn = sprite.drawn[scale == "2"];
        drawn.page = static_cast<int>(at["page"].Integer());
        auto rect = four(at["rect"]);
        drawn.place = {rect[0], rect[1], rect[2], rect[3]};
        ReadJson(at["trim"], drawn.trim);
        drawn.scale = scale == "2" ? 2.0f : 1.0f;
        if (const JsonValue* larger = at.Find("larger")) drawn.scale *= static_cast<float>(larger->Number());
    }
}

Book ReadBook() {
    Book book;
    auto text = Resources::LoadText("atlas.json");
    if (!text) {
        EngineLog::Write(LogLevel::error, "Atlas", "There are no pictures: atlas.json is missing");
        return book;
    }
    JsonValue json = JsonValue::Parse(*text, "atlas.json");
    for (auto& page : json["pages"].Items()) {
        Page& added = book.pages.emplace_back();
        added.file = page["file"].Text();
        added.group = page["group"].Text();
        added.scale = static_cast<int>(page["scale"].Integer());
        ReadJson(page["size"], added.size);
    }
    for (auto& [name, look] : json["looks"].Members()) {
        Sprite& sprite = book.looks[name];
        sprite.name = name;
        ReadLook(sprite, look);
    }
    for (auto& [path, look] : json["paths"].Members()) book.paths[Lower(path)] = &book.looks.at(look.Text());
    return book;
}

std::optional<Book> book;
Book& TheBook() {
    if (!book) book = ReadBook();
    return *book;
}

// Hands a page over from its top to its bottom. What the first frame needs is stored as it is and comes in strips: to unpack
// it, or to hold it in memory twice, would take half of the time until then.
bool Read(const Page& page, const std::function<void(int y, const Pixels& part)>& use) {
    if (!page.file.ends_with(".pixels")) {
        auto file = Resources::LoadText(page.file);
        const Pixels whole = file ? DecodePicture(*file, true) : Pixels();
        if (!whole.IsEmpty()) use(0, whole);
        return !whole.IsEmpty();
    }
    auto file = Resources::FindFile(page.file);
    if (!file) return false;
    std::ifstream stream(*file, std::ios::binary);
    Pixels strip(static_cast<int>(page.size.x), 32);
    for (int y = 0, height = static_cast<int>(page.size.y); y < height; y += strip.height) {
        strip.height = std::min(strip.height, height - y);
        if (!stream.read(reinterpret_cast<char*>(strip.bytes.data()), std::streamsize{4} * strip.width * strip.height)) return false;
        use(y, strip);
    }
    return true;
}

void Load(Page& page, bool grey) {
    auto& texture = grey ? page.grey : page.plain;
    if (texture) return;
    texture = std::make_unique<Texture>(static_cast<int>(page.size.x), static_cast<int>(page.size.y), false);
    if (!Window::IsOpen()) return;
    if (!Read(page, [&](int y, const Pixels& part) { texture->Update(0, y, grey ? part.Grey() : part); }))
        EngineLog::Write(LogLevel::error, "Atlas", "Can't read the page " + page.file);
}

}

const Sprite* Sprite::Find(std::string_view pathOrName) {
    Book& all = TheBook();
    if (auto look = all.looks.find(pathOrName); look != all.looks.end()) return &look->second;
    auto path = all.paths.find(Lower(pathOrName));
    return path == all.paths.end() ? nullptr : path->second;
}

// The pages of twice the size are for dense screens only. To unpack one takes many frames: nothing may ask for it just because
// it grows for a moment. What is always shown larger than its recipe has a factor of its own in content/art/atlas.json.
Sprite::Source Sprite::For(bool grey) const {
    if (own) return {own.get(), &drawn[0]};
    const Drawn& small = drawn[0];
    const Drawn& chosen = small.page < 0 || (Screen::PixelScale() > 1.05f && drawn[1].page >= 0) ? drawn[1] : small;
    if (chosen.page < 0) return {&Painter::White(), &chosen};
    Page& page = TheBook().pages[static_cast<size_t>(chosen.page)];
    Load(page, grey);
    return {grey ? page.grey.get() : page.plain.get(), &chosen};
}

std::shared_ptr<Sprite> Sprite::FromPixels(const Pixels& pixels, std::string name) {
    auto sprite = std::make_shared<Sprite>();
    sprite->name = std::move(name);
    sprite->size = {static_cast<float>(pixels.width), static_cast<float>(pixels.height)};
    sprite->own = std::make_shared<Texture>(pixels);
    sprite->ownPixels = std::make_shared<Pixels>(pixels);
    sprite->drawn[0] = {0, {0, 0, sprite->size.x, sprite->size.y}, {}, 1};
    return sprite;
}

Pixels Sprite::Read() const {
    if (ownPixels) return *ownPixels;
    const Drawn& from = drawn[drawn[0].page < 0];
    if (from.page < 0) return {};
    const int left = static_cast<int>(from.place.x), top = static_cast<int>(from.place.y);
    Pixels look(static_cast<int>(from.place.width), static_cast<int>(from.place.height));
    const bool isRead = ::Read(TheBook().pages[static_cast<size_t>(from.page)], [&](int y, const Pixels& part) {
        for (int row = std::max(y, top); row < std::min(y + part.height, top + look.height); ++row)
            std::memcpy(look.At(0, row - top), part.At(left, row - y), static_cast<size_t>(look.width) * 4);
    });
    return isRead ? look : Pixels();
}

float Sprite::OpacityAt(Vec2 point) const {
    static std::map<const Sprite*, Pixels> read;                // of looks, which live as long as the program
    if (!ownPixels && !read.contains(this)) read[this] = Read();
    const Pixels& pixels = ownPixels ? *ownPixels : read[this];
    const Drawn& from = drawn[drawn[0].page < 0];
    const int x = static_cast<int>(std::floor(point.x * from.scale - from.trim.x)), y = static_cast<int>(std::floor(point.y * from.scale - from.trim.y));
    return x < 0 || y < 0 || x >= pixels.width || y >= pixels.height ? 0 : static_cast<float>(pixels.At(x, y)[3]) / 255;
}

void ReadJson(const JsonValue& json, SpriteRef& value) {
    value = SpriteRef();
    if (json.IsNull() || json.Text().empty()) return;
    value = SpriteRef(Sprite::Find(json.Text()));
    if (!value) EngineLog::Write(LogLevel::error, "Sprite", json.Place() + "Can't find sprite in path: " + json.Text());
}

bool Atlas::LoadNextPage(std::string_view group, float deviceScale) {
    int scale = deviceScale > 1.05f ? 2 : 1;
    for (auto& page : TheBook().pages) {
        if (page.group != group || page.scale != scale || page.plain) continue;
        Load(page, false);
        return true;
    }
    return false;
}
void Atlas::Preload(std::string_view group, float deviceScale) {
    while (LoadNextPage(group, deviceScale)) {}
}

// Sprites stay: components hold them. Only what lay on the graphics card is gone.
void Atlas::Forget() {
    if (!book) return;
    for (auto& page : book->pages) page.plain.reset(), page.grey.reset();
}
