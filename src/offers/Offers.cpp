#include "events/core/BundleEventCtl.h"
#include "foundation/EvtType.h"
#include "offers/DuvadeOfferPopup.h"
#include "offers/OfferKinds.h"
#include "offers/PersonalOffers.h"
#include "offers/Piggy.h"
#include "offers/SegmentOfferPopup.h"
#include "offers/StepPopups.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Shop.h"

Samples OfferSamples();
AdmSection CreateDuvadeAdm(App& app, HideAdm hideAdm, UITaskManager& taskManager);

// `manager` is null if this feature isn't registered; then nothing may call OfferManager::Of.
struct OffersSlot {
    std::unique_ptr<OfferManager> manager;
};
OfferManager& OfferManager::Of(const App& app) { return *app.Get<OffersSlot>().manager; }

struct PaidOffersService : PaidOffers {
    UITaskRef MaybeDeliverOwed(App& app) override { return OfferManager::Of(app).MaybeDeliverOwed(); }
    int PiggyCoinsAtClick(const App& app, const SimpleProduct& paid) override { return OfferManager::Of(app).PiggyCoinsAtClick(paid); }
};
struct OffersAdmService : AdmOffers {
    bool IsAvailable() const override { return true; }
    AdmSection CreateDuvade(App& app, HideAdm hideAdm, UITaskManager& taskManager) override {
        return CreateDuvadeAdm(app, std::move(hideAdm), taskManager);
    }
};

EventKind PaidEventKind(std::function<void(BundleEventCtl&, const BundleEventMeta&)> begin, bool onWinScreen) {
    auto beginWithStore = [begin = std::move(begin)](BundleEventCtl& hub, const ActiveEventMeta& active) {
        // The previous event of this type may still have its button, which disappears within a second.
        const bool isLastOneThere = hub.HasButton(active.meta.tpe);
        if (isLastOneThere || !hub.app().Get<Shop>().HasBank()) return false;
        begin(hub, active.meta);
        return true;
    };
    return {.begin = std::move(beginWithStore),
            .refusal = [](const App& app) { return app.Get<Shop>().HasBank() ? "" : "there is no store"; },
            .onWinScreen = onWinScreen,
            .pictures = "offers"};
}

Feature OffersFeature() {
    return {.addComponents = ComponentTypes::Add<PiggyBankLook, PiggyEventBtn, PiggyPopup, PiggyTutorial, OfferIcon, StepTab, GemFeverPopup,
                                                 GemRiverPopup, StepOfferBtn, SegmentOfferHouseWindow, SegmentOfferPopup,
                                                 SegmentOfferEventBtn, DuvadeOfferPopupTile, DuvadeOfferPopup, DuvadeEventBtn>,
            .samples = OfferSamples(),
            .registerServices = [](App& app) {
                SetEventKind(EvtType::piggy, PiggyKind());
                SetEventKind(EvtType::gemFever, GemFeverKind());
                SetEventKind(EvtType::gemRiver, GemRiverKind());
                SetEventKind(EvtType::segmentOffer, SegmentOfferKind());
                auto slot = std::make_shared<OffersSlot>();
                slot->manager = std::make_unique<OfferManager>(app);
                app.Register(std::move(slot));
                app.Register<DuvadeModule>(std::make_shared<PersonalOffers>(app));
                app.Register<PaidOffers>(std::make_shared<PaidOffersService>());
                app.Register<AdmOffers>(std::make_shared<OffersAdmService>());
            }};
}
