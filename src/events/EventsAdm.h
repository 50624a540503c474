#pragma once
#include "events/core/BundleEventManager.h"
#include "ui/adm/AdmServices.h"

// Access to the live events for the developer console.
class EventsAdm : public AdmLiveEvents {
public:
    EventsAdm(App& app, BundleEventManager& manager) : app(app), manager(manager) {}
    bool IsAvailable() const override { return true; }
    void ActivateAllBundleEvents() override;
    std::vector<BundleEventMetaStatus> AdmGetStatuses() override;
    void AdmSetBundleEventMetaMode(BundleEventMetaMode mode) override { BundleEventManager::AdmSetBundleEventMetaMode(mode); }

    std::vector<std::shared_ptr<const EventMetaDto>> AdmLoadFakeEvents() override { return fakeEvents; }
    void AdmUpdateFakeEvent(const EventMetaDto& entry) override;
    void AdmRemoveFakeEvent(int eventId) override;

    AdmSection CreateWoodenLives(App& app) override;
    UITaskRef CreateWheelOfFortune(App& app, const std::string& videoPlacement, const std::vector<OneWeightedReward>& wheel,
                                   const UnresolvedRewardList& box) override;

private:
    App& app;
    BundleEventManager& manager;
    std::vector<std::shared_ptr<const EventMetaDto>> fakeEvents;
};
