#include "tutorial/TutorialMatch3.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/LevelPlay.h"
#include "engine/ui/Pointer.h"
#include "foundation/CollectionUtils.h"
#include "level/Match3Strips.h"
#include "level/view/BoardView.h"
#include "level/view/Match3Utils.h"
#include "match3/mechanics/Walls.h"
#include "player/state/Constants.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/services/Reports.h"

void TutorialMatch3::Initialize(App& newApp, GameCore& newCore, std::vector<LessonStep> newSteps, std::vector<std::string> newTexts) {
    app = &newApp;
    core = &newCore;
    steps = std::move(newSteps);
    texts = std::move(newTexts);
    // The lesson is on the same plane as the other screens, so that a highlighted button can be drawn above the shade.
    object->Need<Canvas>().SetCamera(UiManager::GetCamera(), Constants::UiCameraDistance);
    // Level 1 has its lesson at each try. In other levels it is shown only once, so that the player is free at the second try.
    const std::string name = std::to_string(core->LevelStructure.LevelId);
    auto& shown = app->player().tutorial.levelTutorsShown;
    if (name != "1" && Contains(shown, name)) return Exit();
    app->commands->CheckAndExecute(MarkLevelTutorAsPassedCommand{name});
    Match3EventManager::OnEventAction.Add(this, [this](const Match3Event& event) { OnMatch3Event(event); });
    core->HintManager.HideHint();
    EnterStep();
}

static HeadlessGame::Entry MoveOf(const LessonStep& step) {
    if (step.move == "read") return {.action = "read"};
    if (step.move.starts_with("button ")) return {.text = step.move.substr(7), .action = "button"};
    return HeadlessGame::ParseMoves(step.move, "lesson").at(0);
}

bool TutorialMatch3::IsOffered() const {
    if (IsRead()) return true;
    // The count is visible only if the player has the trick. Otherwise the button opens the shop.
    if (button) return button->countRoot->IsActive();
    const Point from = move.cells.front(), to = move.cells.back(); // the same cell, unless the move is a swap
    const TrickManager& tricks = core->TrickManager;
    if (move.action == "hammer") return tricks.IsInTrickMode() && tricks.CanUseTrickHammerOnPos(from);
    if (move.action == "pick") return tricks.IsInTrickMode() && tricks.CanUseTrickPickOnPos(from);
    if (move.action == "hand")
        return tricks.IsInTrickMode() && tricks.CanUseTrickHandOnPos(from) && tricks.CanUseTrickHandBetween(from, to);
    const Cell *a = core->Grid.GetCellSafe(from), *b = core->Grid.GetCellSafe(to);
    if (!a || !b || !a->Chip || !b->Chip) return false;
    if (a->Chip->TopIsBonus() || b->Chip->TopIsBonus()) return true;
    ColorMap swapped(core->Grid);
    swapped.Swap(swapped.Index(from), swapped.Index(to));
    return a->Chip->CanSwapNow() && b->Chip->CanSwapNow() && !core->WallManager.HasWallBetweenCells(from, to) && swapped.HasRunOrSquare();
}

void TutorialMatch3::EnterStep() {
    // Skips steps that can no longer be done, because they would lock the player in.
    for (;; ++current) {
        if (current >= steps.size()) return Exit();
        move = MoveOf(steps[current]);
        button = move.action == "button" ? UiManager::GetUI<Match3MainUI>()->tricks.at(static_cast<size_t>(*EnumValue<TrickId>(move.text)))
                                         : nullptr;
        if (IsOffered()) break;
    }
    Light();
    isShown = true;
    shownAt = static_cast<float>(Clock::Time());
    UIEventManager::OnEvent(Match3TutorLoaded(button || IsTrick()));
    app->Get<StatsModule>().OnTutorEvent(core->LevelStructure.LevelId, static_cast<int>(current), "show");
    if (button) button->SetLit(true);
    // Hides the trick's usual hint, because Mila explains the trick in the same place.
    if (auto* hint = UiManager::GetUI<Match3TrickUsageHintUI>()) hint->object->GetOrAdd<CanvasGroup>().alpha = 0;
    core->SetDoubleClickSuppressed(move.action != "double");
    Arrange();
    picture->Show(LocalizedTextData(texts.at(current)));
}

