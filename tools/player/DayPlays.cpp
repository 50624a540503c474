#include "tools/player/DayPlays.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "commands/families/LevelPlay.h"
#include "commands/families/OfferCommands.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/Purchases.h"
#include "commands/families/Settings.h"
#include "commands/families/TownCommands.h"
#include "foundation/EvtType.h"

DayEvents::DayEvents() {
    std::vector<BundleEventMeta>& all = loaded.emplace();
    for (EvtType type : EnumValues<EvtType>()) {
        BundleEventMeta& meta = all.emplace_back();
        meta.id = static_cast<int>(type);
        meta.tpe = type;
        meta.name = EnumName(type);
        meta.start = DateTime::Of(2023, 1, 1);
        meta.pass = meta.end = DateTime::Of(2099, 1, 1);
        meta.durationMinutes = 24 * 60;
    }
    all[static_cast<int>(EvtType::tournament)].tournament =
        Tournament{.kind = 1, .leagues = {{1, 3, {}, {}}, {2, 3, 10, {}}, {3, {}, 10, {}}}};
    all[static_cast<int>(EvtType::bracelet)].bracelet = Bracelet{{{1, 5, UnresolvedRewardList({ItemReward::Coins(9)}, {})}, {2, 5, {}}}};
    all[static_cast<int>(EvtType::firstTry)].firstTry = FirstTry{{{1, {}}, {2, {}}, {3, {}}}};
    all[static_cast<int>(EvtType::levelOfTheDay)].levelOfTheDay = LevelOfTheDay{{10, 20, 30}};
    all[static_cast<int>(EvtType::hourCompetition)].hourCompetition = HourCompetition{HourCompetitionType::rainbowRush};
}

const InAppProduct* DayShop::GetProduct(const std::string& productId) const {
    static const InAppProduct products[] = {{"pack", true, false, 5}, {"segment", false, true, 5}, {"piggy", false, false, 5}};
    auto found = std::ranges::find(products, productId, &InAppProduct::productId);
    return found == std::end(products) ? nullptr : found;
}

const std::vector<Reward>* DayShop::GetBankPack(const std::string&) const {
    static const std::vector<Reward> pack = {ItemReward::Coins(1000), ItemReward(ItemId::bomb, 2), ItemReward(ItemId::rocket, 2)};
    return &pack;
}

std::vector<Reward> DayPlays::Gift() {
    auto item = static_cast<ItemId>(Pick(static_cast<int>(ItemId::pick), static_cast<int>(ItemId::material132)));
    std::vector<Reward> gift = {ItemReward::Coins(Pick(1, 50)), ItemReward(item, Pick(1, 3))};
    if (Pick(0, 9) == 0) gift.push_back(UnlimitedLivesReward(600));
    return gift;
}

static GameStatistics FinishedGame(DayPlays& day, int levelNum, int buildingId) {
    auto level = std::make_shared<LevelStructure>();
    level->GroupId = 1;
    level->LevelId = levelNum;
    StartLevel start(level);
    start.buildingId = buildingId;
    GameStatistics game(start);
    game.gameResultState = (Match3GameResult)day.Pick(1, 3);
    return game;
}

// A random building whose levels can be played.
static int PickBuilding(DayPlays& day) {
    std::vector<PlayerBuilding> open = day.player().buildings.AllBuildings();
    std::erase_if(open, [](const PlayerBuilding& building) { return building.state != BuildingState::available; });
    return open[day.Pick(0, static_cast<int>(open.size()) - 1)].id;
}

using Play = std::string_view (*)(DayPlays& day);
static constexpr int firstTry = static_cast<int>(EvtType::firstTry), bracelet = static_cast<int>(EvtType::bracelet),
                     segment = static_cast<int>(EvtType::segmentOffer), daily = static_cast<int>(EvtType::levelOfTheDay),
                     contest = static_cast<int>(EvtType::hourCompetition), race = static_cast<int>(EvtType::boatRace),
                     tournament = static_cast<int>(EvtType::tournament);

