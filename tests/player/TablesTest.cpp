#include <fstream>
#include "engine/GlobalRandom.h"
#include "player/gamedata/Boosters.h"
#include "player/gamedata/TableChecks.h"
#include "player/rewards/MaterialRewards.h"
#include "tests/player/TestPlayer.h"

using Lines = TestPlayer::Lines;

// The game's own tables, with one line changed.
static GameDataModel& Tables(const std::string& file = "", size_t line = 0, const std::string& changed = "") {
    static std::unique_ptr<GameDataModel> model;
    model = std::make_unique<GameDataModel>([=](const std::string& name) {
        std::ifstream stream(SOURCE_DIR "/content/tables/" + name);
        std::string text, next;
        for (size_t number = 1; std::getline(stream, next); ++number) text += (name == file && number == line ? changed : next) + "\n";
        return text;
    });
    return *model;
}

TEST_CASE("The game's tables are valid") {
    for (const TableFault& fault : CheckTables(Tables())) FAIL_CHECK(fault.ToString());
}

TEST_CASE("A fault in a table is reported with its file, line and column") {
    std::string office = "4,building.admin.title,2,material13,material14,material15,";
    struct {
        const char* file;
        size_t line;
        std::string changed;
        const char* fault;
    } cases[] = {
        {"buildings.csv", 6, office + "material12=1,material2=1\\nmaterial27=3,-,-,-,-,-",
         "buildings.csv:6: step2: material27 comes from building 8, not restored yet"},
        {"buildings.csv", 6, office + "material90=3,-,-,-,-,-,-",
         "buildings.csv:6: step1: material90 comes from building 29 of the other town"},
        {"buildings.csv", 6, office + "material8=3\\nmaterial9=1,-,-,-,-,-,-",
         "buildings.csv:6: step1: material9 is the second material from building 2"},
        {"buildings.csv", 6, office + "coin=3,-,-,-,-,-,-", "buildings.csv:6: step1: No building gives coin"},
        {"buildings.csv", 6, office + "material9=x,-,-,-,-,-,-", "buildings.csv:6: step1: Can't parse: \"x\" to int"},
        {"buildings.csv", 6, "3" + office.substr(1) + "-,-,-,-,-,-,-", "buildings.csv:6: id: 3 is in the table twice"},
        {"buildings.csv", 6, "99" + office.substr(1) + "-,-,-,-,-,-,-", "buildings.csv:6: id: The towns have no building 99"},
        {"boosters.csv", 2, "BOMB,bombe,0,bombShopOffer,x", "boosters.csv:2: itemId: Can't parse itemId bombe."},
        {"boosters.csv", 2, "BOMB,bomb,0,bombShopOffer,x", "boosters.csv:2: requiresLevel: requiresLevel must be greater than 0, got 0"},
        {"boosters.csv", 2, "BOMB,bomb,3,bombOffer,x", "boosters.csv:2: shopOffer: Can't find shopOffer with id bombOffer"},
        {"boosters.csv", 2, "BOOM,bomb,3,bombShopOffer,x", "boosters.csv:2: boosterId: Cannot parse boosterId: BOOM in file boosters.csv"},
        {"boosters.csv", 1, "boosterId,itemId,level,shopOffer,description",
         "boosters.csv: No column \"requiresLevel\" in file boosters.csv"},
        {"shopOffers.csv", 5, "live1ShopOffer,UnlimitedItems=bomb=5,coin=250,Lives",
         "shopOffers.csv:5: rewards: UnlimitedItems can't be granted from here"},
        {"shopOffers.csv", 5, "lifeOffer,Life=live=5,coin=250,Lives", "shopOffers.csv: id: Can't find shopOffer with id live1ShopOffer"},
        {"shopOffers.csv", 5, "live1ShopOffer,Life=live=5,250,Lives", "shopOffers.csv:5: price: \"250\" isn't a price such as coin=50"},
        {"shopOffers.csv", 5, "live1ShopOffer,Life=5,coin=250,Lives", "shopOffers.csv:5: rewards: \"Life=5\" has 2 parts, not 3"},
        {"dailyBonus.csv", 3, "2,coin,20,50,1",
         "dailyBonus.csv: dropsAsFirst: Must be only one DailyBonusMeta with dropsAsFirst=true, got 2!"},
        {"dailyBonus.csv", 3, "2,live,20,1,0", "dailyBonus.csv:3: itemId: A life has no effect while lives are unlimited"},
        {"rebuyMoves.csv", 2, "first,1,5,-,190",
         "shopOffers.csv:6: price: 3 bomb must cost 95 coins, in proportion to the price of extra moves"},
        {"rebuyMoves.csv", 3, "second,2,5,Life=life=1,300", "rebuyMoves.csv:3: rewards: Can't parse itemId life."},
        {"rebuyMoves.csv", 3, "second,2,5,Item=bomb=0,300", "rebuyMoves.csv:3: rewards: Count must be > 0, got 0!"},
        {"rebuyMoves.csv", 3, "second,2,5,-,1", "rebuyMoves.csv:3: coins: Each attempt must cost more than the one before"},
        {"repairRewards.csv", 4, "3,bomb,14,1,3",
         "repairRewards.csv: itemId: ItemId must be unique for each RepairRewardMeta now table contains 1 duplicates!"},
        {"repairRewards.csv", 2, "1,coin,30,500,151", "repairRewards.csv:2: max: Max must be >= Min, now min(500 > max(151))"},
    };
    for (const auto& fault : cases) {
        auto faults = CheckTables(Tables(fault.file, fault.line, fault.changed));
        REQUIRE_MESSAGE(!faults.empty(), fault.fault);
        CHECK(faults.front().ToString() == fault.fault);
    }
    for (const auto& [text, place] : {std::pair<std::string, std::string>("building.cafe.title", "buildings.csv:4: title"),
                                      {"popup.addbooster.bomb.description", "boosters.csv:2: description"}}) {
        auto faults = CheckTables(Tables(), [&](const std::string& key) { return key != text; });
        REQUIRE(faults.size() == 1);
        CHECK(faults[0].ToString() == place + ": Can't find textId with key " + text);
    }
}

