#include "level/Match3MainUI.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Layout.h"
#include "level/EventStakes.h"
#include "level/view/BoardPlace.h"
#include "level/view/Match3Utils.h"
#include "ui/App.h"
#include "ui/events/UIEvents.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/sound/Sounds.h"
#include "ui/widgets/SafeArea.h"

static constexpr float fastest = 5; // highest speed of the final fireworks, as a multiple of the normal one

// ---- tricks

void TrickSlot::Initialize(App& newApp, TrickId newId) {
    const bool isFirst = !app;
    app = &newApp;
    id = newId;
    const ItemId item = app->model->tricks.GetMetaById(id)->itemId;
    const int amount = GameCore::Instance().Context.player->TrickCount(id);
    countTxt->SetText(std::to_string(amount));
    countRoot->SetActive(amount > 0);
    plus->SetActive(amount < 1);
    icon->sprite = ResourcesHelper::LoadSprite(ItemMetas::Get(item).iconPath);
    icon->grey = amount < 1;
    StopAll();
    // The trick is free for some time: checks each second whether that time is over.
    if (app->player().items.IsInfinite(ItemIdTools::Name(item)))
        Invoke(1, [this] {
            if (GameCore::IsMatch3()) Initialize(*app, id); // the level may have ended in the meantime
        });
    if (!isFirst) return;
    button->onClick.Add(this, Sounds::PlayClick);
    button->onClick.Add(this, [this] { GameCore::Instance().TrickManager.OnTrickClicked(id); });
}
void TrickSlot::SetSelected(bool isSelected) {
    button->SetSprite(ResourcesHelper::LoadSprite(isSelected ? "slot-chosen" : "slot"));
    animator->SetBool("active", isSelected);
}

// ---- settings

void Settings::Initialize(Match3MainUI& screen) {
    ui = &screen;
    App& app = *ui->app;
    fullScreenBtn->Init(app);
    fullScreenBtn->btn->onPointerDown.Add(this, [this] { Close(); });
    panelOpen->SetLocalScale(0);
    panelOpen->object->SetActive(false);
    shadowBtn->object->SetActive(false);
    toggle->onClick.Add(this, [this] { Toggle(); });
    shadowBtn->onClick.Add(this, [this] { Close(); });
    for (auto& one : switches) one->Init(app);
    exit->onClick.Add(this, [this] { ui->core->OnExitClicked([this] { Toggle(); }); });
    const bool canLeave = ui->core->LevelStructure.GroupId != Constants::campaignBundleEventId ||
                          app.player().CampaignProgress() >= Constants::canExitFromLevelNum ||
                          ui->core->Started().reason == Match3GameReason::LevelEditor;
    exit->object->SetActive(canLeave);
    toggle->onClick.Add(this, Sounds::PlayClick);
    for (Btn* button : panelOpen->object->GetAllInChildren<Btn>(true)) button->onClick.Add(this, Sounds::PlayClick);
}
void Settings::Toggle() {
    ui->core->TrickManager.CancelUseTrickMode();
    isOpen = !isOpen;
    fold.Kill();
    auto show = [this](bool isSeen) {
        panelOpen->object->SetActive(isSeen);
        shadowBtn->object->SetActive(isSeen);
    };
    show(true);
    fold = Tweens::NewSequence(this)
               .Append(Tweens::Scale(panelOpen.get(), isOpen ? 1.0f : 0.0f, 0.25f).SetEase(isOpen ? Ease::OutBack : Ease::InQuad))
               .Join(Tweens::Fade(&shadowBtn->object->Need<CanvasGroup>(), isOpen ? 1.0f : 0.0f, 0.25f))
               .OnComplete([this, show] { show(isOpen); });
}

// ---- the whole screen

void Match3MainUI::Initialize(GameCore& newCore) {
    core = &newCore;
    const auto& tasks = core->LevelTasksProgress.Tasks;
    tasksPanel->Initialize(tasks);
    SizeCards();
    coinsPanel->SetActive(false);
    settingsPanel->Initialize(*this);
    wholeScreenBtn->object->SetActive(false);
    wholeScreenBtn->onClick.Add(this, [this] {
        Clock::SetTimeScale(fastest);
        hasSkipped = true;
        skipTxt->object->SetActive(false); // so the player sees that the tap had an effect
    });
    for (size_t i = 0; i < tricks.size(); ++i) tricks[i]->Initialize(*app, static_cast<TrickId>(i));
    ShowCrown();
    ShowHardness(*object, core->LevelStructure.HardnessType);
    UpdateMovesCount();
    taskManager.onStartQueue.Add(this, [this](const UITaskRef&) {
        settingsPanel->Close(); // the player may have left the level from there
        object->SetActive(false);
    });
    taskManager.onEndQueue.Add(this, [this](const UITaskRef&) {
        object->SetActive(true);
        if (!core) return;  // the level was left in the meantime
        OnUpdate();         // the window may have changed, too
        UpdateMovesCount(); // restarts the label's animation, which stopped when the label was hidden
        tasksPanel->UpdateTaskProgress(core->LevelTasksProgress.Tasks); // the board may have continued in the meantime
        for (auto& slot : tricks) slot->Initialize(*app, slot->id);
    });
    OnUpdate();
}

