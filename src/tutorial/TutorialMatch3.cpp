#include "tutorial/TutorialMatch3.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/LevelPlay.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Pointer.h"
#include "match3/screens/BoardView.h"
#include "match3/screens/Match3Strips.h"
#include "match3/screens/Match3Utils.h"
#include "player/state/Constants.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/LocalizedText.h"
#include "ui/services/Reports.h"
#include "ui/widgets/SafeArea.h"

// ---- the shade

void LessonShade::Light(PointGrid<bool> lit, PointGrid<bool> newOpen) {
    cells = std::move(lit);
    open = std::move(newOpen);
}
void LessonShade::Close() { open = {}; }
void LessonShade::Draw(Painter& painter) {
    // Plain shade all around; on the board itself tiles, one over each corner point.
    const float cell = SpriteRenderer::pixelsPerUnit, far = 10'000;
    const float right = static_cast<float>(cells.Width()) * cell, bottom = -static_cast<float>(cells.Height()) * cell;
    const Color plain = Color{shade.r, shade.g, shade.b, shade.a * color.a};
    painter.Fill({-far, 0 + cell, 2 * far, far}, plain);
    painter.Fill({-far, bottom - far, 2 * far, far}, plain);
    painter.Fill({-far, bottom, far - cell, cell - bottom}, plain);
    painter.Fill({right, bottom, far, cell - bottom}, plain);
    for (int x = 0; x <= cells.Width(); ++x)
        for (int y = 0; y <= cells.Height(); ++y) {
            const Vec2 place{static_cast<float>(x) - 1, 1 - static_cast<float>(y)};
            if (const int tile = TileAt(cells, {x, y})) DrawTile(painter, tile, place);
            else painter.Fill({place.x * cell, (place.y - 1) * cell, cell, cell}, plain);
        }
}
bool LessonShade::Hits(Vec2 worldPoint) const {
    const Vec2 at = transform->LocalPoint(worldPoint) / SpriteRenderer::pixelsPerUnit;
    return !open.Get(Match3Utils::WorldToGrid(at));
}

// ---- the lesson

void TutorialMatch3::Initialize(App& newApp, GameCore& newCore, std::vector<LessonStep> newSteps, std::vector<std::string> newTexts) {
    app = &newApp, core = &newCore, steps = std::move(newSteps), texts = std::move(newTexts);
    object->Need<Canvas>().SetCamera(UiManager::GetCamera(), Constants::UiCameraDistance);      // among the screens: a lit button lies above the shade
    group->alpha = 0;
    goals = UiManager::GetUI<Match3MainUI>()->leftPanel->object->Need<Canvas>();
    // The very first lesson comes at each try, the others once: a second try is free.
    const std::string name = std::to_string(core->LevelStructure.LevelId);
    auto& shown = app->player().tutorial.levelTutorsShown;
    if (name != "1" && std::ranges::find(shown, name) != shown.end()) return Exit();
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
    if (button) return button->countRoot->IsActive();            // who has none would be led into the shop
    const Point from = move.cells.front(), to = move.cells.back();          // one and the same, but for a swap
    const TrickManager& tricks = core->TrickManager;
    if (move.action == "hammer") return tricks.IsInTrickMode() && tricks.CanUseTrickHammerOnPos(from);
    if (move.action == "pick") return tricks.IsInTrickMode() && tricks.CanUseTrickPickOnPos(from);
    if (move.action == "hand") return tricks.IsInTrickMode() && tricks.CanUseTrickHandOnPos(from) && tricks.CanUseTrickHandBetween(from, to);
    const Cell *a = core->Grid.GetCellSafe(from), *b = core->Grid.GetCellSafe(to);
    if (!a || !b || !a->Chip || !b->Chip) return false;
    if (a->Chip->TopIsBonus() || b->Chip->TopIsBonus()) return true;
    ColorMap swapped(core->Grid);
    swapped.Swap(swapped.Index(from), swapped.Index(to));
    return a->Chip->CanSwapNow() && b->Chip->CanSwapNow() && !core->WallManager.HasWallBetweenCells(from, to) && swapped.HasRunOrSquare();
}

void TutorialMatch3::EnterStep() {
    for (;; ++current) {                                // what can no longer be done would lock the player in
        if (current >= steps.size()) return Exit();
        move = MoveOf(steps[current]);
        button = move.action == "button" ? UiManager::GetUI<Match3MainUI>()->tricks.at(static_cast<size_t>(*EnumValue<TrickId>(move.text))) : nullptr;
        if (IsOffered()) break;
    }
    const Grid& grid = core->Grid;
    PointGrid<bool> lit(grid.Width, grid.Height), open(grid.Width, grid.Height);
    for (Point cell : steps[current].lit) lit[cell] = true;
    for (Point cell : move.cells) lit[cell] = open[cell] = true;
    const bool isAboutAll = IsRead() && steps[current].lit.empty() && !steps[current].lightsGoals;
    if (IsRead())                                       // whoever has read enough plays on
        for (Cell* cell : grid.GetAllExistingCells()) {
            open[cell->Pos] = true;
            if (isAboutAll) lit[cell->Pos] = true;
        }
    blackout->Light(lit, open);
    goals->SetEnabled(isAboutAll || steps[current].lightsGoals);
    LocalizedText::Of(*textMessage).Initialize(texts.at(current));
    isShown = true;
    shownAt = static_cast<float>(Clock::Time());
    object->Find("all")->SetActive(true);
    UIEventManager::OnEvent(Match3TutorLoaded(button || IsTrick()));
    app->Get<StatsModule>().OnTutorEvent(core->LevelStructure.LevelId, static_cast<int>(current), "show");
    if (button) button->SetLit(true);
    if (auto* hint = UiManager::GetUI<Match3TrickUsageHintUI>()) hint->object->GetOrAdd<CanvasGroup>().alpha = 0;         // Mila says it, in the same place
    core->SetDoubleClickSuppressed(move.action != "double");
    Arrange();
    ShowHand();
    Tweens::Kill(group.get());
    Tweens::Fade(group.get(), 1, 0.35f);
    speaker->transform->SetLocalScale(0.9f);
    Tweens::Scale(speaker->transform, 1, 0.35f).SetEase(Ease::OutBack);
}