void TutorialMatch3::Light() {
    const Grid& grid = core->Grid;
    const LessonStep& step = steps[current];
    const bool isAboutAll = IsRead() && step.lit.empty() && !step.lightsGoals;
    PointGrid<bool> lit(grid.Width, grid.Height), open(grid.Width, grid.Height);
    for (Point cell : step.lit) lit[cell] = true;
    for (Point cell : move.cells) lit[cell] = open[cell] = true;
    if (IsRead()) // a step that only shows a text doesn't prevent moves
        for (Cell* cell : grid.GetAllExistingCells()) {
            open[cell->Pos] = true;
            if (isAboutAll) lit[cell->Pos] = true;
        }
    picture->Light(lit, open, isAboutAll || step.lightsGoals);
}

// Between two steps nothing can be tapped: the shade can't be seen any more, but it still blocks taps.
void TutorialMatch3::ExitStep() {
    if (!isShown) return;
    isShown = false;
    app->Get<StatsModule>().OnTutorEvent(core->LevelStructure.LevelId, static_cast<int>(current), "hide");
    ++current;
    if (button) button->SetLit(false);
    core->SetDoubleClickSuppressed(false);
    picture->Hide();
    if (current >= steps.size()) Exit();
}

void TutorialMatch3::Exit() {
    isOver = true;
    Match3EventManager::OnEventAction.RemoveAll(this);
    core->SetDoubleClickSuppressed(false);
    UIEventManager::OnEvent(Match3TutorUnloaded());
    if (core->GameStatistics.gameResultState == Match3GameResult::GameOn && !core->LevelTasksProgress.IsComplete()) {
        // Shows the hint that the lesson has hidden. Otherwise it would return only after the next move.
        if (!core->HintManager.Hint() && !core->OnGridStableManagers.IsWaitingForStable) core->HintManager.ShowHint();
        core->OnTutorialFinished();
    }
    picture->SetTakesTaps(false); // taps reach the board while the last shade fades out
    object->Destroy(0.2f);
}

void TutorialMatch3::OnMatch3Event(const Match3Event& event) {
    switch (event.kind) {
    case Match3Event::OnMoveMade:
        if (!IsRead() || IsSeen()) ExitStep();
        return;
    case Match3Event::TrickClicked: return NextStep();
    case Match3Event::OnGridStable:
        if (core->LevelTasksProgress.IsComplete()) Exit(); // the level is won: no lesson during the final fireworks
        else if (!isShown) EnterStep();
        return;
    case Match3Event::OnHintShown: return core->HintManager.HideHint();
    case Match3Event::OnWin:
    case Match3Event::OnExit:
    case Match3Event::OnDefeat: return Exit();
    default: return;
    }
}

void TutorialMatch3::OnUpdate() {
    if (!isShown || isOver) return;
    if (!picture->IsInPlace()) Arrange();
    if (button && !IsOffered()) NextStep(); // the trick was free for some time, and that time is over
    else if (IsRead() && Pointer::WentUp() && IsSeen()) NextStep();
    // A trick counts as used when trick mode ends, not at the first tap: the trick "hand" needs two, one to pick up a piece and one to
    // swap it. If the player puts the trick away instead, nothing moves on the board, and the next step comes immediately.
    else if (IsTrick() && !core->TrickManager.IsInTrickMode()) core->OnGridStableManagers.IsWaitingForStable ? ExitStep() : NextStep();
    // Hides the board's hand, because the step shows its own.
    else if (IsTrick()) World::FindFirst<BoardView>()->HideHand();
}
void TutorialMatch3::NextStep() {
    ExitStep();
    if (!isOver) EnterStep();
}

// Places Mila, the speaker, where the buttons of the tricks usually are. If the step needs these buttons, they stay visible,
// and Mila is on the other side of the board.
void TutorialMatch3::Arrange() {
    picture->Arrange(core->Grid, button || IsTrick());
    if (IsRead()) return picture->HideHand();
    const Vec2 from = button ? Vec2(button->transform->Position()) : Match3Utils::GridToScreen(move.cells.front());
    if (move.action == "swap" || move.action == "hand") picture->ShowSwipe(from, Match3Utils::GridToScreen(move.cells.back()));
    else picture->ShowTaps(from, move.action == "double" ? 2 : 1);
}
