#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/Decimal.h"
#include "engine/Fields.h"
#include "engine/json/Json.h"
#include "engine/json/OrderedMap.h"

// A player's state in JSON, as used in the save file, on the game server and in the journal of changes. Plain members are always
// written. Optional members are left out if they have no value or their default value. Members marked
// "only in old saves" are read, but never written.
//
// The headers beside this one declare the states that create these records. They explain what the values mean and when they are
// left out.

struct ItemDto {
    std::string id;
    std::optional<int> count;
    std::optional<int64_t> infiniteTimeEnd; // Unix seconds
    FIELDS(id, count, infiniteTimeEnd)
};

struct TownLivesDto {
    int64_t livesRefillTimeEnd = 0; // Unix seconds
    std::optional<int> extraLives;
    FIELDS(livesRefillTimeEnd, extraLives)
};

struct LivesDto {
    int64_t livesRefillTimeEnd = 0; // the time for town 1, for clients that know only one town
    std::optional<int> extraLives;
    std::optional<int64_t> unlimitedLivesTimeEnd; // Unix seconds
    std::optional<std::vector<TownLivesDto>> townLives;
    FIELDS(livesRefillTimeEnd, extraLives, unlimitedLivesTimeEnd, townLives)
};

struct PlayerSettings { // the game uses this record itself, without a state class
    bool musicMuted = false;
    bool soundsMuted = false;
    FIELDS(musicMuted, soundsMuted)
};

struct FacebookDto {
    std::optional<bool> loginRewarded;
    std::optional<JsonValue> user; // as received at login
    FIELDS(loginRewarded, user)
};

struct TrackingDto {
    std::optional<std::string> advertisingId;
    std::optional<bool> trackingEnabled;
    std::optional<std::string> playGamesUserId;
    std::optional<bool> igShortcutCreated;
    std::optional<bool> isPayer; // only in old saves
    std::optional<int> firstPurchaseProgress;
    std::optional<bool> isAcceptedGDPR;
    FIELDS(advertisingId, trackingEnabled, playGamesUserId, igShortcutCreated, isPayer, firstPurchaseProgress, isAcceptedGDPR)
};

struct TutorialDto {
    std::optional<bool> materialSearchOpenedBefore;
    std::optional<OrderedMap<int, bool>> newHouseComixShown; // only in old saves
    std::optional<std::vector<int>> houseComixShown;
    std::optional<std::vector<int>> townComixShown;
    std::optional<bool> bombOpening;
    std::optional<bool> rocketOpening;
    std::optional<bool> rainbowOpening;
    std::optional<bool> backToFirstTown;
    std::optional<std::vector<std::string>> levelTutorsShown;
    FIELDS(materialSearchOpenedBefore, newHouseComixShown, houseComixShown, townComixShown, bombOpening, rocketOpening, rainbowOpening,
           backToFirstTown, levelTutorsShown)
};

struct DailyGiftDto {
    std::optional<int64_t> openedTime; // ticks of the device's local time
    FIELDS(openedTime)
};

struct ReturnGiftDto {
    std::optional<bool> needReward;
    FIELDS(needReward)
};

struct ServerCommandsDto {
    std::vector<std::string> executed;
    FIELDS(executed)
};

struct PlayerPiggyBank {
    int coins = 0;
    FIELDS(coins)
};

struct LevelOfTheDayStateDto {
    int activeStep = 0;
    FIELDS(activeStep)
};

struct SocialDto {
    std::optional<std::string> nick;
    std::optional<int> avatarEmbedded;
    FIELDS(nick, avatarEmbedded)
};

struct RateUsDto {
    std::optional<int64_t> lastDelayTime; // Unix seconds
    std::optional<int> delayedTimes;
    std::optional<bool> rated;
    std::optional<int> prevLevel;
    FIELDS(lastDelayTime, delayedTimes, rated, prevLevel)
};

struct GiftLinkDto {
    std::optional<std::string> received1;
    std::optional<int64_t> received1TimeMillis;
    FIELDS(received1, received1TimeMillis)
};

struct WheelOfFortuneDto {
    std::optional<int> progress;
    std::optional<int> payerSpinCountLastDay;
    std::optional<int64_t> payerLastSpinTime; // Unix seconds
    FIELDS(progress, payerSpinCountLastDay, payerLastSpinTime)
};

// A store purchase whose goods are credited later, by the offer screen that sold them.
struct InAppDelayedDto {
    int purchaseId = 0;
    std::string productId;
    std::optional<std::string> orderId;
    std::optional<std::string> receiptId;
    std::optional<std::string> uiContext;
    std::optional<std::string> isoCurrencyCode;
    std::optional<Decimal> localizedPrice;
    std::optional<std::string> priceRaw;
    FIELDS(purchaseId, productId, orderId, receiptId, uiContext, isoCurrencyCode, localizedPrice, priceRaw)
};

