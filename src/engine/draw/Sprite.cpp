#include "engine/draw/Sprite.h"
#include <cmath>
#include "engine/EngineLog.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Painter.h"
#include "engine/files/Resources.h"

const Sprite* Sprite::Find(std::string_view pathOrName) { return Atlas::Find(pathOrName); }

// Atlas pages of twice the size are only for dense screens. Unpacking a page takes many frames, so a sprite doesn't request one
// just because it grows for a moment. Sprites that are always shown larger have a factor ("larger") in their recipe file.
const Sprite::Drawn& Sprite::Chosen() const {
    const bool isDense = drawn[0].page < 0 || (drawn[1].page >= 0 && Atlas::IsDense(drawn[1].page));
    const Drawn &suits = drawn[isDense], &before = drawn[!isDense];
    if (Atlas::IsLoaded(suits.page) || !Atlas::IsLoaded(before.page)) return suits;
    // The density has changed, because the window is full-screen or on another screen now. While a browser fetches the new page,
    // the sprite is drawn from the previous one.
    Atlas::Page(suits.page, suits.place);
    return Atlas::IsLoaded(suits.page) ? suits : before;
}
Sprite::Source Sprite::For(bool grey) const {
    if (own && !own->IsOnGpu()) own = std::make_shared<Texture>(*ownPixels);
    if (own) return {own.get(), &drawn[0]};
    const Drawn& chosen = Chosen();
    if (chosen.page < 0) return {&Painter::White(), &chosen};
    return grey ? Atlas::Grey(chosen) : Source{&Atlas::Page(chosen.page, chosen.place), &chosen};
}

bool Sprite::IsLoaded() const {
    For();
    return own || Chosen().page < 0 || Atlas::IsLoaded(Chosen().page);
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

std::shared_ptr<Sprite> Sprite::FromFile(std::string_view file) {
    if (PackagedFiles::now)
        if (const auto there = PackagedFiles::now->files.find(file); there != PackagedFiles::now->files.end()) return there->second;
    const auto bytes = Resources::LoadText(file);
    const Pixels pixels = bytes ? DecodePicture(*bytes) : Pixels();
    return pixels.IsEmpty() ? nullptr : FromPixels(pixels, std::string(file));
}

Pixels Sprite::Read() const {
    if (ownPixels) return *ownPixels;
    const Drawn& from = drawn[drawn[0].page < 0];
    return from.page < 0 ? Pixels() : Atlas::Read(from.page, from.place);
}

float Sprite::OpacityAt(Vec2 point) const {
    const Drawn& from = own ? drawn[0] : Chosen();
    const Vec2 at{std::floor(point.x * from.scale - from.trim.x), std::floor(point.y * from.scale - from.trim.y)};
    if (from.page < 0 || at.x < 0 || at.y < 0 || at.x >= from.place.width || at.y >= from.place.height) return 0;
    if (ownPixels) return static_cast<float>(ownPixels->At(static_cast<int>(at.x), static_cast<int>(at.y))[3]) / 255;
    return Atlas::OpacityAt(from.page, {from.place.x + at.x, from.place.y + at.y});
}

void ReadOwnJson(const JsonValue& json, SpriteRef& value) {
    value = SpriteRef();
    if (json.IsNull() || json.Text().empty()) return;
    value = SpriteRef(Sprite::Find(json.Text()));
    if (!value) value = SpriteRef(Sprite::FromFile(json.Text()));
    if (value) return;
    const std::string fault = json.Place() + "Can't find sprite in path: " + json.Text();
    if (Sprite::PackagedFiles::now) throw JsonError(fault); // a delivered package must be complete
    EngineLog::Write(LogLevel::error, "Sprite", fault);
}
