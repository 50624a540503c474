#include "engine/Resources.h"
#include "match3/board/LayerRow.h"
#include "match3/mechanics/LevelTasks.h"
#include "match3/screens/Looks.h"
#include "tests/screens/ScreensWorld.h"

// Looks that a piece can have, and goals: whatever misses its picture is logged, and the world fails the test.
TEST_CASE("Everything on the board has its picture, at each level and in each colour") {
    TemplatesWorld world;
    static const std::map<LayerKind, int> highest{
        {LayerKind::ICE, 2}, {LayerKind::GLASS, 5}, {LayerKind::BLOCK, 2}, {LayerKind::STONE, 5}, {LayerKind::GRANITE, 2}, {LayerKind::GROUND, 5},
        {LayerKind::GROUND_WITH_GOLD, 5}, {LayerKind::GROUND_WITH_CHIP, 4}, {LayerKind::COGWHEEL, 3}, {LayerKind::BLACK, 3}, {LayerKind::FLOWER, 5},
        {LayerKind::LOCK, 4}, {LayerKind::METAL_WEB, 2}, {LayerKind::BOX, 4}, {LayerKind::EXTRA_MOVES, 5}};
    auto show = [](const std::string& name, int levels, bool hasColors) {
        SceneObject* original = Resources::LoadTemplate("Prefabs/Match3Elements/PREF_" + name);
        REQUIRE_MESSAGE(original, name);
        for (int level = 1; level <= levels; ++level)
            for (int color = hasColors ? 0 : -1; color < (hasColors ? colorCount : 0); ++color)
                original->Copy().Need<Looks>().Show({level, static_cast<ChipColor>(color)});
    };
#define SHOW(kind, ...)                                                                                                          \
    show("Chip_" #kind, highest.contains(LayerKind::kind) ? highest.at(LayerKind::kind) : 1, RowOf(LayerKind::kind).IsColoured() || \
         LayerKind::kind == LayerKind::BOX || LayerKind::kind == LayerKind::JAR);
    EACH_LAYER(SHOW)
#undef SHOW
    show("Tuner_Tile", 3, false);
    show("Wall_Vertical", 3, false);
    show("Wall_Horizontal", 3, false);
    for (const char* size : {"1x2", "2x1", "2x4", "4x2", "3x6", "6x3", "4x8", "8x4"}) {
        show("UndertileObject_" + std::string(size), 1, false);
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
            for (int color = 0; color < colorCount; ++color) goal.Color = static_cast<ChipColor>(color), check(goal);
        } else if (type == LevelTaskType::REMOVE_BONUS) {
            for (BonusType bonus : EnumValues<BonusType>())
                if (bonus != BonusType::NONE) goal.Bonus = bonus, check(goal);
        } else {
            check(goal);
        }
    }
}
