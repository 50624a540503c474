#include "player/gamedata/EventMetaDto.h"
#include <ctime>
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "player/gamedata/BundleEventMeta.h"

namespace {

constexpr size_t mostGems = 7, mostSteps = 3; // the popups of these events have no room for more

// Builds the description of one event. If any part of it can't be shown on screen, the whole event is rejected.
struct EventMaker {
    const FindProduct& findProduct;
    const Complain& complain;

    template<class T> static const T& Need(const std::optional<T>& value, const char* name) {
        if (!value) throw ArgumentError(fmt::format("\"{}\" is missing", name));
        return *value;
    }

    template<class To, class From> std::vector<To> Each(const std::vector<From>& from, To (EventMaker::*make)(const From&)) {
        std::vector<To> made;
        for (const From& one : from) made.push_back((this->*make)(one));
        return made;
    }

    static void Expect(bool isSo, const std::string& rule) {
        if (!isSo) throw ArgumentError(rule);
    }
    template<class T> static const std::vector<T>& NeedSome(const std::optional<std::vector<T>>& list, const char* name, size_t most) {
        const size_t count = Need(list, name).size();
        Expect(count >= 1 && count <= most, fmt::format("\"{}\" has {} entries, not 1 to {}", name, count, most));
        return *list;
    }

    // Throws for an unknown item: leaving it out could show players a prize box with nothing in it.
    static const std::vector<RewardDto>& Known(const RewardsDto& rewards, const char* name = "rewards") {
        for (const RewardDto& reward : Need(rewards, name))
            if (reward.simple) CheckItem(reward.simple->itemId);
            else if (reward.weighted) CheckItem(reward.weighted->itemId);
        return *rewards;
    }
    static void CheckItem(const std::string& id) {
        if (!RewardUtils::IsRewardId(id)) throw ArgumentError("Unknown reward item: " + id);
    }
    static UnresolvedRewardList Full(const RewardsDto& rewards) { return UnresolvedRewardList::FromDto(Known(rewards)); }
    std::vector<Reward> Simple(const RewardsDto& rewards, const char* name = "rewards") {
        std::vector<RewardDto> simple = Known(rewards, name);
        if (std::erase_if(simple, [](const RewardDto& reward) { return reward.weighted && !reward.simple; }) > 0)
            complain("Cannot parse weighted reward as simple reward");
        return RewardUtils::SafeParseSimpleRewardsFromDto(simple);
    }

    // ---- tournaments
    GoalReward Goal(const GoalRewardDto& dto) {
        Expect(dto.goal >= 1, "a goal must be at least 1");
        return {dto.goal, Full(dto.rewards)};
    }
    // Sorts the goals in rising order; the events file may list them in any order.
    std::vector<GoalReward> Ladder(const std::vector<GoalRewardDto>& dtos) {
        std::vector<GoalReward> goals = Each(dtos, &EventMaker::Goal);
        std::ranges::stable_sort(goals, {}, &GoalReward::goal);
        return goals;
    }
    LeagueReward Place(const LeagueRewardDto& dto) { return {dto.placeMin, dto.placeMax, Full(dto.rewards)}; }
    League OneLeague(const LeagueDto& dto) {
        return {dto.num, dto.placeUp, dto.placeDown, Each(Need(dto.rewards, "rewards"), &EventMaker::Place)};
    }
    Tournament Make(const TournamentDto& dto) {
        Tournament made{
            .kind = dto.kind, .groupSize = dto.groupSize, .target = Named<TournamentTarget>(dto.target, "Unknown tournament target: ")};
        made.minGoal = dto.minGoal ? Goal(*dto.minGoal) : GoalReward{1, {}}; // by default one point is enough to take part
        made.personalGoals = Ladder(dto.personalGoals);
        made.groupGoals = Ladder(dto.groupGoals);
        made.leagues = Each(Need(dto.leagues, "leagues"), &EventMaker::OneLeague);
        return made;
    }
    HourCompetition Make(const HourCompetitionDto& dto) {
        return {Named<HourCompetitionType>(dto.type, "Unknown hour competition type: ")};
    }
    template<class E> E Named(const std::string& name, const char* complaint) {
        const auto value = EnumValue<E>(name);
        if (!value) complain(complaint + name);
        return value.value_or(E{});
    }

