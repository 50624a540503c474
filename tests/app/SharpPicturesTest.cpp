#include "engine/draw/Image.h"
#include "tests/app/GameWorld.h"
#include "tools/shot/Stage.h"

// What screens enlarge needs a factor in its recipe file ("larger"), or another look, such as "bomb-large".
TEST_CASE("No screen enlarges a picture so much that it looks blurred") {
    constexpr std::string_view soft[] = {"glow", "rays", "sunburst", "speech-veil", "pier-dusk", "place-"}; // light and backgrounds
    GameWorld world;
    std::set<std::string> blurred;
    for (auto& name : Resources::TemplatePaths()) {
        Stage stage(name, 1920, 1080);
        world.Run(3);
        for (Transform* root : World::Roots())
            for (auto* image : root->object->GetAllInChildren<Image>()) {
                const Sprite* look = image->sprite.sprite;
                if (!look || look->nine || std::ranges::any_of(soft, [&](auto start) { return look->name.starts_with(start); })) continue;
                const float scale = image->transform->ToWorld().Direction({1, 0}).Length() / look->drawn[0].scale;
                const Vec2 shown = image->GetRectTransform().Size() * scale;
                if (std::min(shown.x / look->size.x, shown.y / look->size.y) > 1.5f) blurred.insert(image->object->Path());
            }
    }
    CHECK(blurred == std::set<std::string>{});
    world.TakeErrors(); // TownMain needs the town's scene
}
