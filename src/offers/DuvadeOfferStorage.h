#pragma once
#include "engine/Listeners.h"
#include "player/gamedata/DuvadeOffer.h"

// Stores the personal offers in a file of their own. Each has a marker, such as "endGame": the moment in the game at which it is
// shown. Removing an offer doesn't affect its purchases, because OfferClicks remembers the goods that the player has paid for.
class DuvadeOfferStorage {
public:
    static constexpr int mostExpired = 10;
    explicit DuvadeOfferStorage(const std::string& dataFolder);
    void Load(); // reads the file again: the account may have changed
    // Called with the new test status before it is stored. The text is empty if the status is removed.
    Listeners<const std::string&> onTestStatusChanged;
    // Called once for an offer that expires or is replaced before the player has seen it.
    Listeners<const DuvadeOfferDto&> onOfferIgnore;

    const std::vector<DuvadeOfferDto>& OfferList() const { return offers; } // offers in the order in which they arrived
    DuvadeOfferDto* Find(const std::string& offerId);
    void AddOffer(DuvadeOfferDto offer); // replaces an older one with the same id
    // Call when the moment `marker` is reached again. Removes the offer for this moment if it has no expiry date.
    void RemoveOneShotOffer(const std::string& marker);
    DuvadeOfferDto* TryGetOfferForShow(const std::string& marker); // null: there is none, or it was shown before
    void IncreaseShowCount(DuvadeOfferDto& offer);
    void MarkBought(const std::string& offerId, const std::string& bundleId); // does nothing if the offer is gone
    void SetTestStatus(const std::optional<std::string>& value);
    void Save(); // also stores offers that were changed in place, as in the developer console

private:
    void OnOfferRemoved(DuvadeOfferDto& offer);
    const std::string persistentFileName;
    std::vector<DuvadeOfferDto> offers;
    std::optional<std::string> testStatus;
};