    // ---- progress events
    BraceletGem Gem(const BraceletGemDto& dto) {
        Expect(!FindEnumName(static_cast<BraceletTarget>(dto.color)).empty(), fmt::format("no gem has the color {}", dto.color));
        Expect(dto.count >= 1, "a gem's count must be at least 1");
        return {dto.color, dto.count, Full(dto.rewards)};
    }
    Bracelet Make(const BraceletDto& dto) { return {Each(NeedSome(dto.gems, "gems", mostGems), &EventMaker::Gem)}; }
    FirstTryStep Step(const FirstTryStepDto& dto) { return {dto.count, Simple(dto.rewards)}; }
    FirstTry Make(const FirstTryDto& dto) {
        const auto& steps = NeedSome(dto.steps, "steps", mostSteps);
        int before = 0;
        for (const FirstTryStepDto& step : steps) {
            Expect(step.count > before, "each step's count must be higher than the one before");
            before = step.count;
        }
        return {Each(steps, &EventMaker::Step)};
    }
    LevelOfTheDay Make(const LevelOfTheDayDto& dto) {
        LevelOfTheDay made;
        for (const DayLevelDto& level : Need(dto.levels, "levels")) made.levels.push_back(level.num);
        Expect(!made.levels.empty(), "\"levels\" is empty");
        return made;
    }

    // ---- offers
    template<class T> static std::optional<SegmentRange<T>> Range(const RangeDto<T>& dto) {
        if (!dto) return std::nullopt;
        if (dto->size() < 2) throw ArgumentError("a range needs two values");
        return SegmentRange<T>{(*dto)[0], (*dto)[1]};
    }
    SegmentOfferProduct Product(const SegmentOfferProductDto& dto) {
        return {dto.productId ? findProduct(*dto.productId) : nullptr, dto.discountPercent, Simple(dto.rewards)};
    }
    SegmentOfferRow Row(const SegmentOfferRowDto& dto) {
        const auto payer = EnumValue<SegmentOfferPayer>(dto.payer);
        if (!payer) throw InvalidOperationError("Unknown segment offer payer type: " + dto.payer);
        return {*payer,
                Range(dto.levelRange),
                Range(dto.avgGrossUsdRange),
                Range(dto.maxGrossUsdRange),
                Each(Need(dto.products, "products"), &EventMaker::Product),
                Simple(dto.soldOutRewards, "soldOutRewards")};
    }
    SegmentOffer Make(const SegmentOfferDto& dto) {
        SegmentOffer made{.vkSale = dto.vkSale, .okSale = dto.okSale};
        for (const SegmentOfferRowDto& row : Need(dto.rows, "rows")) {
            SegmentOfferRow read = Row(row);
            if (const std::string* product = UnknownProduct(row)) // without a known product, the offer would be free
                complain("Unknown product, its row is left out: " + *product + " (docs/events.md says which there are)");
            else made.rows.push_back(std::move(read));
        }
        return made;
    }
    const std::string* UnknownProduct(const SegmentOfferRowDto& row) const {
        for (const SegmentOfferProductDto& product : *row.products)
            if (product.productId && !findProduct(*product.productId)) return &*product.productId;
        return nullptr;
    }

    template<class Dto, class Made> void Block(const std::optional<Dto>& dto, std::optional<Made>& made) {
        if (dto) made = Make(*dto);
    }
};

}

