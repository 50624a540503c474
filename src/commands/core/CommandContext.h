#pragma once
#include "engine/Device.h"
#include "foundation/Platform.h"
#include "foundation/time/ServerTime.h"
#include "player/PlayerProxy.h"
#include "player/gamedata/GameData.h"
#include "player/gamedata/LiveEvents.h"
#include "player/gamedata/Records.h"

// The parts of the game that a command can use, apart from the player. The app provides the real objects. A test provides its own
// objects for what it checks, and uses the defaults, which do nothing, for the rest.

struct SimpleProduct;
struct DuvadeBundleIapDto;

// Commands read the time only from here. Tests set the clocks behind these functions.
struct CommandClock {
    DateTime UtcNow() const { return ServerTime::GetUtcNow(); }           // corrected by the game server
    DateTime DeviceNow() const { return DateTime(Device::LocalTicks()); } // the date and time that the player's device shows
};

// The products that the store sells.
class Catalogue {
public:
    virtual ~Catalogue() = default;
    virtual const InAppProduct* GetProduct(const std::string& /*productId*/) const { return nullptr; }
    virtual const std::vector<Reward>* GetBankPack(const std::string& /*productId*/) const { return nullptr; }
    virtual bool IsPiggyBank(const std::string& /*productId*/) const { return false; }
    virtual int PiggyCoinsAtClick(const SimpleProduct&) { return 0; } // the coins that the piggy bank's popup promised
    // Whether a personal offer sells the product. OnPaySuccess notifies that offer of a purchase and returns what was bought,
    // or null if the offer is no longer known.
    virtual bool IsPersonalOffer(const std::string& /*productId*/) const { return false; }
    virtual const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct&, int /*purchaseId*/, const InAppProduct&) { return nullptr; }
};

class Language {
public:
    virtual ~Language() = default;
    virtual void SetLang(Lang) {} // the texts on screen change immediately
};

// The report of one purchase with real money.
struct InAppPurchaseReport {
    const SimpleProduct& product;
    int levelNum = 0;                           // how many levels the player has completed
    const std::vector<Reward>* items = nullptr; // null: an offer credits the items later
    const DuvadeBundleIapDto* offer = nullptr;  // the personal offer that sold the product
    bool isOffer = false;                       // whether another kind of offer sold the product
    std::string offerSegment{};                 // the group of players that gets this offer; empty: all players
};

// Reports to analytics and advertising services. docs/reports.md explains how to add one.
class Reports : public RewardReports {
public:
    using Items = OrderedMap<std::string, int>; // item id → count

    void OnCoinsEarned(int) override {}
    void OnCoinsSpent(int) override {}
    void OnReward(const Items&, StatRewardType, std::optional<int> /*tier*/) override {}

    virtual void OnInAppPurchase(const InAppPurchaseReport&) {}
    virtual void OnInAppPurchasePayment(const InAppPurchaseReport&) {}
    virtual void OnInAppPurchaseItems(const InAppPurchaseReport&) {}
    virtual void OnInAppPurchaseConfirmed(const SimpleProduct&) {}
    virtual void OnVirtualCurrencyPurchase(const std::string& /*productId*/, const Items& /*bought*/, const Items& /*paid*/,
                                           const std::string& /*cause*/) {}
    virtual void OnWoodenLivesStatus(int /*lives*/, std::optional<int64_t> /*unlimitedEnd, Unix seconds*/) {}
    virtual void OnChangeActiveTown(int /*townId*/) {}
    virtual void OnRestoreBuilding(const PlayerBuilding&) {}
    virtual void OnDecorRoomActivation(int /*roomId*/) {}
    virtual void OnDecorRoomDeactivation(int /*roomId*/, RoomDecorState) {}
    virtual void OnSpecialEvent(const std::string& /*action*/, int /*eventId*/, const std::string& /*eventName*/) {}
    virtual void OnLevelOfTheDayAttempt(bool /*success*/, int /*attemptNum*/, int /*tier*/) {}
    virtual void OnHourCompetitionReady(int /*eventId*/, HourCompetitionType) {}
    virtual void OnHourCompetitionComplete(bool /*win*/, int /*score*/, int /*eventId*/, HourCompetitionType) {}
    virtual void OnBoatRaceReady(int /*eventId*/) {}
    virtual void OnBoatRaceActive(int /*eventId*/, const std::string& /*startContext*/, int /*sessionsCount*/) {}
    virtual void OnBoatRaceComplete(int /*eventId*/, bool /*win*/, std::optional<int> /*winPlace*/, int /*sessionsCount*/) {}

    virtual void SendAttributionEvent(const std::string& /*name*/, const std::map<std::string, std::string>& /*values*/ = {}) {}
    // Logs an event whose name the analytics SDK defines, such as "level_up".
    virtual void LogStandardEvent(const std::string& /*name*/) {}
    virtual void UpdateAdvertisingParams() {}
    virtual void UpdateFacebookParams() {}

    // The platform's own identifiers. `onAnswer` receives the advertising id later; the result is false if this platform has none or
    // the player hasn't given consent.
    using AdvertisingAnswer = std::function<void(const std::string& id, bool trackingEnabled, const std::string& error)>;
    virtual bool RequestAdvertisingId(AdvertisingAnswer /*onAnswer*/) { return false; }
    virtual std::string PlayGamesUserId() const { return ""; } // empty: no user is signed in
};

struct CommandContext {
    PlayerProxy& playerProxy;
    const GameDataModel& tables;
    LiveEvents& events;
    Catalogue& catalogue;
    Language& language;
    Reports& reports;
    PlayerListener& playerListener;
    const Platform& platform;
    CommandClock clock{};

    const Player& player() const { return playerProxy.Get(); }
    PlayerLives::TimeContext Lives() const { return playerProxy.GetActiveTownLivesContext(); }
};
