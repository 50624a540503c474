#pragma once
#include "engine/Fields.h"
#include "player/rewards/RewardLists.h"

// The events file: {"events": [{"id": 7, "tpe": "bracelet", "start": "2026-01-05T00:00:00Z", …}]}. Each entry becomes a
// BundleEventMeta (MakeEventMeta below). The optional lists of records (rewards, leagues, gems and so on) are in fact required: an
// entry that lacks one, or has null in its place, can't be used.

struct BundleEventMeta;
struct InAppProduct;
using RewardsDto = std::optional<std::vector<RewardDto>>;

struct EventPeriodDto {
    int minutes = 0;
    bool tillEnd = false;
    FIELDS(minutes, tillEnd)
};
struct AssetBundlePackDto {
    std::string platform;
    std::string url;
    std::optional<std::vector<std::optional<std::string>>> clientVerRange; // [from, up to], the latter excluded; null: no limit
    FIELDS(platform, url, clientVerRange)
};
struct EventRewardDto {
    int afterLevelNum = 0;
    RewardsDto rewards;
    FIELDS(afterLevelNum, rewards)
};

struct GoalRewardDto {
    int goal = 0;
    RewardsDto rewards;
    FIELDS(goal, rewards)
};
struct LeagueRewardDto {
    int placeMin = 0;
    int placeMax = 0;
    RewardsDto rewards;
    FIELDS(placeMin, placeMax, rewards)
};
struct LeagueDto {
    int num = 0;
    std::optional<int> placeUp;
    std::optional<int> placeDown;
    std::optional<std::vector<LeagueRewardDto>> rewards;
    FIELDS(num, placeUp, placeDown, rewards)
};
struct TournamentDto {
    int kind = 0;
    int groupSize = 0;
    std::string target; // a TournamentTarget
    std::optional<GoalRewardDto> minGoal;
    std::vector<GoalRewardDto> personalGoals;
    std::vector<GoalRewardDto> groupGoals;
    std::optional<std::vector<LeagueDto>> leagues;
    FIELDS(kind, groupSize, target, minGoal, personalGoals, groupGoals, leagues)
};

struct BraceletGemDto {
    int color = 0; // a BraceletTarget as a number
    int count = 0;
    RewardsDto rewards;
    FIELDS(color, count, rewards)
};
struct BraceletDto {
    std::optional<std::vector<BraceletGemDto>> gems;
    FIELDS(gems)
};

struct FirstTryStepDto {
    int count = 0;
    RewardsDto rewards; // only fixed rewards, none drawn at random
    FIELDS(count, rewards)
};
struct FirstTryDto {
    std::optional<std::vector<FirstTryStepDto>> steps;
    FIELDS(steps)
};

struct SegmentOfferProductDto {
    std::optional<std::string> productId; // none if the product is free
    std::optional<int> discountPercent;
    RewardsDto rewards; // only fixed rewards, none drawn at random
    FIELDS(productId, discountPercent, rewards)
};
template<class T> using RangeDto = std::optional<std::vector<std::optional<T>>>; // [from, up to], the latter excluded; null: no limit
struct SegmentOfferRowDto {
    std::string payer; // a SegmentOfferPayer
    RangeDto<int> levelRange;
    RangeDto<double> avgGrossUsdRange;
    RangeDto<double> maxGrossUsdRange;
    std::optional<std::vector<SegmentOfferProductDto>> products;
    RewardsDto soldOutRewards; // only fixed rewards, none drawn at random
    FIELDS(payer, levelRange, avgGrossUsdRange, maxGrossUsdRange, products, soldOutRewards)
};
struct SegmentOfferDto {
    std::optional<std::vector<SegmentOfferRowDto>> rows;
    bool vkSale = false;
    bool okSale = false;
    FIELDS(rows, vkSale, okSale)
};

struct DayLevelDto {
    int num = 0;
    FIELDS(num)
};
struct LevelOfTheDayDto {
    std::optional<std::vector<DayLevelDto>> levels;
    FIELDS(levels)
};
struct HourCompetitionDto {
    std::string type; // an HourCompetitionType
    FIELDS(type)
};

struct EventMetaDto {
    int id = 0;
    bool fake = false; // true: competitions run on this device, without the game server
    std::string tpe;   // an EvtType
    std::string name;
    std::string bundle;
    std::string start; // "2026-01-05T00:00:00Z"
    std::string pass;  // players can join until then; empty: until the end
    std::string end;
    std::optional<EventPeriodDto> duration;
    std::optional<std::string> minClientVersion;
    std::vector<AssetBundlePackDto> assetBundles;
    std::vector<EventRewardDto> rewards;
    std::optional<TournamentDto> tournament;
    std::optional<BraceletDto> bracelet;
    std::optional<FirstTryDto> firstTry;
    std::optional<SegmentOfferDto> segmentOffer;
    std::optional<LevelOfTheDayDto> levelOfTheDay;
    std::optional<HourCompetitionDto> hourCompetition;
    FIELDS(id, fake, tpe, name, bundle, start, pass, end, duration, minClientVersion, assetBundles, rewards, tournament, bracelet, firstTry,
           segmentOffer, levelOfTheDay, hourCompetition)
};

// Converts an entry of the events file. Throws if the entry is unusable; `complain` is called for parts that are left out or replaced.
using FindProduct = std::function<const InAppProduct*(const std::string& productId)>;
using Complain = std::function<void(const std::string&)>;
BundleEventMeta MakeEventMeta(const EventMetaDto& dto, const FindProduct& findProduct, const Complain& complain);