struct InAppProductsDto {
    std::vector<InAppDelayedDto> delayed;
    std::optional<std::vector<std::string>> credited; // store ids of the newest purchases
    FIELDS(delayed, credited)
};

struct AbTestsDto {
    std::optional<int> testId;
    std::optional<int> cohort;
    FIELDS(testId, cohort)
};

struct WoodenLivesDto {
    std::optional<bool> welcomePopupShown;
    FIELDS(welcomePopupShown)
};

struct ZqLevelDto {
    int id = 0;
    bool complete = false;
    int attempts = 0;
    std::optional<int> sagaLoop;
    FIELDS(id, complete, attempts, sagaLoop)
};

struct ZqLevelLinkDto {
    std::optional<int> eventId;
    int num = 0;
    int16_t version = 0;
    std::optional<int> loop;
    FIELDS(eventId, num, version, loop)
};

struct ZqLevelStatsDto {
    ZqLevelLinkDto lastPlayed;
    FIELDS(lastPlayed)
};

struct BuildingDto {
    int id = 0;
    std::optional<int> stateId;
    std::optional<int> levelId;
    std::optional<int> sagaLoop;
    std::optional<int> disenchantedTimes;
    std::optional<int> levelsPassed;
    FIELDS(id, stateId, levelId, sagaLoop, disenchantedTimes, levelsPassed)
};

struct TownDto {
    std::optional<int> id;
    std::optional<int> regionId;
    std::optional<int> randomBuildingIdAtTheEnd;
    FIELDS(id, regionId, randomBuildingIdAtTheEnd)
};

struct TownsDto {
    std::optional<int> activeTownId;
    std::vector<TownDto> towns;
    FIELDS(activeTownId, towns)
};

struct BraceletEventDto {
    std::optional<int> gemIdx;
    std::optional<int> score;
    std::optional<int> prevScore;
    FIELDS(gemIdx, score, prevScore)
};

struct SegmentOfferEventDto {
    std::vector<int> boughtProducts;
    FIELDS(boughtProducts)
};

struct FirstTryEventDto {
    std::optional<int> score;
    std::optional<int> prevScore;
    std::optional<int> prevScoreForWinScreen;
    std::vector<int> playedLevels;
    FIELDS(score, prevScore, prevScoreForWinScreen, playedLevels)
};

struct LevelOfTheDayEventDto {
    std::optional<int> failsCounter;
    std::optional<int> dayIndex;
    std::optional<int> stepState;
    FIELDS(failsCounter, dayIndex, stepState)
};

// Used for two events: gem fever and gem river.
struct OfferStepEventDto {
    int currentLevel = 0;
    FIELDS(currentLevel)
};

// One point of a competition's score history: whole seconds since its start, and the score reached.
struct ScoreStamp {
    int time = 0;
    int score = 0;
    FIELDS(time, score)
    friend bool operator==(const ScoreStamp&, const ScoreStamp&) = default;
};

struct HourCompetitionEventDto {
    std::optional<int> score;
    std::optional<std::string> groupId;
    std::optional<bool> activePhaseEnded;
    std::vector<ScoreStamp> scoreStamps;
    FIELDS(score, groupId, activePhaseEnded, scoreStamps)
};

struct BoatRaceSessionDto {
    std::optional<int> score;
    std::optional<std::string> groupId;
    std::vector<ScoreStamp> scoreStamps;
    int64_t startTime = 0;          // Unix seconds
    std::optional<int64_t> endTime; // Unix seconds
    std::vector<std::string> enemiesIds;
    std::vector<int> enemiesScores; // in the order of enemiesIds
    std::optional<bool> ended;
    std::optional<bool> finished;
    FIELDS(score, groupId, scoreStamps, startTime, endTime, enemiesIds, enemiesScores, ended, finished)
};

struct BoatRaceEventDto {
    std::optional<BoatRaceSessionDto> currentSession;
    std::optional<int> sessionsCount;
    std::optional<int> lastSessionPlace;
    FIELDS(currentSession, sessionsCount, lastSessionPlace)
};

struct EventDto {
    int id = 0;
    int64_t activated = 0;                     // Unix milliseconds
    std::optional<int64_t> started;            // Unix milliseconds
    std::optional<int64_t> lastPopupShownDate; // Unix seconds
    std::optional<int> maxWinLevelNum;
    std::optional<bool> finished;
    std::optional<std::vector<int>> rewardsTaken;
    std::optional<std::vector<int>> animationsShown;
    std::optional<OrderedMap<int, int>> attempts;        // only in old saves
    std::optional<OrderedMap<int, JsonValue>> attempts2; // numbers; strings in some old saves: {"3": "2"}
    std::optional<BraceletEventDto> bracelet;
    std::optional<SegmentOfferEventDto> segmentOffer;
    std::optional<FirstTryEventDto> firstTry;
    std::optional<LevelOfTheDayEventDto> levelOfTheDay;
    std::optional<OfferStepEventDto> gemFever;
    std::optional<OfferStepEventDto> gemRiver;
    std::optional<HourCompetitionEventDto> hourCompetition;
    std::optional<BoatRaceEventDto> boatRace;
    FIELDS(id, activated, started, lastPopupShownDate, maxWinLevelNum, finished, rewardsTaken, animationsShown, attempts, attempts2,
           bracelet, segmentOffer, firstTry, levelOfTheDay, gemFever, gemRiver, hourCompetition, boatRace)
};

