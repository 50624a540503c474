#include "engine/draw/Sprite.h"
#include <map>
#include "engine/EngineLog.h"
#include "engine/JsonRead.h"
#include "engine/Resources.h"
#include "engine/draw/Painter.h"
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

void Load(Page& page, bool grey) {
    auto& texture = grey ? page.grey : page.plain;
    if (texture) return;
    Pixels pixels;
    if (Window::IsOpen()) {
        auto file = Resources::LoadText(page.file);
        if (file) pixels = DecodePicture(*file, true);
        if (pixels.IsEmpty()) EngineLog::Write(LogLevel::error, "Atlas", "Can't read the page " + page.file);
    }
    if (pixels.IsEmpty()) texture = std::make_unique<Texture>(static_cast<int>(page.size.x), static_cast<int>(page.size.y), false);
    else texture = std::make_unique<Texture>(grey ? pixels.Grey() : pixels);
}

}

const Sprite* Sprite::Find(std::string_view pathOrName) {
    Book& all = TheBook();
    if (auto look = all.looks.find(pathOrName); look != all.looks.end()) return &look->second;
    auto path = all.paths.find(Lower(pathOrName));
    return path == all.paths.end() ? nullptr : path->second;
}

Sprite::Source Sprite::For(float deviceScale, bool grey) const {
    if (own) return {own.get(), &drawn[0]};
    const Drawn& small = drawn[0];
    const Drawn& chosen = small.page < 0 || (deviceScale > small.scale * 1.05f && drawn[1].page >= 0) ? drawn[1] : small;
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
    auto file = Resources::LoadText(TheBook().pages[static_cast<size_t>(from.page)].file);
    if (!file) return {};
    return DecodePicture(*file, true).Part(static_cast<int>(from.place.x), static_cast<int>(from.place.y),
                                           static_cast<int>(from.place.width), static_cast<int>(from.place.height));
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
