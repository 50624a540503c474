#pragma once
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include "engine/draw/Texture.h"
#include "engine/json/JsonValue.h"

// An image of the game: its place on the atlas pages, its size, and how it stretches. Sizes are in the game's pixels. Sprites of the
// atlas live as long as the program; refer to them by SpriteRef.
struct Sprite {
    std::string name;
    Vec2 size;                                // including its margin
    std::array<float, 4> margin{};            // top, right, bottom, left: the border that contains only the shadow
    std::optional<std::array<float, 4>> nine; // top, right, bottom, left: nine-slice insets, which don't stretch with the sprite
    Vec2 pivot{0.5f, 0.5f};                   // the point that SpriteRenderer puts at its object: 0,0 lower left, 1,1 upper right
    float unit = 110;                         // pixels per world unit

    // Its place on a page: [0] for a screen height of 1080 pixels, [1] for a height of 2160 pixels.
    struct Drawn {
        int page = -1;
        Rect place;           // in pixels of the page, from its upper left corner
        Vec2 trim;            // transparent pixels cut away at the left and top
        float scale = 1;      // page pixels per game pixel
        bool isSolid = false; // whether no pixel is transparent
    };
    std::array<Drawn, 2> drawn;
    mutable std::shared_ptr<Texture> own; // texture of an image that isn't on the atlas: downloaded or rendered
    std::shared_ptr<Pixels> ownPixels;

    struct Source {
        const Texture* texture;
        const Drawn* drawn;
    };
    Source For(bool grey = false) const; // the texture and place to draw from, for this screen
    bool IsLoaded() const;               // requests its atlas page; false until that has loaded

    static const Sprite* Find(std::string_view pathOrName); // null when there is none
    static std::shared_ptr<Sprite> FromPixels(const Pixels& pixels, std::string name = "picture");
    static std::shared_ptr<Sprite> FromFile(std::string_view file); // path below any content folder; null if it isn't an image
    Pixels Read() const;               // pixels for a screen height of 1080; slow, so only to save or send them
    float OpacityAt(Vec2 point) const; // `point` is in the game's pixels from the upper left corner

    // While a PackagedFiles exists, FromFile looks there first: for images that arrive in one package with their templates.
    // A template that names a missing image is then an error (JsonError), instead of only being logged.
    struct PackagedFiles {
        std::map<std::string, std::shared_ptr<Sprite>, std::less<>> files;
        PackagedFiles() { now = this; }
        ~PackagedFiles() { now = nullptr; }
        static inline const PackagedFiles* now = nullptr;
    };

private:
    const Drawn& Chosen() const;
};

// A sprite in a template or component: {"sprite": "coin"}, a resource path, or an image file. It may be empty.
struct SpriteRef {
    const Sprite* sprite = nullptr;
    std::shared_ptr<Sprite> own; // owns an image that isn't on the atlas

    SpriteRef() = default;
    SpriteRef(const Sprite* sprite) : sprite(sprite) {}
    SpriteRef(std::shared_ptr<Sprite> picture) : sprite(picture.get()), own(std::move(picture)) {}
    explicit operator bool() const { return sprite; }
    const Sprite* operator->() const { return sprite; }
    friend bool operator==(const SpriteRef& a, const SpriteRef& b) { return a.sprite == b.sprite; }
};
void ReadOwnJson(const JsonValue& json, SpriteRef& value); // an unknown name is logged and leaves `value` empty
