#include "ui/widgets/TownBtn.h"
#include "commands/core/CommandContext.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Layout.h"
#include "foundation/EvtType.h"
#include "foundation/Platform.h"
#include "foundation/time/ServerTime.h"
#include "foundation/time/TimeFormat.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/nls/NLS.h"
#include "ui/services/LiveEventsInfo.h"

void TownBtn::BaseInit(App& newApp) {
    app = &newApp;
    rootClickable->onClick.Add(this, [this] {
        constexpr float longEnoughToRead = 0.6f; // seconds; a longer press only shows the name
        if (heldFor < longEnoughToRead) onClick();
    });
}
void TownBtn::SetTextFont() {
    if (text) ResourcesHelper::SetDefaultRichFont(*text);
}
// Shows the name tag, but not for a pointer that only passes by.
void TownBtn::OnUpdate() {
    if (!nameTag || !title) return;
    const auto state = rootClickable->CurrentState();
    heldFor = state == Selectable::State::pressed ? heldFor + Clock::FrameTime() : 0;
    const bool isPointedAt = state == Selectable::State::highlighted || state == Selectable::State::pressed;
    pointedAtFor = isPointedAt ? pointedAtFor + Clock::FrameTime() : 0;
    nameTag->SetActive(pointedAtFor > 0.25f && !title->Text().empty());
}
void TownBtn::StartTimer(float everySeconds) {
    const Pending<> ticks = InvokeRepeating(0, everySeconds, [this] { UpdateTimer(); });
    NLS::onLocaleChanged.Remove(languageTick);
    languageTick = NLS::onLocaleChanged.Add(this, [this, ticks] { // a text such as "2d 5h" depends on the language
        if (!ticks.IsDone()) UpdateTimer();
    });
}
std::string TownBtn::GetTimerText(DateTime now) const {
    return TimeFormatUtils::GetTimerTextShort(now, GetFinishTime(), [this] { return GetTextDataForPastTime(); });
}
void TownBtn::UpdateTimer() {
    if (IsCanDestroy()) return DestroySelf();
    const DateTime now = ServerTime::GetUtcNow();
    if (GetFinishTime() <= now) return OnZeroTimer();
    if (text) text->SetText(GetTimerText(now));
}
void TownBtn::DestroySelf() {
    StopAll();
    onDestroy.InvokeAll(Describe());
    object->Destroy();
}

// ---- live events

std::string EventBtn::TokenOf(const BundleEventMeta& meta) {
    static constexpr const char* things[] = {"strawberry", "bomb", "rocket", "line", "any-bonus", "rainbow", "gem"};
    if (meta.tournament) return std::string("token-tournament-") + things[static_cast<size_t>(meta.tournament->target)];
    if (!meta.hourCompetition) return "token-bracelet";
    return meta.hourCompetition->type == HourCompetitionType::rainbowRush ? "token-rainbow-rush" : "token-raining-hearts";
}
void EventBtn::BaseInit(App& newApp, const BundleEventMeta& meta) {
    TownBtn::BaseInit(newApp);
    eventMeta = meta;
    static_cast<void>(State()); // throws here if the player hasn't begun the event
}
void EventBtn::UpdateEventMeta() {
    if (const BundleEventMeta* now = app->game->events.GetBundleEventMeta(eventMeta.id)) eventMeta = *now;
}
bool EventBtn::IsNew() const {
    const EventState* state = app->player().bundleEvents.GetOrNull(eventMeta.id);
    return showsNews && object->IsActive() && state && !state->GetLastPopupShownDate();
}
void EventBtn::ShowMark(bool somethingWaits, bool remindsEachDay) {
    showsNews = true;
    const Transform* pane = transform->Parent();
    const auto column = (pane ? pane : transform)->object->GetAllInChildren<EventBtn>();
    const EventBtn* newest = nullptr;
    for (const EventBtn* button : column)
        if (button->IsNew() && (!newest || button->eventMeta.start > newest->eventMeta.start)) newest = button;
    const bool isMarked = somethingWaits || newest == this;
    if (exclamationMark) exclamationMark->SetActive(isMarked);
    const bool remindsToday = remindsEachDay && State().IsEventPopupCanBeShownDaily(ServerTime::GetUtcNow());
    if (reminder) reminder->SetActive(!isMarked && (IsNew() || remindsToday));
}
void EventBtn::HideMark() {
    showsNews = false;
    for (auto& mark : {exclamationMark, reminder})
        if (mark) mark->SetActive(false);
}
bool EventBtn::IsCanDestroy() const {
    const EventState* state = app->player().bundleEvents.GetOrNull(eventMeta.id);
    // The newest events file may no longer contain the event, and old events are removed from the player's state.
    const bool isCalledOff = !app->game->events.GetBundleEventMeta(eventMeta.id);
    if (!state || state->finished || isCalledOff) return true;
    // True if the event was activated while the device's date was wrong, and hasn't really begun yet.
    return !eventMeta.HasBegun(*state, ServerTime::GetUtcNow());
}
void EventBtn::OnZeroTimer() {
    if (!HasPrize()) return DestroySelf();
    if (text) text->SetText("");
}
std::string EventBtn::GetTimerText(DateTime now) const {
    return TimeFormatUtils::GetTimerTextShort(now, eventMeta.GetDisplayFinishTime(State()), [this] { return GetTextDataForPastTime(); });
}

// ---- the pane

