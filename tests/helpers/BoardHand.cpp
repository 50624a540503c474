#include "tests/helpers/BoardHand.h"
#include "level/Match3Screens.h"
#include "level/WinScreen.h"
#include "level/view/Match3Utils.h"
#include "tools/levels/Bots.h"
#include "tutorial/TutorialMatch3.h"

BoardHand::End BoardHand::PlayBoard(bool badly) {
    const End end = PlayMoves(badly);
    // The fireworks take a minute at most.
    if (end == End::won) Wait("the win screen", [] { return World::FindFirst<WinScreen>(); }, 90);
    return end;
}

BoardHand::End BoardHand::PlayMoves(bool badly) {
    int moves = 0;
    for (int frames = 0; frames < 60 * 1200; ++frames) {
        GameCore* core = GameCore::IsMatch3() ? &GameCore::Instance() : nullptr;
        if (auto* lesson = World::FindFirst<TutorialMatch3>()) {
            if (auto* step = lesson->CurrentStep()) DoLesson(*step);
        } else if (core && core->GameStatistics.gameResultState == Match3GameResult::PlayerWin) {
            return End::won;
        } else if (World::FindFirst<PreDefeatPopup>()) {
            return End::outOfMoves;
        } else if (IsMyTurn()) {
            if (auto move = ChooseMove(*core, badly)) {
                Play(*move);
                if (++moves == 3) {
                    Frames(0.45f);
                    Show("board");
                }
            }
        }
        body->Frame();
    }
    throw Error("The level isn't over after 20 minutes");
}

// Whether the board accepts a move and nothing covers it.
bool BoardHand::IsMyTurn() {
    if (!GameCore::IsMatch3()) return false;
    const GameCore& core = GameCore::Instance();
    return core.InputManager.IsInputAllowed() && core.ProcessManager.FieldIsStable() && Pointer::HitsAt(Screen::Size() / 2).empty();
}

void BoardHand::Play(const Move& move) {
    if (move.IsDoubleClick()) {
        TapAt(Match3Utils::GridToScreen(move.Pos1));
        TapAt(Match3Utils::GridToScreen(move.Pos1));
        return;
    }
    body->Down(Match3Utils::GridToScreen(move.Pos1));
    body->Frame();
    body->Move(Match3Utils::GridToScreen(move.Pos2));
    body->Frame();
    body->Up(Match3Utils::GridToScreen(move.Pos2));
    body->Frame();
}

void BoardHand::DoLesson(LessonStep step) {
    Frames(0.7f);
    auto* lesson = World::FindFirst<TutorialMatch3>();
    if (!lesson || !lesson->CurrentStep() || lesson->CurrentStep()->move != step.move) return; // the step has ended in the meantime
    taught.emplace(GameCore::Instance().LevelStructure.LevelId, step.move);
    Show("lesson");
    if (step.move == "read") return TapAt({30, 30}); // not on the board, where a tap would also select a piece
    if (step.move.starts_with("button "))
        return Tap(*UiManager::GetUI<Match3MainUI>()->tricks.at(static_cast<size_t>(*EnumValue<TrickId>(step.move.substr(7)))));
    const HeadlessGame::Entry move = HeadlessGame::ParseMoves(step.move, "lesson").at(0);
    if (move.cells.size() == 1 && move.action != "double") return TapAt(Match3Utils::GridToScreen(move.cells[0]));
    Play({move.cells.front(), move.cells.back()});
}

std::optional<Move> BoardHand::ChooseMove(const GameCore& core, bool badly) {
    const auto all = core.HintManager.GetAllPossibleMoves(false);
    if (all.empty()) return std::nullopt;
    if (badly)
        return *std::ranges::min_element(
            all, {}, [&](const Move& move) { return move.IsDoubleClick() ? 4 : core.HintManager.CalculateMoveWeight(move); });
    DotNetRandom ties(0);
    return ::ChooseMove(Bot::skilled, core, ties, all);
}
