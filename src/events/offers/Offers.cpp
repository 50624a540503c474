#include "events/BundleEventCtl.h"
#include "events/offers/DuvadeOfferPopup.h"
#include "events/offers/OfferKinds.h"
#include "events/offers/PersonalOffers.h"
#include "events/offers/Piggy.h"
#include "events/offers/SegmentOfferPopup.h"
#include "events/offers/StepPopups.h"
#include "foundation/EvtType.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Shop.h"

Samples OfferSamples();
AdmSection CreateDuvadeAdm(App& app, HideAdm hideAdm, UITaskManager& taskManager);

// `desk` is null if this feature isn't plugged in; then nothing may call OffersDesk::Of.
struct OffersSlot {
    std::unique_ptr<OffersDesk> desk;
};
OffersDesk& OffersDesk::Of(const App& app) { return *app.Get<OffersSlot>().desk; }

struct PaidOffersService : PaidOffers {
    UITaskRef OwedInTown(App& app) override { return OffersDesk::Of(app).OwedInTown(); }
    int PiggyCoinsAtClick(const App& app, const SimpleProduct& paid) override { return OffersDesk::Of(app).PiggyCoinsAtClick(paid); }
};
struct OffersAdmService : AdmOffers {
    bool IsThere() const override { return true; }
    AdmSection CreateDuvade(App& app, HideAdm hideAdm, UITaskManager& taskManager) override {
        return CreateDuvadeAdm(app, std::move(hideAdm), taskManager);
    }
};

EventKind SoldEvent(std::function<void(BundleEventCtl&, const BundleEventMeta&)> begin, bool onWinScreen) {
    auto beginWithStore = [begin = std::move(begin)](BundleEventCtl& hub, const ActiveEventMeta& active) {
        const bool isLastOneThere = hub.HasButton(active.meta.tpe);     // the previous event's, which disappears within a second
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
            .plugIn = [](App& app) {
                SetEventKind(EvtType::piggy, PiggyKind());
                SetEventKind(EvtType::gemFever, GemFeverKind());
                SetEventKind(EvtType::gemRiver, GemRiverKind());
                SetEventKind(EvtType::segmentOffer, SegmentOfferKind());
                auto slot = std::make_shared<OffersSlot>();
                slot->desk = std::make_unique<OffersDesk>(app);
                app.Plug(std::move(slot));
                app.Plug<DuvadeModule>(std::make_shared<PersonalOffers>(app));
                app.Plug<PaidOffers>(std::make_shared<PaidOffersService>());
                app.Plug<AdmOffers>(std::make_shared<OffersAdmService>());
            }};
}