void Match3MainUI::ShowCrown() {
    const BundleEventMeta* event = FindCrownEvent(*app, core->LevelStructure.LevelId);
    crown->object->SetActive(event);
    if (event)
        crown->onClick.Add(this, [this, id = event->id] {
            if (const BundleEventMeta* now = app->game->events.GetBundleEventMeta(id))
                app->Get<LiveEventsInfo>().ShowFirstTryCrownTooltip(*app, *crown, *now);
        });
}

float Match3MainUI::RoomBesideBoard() const {
    const Rect safe = SafeAreaProxy::SafeArea();
    const float middle = Screen::Size().x / 2;
    return std::min(middle - safe.x, safe.Right() - middle) / transform->LocalScale().x - BoardPlace::Of(core->Grid).half.x;
}

float Match3MainUI::RoomAboveBoard() const { return GetRectTransform().Size().y / 2 - BoardPlace::Of(core->Grid).half.y; }

float Match3MainUI::GrowthAboveBoard() const {
    constexpr float usual = 280; // height of a card and the gaps around it
    const float notch = (Screen::Size().y - SafeAreaProxy::SafeArea().Top()) / transform->LocalScale().x;
    return std::clamp((RoomAboveBoard() - notch) / usual, 1.0f, 1.4f);
}

void Match3MainUI::OnUpdate() {
    if (!core || IsDestroyed()) return; // the level may have ended already
    HurryFireworks();
    const Rect safe = SafeAreaProxy::SafeArea();
    if (arrangedFor == safe) return;
    arrangedFor = safe;
    const BoardPlace place = BoardPlace::Of(core->Grid);
    GetCanvas().room = place.room;
    GetCanvas().FitToScreen();
    if (place.isTall != isTall) TurnCards();
    if (isTall) StandAbove(place.half);
    else StandBeside(place.half);
    onArranged();
}

static constexpr Vec3 handBelow{0, -170, 0}; // the hand's place below the text to which it points

// The cards are up to 38 pixels from the board, and closer if there is less room. They shrink if the window is narrow or has a
// notch. The left one also shrinks if the window is too low for its goals.
void Match3MainUI::StandBeside(Vec2 board) {
    const float room = RoomBesideBoard();
    const float k = std::min(1.0f, (room - 28) / 300), gap = std::min(38.0f, (room - 300 * k) / 2);
    const float left = std::min(k, (GetRectTransform().Size().y - 12) / leftPanel->Size().y);
    leftPanel->SetAnchoredPosition({-(board.x + gap + 150 * left), 0});
    rightPanel->SetAnchoredPosition({board.x + gap + 92 * k, 0});
    leftPanel->SetLocalScale(left);
    rightPanel->SetLocalScale(k);
    skipTxt->SetSizeAlong(0, std::min(room - 24, 400.0f));
    skipTxt->SetLocalScale(1);
    skipTxt->SetAnchoredPosition({board.x + 12 + skipTxt->Size().x / 2, 0});
    skipHand->transform->SetLocalPosition(handBelow);
}
// If there is room, the cards grow, because a wide board makes everything else small.
void Match3MainUI::StandAbove(Vec2 board) {
    constexpr float settings = 780; // width of the open settings, which cover the tricks
    constexpr float crownTip = 36;  // height of the part of the crown that is above its card
    const float width = GetRectTransform().Size().x, room = RoomAboveBoard(), gap = 20;
    for (auto [panel, side] : {std::pair(leftPanel.get(), 1.0f), {rightPanel.get(), -1.0f}}) {
        const Vec2 size = panel->Size();
        const float height = size.y + (panel == leftPanel && crown->object->IsActive() ? crownTip : 0);
        const float k = std::min({GrowthAboveBoard(), (room - 2 * gap) / height, (width - 2 * gap) / std::max(size.x, settings)});
        panel->SetLocalScale(k);
        panel->SetAnchoredPosition({0, side * (board.y + gap + size.y * k / 2)});
    }
    skipTxt->SetSizeAlong(0, 700);
    skipTxt->SetLocalScale(rightPanel->LocalScale().x);
    const float scale = skipTxt->LocalScale().y, middle = gap + skipTxt->Size().y * scale / 2; // of the text, below the board
    skipTxt->SetAnchoredPosition({0, -board.y - middle});
    const bool hasRoomBelow = room > middle + scale * (100 - handBelow.y); // 100: half of the hand's height
    const Vec3 handBeside{skipTxt->object->Need<Label>().PreferredSize().x / 2 + 60, -40, 0};
    skipHand->transform->SetLocalPosition(hasRoomBelow ? handBelow : handBeside);
}

