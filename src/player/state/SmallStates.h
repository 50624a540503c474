#pragma once
#include "foundation/GameEnums.h"
#include "foundation/time/DateTime.h"
#include "player/state/PlayerDto.h"

// Flags, counters and times of single features. Each record is created from its saved form and converts itself back to it. If
// ToDto returns an optional, the record is left out of the save while all its values are at their defaults.

struct PlayerFacebook {
    bool loginRewarded = false;           // whether the reward for the first login was given; a later login gives none
    JsonValue user = JsonValue::Object(); // as received at login

    PlayerFacebook() = default;
    explicit PlayerFacebook(const FacebookDto& dto);
    FacebookDto ToDto() const;
    std::optional<std::string> GetUserId() const;
    void DisconnectFacebook() { user = JsonValue::Object(); }
};

struct PlayerTracking {
    std::optional<std::string> advertisingId;
    bool trackingEnabled = false;
    std::optional<std::string> playGamesUserId;
    bool igShortcutCreated = false;
    int firstPurchaseProgress = 0; // how many levels were complete at the first purchase; 0: no purchase yet
    bool isAcceptedGDPR = false;
    std::optional<Match3GameResult> lastGameResult; // not saved

    PlayerTracking() = default;
    explicit PlayerTracking(const TrackingDto& dto);
    TrackingDto ToDto() const;
    bool IsPayer() const { return firstPurchaseProgress != 0; }
};

struct PlayerTutorial {
    bool MaterialSearchOpenedBefore = false;
    std::vector<int> houseComixShown; // building ids
    std::vector<int> townIntroShown;  // town ids
    bool backToFirstTownShown = false;
    bool bombOpening = false;
    bool rocketOpening = false;
    bool rainbowOpening = false;
    std::vector<std::string> levelTutorsShown;

    PlayerTutorial() = default;
    explicit PlayerTutorial(const TutorialDto& dto);
    TutorialDto ToDto() const;
    void AddHouseComixShown(int buildingId);
    void AddTownIntroShown(int townId);
};

struct PlayerDailyGift {
    std::optional<DateTime> openedTime; // in the device's local time

    PlayerDailyGift() = default;
    explicit PlayerDailyGift(const DailyGiftDto& dto);
    DailyGiftDto ToDto() const;
    DateTime GetNextGiftTime() const;
};

struct PlayerReturnGift {
    bool needReward = false;

    PlayerReturnGift() = default;
    explicit PlayerReturnGift(const ReturnGiftDto& dto) : needReward(dto.needReward.value_or(false)) {}
    std::optional<ReturnGiftDto> ToDto() const;
};

// The ids of the last commands that the game server pushed, so that none runs twice.
struct PlayerServerCommands {
    static constexpr size_t KeepLastCommands = 10;
    std::vector<std::string> executed; // oldest first

    PlayerServerCommands() = default;
    explicit PlayerServerCommands(const ServerCommandsDto& dto) : executed(dto.executed) {}
    std::optional<ServerCommandsDto> ToDto() const;
    bool IsExecuted(const std::string& id) const;
    void Add(const std::string& id);
};

struct PlayerLevelOfTheDay {
    int activeStep = 0; // daily levels won in a row

    PlayerLevelOfTheDay() = default;
    explicit PlayerLevelOfTheDay(const LevelOfTheDayStateDto& dto) : activeStep(dto.activeStep) {}
    std::optional<LevelOfTheDayStateDto> ToDto() const;
};

// How others see the player in competitions.
struct PlayerSocial {
    static constexpr int lastAvatar = 49; // the built-in pictures are numbered from 1
    std::optional<std::string> nick;
    std::optional<int> avatarEmbedded;

    PlayerSocial() = default;
    explicit PlayerSocial(const SocialDto& dto);
    SocialDto ToDto() const { return {nick, avatarEmbedded}; }
    void SetAvatarEmbedded(int index) { avatarEmbedded = index; }
    bool IsFilled() const { return nick && !nick->empty() && avatarEmbedded; }
    void Clear();
};

struct PlayerRateUs {
    static constexpr int neverAskAgain = 2147483647;
    int64_t lastDelayTime = 0; // Unix seconds
    int delayedTimes = 0;
    bool rated = false;
    int prevLevel = 0; // how many levels were complete when the player last answered

    PlayerRateUs() = default;
    explicit PlayerRateUs(const RateUsDto& dto);
    std::optional<RateUsDto> ToDto() const;
    void SetRated(int level);
    void AddDelay(int level);
};

struct PlayerGiftLink {
    std::optional<std::string> received1; // the name of the link that gave a gift last
    std::optional<int64_t> received1TimeMillis;

    PlayerGiftLink() = default;
    explicit PlayerGiftLink(const GiftLinkDto& dto) : received1(dto.received1), received1TimeMillis(dto.received1TimeMillis) {}
    std::optional<GiftLinkDto> ToDto() const;
};

struct PlayerWheelOfFortune {
    int progress = 0; // spins since the last bonus box, which each fifth spin gives
    int payerSpinCountLastDay = 0;
    std::optional<DateTime> payerLastSpinTime;

    PlayerWheelOfFortune() = default;
    explicit PlayerWheelOfFortune(const WheelOfFortuneDto& dto);
    std::optional<WheelOfFortuneDto> ToDto() const;
};

struct PlayerInAppProducts {
    static constexpr size_t maxCredited = 100;
    std::vector<InAppDelayedDto> delayed;
    std::vector<std::string> credited; // store ids of purchases whose goods were given; newest last

    PlayerInAppProducts() = default;
    explicit PlayerInAppProducts(const InAppProductsDto& dto)
        : delayed(dto.delayed),
          credited(dto.credited.value_or(std::vector<std::string>())) {}
    bool NoteCredited(const std::string& receiptId); // false if the id is known; a purchase without an id counts as new
    std::optional<InAppProductsDto> ToDto() const;
};

struct PlayerAbTests {
    int testId = 0; // 0: the player is in no test
    int cohort = 0;

    PlayerAbTests() = default;
    explicit PlayerAbTests(const AbTestsDto& dto) : testId(dto.testId.value_or(0)), cohort(dto.cohort.value_or(0)) {}
    std::optional<AbTestsDto> ToDto() const;
};
