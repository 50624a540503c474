#include "level/view/BoardView.h"
#include "level/view/Match3Utils.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/pieces/PieceName.h"
#include "tests/helpers/BusyBoard.h"
#include "tests/level/ScreensWorld.h"

TEST_CASE("An effect is never used twice at the same time, however often and early it is returned") {
    TemplatesWorld world;
    ResourceManager effects(*SceneObject::New("Board").transform);
    const std::string mark = "Prefabs/Match3Fx/PREF_FX_SelectedChip"; // at first only one of these effects exists
    ReusableFx& first = effects.GetInstanceFromCache(mark);
    first.ReturnToCacheWithDelay(0.5f);
    first.ReturnToCache();
    first.ReturnToCache();
    CHECK(world.TakeWarnings().size() == 1);

    ReusableFx& again = effects.GetInstanceFromCache(mark);
    CHECK(&again == &first);
    CHECK(&effects.GetInstanceFromCache(mark) != &again); // a new one, because the first is in use
    world.Run(0.7f);
    CHECK(again.object->IsActive()); // the timer of its earlier use doesn't hide it

    const int made = effects.Made();
    effects.GetInstanceFromCache("Prefabs/Match3Fx/PREF_FX_PlaneEnd").Play();
    world.Run(1.5f); // the effect returns to the cache by itself
    for (int i = 0; i < 5; ++i) effects.GetInstanceFromCache("Prefabs/Match3Fx/PREF_FX_PlaneEnd");
    CHECK(effects.Made() == made);
}

TEST_CASE("A removed piece bursts in its own colour") {
    TemplatesWorld world;
    ResourceManager effects(*SceneObject::New("Board").transform);
    for (ChipColor color : EnumValues<ChipColor>())
        if (color != ChipColor::NONE) CHECK(effects.GetInstanceFromCache(Match3Prefs::RemoveChipFx(color)).piece == PieceName(color));
    CHECK_THROWS_WITH(Match3Prefs::RemoveChipFx(ChipColor::NONE), "Invalid chipColor: NONE");
}

TEST_CASE("Whatever a rainbow is merged with, all effects exist before it goes off") {
    TemplatesWorld world;
    for (std::string partner : {"LINE_H", "BOMB", "BIG_BOMB", "PLANE", "LIGHTNING"}) {
        CAPTURE(partner);
        const std::string bombs = "BIG_BOMB BIG_BOMB";
        std::string text = busyBoard;
        text.replace(text.find(bombs), bombs.size(), "LIGHTNING " + partner);
        auto& view = SceneObject::New("Board").Add<BoardView>();
        GameCore core(BoardContext{.views = &view}, StartLevel(std::make_shared<LevelStructure>(LevelText::Parse(text, "rainbow").record),
                                                               0, Match3GameReason::Common, {}, 3));
        view.Open(core);
        core.StartGame();
        const int made = view.Effects().Made();
        core.InputManager.OnSwap(busyMove.Pos1, busyMove.Pos2, Point::NaN());
        do {
            core.FixedUpdate();
            world.Frame();
        } while (core.ProcessManager.ProcessExists());
        CHECK(core.TurnsManager.movesMade == 1);
        CHECK(view.Effects().Made() == made);
        view.Close();
    }
}

TEST_CASE("The beams of a rainbow that makes bonuses appear one after another") {
    TemplatesWorld world;
    auto& view = SceneObject::New("Board").Add<BoardView>();
    GameCore core(BoardContext{.views = &view}, StartLevel(std::make_shared<LevelStructure>(LevelText::Parse(busyBoard, "threads").record),
                                                           0, Match3GameReason::Common, {}, 3));
    view.Open(core);
    core.StartGame();
    for (int i = 0; i < 12; ++i)
        view.Show({.kind = Visual::Kind::beam, .frames = 40, .from = {0, 0}, .to = {i % 4, 3}, .makesBonus = true});
    std::set<const ReusableFx*> seen;
    for (float end : {0.1f, 1.0f}) {
        for (const double start = Clock::Time(); Clock::Time() < start + end; world.Frame())
            for (auto* effect : view.object->GetAllInChildren<ReusableFx>())
                if (effect->object->name == "RainbowBeam" && effect->object->Need<SpriteRenderer>().color.a > 0) seen.insert(effect);
        CHECK((seen.size() == 12) == (end == 1));
    }
    view.Close();
}

TEST_CASE("Two live events that count something in the same cell share one mark") {
    TemplatesWorld world;
    ResourceManager effects(*SceneObject::New("Board").transform);
    auto& mark = effects.GetInstanceFromCache("Prefabs/Match3Fx/PREF_M2TO_doubleIcons").object->Need<TournamentItemCollectedFxView>();
    const std::string bomb = "Sprites/Icons/booster_bomb", gem = "Sprites/Icons/add_Red", rocket = "Sprites/Icons/booster_rocket";
    auto item = [](const std::string& icon, int count, bool isInFront = false) {
        return Visual{.kind = Visual::Kind::score, .to = {2, 3}, .effect = icon, .isInFront = isInFront, .count = count};
    };
    mark.Initialize(item(bomb, 1));
    CHECK_FALSE(mark.Joins(item(gem, 5, true)));
    CHECK(mark.Joins(item(bomb, 1)));
    CHECK_FALSE(mark.additionalImage->object->IsActive());
    for (auto& [icon, isInFront] : {std::pair(gem, true), std::pair(rocket, false)}) { // there is no room for a third icon
        CHECK(mark.Joins(item(icon, 1, isInFront)));
        CHECK(mark.mainImage->sprite == Sprite::Find(gem));
        CHECK(mark.additionalImage->sprite == Sprite::Find(bomb));
    }
}

TEST_CASE("Cells can be converted to places in the world and back") {
    CHECK(Match3Utils::WorldToGrid({2.5f, -4.5f}) == Point(3, 5));
    CHECK(Match3Utils::WorldToGrid({2.5f, 4.5f}) == Point(3, -5));
    CHECK(Match3Utils::GridToWorld(3, 5, 10) == Vec3(3, -5, 10));
}
