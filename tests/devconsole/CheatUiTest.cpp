#include <filesystem>
#include <fstream>
#include "devconsole/Match3CheatUi.h"
#include "devconsole/Match3ReplayUI.h"
#include "engine/Clock.h"
#include "level/view/Match3Utils.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tests/level/ScreensWorld.h"
#include "tests/match3/Board.h"
#include "ui/adm/AdmServices.h"
#include "ui/widgets/UniversalButton.h"

Feature DevConsoleFeature();

namespace {

struct Panel : ScreensWorld {
    Board board{"goal ICE\nboard\nR G+ICE1 B\n"};
    Match3CheatUi* panel;
    Panel() {
        DevConsoleFeature().addComponents();
        board.game.RunUntilStable();
        panel = &UiManager::GetOrCreateUi<Match3CheatUi>(app);
        panel->Initialize(board.core);
    }
    ~Panel() { panel->CloseUI(); }
    void Press(const std::string& name) {
        for (auto* button : panel->object->GetAllInChildren<UniversalButton>(true))
            if (button->Name() == name) return button->Press();
        FAIL(name);
    }
};

}

TEST_CASE("The panel over a level changes the selected cell, the moves and the goals") {
    Panel test;
    GameCore& core = test.board.core;
    test.Press("BOMB"); // does nothing, because no cell is selected
    CHECK(test.board.Text() == "R G+ICE1 B");
    core.InputManager.OnSingleClick({0, 0});
    test.Press("NORMAL");
    test.Press("Ice");
    CHECK(test.board.Text() == "G+ICE1 G+ICE1 B");
    test.Press("InfiniteTurns");
    CHECK(core.TurnsManager.turns == 32767);
    test.Press("LeftOneTurn");
    CHECK(core.TurnsManager.turns == 1);
    test.Press("LeftOneTaskAmount");
    test.board.Step();
    CHECK(test.board.Left() == 1);
    test.Press("WinLevel");
    CHECK(core.GameStatistics.gameResultState == Match3GameResult::PlayerWin);
}

TEST_CASE("At most one half of the panel is open, and once hidden it stays hidden for this level") {
    Panel test;
    auto open = [&] { return std::pair(test.panel->Panel_Mechanics->IsActive(), test.panel->Panel_GlobalCheats->IsActive()); };
    CHECK(open() == std::pair(false, false));
    test.Press("ToggleMechanics");
    test.Press("ToggleGlobalCheats");
    CHECK(open() == std::pair(false, true));
    test.Press("hide");
    CHECK(open() == std::pair(false, false));
    CHECK_FALSE(test.panel->ToggleMechanics->IsActive());
    test.panel->Initialize(test.board.core); // as at the start of the next level
    CHECK(test.panel->ToggleMechanics->IsActive());
}

TEST_CASE("The speed changes in steps, and can be reset") {
    Panel test;
    for (const char* name : {"TS_MINUS", "TS_MINUS", "TS_MINUS", "TS_PLUS"}) test.Press(name);
    CHECK(Clock::TimeScale() == doctest::Approx(0.325));
    test.Press("TS_RESET");
    CHECK(Clock::TimeScale() == 1);
}

TEST_CASE("Going back to the editor counts as leaving the level, unless it is already won") {
    struct Editor : AdmLevelEditor {
        std::optional<Match3GameResult> result;
        bool IsAvailable() const override { return true; }
        void Open(App&, std::shared_ptr<const LevelStructure>, std::shared_ptr<const GameStatistics> statistics) override {
            result = statistics->gameResultState;
        }
    };
    for (bool wins : {false, true}) {
        Panel test;
        Editor editor;
        test.app.Register<AdmLevelEditor>(editor);
        test.panel->Initialize(test.board.core);
        if (wins) test.Press("WinLevel");
        test.Press("_editor");
        CHECK(editor.result == (wins ? Match3GameResult::PlayerWin : Match3GameResult::PlayerExit));
    }
}

TEST_CASE("The list of replays shows every file in its folder, and deletes those with an extension") {
    const FreshDataFolder data;
    std::filesystem::create_directories(Match3ReplayUI::ReplayPath());
    for (const char* name : {"b.txt", "a.txt", "notes"}) std::ofstream(Match3ReplayUI::ReplayPath() + "/" + name) << "x";
    ScreensWorld world;
    DevConsoleFeature().addComponents();
    auto& list = UiManager::CreateUi<Match3ReplayUI>(world.app);
    list.Initialize();
    auto rows = [&] {
        world.Frame();
        std::string names;
        for (auto* row : list.object->GetAllInChildren<Match3ReplaySlot>())
            names += row->_play->object->GetInChildren<Label>()->Text() + " ";
        return names;
    };
    CHECK(rows() == "a b notes ");
    list.object->GetAllInChildren<Match3ReplaySlot>()[2]->_delete->Press();
    list.object->GetAllInChildren<Match3ReplaySlot>()[0]->_delete->Press();
    CHECK(rows() == "b notes ");
    list._clearAll->Press();
    CHECK(rows() == "");
    list.CloseUI();
}
