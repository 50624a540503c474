#pragma once
#include "engine/Listeners.h"
#include "player/gamedata/DuvadeOffer.h"

// The personal offers that wait for their moment, in a file of their own. Purchases don't need their offer to stay here.
class DuvadeOfferStorage {
public:
    static constexpr int mostExpired = 10;
    explicit DuvadeOfferStorage(const std::string& dataFolder);
    void Load();                                                    // anew: another account may play now
    Listeners<const std::string&> onTestStatusChanged;              // called before the new status is stored; empty: none
    Listeners<const DuvadeOfferDto&> onOfferIgnore;                 // for an offer that is removed before anybody has seen it

    const std::vector<DuvadeOfferDto>& OfferList() const { return offers; }         // in the order in which they came
    DuvadeOfferDto* Find(const std::string& offerId);
    void AddOffer(DuvadeOfferDto offer);                            // in place of an older one of that id
    void RemoveOneShotOffer(const std::string& marker);             // an offer without an end goes when its moment comes again
    DuvadeOfferDto* TryGetOfferForShow(const std::string& marker);  // null: none, or it was shown before
    void IncreaseShowCount(DuvadeOfferDto& offer);
    void MarkBought(const std::string& offerId, const std::string& bundleId);       // nothing, if that offer has gone
    void SetTestStatus(const std::optional<std::string>& value);
    void Save();                                                    // needed after an offer was changed in place

private:
    void OnOfferRemoved(DuvadeOfferDto& offer);
    const std::string persistentFileName;
    std::vector<DuvadeOfferDto> offers;
    std::optional<std::string> testStatus;
};
