#pragma once
#include <functional>
#include <string>
#include "app/Game.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "engine/Engine.h"
#include "engine/ui/Pointer.h"
#include "match3/screens/Match3Utils.h"
#include "match3/screens/WinScreen.h"
#include "town/TownMain.h"
#include "tutorial/TutorialMatch3.h"
#include "ui/screens/CurtainUI.h"

// A player who has nothing but a finger. It reads the screens to know where to tap, and plays the game's hints.
//
//     Tour tour(game, [](const std::string& moment) { … });       // called at each new screen
//     tour.PlayAll();
//     puts(tour.Summary(errors).c_str());
class Tour {
public:
    static constexpr int badDay = 6;                    // the level that is lost at first, on purpose

    Tour(Game& game, std::function<void(const std::string&)> onMoment = {}) : game(game), onMoment(std::move(onMoment)) {}
    int won = 0, lost = 0, quit = 0;
    std::string Summary(int errors) const { return fmt::format("tour: {} levels won, {} lost, {} quit, {} errors logged", won, lost, quit, errors); }

    void Frames(float seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 60); ++i) Engine::Frame(1.0 / 60);
    }
    template<class Condition> void Wait(const std::string& what, Condition&& isThere, float atMost = 60) {
        for (int i = 0; !isThere(); ++i) {
            if (i > static_cast<int>(atMost * 60)) throw Error("It never came: " + what);
            Engine::Frame(1.0 / 60);
        }
    }
    void TapAt(Vec2 place) {
        Pointer::Down(place);
        Engine::Frame(1.0 / 60);
        Pointer::Up(place);
        Engine::Frame(1.0 / 60);
    }
    void Tap(const Component& target) { TapAt(static_cast<RectTransform&>(*target.transform).WorldRect().Center()); }
    void Show(const std::string& moment) {
        if (onMoment) onMoment(moment);
    }

    // ---- through the screens

    void Start() {
        Frames(0.05f);
        Show("start");
        Wait("a first screen", [] { return World::FindFirst<AppStartScreen>() || World::FindFirst<AppStartGDPRScreen>(); });
        if (auto* consent = World::FindFirst<AppStartGDPRScreen>()) {
            Frames(0.5f);
            Show("consent");
            Tap(*consent->acceptBtn);
        }
        Wait("the start screen", [] { return World::FindFirst<AppStartScreen>(); });
        Frames(0.5f);
        Show("play");
        Tap(*World::FindFirst<AppStartScreen>()->playBtn);
    }

    void WaitForLevel() {
        Wait("the curtain", [] { return UiManager::GetUI<CurtainUI>(); }, 3);
        Frames(0.8f);
        Show("loading");
        Wait("the level", [this] { return game.fsm.Get<Match3State>(); });
        Frames(1.2f);
        Show("strip");
    }
    void Play(const Move& move) {
        if (move.IsDoubleClick()) {
            TapAt(Match3Utils::GridToScreen(move.Pos1));
            TapAt(Match3Utils::GridToScreen(move.Pos1));
            return;
        }
        Pointer::Down(Match3Utils::GridToScreen(move.Pos1));
        Engine::Frame(1.0 / 60);
        Pointer::Move(Match3Utils::GridToScreen(move.Pos2));
        Engine::Frame(1.0 / 60);
        Pointer::Up(Match3Utils::GridToScreen(move.Pos2));
        Engine::Frame(1.0 / 60);
    }

    // Colours that count, big matches, and now and then a bonus; badly: the least of all that.
    static std::optional<Move> ChooseMove(const GameCore& core, bool badly = false) {
        const auto all = core.HintManager.GetAllPossibleMoves(false);
        if (all.empty()) return std::nullopt;
        auto use = [&](const Move& move) {
            if (move.IsDoubleClick()) return 4;
            return core.HintManager.CalculateMoveWeight(move) + (MatchesGoal(core, move.Pos1, move.Pos2) || MatchesGoal(core, move.Pos2, move.Pos1) ? 3 : 0);
        };
        return badly ? *std::ranges::min_element(all, {}, use) : *std::ranges::max_element(all, {}, use);
    }
    static bool MatchesGoal(const GameCore& core, Point from, Point to) {
        auto colorAt = [&](Point p) {
            const Cell* cell = core.Grid.GetCellSafe(p);
            return cell && cell->Chip && p != from ? cell->Chip->Color : ChipColor::NONE;
        };
        const ChipColor color = core.Grid.GetCell(from).Chip->Color;
        if (color == ChipColor::NONE || std::ranges::none_of(core.LevelTasksProgress.Tasks, [&](auto& goal) { return goal.Color == color && !goal.IsComplete(); })) return false;
        for (Point step : {Point(1, 0), Point(0, 1)}) {
            int inLine = 1;
            for (Point p = to + step; colorAt(p) == color; p = p + step) ++inLine;
            for (Point p = to - step; colorAt(p) == color; p = p - step) ++inLine;
            if (inLine >= 3) return true;
        }
        return false;
    }

    // Until the win screen or the end of the moves.
    enum class End { won, outOfMoves };
    End PlayBoard(bool badly = false) {
        for (int moves = 0;;) {
            GameCore* core = GameCore::IsMatch3() ? &GameCore::Instance() : nullptr;
            if (auto* lesson = World::FindFirst<TutorialMatch3>()) {
                if (auto* step = lesson->CurrentStep()) DoLesson(*step);
                Engine::Frame(1.0 / 60);
                continue;
            }
            if (World::FindFirst<WinScreen>()) return End::won;
            if (World::FindFirst<PreDefeatPopup>()) return End::outOfMoves;
            if (core && core->InputManager.IsInputAllowed() && core->ProcessManager.FieldIsStable() && !Pointer::IsOverUi()) {
                if (auto move = ChooseMove(*core, badly)) {
                    Play(*move);
                    if (++moves == 3) Frames(0.45f), Show("board");
                }
            }
            Engine::Frame(1.0 / 60);
            if (++frames > 60 * 600 * 20) throw Error("A level never ends");
        }
    }
    void DoLesson(LessonStep step) {
        Frames(0.7f);
        auto* lesson = World::FindFirst<TutorialMatch3>();
        if (!lesson || !lesson->CurrentStep() || lesson->CurrentStep()->move != step.move) return;      // it was being left
        Show("lesson");
        if (step.move == "read") return TapAt({30, 30});         // anywhere; on the board it would choose a piece too
        if (step.move.starts_with("button "))
            return Tap(*UiManager::GetUI<Match3MainUI>()->tricks.at(static_cast<size_t>(*EnumValue<TrickId>(step.move.substr(7)))));
        const HeadlessGame::Entry move = HeadlessGame::ParseMoves(step.move, "lesson").at(0);
        if (move.cells.size() == 1 && move.action != "double") return TapAt(Match3Utils::GridToScreen(move.cells[0]));
        Play({move.cells.front(), move.cells.back()});
    }
    void TakeWin() {
        Wait("the way on", [] { return World::FindFirst<WinScreen>()->tapToContinueTxt->object->IsActive(); });
        Frames(0.5f);
        Show("win");
        TapAt({960, 200});
        Frames(0.5f);
        Show("win-flight");
        Wait("the map", [this] {
            if (auto* booster = World::FindFirst<NewBoosterPopup>(); booster && booster->State() == UITaskState::running) {
                Frames(0.5f);
                Show("new-booster");
                Tap(*booster->okBtn);
            }
            return game.fsm.Get<TownState>();
        });
        ++won;
    }

    // From the first start on: each level until it is won, at most ten times.
    void Play(int levels) {
        Start();
        while (won < levels) {
            if (won > 0) OpenNextLevel();
            PlayOneLevel();
        }
    }
    void PlayAll() {
        Play(7);
        Quit();
        Frames(1);
        Show("map");
    }
    void OpenNextLevel() {
        Wait("the next level's popup", [] { return World::FindFirst<BuildingAvailablePopup>(); });
        Frames(0.6f);
        auto* popup = World::FindFirst<BuildingAvailablePopup>();
        if (won + 1 != badDay) TakeBoosters(*popup);
        Show("popup");
        Tap(*popup->playBtn);
    }
    void TakeBoosters(const LevelPopup& popup) {
        for (auto* booster : popup.boosterPanel->object->GetAllInChildren<BoosterSlot>())
            if (!booster->countTxt->Text().empty()) Tap(*booster->btn);
    }
    // A move, and then away through the question.
    void Quit() {
        OpenNextLevel();
        WaitForLevel();
        Wait("the first move", [] { return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi() && !World::FindFirst<TutorialMatch3>(); });
        Play(ChooseMove(GameCore::Instance()).value());
        Frames(3);
        Settings& settings = *UiManager::GetUI<Match3MainUI>()->settingsPanel;
        Tap(*settings.toggle);
        Frames(0.5f);
        Show("settings");
        Tap(*settings.exit);
        Frames(0.6f);
        Show("exit");
        Tap(*UiManager::GetUI<ExitLevel>()->exitBtn);
        Wait("the answer", [this] { return World::FindFirst<RetryMatch3Popup>() || game.fsm.Get<TownState>(); });
        if (auto* retry = World::FindFirst<RetryMatch3Popup>()) {
            Frames(0.6f);
            Tap(*retry->closeBtn);
        }
        Wait("the map", [this] { return game.fsm.Get<TownState>(); });
        ++quit;
    }
    void PlayOneLevel() {
        for (int tries = 1; tries <= 10; ++tries) {
            const bool badly = won + 1 == badDay && tries == 1;
            WaitForLevel();
            End end = PlayBoard(badly);
            if (end == End::outOfMoves && BuyMoves()) end = PlayBoard(badly);
            if (end == End::won) return TakeWin();
            GiveUpAndRetry();
        }
        throw Error("A level can't be won in ten tries");
    }
    bool BuyMoves() {
        Frames(0.6f);
        Show("out-of-moves");
        auto* offer = World::FindFirst<PreDefeatPopup>();
        if (game.playerProxy.Get().items.GetCoins() < std::stoi(offer->buyBtnCost->Text())) return false;
        Tap(*offer->buyBtn);
        Wait("the moves that were bought", [] { return !World::FindFirst<PreDefeatPopup>(); });
        return true;
    }
    void GiveUpAndRetry() {
        ++lost;
        Frames(0.6f);
        Show("out-of-moves");
        Tap(*World::FindFirst<PreDefeatPopup>()->closeBtn);
        Wait("another try", [] { return World::FindFirst<RetryMatch3Popup>(); });
        Frames(0.6f);
        auto* retry = World::FindFirst<RetryMatch3Popup>();
        TakeBoosters(*retry);
        Show("retry");
        Tap(*retry->playBtn);
    }

private:
    Game& game;
    std::function<void(const std::string&)> onMoment;
    int frames = 0;
};
