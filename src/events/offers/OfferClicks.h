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

    void Note(OfferClick click);                        // before the store is asked
    void ForgetUnpaid(const std::string& productId);    // it surely comes to nothing: cancelled, refused, never begun
    // What a purchase brings: the newest click on its product that nothing has paid yet, else the newest of all. Null: none.
    const OfferClick* Of(const InAppDelayedDto& paid) const;
    const OfferClick* PayFor(const InAppDelayedDto& paid);          // the same, and it stays with that purchase
    void Remember(const InAppDelayedDto& paid, OfferClick found);   // nobody has seen the click: it was found out what was bought
    // Whatever has been paid for and isn't owed any more was handed over: `onDone` hears of each place, then it is forgotten.
    void Follow(const PlayerInAppProducts& purchases, const std::function<void(const OfferPlace&)>& onDone);

    // A house keeps the row of its first window, whatever its buyer is worth by then.
    std::string SegmentOf(int eventId) const;           // empty: nothing was taken there
    void KeepSegment(int eventId, const std::string& segment);

private:
    void Load();
    void Save() const;
    const std::string path;
    std::vector<OfferClick> clicks;                     // oldest first
    std::vector<std::pair<int, std::string>> segments;
};
