#include "engine/draw/Image.h"
#include "tests/app/GameWorld.h"
#include "tools/shot/Stage.h"

TEST_CASE("No screen enlarges a picture until it looks blurred, or shrinks it until its edges are rough") {
    constexpr std::string_view soft[] = {"glow", "rays", "sunburst", "speech-veil", "pier-dusk", "place-"}; // light and backgrounds
    GameWorld world;
    std::set<std::string> blurred, rough;
    for (auto& name : Resources::TemplatePaths()) {
        Stage stage(name, 1920, 1080);
        world.Run(3);
        for (Transform* root : World::Roots())
            for (auto* image : root->object->GetAllInChildren<Image>()) {
                const Sprite* look = image->sprite.sprite;
                if (!look || look->nine || std::ranges::any_of(soft, [&](auto start) { return look->name.starts_with(start); })) continue;
                const float own = std::abs(image->transform->LocalScale().x); // left out: it may be animated, as that of a twinkling star
                const float scale = image->transform->ToWorld().Direction({1, 0}).Length() / own / look->drawn[0].scale;
                const Vec2 shown = image->GetRectTransform().Size() * scale;
                const float factor = std::min(shown.x / look->size.x, shown.y / look->size.y);
                const std::string seen = fmt::format("{} x {:.2f} in {}", look->name, factor, image->object->Path());
                if (factor > 1.5f) blurred.insert(seen);
                if (factor < 0.25f && factor > 0) rough.insert(seen); // GPUs then skip pixels
            }
    }
    CHECK_MESSAGE(blurred == std::set<std::string>{},
                  "They need a higher factor in their recipe file (\"larger\"), or another look, such as \"bomb-large\".");
    CHECK_MESSAGE(rough == std::set<std::string>{}, "They need a lower factor there, or another look, such as \"bomb-in-offer\".");
    world.TakeErrors(); // TownMain needs the town's scene
}
