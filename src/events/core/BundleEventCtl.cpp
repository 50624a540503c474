#include "events/core/BundleEventCtl.h"
#include "commands/core/CommandContext.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"
#include "events/core/EventKind.h"
#include "foundation/Log.h"
#include "ui/events/UIEvents.h"

static const Log logger = Log::create<BundleEventCtl>();

void BundleEventCtl::Init(App& newApp, UITaskManager& newTaskManager, EventButtonsPane& leftPane, EventButtonsPane& rightPane,
                          bool onWinScreen) {
    appOrNull = &newApp;
    tasks = &newTaskManager;
    leftButtons = leftPane;
    rightButtons = rightPane;
    isWinScreen = onWinScreen;
    leftPane.Init();
    rightPane.Init();
    InitButtons();
}
void BundleEventCtl::InitButtons() {
    if (!app().game->events.loaded) return;
    for (const BundleEventMeta& meta : *app().game->events.loaded)
        if (const EventState* state = app().player().bundleEvents.GetOrNull(meta.id); state && IsEventOnShow({meta, *state}))
            OnBundleActiveEvent({meta, *state});
}
void BundleEventCtl::OnUiEvent(const UIEvent& event) {
    if (!appOrNull) return;
    if (auto* active = event.As<BundleActiveEvent>()) OnBundleActiveEvent(active->activeEvent);
    if (!event.Is<BundleEventsReadEvent>() || isWinScreen) return;
    for (auto& pane : {leftButtons, rightButtons}) pane->UpdateButtonStates();
    UpdateFromAdm();
}

// The win screen only shows started events in which a won level counts. Prizes of ended events wait in the town.
static bool IsForWinScreen(const EventKind& kind, const ActiveEventMeta& active) {
    return kind.onWinScreen && active.state.GetStarted(active.meta) && !HasEventEnded(active) &&
           !active.meta.IsCollectRewardState(active.state, ServerTime::GetUtcNow());
}

// Running events are announced every few seconds, so most calls have nothing to do.
void BundleEventCtl::OnBundleActiveEvent(const ActiveEventMeta& active) {
    const EventKind* kind = FindEventKind(active.meta.tpe);
    if (!kind || !kind->begin || !active.meta.IsPackThere() || activeEventIds.contains(active.meta.id) ||
        (isWinScreen && !IsForWinScreen(*kind, active)))
        return;
    try {
        if (!kind->begin(*this, active)) return;
        activeEventIds.insert(active.meta.id);
        ForgetWithButton(active.meta.id);
        const bool isReading = !picturesToRead.empty();
        if (!kind->pictures.empty()) picturesToRead.insert(kind->pictures);
        if (!isReading) ReadPictures();
    } catch (...) { // one broken event mustn't stop the screen or the other events
        activeEventIds.insert(active.meta.id);
        logger.error("Event " + active.meta.ToString() + " can't be shown:", std::current_exception());
    }
}

// Forgets the event when its button is removed, so that the event can get a new button: perhaps it only seemed to have ended, because of
// a wrong date or a change in the developer console.
void BundleEventCtl::ForgetWithButton(int eventId) {
    for (EventBtn* button : Buttons())
        if (button->Meta().id == eventId) button->onDestroy.Add(this, [this, eventId] { activeEventIds.erase(eventId); });
}

// Loads the atlas pages that running events name in EventKind::pictures, one after the other, so that their popups open smoothly.
void BundleEventCtl::ReadPictures() {
    while (!picturesToRead.empty()) {
        if (Atlas::LoadNextPage(*picturesToRead.begin(), Screen::IsDense())) return void(Invoke(0.1f, [this] { ReadPictures(); }));
        picturesToRead.erase(picturesToRead.begin());
    }
}

// ---- popups that open by themselves

void BundleEventCtl::AddedEventPopupTask(const BundleEventMeta& meta, MakeTask makeTask) {
    EventPopup popup{meta.id, std::move(makeTask)};
    if (eventPopupsQueueFinished) tasks->EnqueueNullable(MaybeMakeEventPopupTask(popup));
    else eventPopupsToShow.push_back(std::move(popup));
}
const BundleEventMeta* BundleEventCtl::Newest(int eventId) const { return app().game->events.GetBundleEventMeta(eventId); }
UITaskRef BundleEventCtl::MaybeMakeEventPopupTask(const EventPopup& popup) const {
    const BundleEventMeta* meta = Newest(popup.eventId);
    const EventState* state = app().player().bundleEvents.GetOrNull(popup.eventId);
    return meta && state && IsEventOnShow({*meta, *state}) ? popup.makeTask({*meta, *state}) : UITaskRef();
}
UITaskRef BundleEventCtl::MaybeShowNextPopupTask() {
    while (!eventPopupsToShow.empty()) {
        const EventPopup next = std::move(eventPopupsToShow.front());
        eventPopupsToShow.pop_front();
        try {
            if (UITaskRef task = MaybeMakeEventPopupTask(next)) return task;
        } catch (...) {
            logger.error(fmt::format("The popup of event {} can't be shown:", next.eventId), std::current_exception());
        }
    }
    eventPopupsQueueFinished = true;
    return {};
}

// ---- buttons

std::vector<EventBtn*> BundleEventCtl::Buttons() const {
    std::vector<EventBtn*> buttons;
    for (EvtType type : EventKinds())
        for (auto& pane : {leftButtons, rightButtons})
            for (TownBtn* button : pane ? pane->Buttons() : std::vector<TownBtn*>())
                if (auto* ofEvent = dynamic_cast<EventBtn*>(button); ofEvent && ofEvent->Meta().tpe == type) buttons.push_back(ofEvent);
    return buttons;
}
bool BundleEventCtl::HasButton(EvtType type) const {
    return std::ranges::any_of(Buttons(), [=](EventBtn* button) { return button->Meta().tpe == type; });
}
std::vector<ExtraPanelProvider*> BundleEventCtl::GetExtraLeftPanelCandidates() {
    std::vector<ExtraPanelProvider*> panels;
    for (EventBtn* button : Buttons())
        if (ExtraPanelProvider* panel = button->SidePanel()) panels.push_back(panel);
    return panels;
}
void BundleEventCtl::UpdateFromAdm() {
    for (EventBtn* button : Buttons()) button->UpdateFromAdm();
}
void BundleEventCtl::Disable() {
    for (EventBtn* button : Buttons()) button->Disable();
}
