#include "engine/draw/Atlas.h"
#include <lz4.h>
#include <map>
#include "engine/EngineLog.h"
#include "engine/JsonRead.h"
#include "engine/Resources.h"
#include "engine/draw/Window.h"

namespace {

// Every fourth pixel of a page's opacity, kept for taps.
struct Opacity {
    static constexpr int step = 4;
    int width = 0;
    std::vector<uint8_t> values;

    void Take(const Pixels& part) {
        width = (part.width + step - 1) / step;
        for (int y = 0; y < part.height; y += step)
            for (int x = 0; x < part.width; x += step)
                values.push_back(part.At(std::min(x + step / 2, part.width - 1), std::min(y + step / 2, part.height - 1))[3]);
    }
};

// One look in grey: a page for each button that is switched off would take ten times as long and as much.
struct GreyLook {
    GreyLook(const Pixels& pixels, const Sprite::Drawn& drawn) : texture(pixels), drawn(drawn) {}
    Texture texture;
    Sprite::Drawn drawn;
};

struct Page {
    std::string file, group;
    int scale = 1;                              // 0: one size for all screens
    Vec2 size;
    std::unique_ptr<Texture> plain;
    std::map<const Sprite::Drawn*, GreyLook> grey;
    Opacity opacity;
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
Page& PageAt(int number) { return TheBook().pages[static_cast<size_t>(number)]; }

// Hands a page over from its top to its bottom, in strips that are packed each for itself: so it is unpacked in a few
// milliseconds, twenty times as fast as a PNG, and never lies in memory as a whole. Strips off `rows` stay packed.
bool ReadFile(const Page& page, const std::function<void(int y, const Pixels& part)>& use, std::pair<int, int> rows = {0, 1 << 20}) {
    const auto file = Resources::LoadText(page.file);
    if (!file) return false;
    std::string_view rest = *file;
    Pixels strip(static_cast<int>(page.size.x), 64);
    for (int y = 0, height = static_cast<int>(page.size.y); y < height; y += strip.height) {
        strip.height = std::min(strip.height, height - y);
        uint32_t length = 0;
        if (rest.size() < sizeof length) return false;
        std::memcpy(&length, rest.data(), sizeof length);
        rest.remove_prefix(sizeof length);
        const int bytes = 4 * strip.width * strip.height;
        const bool isWanted = y < rows.second && y + strip.height > rows.first;
        if (length > rest.size() || (isWanted && LZ4_decompress_safe(rest.data(), reinterpret_cast<char*>(strip.bytes.data()), static_cast<int>(length), bytes) != bytes)) return false;
        rest.remove_prefix(length);
        if (isWanted) use(y, strip);
    }
    return true;
}

void Load(Page& page) {
    auto& texture = page.plain;
    if (texture) return;
    texture = std::make_unique<Texture>(static_cast<int>(page.size.x), static_cast<int>(page.size.y), false);
    if (!Window::IsOpen()) return;
    Opacity opacity;
    const bool isRead = ReadFile(page, [&](int y, const Pixels& part) {
        texture->Update(0, y, part);
        opacity.Take(part);
    });
    if (!isRead) EngineLog::Write(LogLevel::error, "Atlas", "Can't read the page " + page.file);
    page.opacity = std::move(opacity);
}

void Free(Page& page) { page.plain.reset(), page.grey.clear(), page.opacity = {}; }

}

const Sprite* Atlas::Find(std::string_view pathOrName) {
    Book& all = TheBook();
    if (auto look = all.looks.find(pathOrName); look != all.looks.end()) return &look->second;
    auto path = all.paths.find(Lower(pathOrName));
    return path == all.paths.end() ? nullptr : path->second;
}

const Texture& Atlas::Page(int number) {
    ::Page& page = PageAt(number);
    Load(page);
    return *page.plain;
}

Pixels Atlas::Read(int page, const Rect& part) {
    const int left = static_cast<int>(part.x), top = static_cast<int>(part.y);
    Pixels look(static_cast<int>(part.width), static_cast<int>(part.height));
    const bool isRead = ReadFile(PageAt(page), [&](int y, const Pixels& strip) {
        for (int row = std::max(y, top); row < std::min(y + strip.height, top + look.height); ++row)
            std::memcpy(look.At(0, row - top), strip.At(left, row - y), static_cast<size_t>(look.width) * 4);
    }, {top, top + look.height});
    return isRead ? look : Pixels();
}

Sprite::Source Atlas::Grey(const Sprite::Drawn& look) {
    auto& all = PageAt(look.page).grey;
    auto there = all.find(&look);
    if (there == all.end()) {
        Sprite::Drawn drawn = look;
        drawn.place = {0, 0, look.place.width, look.place.height};
        there = all.try_emplace(&look, Window::IsOpen() ? Read(look.page, look.place).Grey() : Pixels(4, 4), drawn).first;
    }
    return {&there->second.texture, &there->second.drawn};
}

float Atlas::OpacityAt(int number, Vec2 pixel) {
    ::Page& page = PageAt(number);
    if (page.opacity.values.empty()) ReadFile(page, [&](int, const Pixels& part) { page.opacity.Take(part); });
    const size_t at = static_cast<size_t>(pixel.y) / Opacity::step * static_cast<size_t>(page.opacity.width) + static_cast<size_t>(pixel.x) / Opacity::step;
    return at < page.opacity.values.size() ? static_cast<float>(page.opacity.values[at]) / 255 : 0;
}

bool Atlas::LoadNextPage(std::string_view group, float deviceScale) {
    const int scale = deviceScale > 1.05f ? 2 : 1;
    for (auto& page : TheBook().pages) {
        if (page.group != group || (page.scale != 0 && page.scale != scale) || page.plain) continue;
        Load(page);
        return true;
    }
    return false;
}
void Atlas::Preload(std::string_view group, float deviceScale) {
    while (LoadNextPage(group, deviceScale)) {}
}

static bool IsOf(const Page& page, std::string_view group) {
    return page.group.starts_with(group) && (page.group.size() == group.size() || page.group[group.size()] == '/');
}
void Atlas::GiveBack(std::string_view group) {
    for (auto& page : TheBook().pages)
        if (IsOf(page, group)) Free(page);
}
int64_t Atlas::BytesOnCard(std::string_view group) {
    int64_t bytes = 0;
    for (auto& page : TheBook().pages) {
        if (!IsOf(page, group)) continue;
        if (page.plain) bytes += int64_t{4} * page.plain->width * page.plain->height;
        for (auto& [look, grey] : page.grey) bytes += int64_t{4} * grey.texture.width * grey.texture.height;
    }
    return bytes;
}
// Sprites stay: components hold them. Only what lay on the graphics card is gone.
void Atlas::Forget() {
    if (!book) return;
    for (auto& page : book->pages) Free(page);
}