struct BundleEventsDto {
    std::vector<EventDto> events;
    FIELDS(events)
};

struct PersistentTournamentDto {
    int kind = 0;
    int leagueNum = 0;
    std::optional<int> nextLeagueAdd;
    FIELDS(kind, leagueNum, nextLeagueAdd)
};

struct ActiveTournamentDto {
    int id = 0;
    std::optional<int> groupId;
    std::optional<int> score;
    std::optional<int> position;
    std::optional<int> oldGroupScore;
    std::optional<int> oldPersonalScore;
    FIELDS(id, groupId, score, position, oldGroupScore, oldPersonalScore)
};

struct TournamentsDto {
    std::optional<std::vector<PersistentTournamentDto>> persistent;
    std::optional<std::vector<ActiveTournamentDto>> active;
    FIELDS(persistent, active)
};

struct RoomDecorDto {
    int id = 0;
    int64_t activated = 0; // Unix milliseconds
    std::optional<int> state;
    std::optional<std::vector<int>> steps;
    FIELDS(id, activated, state, steps)
};

struct RoomDecorsDto {
    std::vector<RoomDecorDto> rooms;
    FIELDS(rooms)
};

// One entry of the journal: what a command changed.
struct PlayerPatchDto {
    int64_t id = 0;
    int64_t parent = 0; // the id of the previous entry
    int64_t ts = 0;     // Unix milliseconds
    std::string cmd;
    std::string cmdArgs;
    JsonRaw diff; // RFC 6902 operations
    std::string cv;
    std::string platform;
    std::optional<std::string> snapshot; // the whole state after the command
    FIELDS(id, parent, ts, cmd, cmdArgs, diff, cv, platform, snapshot)
};

struct PlayerPatchInfoDto {
    std::vector<JsonRaw> patches; // each a PlayerPatchDto; oldest first
    std::optional<int> skippedPatchesCount;
    FIELDS(patches, skippedPatchesCount)
};

struct PlayerDto {
    static constexpr int greatestCount = 2'000'000'000;
    static constexpr int64_t greatestTime = 4'000'000'000'000'000'000; // enough for any unit, even ticks since the year 1

    std::string userId;
    std::optional<std::string> versionInit;
    std::optional<std::string> versionCurrent;
    int timeInGame = 0;              // seconds
    int64_t lastVisitActionDate = 0; // Unix milliseconds
    std::optional<PlayerPatchInfoDto> patchInfo;
    std::optional<std::string> language;
    std::vector<ItemDto> items;
    LivesDto lives;
    int sagaLoop = 0;
    std::optional<std::vector<ZqLevelDto>> levels;
    ZqLevelStatsDto levelStats;
    std::vector<BuildingDto> buildings;
    std::optional<OrderedMap<int, bool>> regions; // only in old saves
    std::optional<std::vector<int>> regions2;     // only in old saves
    std::optional<TownDto> town;                  // only in old saves
    TownsDto towns;
    PlayerSettings settings;
    FacebookDto facebook;
    TrackingDto tracking;
    TutorialDto tutorial;
    DailyGiftDto dailyGift;
    std::optional<ReturnGiftDto> returnGift;
    BundleEventsDto bundleEvents;
    std::optional<ServerCommandsDto> serverCommands;
    PlayerPiggyBank piggyBank;
    std::optional<LevelOfTheDayStateDto> levelOfTheDay;
    TournamentsDto tournaments;
    SocialDto social;
    std::optional<RateUsDto> rateUs;
    std::optional<GiftLinkDto> giftLink;
    std::optional<WheelOfFortuneDto> wheelOfFortune;
    std::optional<InAppProductsDto> inAppProducts;
    std::optional<AbTestsDto> abTests;
    std::optional<RoomDecorsDto> roomDecors;
    std::optional<WoodenLivesDto> woodenLives;
    FIELDS(userId, versionInit, versionCurrent, timeInGame, lastVisitActionDate, patchInfo, language, items, lives, sagaLoop, levels,
           levelStats, buildings, regions, regions2, town, towns, settings, facebook, tracking, tutorial, dailyGift, returnGift,
           bundleEvents, serverCommands, piggyBank, levelOfTheDay, tournaments, social, rateUs, giftLink, wheelOfFortune, inAppProducts,
           abTests, roomDecors, woodenLives)
};
