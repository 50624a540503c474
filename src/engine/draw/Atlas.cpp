#include "engine/draw/Atlas.h"
#include <map>
#include <ranges>
#include "engine/EngineLog.h"
#include "engine/draw/PagePixels.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"

namespace {

// A grey copy of one sprite. Copying a whole page for each disabled button would take ten times the time and memory.
struct GreyLook {
    explicit GreyLook(const Sprite::Drawn& look)
        : texture(static_cast<int>(look.place.width), static_cast<int>(look.place.height), false),
          drawn(look) {
        drawn.place = {0, 0, look.place.width, look.place.height};
    }
    Texture texture;
    Sprite::Drawn drawn;
};

struct Page {
    std::string file, group;
    int scale = 1;       // 1: for ordinary screens, 2: for dense screens, 0: for both
    bool covers = false; // its sprites cover the screen, see "covers" in tools/art/draw.py
    int sprites = 0;     // number of sprites on it
    Vec2 size;
    std::unique_ptr<PagePixels> pixels;
    std::unique_ptr<Texture> plain;
    bool isThere = false; // the requested part is loaded; until then it is drawn empty
    std::map<const Sprite::Drawn*, GreyLook> grey;
};

struct Book {
    std::vector<Page> pages;
    std::map<std::string, Sprite, std::less<>> looks;
    std::map<std::string, const Sprite*, std::less<>> paths; // all sprites by path, in lower case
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
    if (const JsonValue* pivot = json.Find("pivot")) ReadJson(*pivot, sprite.pivot);
    if (const JsonValue* unit = json.Find("unit")) sprite.unit = static_cast<float>(unit->Number());
    for (auto& [scale, at] : json["at"].Members()) {
        Sprite::Drawn& drawn = sprite.drawn[scale == "2"];
        drawn.page = static_cast<int>(at["page"].Integer());
        auto rect = four(at["rect"]);
        drawn.place = {rect[0], rect[1], rect[2], rect[3]};
        ReadJson(at["trim"], drawn.trim);
        drawn.scale = scale == "2" ? 2.0f : 1.0f;
        if (const JsonValue* larger = at.Find("larger")) drawn.scale *= static_cast<float>(larger->Number());
        drawn.isSolid = at.Find("solid");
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
        added.covers = page["covers"].Bool();
        ReadJson(page["size"], added.size);
        added.pixels = std::make_unique<PagePixels>(added.file, static_cast<int>(added.size.x), static_cast<int>(added.size.y));
    }
    for (auto& [name, look] : json["looks"].Members()) {
        Sprite& sprite = book.looks[name];
        sprite.name = name;
        ReadLook(sprite, look);
        for (const Sprite::Drawn& drawn : sprite.drawn)
            if (drawn.page >= 0) ++book.pages.at(static_cast<size_t>(drawn.page)).sprites;
    }
    for (auto& [path, look] : json["paths"].Members()) book.paths[Lower(path)] = &book.looks.at(look.Text());
    return book;
}

std::optional<Book> book;
Book& TheBook() {
    if (!book) book = ReadBook();
    return *book;
}
Page& PageAt(int number) { return TheBook().pages[static_cast<size_t>(number)]; }

Texture& TextureOf(Page& page) {
    if (!page.plain) page.plain = std::make_unique<Texture>(static_cast<int>(page.size.x), static_cast<int>(page.size.y), false);
    return *page.plain;
}
// Loads this part of the page. Returns false while the page is still being fetched.
bool Load(Page& page, const Rect& part) { return page.isThere = page.pixels->Fill(TextureOf(page), part); }

void Free(Page& page) {
    page.plain.reset();
    page.grey.clear();
    page.isThere = false;
    page.pixels->Free();
}

}

const Sprite* Atlas::Find(std::string_view pathOrName) {
    Book& all = TheBook();
    if (auto look = all.looks.find(pathOrName); look != all.looks.end()) return &look->second;
    auto path = all.paths.find(Lower(pathOrName));
    return path == all.paths.end() ? nullptr : path->second;
}