// Rotates a part of a card by 90 degrees: if `lies` is true, from vertical to horizontal, with its upper end on the left;
// otherwise back to vertical.
static void Turn(RectTransform& part, bool lies) {
    const Vec2 size = part.Size(), anchor = part.AnchorMin(), at = part.AnchoredPosition();
    const Vec2 turned = lies ? Vec2{1 - anchor.y, anchor.x} : Vec2{anchor.y, 1 - anchor.x};
    part.SetAnchors(turned, turned);
    part.SetAnchoredPosition(lies ? Vec2{-at.y, at.x} : Vec2{at.y, -at.x});
    part.SetSizeDelta({size.y, size.x});
}
void Match3MainUI::TurnCards() {
    isTall = !isTall;
    auto turn = [this](Transform& part) { Turn(part.GetRectTransform(), isTall); };
    turn(*rightPanel);
    for (Transform* part : rightPanel->Children()) turn(*part);
    for (auto& slot : tricks) turn(*slot->transform);
    for (auto* line : {leftPanel->object->Get<LineLayout>(), tasksPanel->object->GetInChildren<LineLayout>(true)}) {
        line->vertical = !isTall;
        line->MarkForRebuild();
    }
    SizeCards();
}
void Match3MainUI::SizeCards() {
    const auto count = static_cast<float>(tasksPanel->Count());
    constexpr float movesHeight = 272, gap = 20;
    movesCount->transform->Parent()->GetRectTransform().SetSizeDelta({300, isTall ? 240 : movesHeight});
    goalsCard->SetSizeDelta(isTall ? Vec2{std::max(300.0f, 254 * count + 46), 240} : Vec2{300, 112 + 112 * count});
    leftPanel->SetSizeDelta(isTall ? Vec2{300 + gap + goalsCard->Size().x, 240} : Vec2{300, movesHeight + gap + goalsCard->Size().y});
}

void Match3MainUI::ShowMoves(int count) {
    shownMoves = count;
    movesCount->SetText(std::to_string(count));
}
void Match3MainUI::ShowCoins(int count) {
    shownCoins = count;
    coinsCounter->SetText(std::to_string(count));
}
void Match3MainUI::UpdateMovesCount() {
    // During the fireworks, the number only decreases: by one for each move that becomes a bonus (see spendMove). Extra moves
    // that the fireworks win aren't added.
    if (fireworksBegan) return;
    ShowMoves(core->TurnsManager.turns);
    movesAnimator->SetBool("few", shownMoves <= 3 && !shaded);
}

static void FadeTo(Component& part, float opacity, float seconds = 0.3f) {
    auto& group = part.object->Need<CanvasGroup>();
    Tweens::Kill(&group);
    Tweens::Fade(&group, opacity, seconds);
}
void Match3MainUI::FadeLeftPanel(float seconds) { FadeTo(*leftPanel, isUnderHint || isUnderTeacher ? 0 : shaded ? 0.35f : 1, seconds); }
void Match3MainUI::OnUiEvent(const UIEvent& event) {
    if (!core) return;
    if (dynamic_cast<const ItemAmountChangedEvent*>(&event)) {
        for (auto& slot : tricks) slot->Initialize(*app, slot->id);
    } else if (dynamic_cast<const TurnCountChangedEvent*>(&event)) {
        UpdateMovesCount();
    } else if (dynamic_cast<const LevelProgressVisualAmountChangedEvent*>(&event)) {
        tasksPanel->UpdateTaskProgress(core->LevelTasksProgress.Tasks);
    } else if (auto* loaded = dynamic_cast<const Match3TutorLoaded*>(&event)) {
        rightPanel->object->SetActive(loaded->enableTricks);
        crown->interactable = loaded->enableTricks;
        isUnderTeacher = loaded->enableTricks;
        FadeLeftPanel();
    } else if (dynamic_cast<const Match3TutorUnloaded*>(&event)) {
        rightPanel->object->SetActive(true);
        crown->interactable = true;
        isUnderTeacher = false;
        FadeLeftPanel();
    }
}

