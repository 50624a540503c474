#include "tutorial/TutorialMatch3.h"
#include "commands/families/LevelPlay.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Pointer.h"
#include "match3/screens/Match3Utils.h"
#include "player/state/Player.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/LocalizedText.h"

// ---- the shade

void LessonShade::Light(PointGrid<bool> newLit, PointGrid<bool> newOpen) {
    lit = std::move(newLit), open = std::move(newOpen);
}
void LessonShade::Draw(Painter& painter) {
    // Plain shade all around; on the board itself tiles, one over each corner point.
    const float cell = SpriteRenderer::pixelsPerUnit, far = 10'000;
    const float right = static_cast<float>(lit.Width()) * cell, bottom = -static_cast<float>(lit.Height()) * cell;
    const Color plain = Color{shade.r, shade.g, shade.b, shade.a * color.a};
    painter.Fill({-far, 0 + cell, 2 * far, far}, plain);
    painter.Fill({-far, bottom - far, 2 * far, far}, plain);
    painter.Fill({-far, bottom, far - cell, cell - bottom}, plain);
    painter.Fill({right, bottom, far, cell - bottom}, plain);
    for (int x = 0; x <= lit.Width(); ++x)
        for (int y = 0; y <= lit.Height(); ++y)
            if (!lit.Get({x - 1, y - 1}) && !lit.Get({x, y - 1}) && !lit.Get({x - 1, y}) && !lit.Get({x, y}))
                painter.Fill({(static_cast<float>(x) - 1) * cell, -static_cast<float>(y) * cell, cell, cell}, plain);
    SetCells(lit);
    CornerTiles::Draw(painter);
}
bool LessonShade::Hits(Vec2 worldPoint) const {
    const Vec2 at = transform->LocalPoint(worldPoint) / SpriteRenderer::pixelsPerUnit;
    return !open.Get(Match3Utils::WorldToGrid(at));
}

// ---- the lesson

void TutorialMatch3::Initialize(App& newApp, GameCore& newCore, std::vector<LessonStep> newSteps, std::vector<std::string> newTexts) {
    app = &newApp, core = &newCore, steps = std::move(newSteps), texts = std::move(newTexts);
    // The very first lesson comes at each try, the others once: a second try is free.
    const std::string name = std::to_string(core->LevelStructure.LevelId);
    auto& shown = app->player().tutorial.levelTutorsShown;
    // Lessons about tricks need their buttons, which nothing can light yet: such a level is played without a teacher.
    if (std::ranges::any_of(steps, [](auto& step) { return step.move.starts_with("button"); })) return Exit();
    if (steps.empty() || (name != "1" && std::ranges::find(shown, name) != shown.end())) return Exit();
    app->commands->CheckAndExecute(MarkLevelTutorAsPassedCommand{name});
    Match3EventManager::OnEventAction.Add(this, [this](const Match3Event& event) { OnMatch3Event(event); });
    core->HintManager.HideHint();
    group->alpha = 0;
    EnterStep();
}

bool TutorialMatch3::IsOffered() const {
    if (move.action == "swap") {
        const auto all = core->HintManager.GetAllPossibleMoves(false);
        const Cell *a = core->Grid.GetCellSafe(move.cells[0]), *b = core->Grid.GetCellSafe(move.cells[1]);
        const bool areBonuses = a && b && a->Chip && b->Chip && (a->Chip->IsBonus() || b->Chip->IsBonus());
        return areBonuses || std::ranges::find(all, Move{move.cells[0], move.cells[1]}) != all.end();
    }
    const Cell* cell = move.cells.empty() ? nullptr : core->Grid.GetCellSafe(move.cells[0]);
    return move.action != "double" || (cell && cell->Chip && cell->Chip->TopIsBonus());
}

