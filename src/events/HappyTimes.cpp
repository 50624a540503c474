#include "events/HappyTimes.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "events/Kinds.h"
#include "events/core/BundleEventCtl.h"
#include "foundation/EvtType.h"
#include "ui/App.h"
#include "ui/widgets/Panes.h"

std::optional<ActiveEventMeta> HappyTimesEvents::GetActiveSimple(const App& app) {
    const BundleEventMeta* meta = app.game->events.GetFirstActive(EvtType::happyTimes, app.player(), ServerTime::GetUtcNow());
    return meta ? std::optional(ActiveEventMeta{*meta, app.player().bundleEvents.Get(meta->id)}) : std::nullopt;
}
bool HappyTimesEvents::IsActiveAndHasRoom(const App& app) { return app.player().roomDecors.GetActiveRoom() && GetActiveSimple(app); }

HappyTimesPopup& HappyTimesPopup::Init(const ActiveEventMeta& active) {
    for (auto& button : {closeBtn, okBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    finishTime = active.meta.GetDisplayFinishTime(active.state);
    UpdateTimer();
    InvokeRepeating(1, 1, [this] { UpdateTimer(); });
    Initialized();
    return *this;
}
void HappyTimesPopup::UpdateTimer() { ShowTimeLeft(*timerText, finishTime); }

// The popup opens once a day for players who have a room. The event has no button, so `begin` always returns false: it is called again
// every few seconds, and notices when the popup is due.
EventKind HappyTimesKind() {
    return {.begin = [](BundleEventCtl& hub, const ActiveEventMeta& active) {
        App& app = hub.app();
        const auto isDue = [&app](const ActiveEventMeta& event) {
            return HappyTimesEvents::IsActiveAndHasRoom(app) &&
                   event.state.IsEventPopupCanBeShownDailyAndNotFinished(event.meta, ServerTime::GetUtcNow());
        };
        if (!hub.IsWinScreen() && isDue(active))
            hub.AddedEventPopupTask(active.meta, [&app, isDue](const ActiveEventMeta& now) -> UITaskRef {
                if (!isDue(now)) return {};
                app.commands->CheckAndExecute(BundleEventPopupShownCommand{now.meta.id, ServerTime::GetUtcNow()});
                return Templates::Create<HappyTimesPopup>().Init(*HappyTimesEvents::GetActiveSimple(app));
            });
        return false;
    }};
}
