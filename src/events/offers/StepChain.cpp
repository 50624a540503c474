#include "events/offers/StepChain.h"
#include "events/offers/OffersDesk.h"
#include "foundation/EvtType.h"
#include "player/state/Player.h"
#include "shop/Products.h"
#include "ui/App.h"
#include "ui/services/Reports.h"

StepChain::StepChain(App& app, const BundleEventMeta& meta)
    : app(app),
      event(meta),
      kind(meta.tpe == EvtType::gemRiver ? OfferKind::gemRiver : OfferKind::gemFever) {
    static_cast<void>(CurrentLevel());                  // throws if the player hasn't begun this event
}
int StepChain::CurrentLevel() const {
    const EventState& state = app.player().bundleEvents.Get(event.id);
    return (kind == OfferKind::gemRiver ? state.gemRiver : state.gemFever).currentLevel;
}
bool StepChain::IsOver() const {
    const EventState* state = app.player().bundleEvents.GetOrNull(event.id);
    return !state || event.IsFinished(*state, ServerTime::GetUtcNow());
}
OfferPlace StepChain::Place() const { return {.kind = kind, .eventId = event.id, .index = CurrentLevel()}; }

bool StepChain::Press() {
    if (IsComplete()) return false;
    const OfferStepReward& step = Steps()[static_cast<size_t>(CurrentLevel())];
    OffersDesk& desk = OffersDesk::Of(app);
    if (!step.inApp) {
        if (!desk.owed.TakeGift(Place(), step.All())) return false;
        ReportActivation("");
        return true;
    }
    if (!desk.IsPaying()) {
        desk.Buy(*step.inApp, {.place = Place(), .goods = step.All()}, EnumName(kind));
        ReportActivation(step.inApp->productId);
    }
    return false;
}

std::optional<OwedPurchase> StepChain::Owed() const { return OffersDesk::Of(app).OwedAt(kind, event.id); }
bool StepChain::HandOver(const OwedPurchase& paid) { return OffersDesk::Of(app).owed.HandOver(paid); }
void StepChain::ReceiveForFree() { OffersDesk::Of(app).owed.TakeGift(Place(), Steps().at(static_cast<size_t>(CurrentLevel())).All()); }

void StepChain::ReportActivation(const std::string& productId) const {
    auto& stats = app.Get<StatsModule>();
    const std::string liveOpsId = fmt::format("{} {}", EnumName(kind), event.id);
    if (kind == OfferKind::gemRiver)
        stats.OnActivateGemRiverRewardEvent(app.player().CampaignProgress(), CurrentLevel(), liveOpsId, productId);
    else stats.OnActivateGemFeverRewardEvent(app.player().CampaignProgress(), CurrentLevel(), liveOpsId, productId);
}
