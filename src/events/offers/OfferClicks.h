#pragma once
#include <functional>
#include "player/rewards/Rewards.h"
#include "player/state/SmallStates.h"

// What was pressed in which offer. The store only knows products; this knows what each purchase brings and where it belongs,
// however late it comes. The file stands beside the save and only explains it: the player's own list says what is owed.

enum class OfferKind { house, gemFever, gemRiver, personal, piggy };
ENUM_NAMES(OfferKind, house, gemFever, gemRiver, personal, piggy)

struct OfferPlace {
    OfferKind kind{};
    int eventId = 0;                                    // 0: a personal offer
    int index = 0;                                      // of the window, or the step
    std::string offerId, bundleId;                      // of a personal offer
    FIELDS(kind, eventId, index, offerId, bundleId)
    friend bool operator==(const OfferPlace&, const OfferPlace&) = default;
};

struct OfferClick {
    std::string productId;
    OfferPlace place;
    std::vector<Reward> goods;                          // as they were promised
    std::string segment;                                // of a house: the row that was shown
    std::string transaction;                            // that has paid for it; empty: none yet
};

class OfferClicks {
public:
    explicit OfferClicks(std::string dataFolder);
    void Load();                                        // anew: another account may play now

    void Note(OfferClick click);                        // before the store is asked
    void ForgetUnpaid(const std::string& productId);    // the payment was cancelled, refused or never begun
    // What a purchase brings: the newest click on its product that nothing has paid yet, else the newest of all. Null: none.
    const OfferClick* Of(const InAppDelayedDto& paid) const;
    const OfferClick* PayFor(const InAppDelayedDto& paid);          // the same click, which from now on belongs to that purchase
    void Remember(const InAppDelayedDto& paid, OfferClick found);   // for a purchase without a click, once it is known what was bought
    // Whatever has been paid for and isn't owed any more was handed over: `onDone` hears of each place, then it is forgotten.
    void Follow(const PlayerInAppProducts& purchases, const std::function<void(const OfferPlace&)>& onDone);

    // The row of windows that an offer house shows. It stays as it was at the first purchase, whatever the player has spent since.
    std::string SegmentOf(int eventId) const;           // empty: nothing was taken there
    void KeepSegment(int eventId, const std::string& segment);

private:
    void Save() const;
    const std::string path;
    std::vector<OfferClick> clicks;                     // oldest first
    std::vector<std::pair<int, std::string>> segments;
};