void EventButtonsPane::Init() {
    InvokeRepeating(0, 0.1f, [this] { UpdateScales(); });
}
void EventButtonsPane::OnAddButton(TownBtn& button) {
    buttons.push_back(button);
    button.onDestroy.Add(this, [this, &button] { RemoveButton(button); });
    for (auto& one : buttons)
        if (one && one->StandsOnTop()) one->transform->SetAsFirstSibling();
    UpdateScales();
}
void EventButtonsPane::RemoveButton(TownBtn& button) {
    std::erase_if(buttons, [&](auto& one) { return !one || one.get() == &button; });
    UpdateScales();
}
void EventButtonsPane::UpdateButtonStates() {
    for (auto& button : std::vector(buttons))
        if (button) button->UpdateState();
}
std::vector<TownBtn*> EventButtonsPane::Buttons() const {
    std::vector<TownBtn*> there;
    for (auto& button : buttons)
        if (button) there.push_back(button.get());
    return there;
}
std::vector<TownBtn*> EventButtonsPane::ActiveButtons() const {
    std::vector<TownBtn*> active = Buttons();
    std::erase_if(active, [](TownBtn* button) { return !button->object->IsActiveInTree(); });
    return active;
}
void EventButtonsPane::RunOnActiveButtons(const std::function<void(TownBtn&)>& action) {
    for (TownBtn* button : ActiveButtons()) action(*button);
}
// Returns true if the buttons of a column at the edge of the town would be too small to read the time left on them. This happens
// on phones. Such a column is split into two.
static bool IsIllegible(const RectTransform& pane, float height) {
    constexpr float legible = 12; // millimetres
    const bool standsAtEdge = pane.AnchorMin().y != pane.AnchorMax().y;
    return standsAtEdge && height * pane.ToWorld().a < legible * Screen::Millimetre();
}
// The layout arranges the first column. This function places a button beside that column, towards the middle of the screen.
static void StandInSecondColumn(TownBtn& button, const RectTransform& pane, float top, float scale) {
    auto& place = button.GetRectTransform();
    const float inwards = pane.AnchorMin().x < 0.5f ? 1.0f : -1.0f;
    place.SetInset(0, (pane.Size().x - place.Size().x) / 2 + inwards * pane.Size().x * scale, place.Size().x);
    place.SetInset(1, top, place.Size().y);
}

// The layout ignores scales, so the spacing is reduced by the height that shrunken buttons lose.
void EventButtonsPane::UpdateScales() {
    if (!spacing) spacing = verticalLayout->spacing;
    auto active = ActiveButtons();
    std::ranges::sort(active, {}, [](TownBtn* button) { return button->transform->SiblingIndex(); });
    const auto height = static_cast<float>(defaultHeight);
    // If the buttons were larger, the ends of their ribbons would be off the screen.
    const float largest = std::clamp(Screen::Size().y / 1080, 1.0f, 1.17f);
    size_t rows = active.size();
    auto scaleIn = [&](float room) {
        const auto count = static_cast<float>(rows);
        return std::clamp((room - *spacing * (count - 1)) / count / height, 0.0f, largest);
    };
    if (const float single = scaleIn(container->Size().y); single < 1 && IsIllegible(*container, height * single)) rows = (rows + 1) / 2;
    float scale = scaleIn(container->Size().y);
    if (neighbour) {
        const float above = scaleIn(container->Size().y - neighbour->Size().y);
        const bool isCrowded = above < 0.9f;
        if (!isCrowded) scale = above;
        MoveNeighbour(!isCrowded ? 0 : container->Size().x * (rows < active.size() ? 1 + scale : 1));
    }
    const float lost = height * (1 - scale);
    for (size_t i = 0; i < active.size(); ++i) {
        active[i]->transform->SetLocalScale({scale, scale, 1});
        const bool isSecond = i >= rows;
        if (auto& element = active[i]->object->GetOrAdd<LayoutElement>(); element.ignoreLayout != isSecond) {
            element.ignoreLayout = isSecond;
            verticalLayout->MarkForRebuild();
        }
        if (isSecond)
            StandInSecondColumn(*active[i], *container, static_cast<float>(i - rows) * (height + *spacing - lost) - lost / 2, scale);
    }
    if (active.empty() || verticalLayout->spacing == *spacing - lost) return;
    verticalLayout->spacing = *spacing - lost;
    // The first button shrinks towards its middle, which leaves a gap above it. The negative padding removes this gap.
    verticalLayout->padding[2] = -lost / 2;
    verticalLayout->MarkForRebuild();
}

void EventButtonsPane::MoveNeighbour(float x) {
    const auto before = std::exchange(neighbourAt, x);
    if (before == x) return;
    auto move = [this](float at) { neighbour->SetAnchoredPosition({at, neighbour->AnchoredPosition().y}); };
    if (before) Tweens::Between(this, *before, x, 0.3f, move);
    else move(x);
}

// ---- full screen

void FullScreenBtn::Init(const App& app) {
    // Some web pages forbid full screen. isAndroid isn't checked, because it is also true on the desktop.
    const Platform& platform = app.platform;
    if (platform.isIos || (platform.isWebgl && !platform.isFullscreenSupported) || !Screen::HasFullScreen()) object->SetActive(false);
}
void FullScreenBtn::OnCreated() {
    // A browser allows full screen only while it handles a pointer going down.
    btn->onPointerDown.Add(this, [] {
        Screen::SetFullScreen(!Screen::IsFullScreen());
        Pointer::Select(nullptr);
    });
}
void FullScreenBtn::OnUpdate() {
    if (prevState != Screen::IsFullScreen()) ShowIcon();
}
void FullScreenBtn::ShowIcon() {
    prevState = Screen::IsFullScreen();
    iconIn->object->SetActive(!prevState);
    iconOut->object->SetActive(prevState);
}