const Texture& Atlas::Page(int number, const Rect& part) {
    ::Page& page = PageAt(number);
    Load(page, part);
    return *page.plain;
}

static const Texture* Filled(const Page& page) { return page.isThere ? page.plain.get() : nullptr; }
bool Atlas::IsLoaded(int page) { return page >= 0 && PageAt(page).isThere; }
bool Atlas::IsDense(int page) { return Screen::IsDense(PageAt(page).covers); }
Pixels Atlas::Read(int page, const Rect& part) { return PageAt(page).pixels->Read(part, Filled(PageAt(page))); }
float Atlas::OpacityAt(int page, Vec2 pixel) { return PageAt(page).pixels->OpacityAt(pixel, Filled(PageAt(page))); }

Sprite::Source Atlas::Grey(const Sprite::Drawn& look) {
    ::Page& page = PageAt(look.page);
    auto there = page.grey.find(&look);
    if (there == page.grey.end()) {
        there = page.grey.try_emplace(&look, look).first;
        auto put = [&] { return page.pixels->PutGrey(there->second.texture, look.place, Filled(page)); };
        // In a browser, PutGrey reads the pixels back from the GPU, so the page must be loaded first.
        if (Window::IsOpen() && !put() && !(Load(page, look.place) && put())) {
            page.grey.erase(there);
            return {page.plain.get(), &look};
        }
    }
    return {&there->second.texture, &there->second.drawn};
}

static auto PagesOf(std::string_view group, bool isDense) {
    return TheBook().pages | std::views::filter([=](const Page& page) {
               return page.group == group && (page.scale == 0 || page.scale == (isDense || (page.covers && Screen::IsDense(true)) ? 2 : 1));
           });
}
float Atlas::Fetch(std::string_view group, bool isDense) {
    float all = 0, fetched = 0;
    for (const ::Page& page : PagesOf(group, isDense)) {
        ++all;
        fetched += page.isThere || page.pixels->IsFetched();
    }
    return all > 0 ? fetched / all : 1;
}

bool Atlas::LoadNextPage(std::string_view group, bool isDense) {
    bool isOnItsWay = false;
    for (::Page& page : PagesOf(group, isDense)) {
        // A large sprite in a room is loaded when it is drawn: of a sofa's variants, the GPU needs only the one that the player has chosen.
        const bool waits = page.covers && page.sprites == 1;
        if (page.pixels->IsWhole() || (waits && page.pixels->IsFetched())) continue;
        // Loading a page is slow, so each frame loads only one.
        if (!waits && page.pixels->FillMore(TextureOf(page))) return page.isThere = true;
        isOnItsWay = true; // this page is still being fetched, so try the other pages
    }
    return isOnItsWay;
}

static bool IsOf(const Page& page, std::string_view group) {
    return page.group.starts_with(group) && (group.empty() || page.group.size() == group.size() || page.group[group.size()] == '/');
}
void Atlas::Unload(std::string_view group) {
    for (auto& page : TheBook().pages)
        if (IsOf(page, group)) Free(page);
}
void Atlas::Unload(const Sprite& sprite) {
    for (const Sprite::Drawn& drawn : sprite.drawn)
        if (!sprite.own && drawn.page >= 0 && PageAt(drawn.page).sprites == 1) Free(PageAt(drawn.page));
}
int64_t Atlas::GpuBytes(std::string_view group) {
    int64_t bytes = 0;
    for (auto& page : TheBook().pages) {
        if (!IsOf(page, group)) continue;
        if (page.plain) bytes += int64_t{4} * page.plain->width * page.plain->height;
        for (auto& [look, grey] : page.grey) bytes += int64_t{4} * grey.texture.width * grey.texture.height;
    }
    return bytes;
}
// Sprites stay valid, because components refer to them. Only the textures on the GPU are released.
void Atlas::Forget() {
    if (!book) return;
    for (auto& page : book->pages) Free(page);
}
