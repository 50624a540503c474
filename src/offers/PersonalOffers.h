#pragma once
#include "offers/OfferManager.h"
#include "ui/services/Offers.h"

class DuvadeEventBtn;
class DuvadeOfferPopup;

// Offers that an external service makes for this player. The service is notified of four moments in the game and may reply with an offer
// for one of them. The offer is shown once at that moment; then a button in town opens it until it expires.
class PersonalOffers : public DuvadeModule, public Referable {
public:
    explicit PersonalOffers(App& app);
    void TrackGameplayMarker(const std::string& marker) override;
    Pending<> TrackGameplayMarkerAsync(std::string marker) override;
    CommonPopup* CreateOfferPopup(const std::string& marker) override;
    void SendIgnoreResponseIfWasOffer(const std::string& marker) override;
    void InitTownMain(EventButtonsPane& right, UITaskManager& tasks) override;
    void AddOffer(const DuvadeOfferDto& offer) override;
    void SetTestStatus(const std::optional<std::string>& status) override { Storage().SetTestStatus(status); }
    const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct& paid, int purchaseId, const InAppProduct& product) override;
    void OnPayFailure(const std::string& productId, const std::string& reason) override;

    DuvadeOfferPopup& CreateOfferPopup(DuvadeOfferDto& offer);

private:
    struct Found {
        DuvadeOfferDto* offer = nullptr;
        bool isOwed = false;
    };
    DuvadeOfferStorage& Storage() const { return OfferManager::Of(app).personal; }
    Found FindOfferToOpen() const;
    void UpdateBtnVisibility(UITaskManager& tasks);
    void Respond(const DuvadeOfferDto* offer, const std::string& offerId, const std::string& response,
                 const std::optional<std::string>& bundleId);

    App& app;
    Ref<EventButtonsPane> eventButtonsPane;
    Ref<DuvadeEventBtn> eventBtn;
    DuvadeBundleIapDto paidBundle; // the last bundle that was paid for; used in the purchase's reports
};
