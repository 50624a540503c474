#include "commands/families/Bonuses.h"
#include "tests/BusyBoard.h"
#include "tests/ContentFolder.h"
#include "tests/Tour.h"
#include "tests/app/FreshGame.h"

namespace {

// The game's content, until somebody takes it away.
struct ContentToTakeAway {
    ContentToTakeAway() {
        std::vector<std::string> links;
        for (auto& folder : Resources::SetFolders({})) {
            former.push_back(folder);
            links.push_back((place / std::to_string(links.size())).string());
            std::filesystem::create_directories(place);
            std::filesystem::create_directory_symlink(folder, links.back());
        }
        Resources::SetFolders(links);
    }
    ~ContentToTakeAway() {
        TakeAway();
        Resources::SetFolders(former);
    }
    void TakeAway() { std::filesystem::remove_all(place); }

    std::vector<std::string> former;
    std::filesystem::path place = std::filesystem::temp_directory_path() / fmt::format("cloverbay-links-{}", getpid());
};

}

TEST_CASE("The first cascade of a level loads nothing and makes nothing") {
    FreshGame fresh;
    ContentFolder busy("levels/campaign/1.level", busyBoard);
    ContentToTakeAway content;
    Tour tour(*fresh.game);
    tour.Start();
    tour.WaitForLevel();
    tour.Wait("the first move", [] { return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi() && !UiManager::GetUI<Match3_StripUI>()->IsShowed(); });
    auto& board = *World::FindFirst<BoardView>();
    const int made = board.Effects().Made();
    content.TakeAway();
    tour.Play(busyMove);
    const GameCore& core = GameCore::Instance();
    tour.Wait("rest", [&] { return core.TurnsManager.movesMade == 1 && !core.ProcessManager.ProcessExists() && !board.IsMoving(); });
    CHECK(core.LevelTasksProgress.Tasks[0].CurrentAmount < core.LevelTasksProgress.Tasks[0].InitialAmount - 5);
    CHECK(board.Effects().Made() == made);
    CHECK(fresh.TakeWarnings().empty());
}

TEST_CASE("Lessons about tricks are played with a finger: first the lit button, then the lit cells") {
    static constexpr struct {
        int level;
        TrickId trick;
        ItemId item;
    } lessons[] = {{24, TrickId::pick, ItemId::pick}, {32, TrickId::hammer, ItemId::hammer}, {39, TrickId::hand, ItemId::hand}};
    FreshGame fresh;
    Tour tour(*fresh.game);
    tour.Play(1);
    auto lessonStep = [] {
        auto* lesson = World::FindFirst<TutorialMatch3>();
        return lesson ? lesson->CurrentStep() : nullptr;
    };
    for (auto& [level, trick, item] : lessons) {
        CAPTURE(level);
        fresh.game->commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(item, 3)}});
        tour.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>() && !UiManager::GetUI<CurtainUI>(); });
        fresh.game->PlayLevel(StartLevel(fresh.game->GetLevelStructure(level), 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
        tour.WaitForLevel();
        tour.Wait("the lesson", lessonStep);
        auto& ui = *UiManager::GetUI<Match3MainUI>();
        for (auto& slot : ui.tricks) {
            const auto hits = Pointer::HitsAt(slot->transform->Position());
            CHECK((Pointer::HandlerFor<PointerClickHandler>(hits.at(0)->object) == slot->object) == (slot->id == trick));
        }
        tour.DoLesson(*lessonStep());
        tour.Wait("the second step", [&] { return lessonStep() && !lessonStep()->move.starts_with("button"); }, 5);
        CHECK(ui.tricks[static_cast<size_t>(trick)]->button->TargetImage()->sprite.sprite == Sprite::Find("slot-chosen"));
        tour.DoLesson(*lessonStep());
        tour.Wait("the end of the lesson", [] { return !World::FindFirst<TutorialMatch3>(); }, 5);
        CHECK(fresh.game->playerProxy.Get().items.GetAmount(item) == 2);
        CHECK(ui.rightPanel->object->IsActive());
        tour.Frames(2);
        fresh.game->GoToTown(nullptr);
    }
}