// Between two steps nothing can be touched: the shade is gone, but its catcher stays.
void TutorialMatch3::ExitStep() {
    if (!isShown) return;
    isShown = false;
    app->Get<StatsModule>().OnTutorEvent(core->LevelStructure.LevelId, static_cast<int>(current), "hide");
    ++current;
    if (button) button->SetLit(false);
    blackout->Close();
    core->SetDoubleClickSuppressed(false);
    Tweens::Kill(group.get());
    Tweens::Fade(group.get(), 0, 0.2f);
    if (current >= steps.size()) Exit();
}

void TutorialMatch3::Exit() {
    isOver = true;
    Match3EventManager::OnEventAction.RemoveAll(this);
    core->SetDoubleClickSuppressed(false);
    UIEventManager::OnEvent(Match3TutorUnloaded());
    core->OnTutorialFinished();
    group->blocksRaycasts = false;                      // the last shade still fades
    object->Destroy(0.2f);
}

void TutorialMatch3::OnMatch3Event(const Match3Event& event) {
    switch (event.kind) {
    case Match3Event::OnMoveMade:
        if (!IsRead() || IsSeen()) ExitStep();
        return;
    case Match3Event::TrickClicked: return NextStep();
    case Match3Event::OnGridStable:
        if (!isShown) EnterStep();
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
    if (board != Match3Utils::GridToScreen({0, 0})) Arrange(), ShowHand();          // the window has changed its shape
    if (IsRead() && Pointer::WentUp() && IsSeen()) NextStep();
    // A trick has been used when its aim ends: the hand takes its piece first, and swaps it with a second tap.
    else if (IsTrick() && !core->TrickManager.IsInTrickMode()) ExitStep();
    else if (IsTrick()) World::FindFirst<BoardView>()->HideHandArrows();            // the step shows its own way
}
void TutorialMatch3::NextStep() {
    ExitStep();
    if (!isOver) EnterStep();
}

// ---- places

void TutorialMatch3::Arrange() {
    board = Match3Utils::GridToScreen({0, 0});
    blackout->transform->SetPosition({std::round(board.x), std::round(board.y)});
    // Mila stands beside the board, where the tricks are hidden, or at the left while they are needed: her bubble covers no cell.
    const bool isLeft = button || IsTrick();
    const float side = isLeft ? -1 : 1, edge = Match3Utils::GridToScreen({isLeft ? core->Grid.Bounds.minX : core->Grid.Bounds.maxX, 0}).x + side * (55 + 22 + 30);
    const Rect safe = SafeAreaProxy::SafeArea();
    const float width = std::min((isLeft ? edge - safe.x : safe.Right() - edge) - 30, 620.0f);
    static_cast<RectTransform*>(speaker->transform)->SetAnchoredPosition({edge + side * width / 2, 0});
    // It grows upwards with its words.
    constexpr float bottom = 60, lowest = 330, highest = 474;
    const float height = std::clamp(textMessage->PreferredSize(width - 76).y + 64, lowest, highest);
    bubble->SetSizeDelta({width, height});
    bubble->SetAnchoredPosition({0, bottom + height / 2});
    mila->sprite = ResourcesHelper::LoadSprite(isLeft ? "mila-pointing" : "mila-pointing-left");
}

void TutorialMatch3::ShowHand() {
    Tweens::Kill(hand->transform);
    const bool isSwap = move.action == "swap" || move.action == "hand";
    hand->SetActive(!IsRead());
    swipe->SetActive(isSwap);
    if (IsRead()) return;
    constexpr Vec2 finger{86, -86};                     // from its tip to its middle
    const Vec2 from = button ? Vec2(button->transform->Position()) : Match3Utils::GridToScreen(move.cells.front());
    hand->transform->SetPosition(from + finger);
    hand->transform->SetLocalScale(1);
    auto& opacity = hand->GetOrAdd<CanvasGroup>();
    opacity.alpha = 1;
    Sequence show = Tweens::NewSequence(hand->transform);
    if (isSwap) {
        const Vec2 to = Match3Utils::GridToScreen(move.cells.back()), way = to - from;
        swipe->transform->SetPosition((from + to) / 2);
        swipe->transform->SetLocalAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> + 180);
        show.AppendCallback([this, from, finger, &opacity] { hand->transform->SetPosition(from + finger), opacity.alpha = 1; })
            .Append(Tweens::Move(hand->transform, to + finger, 0.5f).SetEase(Ease::InOutQuad)).Append(Tweens::Fade(&opacity, 0, 0.2f));
    } else {
        for (int taps = move.action == "double" ? 2 : 1; taps > 0; --taps)
            show.Append(Tweens::Scale(hand->transform, 0.86f, 0.12f)).Append(Tweens::Scale(hand->transform, 1, 0.12f));
    }
    show.AppendInterval(0.6f).SetLoops(-1);
}