static const Play plays[] = {
    [](DayPlays& day) {
        return day.Run(StartMatch3Command{{1, day.Pick(1, 99), 0, 0}, {static_cast<BoosterId>(day.Pick(1, 3))}, day.Toss()});
    },
    [](DayPlays& day) {
        int building = PickBuilding(day);
        GameStatistics game = FinishedGame(day, day.player().buildings.GetLevelNum(building), building);
        return day.Run(FinishMatch3ZqCommand{game, day.Toss(), true});
    },
    [](DayPlays& day) { return day.Run(AssignLevelToBuildingCommand{PickBuilding(day)}); },
    [](DayPlays& day) {
        const PlayerBuilding* site = day.player().buildings.GetFirstBroken(day.player().ActiveTownId());
        return site ? day.Run(RestoreBuildingCommand{site->id}) : "";
    },
    [](DayPlays& day) { return day.Run(UseTrickCommand{static_cast<TrickId>(day.Pick(0, 2))}); },
    [](DayPlays& day) { return day.Run(MarkLevelTutorAsPassedCommand{fmt::format("tutor{}", day.Pick(1, 20))}); },
    [](DayPlays& day) { return day.Run(BuyShopOfferCommand{"live1ShopOffer", "NoLives"}); },
    [](DayPlays& day) {
        static constexpr const char* products[] = {"pack", "segment", "piggy"};
        const char* product = products[day.Pick(0, 2)];
        return day.Run(InAppPurchaseCommand{{.inAppProductId = product, .localizedPrice = Decimal::Parse("4.99"), .receiptId = "r"}});
    },
    [](DayPlays& day) {
        return day.player().inAppProducts.delayed.empty()
                   ? ""
                   : day.Run(MarkInAppProcessedCommand{day.player().inAppProducts.delayed.front().productId,
                                                       day.player().inAppProducts.delayed.front().purchaseId});
    },
    [](DayPlays& day) { return day.Run(ChangeLanguageCommand{(Lang)day.Pick(0, 6)}); },
    [](DayPlays& day) { return day.Run(MuteMusicCommand{day.Toss()}); },
    [](DayPlays& day) { return day.Run(SetSocialDataCommand{day.Pick(1, 49), fmt::format("Ann \"{}\" Bērziņa/~", day.Pick(1, 9))}); },
    [](DayPlays& day) {
        return day.Run(FacebookUpdateUserCommand{JsonValue::Object({{"id", day.Pick(1, 9)}, {"email", JsonValue()}, {"likes", 1.5}})});
    },
    [](DayPlays& day) { return day.Run(FacebookDisconnectCommand{}); },
    [](DayPlays& day) { return day.Run(RateUsCommand{day.Toss()}); },
    [](DayPlays& day) { return day.Run(SetLastVisitTimeCommand{day.Now().ToUnixMillis()}); },
    [](DayPlays& day) { return day.Run(ApplyDailyBonusCommand{day.Gift()}); },
    [](DayPlays& day) { return day.Run(FacebookLoginRewardCommand{}); },
    [](DayPlays& day) { return day.Run(TransferRewardsCommand(day.Gift(), StatRewardType::wheelOfFortune)); },
    [](DayPlays& day) { return day.Run(WheelOfFortuneProgressIncCommand{day.Toss(), day.Now()}); },
    [](DayPlays& day) { return day.Run(WheelOfFortuneProgressResetCommand{}); },
    [](DayPlays& day) { return day.Run(SetActiveTownCommand{day.Pick(1, 2)}); },
    [](DayPlays& day) { return day.Run(SetRandomBuildingCommand{day.Toss() ? std::optional(day.Pick(0, 9)) : std::nullopt}); },
    [](DayPlays& day) { return day.Run(SetTutorialHouseComixShownCommand{day.Pick(0, 43)}); },
    [](DayPlays& day) { return day.Run(ActivateRoomDecorCommand{day.Pick(1, 3), day.Now()}); },
    [](DayPlays& day) {
        int room = day.Pick(1, 3);
        return day.player().roomDecors.HasRoom(room) ? day.Run(ApplyRoomDecorVariantCommand{room, day.Pick(0, 8), day.Pick(1, 3), 2}) : "";
    },
    [](DayPlays& day) {
        const PlayerRoomDecor* room = day.player().roomDecors.GetActiveRoom();
        return room ? day.Run(FinishRoomDecorCommand(room->id, RoomDecorState::endedTimeout)) : "";
    },
    [](DayPlays& day) {
        const BundleEventMeta& meta = day.Event(static_cast<EvtType>(day.Pick(1, 12)));
        return day.player().bundleEvents.Contains(meta.id) ? "" : day.Run(ActivateBundleEventCommand{meta});
    },
    [](DayPlays& day) { return day.Run(StartBundleEventCommand{day.Event(EvtType::hourCompetition), day.Now()}); },
    [](DayPlays& day) { return day.Run(CleanEventsCommand{}); },
    [](DayPlays& day) { return day.Run(IncrementFirstTryScoreCommand{firstTry, day.Pick(1, 99)}); },
    [](DayPlays& day) { return day.Run(StoreFirstTryAttemptCommand{day.Pick(1, 99), day.Now()}); },
    [](DayPlays& day) {
        return day.player().bundleEvents.Contains(bracelet) ? day.Run(UpdateBraceletScoreCommand{bracelet, day.Pick(1, 5)}) : "";
    },
    [](DayPlays& day) { return day.Run(LevelOfTheDayUpdateCommand{daily, day.Now()}); },
    [](DayPlays& day) { return day.Run(LevelOfTheDayFinishLevelCommand{daily, day.Toss()}); },
    [](DayPlays& day) { return day.Run(LevelOfTheDayTransferRewardCommand{daily, day.Gift()}); },
    [](DayPlays& day) {
        const EventState* offer = day.player().bundleEvents.GetOrNull(segment);
        return offer ? day.Run(SegmentOfferBoughtProductCommand{segment, static_cast<int>(offer->segmentOffer.boughtProducts.size())}) : "";
    },
    [](DayPlays& day) { return day.Run(IncrementGemFeverLevelCommand{static_cast<int>(EvtType::gemFever)}); },
    [](DayPlays& day) { return day.Run(ApplyGemRiverRewardCommand{day.Gift()}); },
    [](DayPlays& day) { return day.Run(TransferPiggyCoinsCommand{day.Pick(1, 300)}); },
    [](DayPlays& day) { return day.Run(UpdateTOScoreCommand{tournament, day.Pick(1, 99)}); },
    [](DayPlays& day) {
        return day.player().bundleEvents.Contains(tournament)
                   ? day.Run(FinishTournamentCommand{day.Pick(1, 12), day.Event(EvtType::tournament)})
                   : "";
    },
    [](DayPlays& day) { return day.Run(HCSetGroupCommand{contest, "group"}); },
    [](DayPlays& day) { return day.Run(HCAddScoreCommand{contest, day.Pick(0, 9), day.Now()}); },
    [](DayPlays& day) { return day.Run(BRCreateSessionCommand{race, "group", day.Now(), BoatRaceStartContext::panel}); },
    [](DayPlays& day) { return day.Run(BRAddScoreCommand{race, 1, day.Now()}); },
    [](DayPlays& day) {
        std::vector<CompetitionTableRow> table;
        for (const char* user : {"a", "b", "c"}) table.push_back({.userId = user, .score = day.Pick(0, 15)});
        return day.Run(BRUpdateScoresCommand{race, table, day.Now()});
    },
};

std::string_view DayPlays::PlayAny() {
    for (;;) {
        std::string_view name = plays[Pick(0, static_cast<int>(std::size(plays)) - 1)](*this);
        if (!name.empty()) return name;
    }
}
