#pragma once
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include "engine/JsonValue.h"
#include "engine/draw/Texture.h"

// One look of the game: where it lies on the atlas pages, how large it is and how it stretches. Sizes are in the game's
// pixels. Sprites live as long as the program; hold them as SpriteRef.
struct Sprite {
    std::string name;
    Vec2 size;                                  // with its margin
    std::array<float, 4> margin{};              // top, right, bottom, left: the empty rim that holds the baked shadow
    std::optional<std::array<float, 4>> nine;   // top, right, bottom, left: what keeps its size when it is stretched
    Vec2 pivot{0.5f, 0.5f};                     // from the lower left: what SpriteRenderer lays on its object's place
    float unit = 110;                           // pixels for one unit of the world

    // One for pages drawn for 1080 lines, one for twice as many.
    struct Drawn {
        int page = -1;
        Rect place;                             // on the page, in its pixels, from the upper left
        Vec2 trim;                              // empty pixels cut away at the left and top
        float scale = 1;                        // its pixels for one of the game's
    };
    std::array<Drawn, 2> drawn;
    mutable std::shared_ptr<Texture> own;       // a picture from elsewhere: downloaded, rendered
    std::shared_ptr<Pixels> ownPixels;

    struct Source {
        const Texture* texture;
        const Drawn* drawn;
    };
    Source For(bool grey = false) const;                        // the page that suits the screen
    bool IsThere() const;                                       // asks for its page; false while that is on its way (in a browser)

    static const Sprite* Find(std::string_view pathOrName);     // null when there is none
    static std::shared_ptr<Sprite> FromPixels(const Pixels& pixels, std::string name = "picture");
    static std::shared_ptr<Sprite> FromFile(std::string_view file);     // below any content folder; null when it is no picture
    Pixels Read() const;                                        // as it was drawn for 1080 lines; slow, for saving and sending
    float OpacityAt(Vec2 point) const;                          // in the game's pixels from the upper left

    bool IsSolid() const;                                       // a background: large, and without a hole

    // FromFile finds these first while it lives: pictures that have come in one piece with the templates that name them.
    struct AtHand {
        std::map<std::string, std::shared_ptr<Sprite>, std::less<>> files;
        AtHand() { now = this; }
        ~AtHand() { now = nullptr; }
        static inline const AtHand* now = nullptr;
    };

private:
    mutable std::optional<bool> isSolid;
    const Drawn& Chosen() const;
};

// A sprite in a template or component: {"sprite": "coin"}, a resource path, or a picture file. Empty shows nothing.
struct SpriteRef {
    const Sprite* sprite = nullptr;
    std::shared_ptr<Sprite> own;                // keeps a picture from elsewhere alive

    SpriteRef() = default;
    SpriteRef(const Sprite* sprite) : sprite(sprite) {}
    SpriteRef(std::shared_ptr<Sprite> picture) : sprite(picture.get()), own(std::move(picture)) {}
    explicit operator bool() const { return sprite; }
    const Sprite* operator->() const { return sprite; }
    friend bool operator==(const SpriteRef& a, const SpriteRef& b) { return a.sprite == b.sprite; }
};
void ReadJson(const JsonValue& json, SpriteRef& value);         // an unknown name is logged and shows nothing