void TutorialMatch3::EnterStep() {
    for (;; ++current) {                                // a move that the board can no longer do would lock the player in
        if (current >= steps.size()) return Exit();
        move = IsRead() ? HeadlessGame::Entry() : HeadlessGame::ParseMoves(steps[current].move, "lesson").at(0);
        if (IsRead() || IsOffered()) break;
    }
    const Grid& grid = core->Grid;
    PointGrid<bool> lit(grid.Width, grid.Height), open(grid.Width, grid.Height);
    for (Point cell : steps[current].lit) lit[cell] = true;
    for (Point cell : move.cells) lit[cell] = open[cell] = true;
    if (IsRead() && steps[current].lit.empty())
        for (Cell* cell : grid.GetAllExistingCells()) lit[cell->Pos] = true;
    blackout->Light(lit, open);
    LocalizedText::Of(*textMessage).Initialize(texts.at(current));
    isShown = true;
    shownAt = static_cast<float>(Clock::Time());
    object->Find("all")->SetActive(true);
    UIEventManager::OnEvent(Match3TutorLoaded(false));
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
    ++current;
    blackout->Light(PointGrid<bool>(core->Grid.Width, core->Grid.Height, true), {});
    core->SetDoubleClickSuppressed(false);
    Tweens::Kill(group.get());
    Tweens::Fade(group.get(), 0, 0.2f);
    if (current >= steps.size()) Exit();
}

void TutorialMatch3::Exit() {
    if (std::exchange(isOver, true)) return;
    Match3EventManager::OnEventAction.RemoveAll(this);
    core->SetDoubleClickSuppressed(false);
    UIEventManager::OnEvent(Match3TutorUnloaded());
    core->OnTutorialFinished();
    object->Destroy();
}

void TutorialMatch3::OnMatch3Event(const Match3Event& event) {
    if (isOver) return;
    switch (event.kind) {
    case Match3Event::OnMoveMade: return ExitStep();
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
    // What is only to be read goes away with any tap, but not with one that was meant for the step before.
    if (!isShown || isOver || !IsRead() || !Pointer::WentUp() || Clock::Time() < shownAt + 0.4f) return;
    ExitStep();
    if (!isOver) EnterStep();
}

// ---- places

static Vec2 PlaceOf(Point cell) { return Camera::Main()->WorldToScreen(Match3Utils::GridToWorld(cell)); }

void TutorialMatch3::Arrange() {
    const Vec2 corner = PlaceOf({0, 0});
    blackout->transform->SetPosition({std::round(corner.x), std::round(corner.y)});
    // Mila stands beside the board, where the tricks are hidden: her bubble covers no cell.
    const float left = PlaceOf({core->Grid.Bounds.maxX, 0}).x + 55 + 22 + 30, width = std::min(Screen::Size().x - left - 30, 620.0f);
    static_cast<RectTransform*>(speaker->transform)->SetAnchoredPosition({left + width / 2, 0});
    bubble->SetSizeDelta({width, bubble->SizeDelta().y});
}

void TutorialMatch3::ShowHand() {
    Tweens::Kill(hand->transform);
    Tweens::Kill(swipe->transform);
    const bool isSwap = move.action == "swap";
    hand->SetActive(!IsRead());
    swipe->SetActive(isSwap);
    if (IsRead()) return;
    constexpr Vec2 finger{86, -86};                     // from its tip to its middle
    const Vec2 from = PlaceOf(move.cells[0]), to = PlaceOf(isSwap ? move.cells[1] : move.cells[0]);
    hand->transform->SetPosition(from + finger);
    if (!isSwap) {                                      // it taps twice
        Tweens::NewSequence(hand->transform).Append(Tweens::Scale(hand->transform, 0.86f, 0.12f)).Append(Tweens::Scale(hand->transform, 1, 0.12f))
            .Append(Tweens::Scale(hand->transform, 0.86f, 0.12f)).Append(Tweens::Scale(hand->transform, 1, 0.12f)).AppendInterval(0.6f).SetLoops(-1);
        return;
    }
    const Vec2 way = to - from;
    swipe->transform->SetPosition((from + to) / 2);
    swipe->transform->SetLocalAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> + 180);
    auto& opacity = hand->GetOrAdd<CanvasGroup>();
    Tweens::NewSequence(hand->transform).AppendCallback([this, from, finger, &opacity] { hand->transform->SetPosition(from + finger), opacity.alpha = 1; })
        .Append(Tweens::Move(hand->transform, to + finger, 0.5f).SetEase(Ease::InOutQuad)).Append(Tweens::Fade(&opacity, 0, 0.2f)).AppendInterval(0.6f).SetLoops(-1);
}
