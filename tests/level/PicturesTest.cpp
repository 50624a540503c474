#include "engine/files/Resources.h"
#include "level/view/Looks.h"
#include "match3/mechanics/LevelTasks.h"
#include "match3/pieces/HighestLevels.h"
#include "tests/level/ScreensWorld.h"

// A missing picture is logged as an error, which makes the test fail.
TEST_CASE("Everything on the board has its picture, at each level and in each colour") {
    TemplatesWorld world;
    auto show = [](const std::string& name, int levels = 1, int firstColor = -1, int colors = 0) {
        SceneObject* original = Resources::LoadTemplate("Prefabs/Match3Elements/PREF_" + name);
        REQUIRE_MESSAGE(original, name);
        for (int color = firstColor; color < colors; ++color) {
            std::set<const Sprite*> shown;
            for (int level = 1; level <= levels; ++level) {
                SceneObject& copy = original->Copy();
                copy.Need<Looks>().Show({level, static_cast<ChipColor>(color)});
                shown.insert(copy.Need<SpriteRenderer>().sprite.sprite);
            }
            CHECK_MESSAGE(static_cast<int>(shown.size()) == levels, name << ": a hit changes nothing that one sees");
        }
    };
#define KIND(kind, ...) LayerKind::kind,
    for (LayerKind kind : {EACH_LAYER(KIND)}) {
        const bool needsColor = RowOf(kind).IsColoured(), takesColor = needsColor || kind == LayerKind::BOX || kind == LayerKind::JAR;
        show("Chip_" + std::string(RowOf(kind).name), std::max(1, HighestLevel(kind)), needsColor ? 0 : -1, takesColor ? colorCount : 0);
    }
#undef KIND
    show("Tuner_Tile", highestTurf);
    show("Wall_Vertical", highestWall);
    show("Wall_Horizontal", highestWall);
    for (const char* size : {"1x2", "2x1", "2x4", "4x2", "3x6", "6x3", "4x8", "8x4"}) {
        show("UndertileObject_" + std::string(size));
        CHECK(Sprite::Find("Prefabs/UI/Match3MainElements/TaskFly/UndertileObjectCollected_" + std::string(size)));
    }

    auto check = [](LevelGoal goal) {
        INFO(goal.GetTaskIconPath());
        CHECK(Sprite::Find(goal.GetTaskIconPath()));
    };
    for (LevelTaskType type : EnumValues<LevelTaskType>()) {
        LevelGoal goal;
        goal.Type = type;
        if (type == LevelTaskType::REMOVE_COLOR) {
            for (int color = 0; color < colorCount; ++color) {
                goal.Color = static_cast<ChipColor>(color);
                check(goal);
            }
        } else if (type == LevelTaskType::REMOVE_BONUS) {
            for (BonusType bonus : EnumValues<BonusType>())
                if (bonus != BonusType::NONE) {
                    goal.Bonus = bonus;
                    check(goal);
                }
        } else {
            check(goal);
        }
    }
}

TEST_CASE("A won level shows all materials sharply, although it enlarges them") {
    TemplatesWorld world;
    const float shown = Resources::LoadTemplate("WinItem")->Find("icon")->GetRectTransform().Size().x;
    int count = 0;
    while (const Sprite* material = Sprite::Find(fmt::format("Sprites/Icons/materials/material{}", ++count)))
        CHECK_MESSAGE(shown < 1.4f * material->size.x * material->drawn[0].scale, material->name);
    CHECK(count > 100);
}
