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
//     tour.Start();
//     while (tour.won < 7) tour.PlayLevel();
class Tour {
public:
    Tour(Game& game, std::function<void(const std::string&)> onMoment = {}) : game(game), onMoment(std::move(onMoment)) {}
    int won = 0, lost = 0, quit = 0;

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
        Wait("a first screen", [] { return World::FindFirst<AppStartScreen>() || World::FindFirst<AppStartGDPRScreen>(); });
        if (auto* consent = World::FindFirst<AppStartGDPRScreen>()) {
            Frames(0.5f);
            Show("consent");
            Tap(*consent->acceptBtn);
        }
        Wait("the start screen", [] { return World::FindFirst<AppStartScreen>(); });
        Frames(0.5f);
        Show("start");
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
    static Vec2 PlaceOf(Point cell) { return Camera::Main()->WorldToScreen(Match3Utils::GridToWorld(cell)); }
    void Play(const Move& move) {
        if (move.IsDoubleClick()) {
            TapAt(PlaceOf(move.Pos1));
            TapAt(PlaceOf(move.Pos1));
            return;
        }
        Pointer::Down(PlaceOf(move.Pos1));
        Engine::Frame(1.0 / 60);
        Pointer::Move(PlaceOf(move.Pos2));
        Engine::Frame(1.0 / 60);
        Pointer::Up(PlaceOf(move.Pos2));
        Engine::Frame(1.0 / 60);
    }

    // Until the win screen or the end of the moves.
    enum class End { won, outOfMoves };
    End PlayBoard(int pictureAfterMove = 3) {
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
                auto all = core->HintManager.GetAllPossibleMoves(false);
                if (!all.empty()) {
                    Play(core->HintManager.GetBestMoveForHint(all));
                    if (++moves == pictureAfterMove) Frames(0.45f), Show("board");
                }
            }
            Engine::Frame(1.0 / 60);
            if (++frames > 60 * 600 * 20) throw Error("A level never ends");
        }
    }
    void DoLesson(LessonStep step) {
        Frames(0.7f);
        Show("lesson");
        if (step.move == "read") return TapAt(PlaceOf({0, 0}));
        const HeadlessGame::Entry move = HeadlessGame::ParseMoves(step.move, "lesson").at(0);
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
    void Play(int levels, bool quitsAfterwards = true) {
        Start();
        while (won < levels) {
            if (won > 0) {
                Wait("the next level's popup", [] { return World::FindFirst<BuildingAvailablePopup>(); });
                Frames(0.6f);
                Show("popup");
                Tap(*World::FindFirst<BuildingAvailablePopup>()->playBtn);
            }
            PlayOneLevel();
        }
        if (!quitsAfterwards) return;
        Quit();
        Frames(1);
        Show("map");
    }
    // A move, and then away through the question.
    void Quit() {
        Wait("the next level's popup", [] { return World::FindFirst<BuildingAvailablePopup>(); });
        Frames(0.6f);
        Tap(*World::FindFirst<BuildingAvailablePopup>()->playBtn);
        WaitForLevel();
        Wait("the first move", [] { return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi() && !World::FindFirst<TutorialMatch3>(); });
        GameCore& core = GameCore::Instance();
        auto all = core.HintManager.GetAllPossibleMoves(false);
        Play(core.HintManager.GetBestMoveForHint(all));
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
        for (int tries = 1;; ++tries) {
            WaitForLevel();
            if (PlayBoard() == End::won) return TakeWin();
            Frames(0.6f);
            if (tries == 1) Show("out-of-moves");
            if (!hasBought && game.playerProxy.Get().items.GetCoins() >= 200) {
                hasBought = true;
                Tap(*World::FindFirst<PreDefeatPopup>()->buyBtn);
                Wait("the moves that were bought", [] { return !World::FindFirst<PreDefeatPopup>(); });
                if (PlayBoard() == End::won) return TakeWin();
                Frames(0.6f);
            }
            ++lost;
            if (tries == 10) throw Error("A level can't be won in ten tries");
            Tap(*World::FindFirst<PreDefeatPopup>()->closeBtn);
            Wait("another try", [] { return World::FindFirst<RetryMatch3Popup>(); });
            Frames(0.6f);
            Show("retry");
            Tap(*World::FindFirst<RetryMatch3Popup>()->playBtn);
        }
    }

private:
    Game& game;
    std::function<void(const std::string&)> onMoment;
    int frames = 0;
    bool hasBought = false;
};