void Match3MainUI::Shade(bool isShaded, const Rect& hint, float seconds) {
    shaded = isShaded;
    isUnderHint = !leftPanel->WorldRect().Intersection(hint).IsEmpty();
    // In a tutorial about a trick, the teacher covers the left panel until the trick is used, which ends the shading.
    isUnderTeacher = isUnderTeacher && isShaded;
    UpdateMovesCount();
    FadeLeftPanel(seconds);
    FadeTo(*settingsPanel, isShaded ? 0.35f : 1, seconds);
}
void Match3MainUI::SelectTrick(std::optional<TrickId> id) {
    for (auto& slot : tricks) {
        slot->SetSelected(slot->id == id);
        FadeTo(*slot, !id || slot->id == id ? 1 : 0.35f);
    }
}

void Match3MainUI::SetEndLevelMode() {
    fireworksBegan = Clock::Time();
    coinsPanel->SetActive(true);
    goals->SetActive(false);
    rightPanel->object->SetActive(false);
    wholeScreenBtn->object->SetActive(true);
    skipHand->SetActive(!hasSkipped);
    ShowCoins(core->EndLevelManager.GetBaseReward());
}

// The fireworks begin at normal speed. What the first explosion triggers can take half a minute, so time runs faster and faster.
void Match3MainUI::HurryFireworks() const {
    // A time scale below 1 means that a developer has slowed the game down.
    if (!fireworksBegan || core->EndLevelManager.IsFinished() || Clock::TimeScale() < 1) return;
    const auto after = static_cast<float>(Clock::Time() - *fireworksBegan) - 4;
    Clock::SetTimeScale(std::max(Clock::TimeScale(), std::min(1 + 0.45f * after, fastest)));
}

// ---- flights

void Match3MainUI::FlyTo(const std::string& icon, Vec2 start, Vec2 to, float seconds, std::function<void()> onLanded, float waits) {
    if (!object->IsActiveInTree()) return;
    SceneObject& flying = SceneObject::NewRect("flying", transform);
    auto& image = flying.Add<Image>();
    image.sprite = ResourcesHelper::LoadSprite(icon);
    image.raycastTarget = false;
    image.SetNativeSize();
    const Vec2 offset = to - start;
    flying.transform->SetPosition(start);
    const float lasts = std::max(seconds - waits, 0.35f);
    // The icon flies in a curve that bends to the right. It is slow at both ends.
    const Vec2 bend = start + offset * 0.35f + Vec2{-offset.y, offset.x} * (offset.y > 0 ? -0.18f : 0.18f);
    Tweens::Path(flying.transform, {bend, to}, lasts)
        .SetEase(Ease::InOutQuad)
        .SetDelay(waits)
        .OnComplete([object = Ref(flying), landed = std::move(onLanded)] {
            if (landed) landed();
            if (object) object->Destroy();
        });
    Tweens::NewSequence(&flying)
        .Append(Tweens::Scale(flying.transform, 1.25f, lasts * 0.35f))
        .AppendInterval(waits)
        .Append(Tweens::Scale(flying.transform, 0.7f, lasts * 0.65f));
}

void Match3MainUI::Fly(const Visual& visual) {
    const float seconds = static_cast<float>(visual.frames) * 0.03f;
    const Vec2 from = Match3Utils::GridToScreen(visual.from);
    auto pop = [](Transform* target, float size) {
        Tweens::Kill(target, true);
        Tweens::NewSequence(target).Append(Tweens::Scale(target, size * 1.25f, 0.08f)).Append(Tweens::Scale(target, size, 0.14f));
    };
    if (visual.kind == Visual::Kind::spendMove) { // a remaining move became a bonus
        ShowMoves(std::max(shownMoves - 1, 0));
        pop(movesCount->transform, 1);
    } else if (visual.kind == Visual::Kind::addMoves) {
        FlyTo(visual.effect, from, movesCount->transform->Position(), seconds, [this, pop] { pop(movesCount->transform, 1); });
    } else if (visual.kind == Visual::Kind::coins) { // coins that the final fireworks earn
        FlyTo(visual.effect, from, coinsIcon->Position(), seconds, [this, pop, coins = visual.count] {
            ShowCoins(shownCoins + coins);
            coinsIcon->object->GetInChildren<Particles>()->Play();
            pop(coinsIcon.get(), 1);
        });
    } else if (visual.goal < tasksPanel->Count() && goals->IsActive()) {
        Transform* icon = tasksPanel->Slot(visual.goal).icon->transform;
        const float size = core->LevelTasksProgress.Tasks[visual.goal].Type == LevelTaskType::REMOVE_COLOR ? 1 : 0.83f;
        auto land = [pop, icon = Ref(icon), size] {
            if (icon) pop(icon.get(), size);
        };
        const Vec2 middle = (from + Match3Utils::GridToScreen(visual.to)) / 2;
        FlyTo(visual.effect, middle, icon->Position(), seconds, land, visual.delay);
    }
}
