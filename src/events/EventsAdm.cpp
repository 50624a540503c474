#include "events/EventsAdm.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "events/WheelOfFortunePopup.h"
#include "events/WoodenLives.h"
#include "events/core/EventActivation.h"
#include "ui/App.h"

void EventsAdm::ActivateAllBundleEvents() { EventActivation::ActivateAllBundleEvents(app); }

std::vector<BundleEventMetaStatus> EventsAdm::AdmGetStatuses() {
    std::vector<BundleEventMetaStatus> statuses;
    if (app.game->events.loaded)
        for (auto& meta : *app.game->events.loaded)
            statuses.push_back({&meta, manager.packs.IsLoading(meta.assetBundleUrl), manager.packs.IsCached(meta.assetBundleUrl)});
    return statuses;
}

void EventsAdm::AdmUpdateFakeEvent(const EventMetaDto& entry) {
    if (!manager.AdmUpdateFakeEvent(entry)) return; // the event was rejected; the log says why
    std::erase_if(fakeEvents, [&](auto& one) { return one->id == entry.id; });
    fakeEvents.push_back(std::make_shared<EventMetaDto>(entry));
}
void EventsAdm::AdmRemoveFakeEvent(int eventId) {
    std::erase_if(fakeEvents, [=](auto& one) { return one->id == eventId; });
    if (app.player().bundleEvents.Contains(eventId))
        app.commands->ExecuteOrFail(AdmEventStateCommand{eventId, [](Player&, EventState& state) { state.finished = true; }});
    if (app.game->events.loaded) std::erase_if(*app.game->events.loaded, [=](auto& meta) { return meta.id == eventId; });
}

AdmSection EventsAdm::CreateWoodenLives(App& app) {
    return [&app] { static_cast<WoodenLives&>(app.Get<WoodenLivesModule>()).GuiAdm(); };
}
UITaskRef EventsAdm::CreateWheelOfFortune(App& app, const std::string& videoPlacement, const std::vector<OneWeightedReward>& wheel,
                                          const UnresolvedRewardList& box) {
    std::shared_ptr<WheelOfFortuneSpinStrategy> strategy;
    if (videoPlacement.empty()) strategy = std::make_shared<WithoutVideoSpinStrategy>(app);
    else strategy = std::make_shared<UsingVideoSpinStrategy>(app);
    return Templates::Create<WheelOfFortunePopup>().Init(app, strategy, wheel, box);
}