TEST_CASE("Table cells can contain lists, and a building has one step for each filled cell") {
    auto& model = Tables("buildings.csv", 4, "2,t,1,material7,MATERIAL8,material9,material4=2,-,material4=7\\nmaterial1=2,-,-,-,-");
    const BuildingMeta& cafe = *model.buildings.GetMetaById(2);
    REQUIRE(cafe.steps.size() == 2);
    CHECK(cafe.steps[1] == std::vector<ItemAndCount>{{ItemId::material4, 7}, {ItemId::material1, 2}});
    CHECK(cafe.givesMaterials == std::vector{ItemId::material7, ItemId::material8, ItemId::material9});
    CHECK(model.shopOffers.GetMetaById("live1ShopOffer")->rewards == std::vector<OldReward>{{RewardType::Life, "live", 5}});

    TestPlayer test;
    CHECK(!model.boosters.GetMetaById(BoosterId::LINE));
    CHECK(test.log == Lines{"Can not find BoosterMeta with id: LINE"});
}

TEST_CASE("Each booster is unlocked by its own level, and costs one of its item") {
    TestPlayer test;
    auto& model = Tables();
    auto isOpen = [&](BoosterId id) { return BoosterHelper::IsBoosterUnlocked(model, test.player, id); };
    for (int level : {1, 2, 7}) test.player.levels.AddAsNew(level).complete = true;
    CHECK(isOpen(BoosterId::BOMB));
    CHECK(!isOpen(BoosterId::ROCKET));
    CHECK(isOpen(BoosterId::LIGHTNING)); // its own level is won, although some earlier ones aren't
    CHECK(!isOpen(BoosterId::LINE));
    CHECK(BoosterHelper::GetBoostersPrice(model, {BoosterId::BOMB, BoosterId::LINE, BoosterId::BOMB}) ==
          OrderedMap<std::string, int>{{"bomb", 1}});
}

TEST_CASE("More moves get more expensive each time, up to the highest price") {
    std::string header = "id,attempt,moves,rewards,coins\n";
    struct {
        std::string rows;
        int continuedTimes;
        const char* row;
    } cases[] = {{"a,1,5,-,10\nb,2,5,-,20\nc,3,5,-,30", 0, "a"},
                 {"a,1,5,-,10\nb,2,5,-,20\nc,3,5,-,30", 2, "c"},
                 {"a,1,5,-,10\nb,2,5,-,20\nc,3,5,-,30", 5, "c"},
                 {"a,1,5,-,30\nb,2,5,-,30", 4, "a"}};
    for (const auto& prices : cases) {
        GameDataModel model([&](const std::string&) { return header + prices.rows; });
        CHECK(PriceHelper::GetBuyExtraTurnsRebuyMoves(model, prices.continuedTimes).id == prices.row);
    }
}

// Wins a hundred levels that are started from the building `buildingId`, and checks that each win brings `perWin` materials.
// Returns how often each material was won. In the changed table, the first step of building 4, the town office, needs material9.
static std::map<ItemId, int> Wins(const PlayerBuildings& buildings, int buildingId, size_t perWin) {
    auto& tables = Tables("buildings.csv", 6, "4,t,2,material13,material14,material15,material3=1\\nmaterial9=3,-,-,-,-,-,-");
    SeedGlobalRandom(3);
    std::map<ItemId, int> materials;
    for (int i = 0; i < 100; ++i) {
        auto drawn = MaterialRewards::Draw(tables.buildings, buildings, 1, buildingId);
        CHECK(drawn.size() == perWin);
        for (ItemId material : drawn) ++materials[material];
    }
    return materials;
}

TEST_CASE("A win brings what the building under repair needs") {
    PlayerBuildings buildings;
    CHECK(Wins(buildings, 0, 1) == std::map<ItemId, int>{{ItemId::material1, 100}}); // the hotel needs only this material
    auto restore = [&] { buildings.Update(buildings.GetFirstBroken(1)->WithState(BuildingState::available)); };
    while (buildings.AvailableCount(1) < 4) restore();
    // Now each win brings three materials, and the needed one is always among them.
    auto materials = Wins(buildings, 2, 3);
    CHECK(materials[ItemId::material9] >= 130); // a win often gives two of it
    CHECK(materials.size() == 3);
    while (buildings.GetFirstBroken(1)) restore();
    CHECK(Wins(buildings, 2, 3) == std::map<ItemId, int>{{ItemId::material7, 100}, {ItemId::material8, 100}, {ItemId::material9, 100}});
}