// A time without a time zone is in the device's local time.
static DateTime ReadInstant(const std::string& text, const char* name) {
    if (text.empty()) throw ArgumentError(fmt::format("\"{}\" is missing", name));
    const DateTime read = DateTime::Parse(text);
    if (text.find_first_of("Z+-", std::string_view("2024-05-01").size()) != std::string::npos) return read;
    const TimeSpan time = read.TimeOfDay();
    std::tm local{.tm_sec = time.Seconds(),
                  .tm_min = time.Minutes(),
                  .tm_hour = time.Hours(),
                  .tm_mday = read.Day(),
                  .tm_mon = read.Month() - 1,
                  .tm_year = read.Year() - 1900,
                  .tm_isdst = -1};
    return DateTime::FromUnixSeconds(std::mktime(&local));
}

#if defined(__EMSCRIPTEN__)
static constexpr std::string_view platformTag = "WebGL";
#elif defined(__APPLE__)
static constexpr std::string_view platformTag = "StandaloneOSX";
#elif defined(_WIN32)
static constexpr std::string_view platformTag = "StandaloneWindows";
#else
static constexpr std::string_view platformTag = "StandaloneLinux";
#endif

static bool Fits(const AssetBundlePackDto& pack, const Version& version) {
    if (pack.platform != platformTag || !pack.clientVerRange) return pack.platform == platformTag;
    const auto& range = *pack.clientVerRange;
    return range.size() == 2 && (!range[0] || Version::Parse(*range[0]) <= version) && (!range[1] || version < Version::Parse(*range[1]));
}

BundleEventMeta MakeEventMeta(const EventMetaDto& dto, const FindProduct& findProduct, const Complain& complain) {
    EventMaker maker{findProduct, complain};
    BundleEventMeta made;
    made.id = dto.id;
    made.fake = dto.fake;
    made.tpe = EnumValue<EvtType>(dto.tpe).value_or(EvtType::unsupported);
    made.name = dto.name;
    made.bundle = dto.bundle;
    made.start = ReadInstant(dto.start, "start");
    made.end = ReadInstant(dto.end, "end");
    made.pass = dto.pass.empty() ? made.end : ReadInstant(dto.pass, "pass");
    if (dto.duration) {
        made.durationMinutes = dto.duration->minutes;
        made.durationTillEnd = dto.duration->tillEnd;
    }
    if (dto.minClientVersion) made.minClientVersion = Version::Parse(*dto.minClientVersion);
    const auto pack =
        std::ranges::find_if(dto.assetBundles, [](const AssetBundlePackDto& one) { return Fits(one, GameSettings::Get().version); });
    if (pack != dto.assetBundles.end() && BundleEventMeta::CanHaveBundle(made.tpe)) made.assetBundleUrl = pack->url;
    for (const EventRewardDto& reward : dto.rewards) made.rewards.push_back({reward.afterLevelNum, EventMaker::Full(reward.rewards)});
    maker.Block(dto.tournament, made.tournament);
    maker.Block(dto.bracelet, made.bracelet);
    maker.Block(dto.firstTry, made.firstTry);
    maker.Block(dto.segmentOffer, made.segmentOffer);
    maker.Block(dto.levelOfTheDay, made.levelOfTheDay);
    maker.Block(dto.hourCompetition, made.hourCompetition);
    const std::pair<EvtType, bool> blocks[] = {
        {EvtType::tournament, made.tournament.has_value()},       {EvtType::bracelet, made.bracelet.has_value()},
        {EvtType::firstTry, made.firstTry.has_value()},           {EvtType::segmentOffer, made.segmentOffer.has_value()},
        {EvtType::levelOfTheDay, made.levelOfTheDay.has_value()}, {EvtType::hourCompetition, made.hourCompetition.has_value()}};
    for (auto [type, isThere] : blocks) // an event of one of these types needs the block with the type's name
        if (type == made.tpe && !isThere) throw ArgumentError(fmt::format("\"{}\" is missing", dto.tpe));
    return made;
}
