#include "offers/StepChain.h"
#include "foundation/EvtType.h"
#include "offers/OfferManager.h"
#include "player/state/Player.h"
#include "shop/Products.h"
#include "ui/App.h"
#include "ui/services/Reports.h"

StepChain::StepChain(App& app, const BundleEventMeta& meta)
    : app(app),
      event(meta),
      kind(meta.tpe == EvtType::gemRiver ? OfferKind::gemRiver : OfferKind::gemFever) {
    static_cast<void>(CurrentLevel()); // throws if the player hasn't begun this event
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
    OfferManager& manager = OfferManager::Of(app);
    if (!step.inApp) {
        if (!manager.owed.TakeGift(Place(), step.All())) return false;
        ReportActivation("");
        return true;
    }
    if (!manager.IsPaying()) {
        manager.Buy(*step.inApp, {.place = Place(), .goods = step.All()}, EnumName(kind));
        ReportActivation(step.inApp->productId);
    }
    return false;
}

std::optional<OwedPurchase> StepChain::Owed() const { return OfferManager::Of(app).FindOwed(kind, event.id); }
bool StepChain::CompletePurchase(const OwedPurchase& paid) { return OfferManager::Of(app).owed.CompletePurchase(paid); }
void StepChain::ReceiveForFree() { OfferManager::Of(app).owed.TakeGift(Place(), Steps().at(static_cast<size_t>(CurrentLevel())).All()); }

void StepChain::ReportActivation(const std::string& productId) const {
    auto& stats = app.Get<StatsModule>();
    const std::string liveOpsId = fmt::format("{} {}", EnumName(kind), event.id);
    if (kind == OfferKind::gemRiver)
        stats.OnActivateGemRiverRewardEvent(app.player().CampaignProgress(), CurrentLevel(), liveOpsId, productId);
    else stats.OnActivateGemFeverRewardEvent(app.player().CampaignProgress(), CurrentLevel(), liveOpsId, productId);
}
