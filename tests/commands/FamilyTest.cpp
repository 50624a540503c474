#include "commands/families/Adm.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/Bonuses.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/HourCompetitionCommands.h"
#include "commands/families/Leagues.h"
#include "commands/families/LevelPlay.h"
#include "commands/families/OfferCommands.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/Settings.h"
#include "commands/families/TownCommands.h"
#include "foundation/EvtType.h"
#include "tests/commands/EventGame.h"

// Tests the commands with a table. Each row contains the player's state before a command, the command, its entry in the journal,
// and the calls that the command makes to the game.

static const SimpleProduct store{.inAppProductId = "", .cause = "bank"};
static SimpleProduct Product(const char* id) {
    SimpleProduct product = store;
    product.inAppProductId = id;
    return product;
}

struct Row {
    std::string has; // JSON members of the player's save before the command
    std::function<void(TestGame&)> run;
    std::string entry;   // the command in the journal: name(arguments)
    std::string changes; // the entry's changes: path=value; ~path: removed; +path=value: added to a list
    TestGame::Lines told;
};

template<class C> std::function<void(TestGame&)> Run(C command) {
    return [command](TestGame& test) {
        if constexpr (IsOldCommand<C>) {
            if (!test.commandsOld.TryExecute(command)) throw Error("refused");
        } else {
            test.commands.ExecuteOrFail(C(command));
        }
    };
}

static const RebuyMovesMeta moves{
    "m2",
    2,
    5,
    {{RewardType::Item, "bomb", 1}, {RewardType::Item, "material1", 2}, {RewardType::Item, "rainbow", 1}, {RewardType::Item, "rocket", 1}},
    400};
static const std::string coins = R"("items":[{"id":"coin","count":1000}])";
static const std::vector<Reward> gift = {ItemReward::Coins(5), ItemReward(ItemId::hammer, 1)};

// clang-format off
static const std::vector<Row> rows = {
    // ---- level play
    {R"("items":[{"id":"bomb","count":2}])", Run(StartMatch3Command{{1, 12, 3, 0}, {BoosterId::BOMB}, true}),
     "StartMatch3Command(removeLife: True)",
     "/items/0/count=1 /lives/livesRefillTimeEnd=1700001800 /lives/townLives/0/livesRefillTimeEnd=1700001800 /levelStats/lastPlayed/num=12 /levelStats/lastPlayed/version=3",
     {"lives -1", "bomb 2->1", "startMatch3 {bomb: -1}"}},
    {coins, Run(BuyExtraTurnsCommand{1, moves, "PreDefeatUI"}),
     "BuyExtraTurnsCommand(continuedTimes: 1; moves: [coins 400] [moves 5] [attempt 2]; cause: PreDefeatUI)",
     R"(/items/0/count=600 +/items/1={"id":"material1","count":2})",
     {"coin 1000->600", "material1 0->2", "buyExtraTurns1 {coin: -400, material1: 2}",
      "m2: {bomb: 1, material1: 2, rainbow: 1, rocket: 1} for {coin: 400} at PreDefeatUI"}},
    {R"("items":[{"id":"hand","count":2}])", Run(UseTrickCommand{TrickId::hand}), "UseTrickCommand(trickId: hand)",
     "/items/0/count=1", {"hand 2->1"}},
    {"", Run(FinishMatch3ZqCommand{Game(5, Match3GameResult::PlayerLose, 0), true, true}), "FinishMatch3ZqCommand()",
     R"(+/levels/0={"id":5,"complete":false,"attempts":1})", {}},
    {R"("levels":[{"id":5,"attempts":1}],"lives":{"livesRefillTimeEnd":1700001800})",
     Run(FinishMatch3ZqCommand{Game(5, Match3GameResult::PlayerWin, 0), true, true}), "FinishMatch3ZqCommand()",
     "/lives/livesRefillTimeEnd=1700000000 /lives/townLives/0/livesRefillTimeEnd=1700000000 /levels/0/complete=true /levels/0/attempts=2 /buildings/0/levelsPassed=1",
     {"lives +1"}},
    {R"("levels":[{"id":5,"attempts":1}],"lives":{"livesRefillTimeEnd":1700001800})",               // the level had taken no life
     Run(FinishMatch3ZqCommand{Game(5, Match3GameResult::PlayerWin, 0), false, true}), "FinishMatch3ZqCommand()",
     "/levels/0/complete=true /levels/0/attempts=2 /buildings/0/levelsPassed=1", {}},
    {R"("levels":[{"id":1,"complete":true},{"id":2,"complete":true},{"id":3,"complete":true},{"id":4,"complete":true},{"id":5}])",
     Run(FinishMatch3ZqCommand{Game(5, Match3GameResult::PlayerWin, 0), false, false}), "FinishMatch3ZqCommand()",
     "/levels/4/complete=true /buildings/0/levelsPassed=1", {"af_level_5", "tutorial_complete"}},
    {R"("lives":{"livesRefillTimeEnd":1700001800})", Run(FinishMatch3NoMovesRestoreLifeCommand{}),
     "FinishMatch3NoMovesRestoreLifeCommand()",
     "/lives/livesRefillTimeEnd=1700000000 /lives/townLives/0/livesRefillTimeEnd=1700000000", {"lives +1"}},
    {"", Run(MarkLevelTutorAsPassedCommand{"line"}), "MarkLevelTutorAsPassedCommand(lvl: line)",
     R"(/tutorial/levelTutorsShown=["line"])", {}},
    // ---- purchases
    {"", Run(InAppPurchaseCommand{Product("pack")}), "InAppPurchaseCommand(sp: Core.AppModule.Purchasing.SimpleProduct)",
     R"(+/items/0={"id":"coin","count":1000} +/items/1={"id":"bomb","count":2})",
     {"coin 0->1000", "bomb 0->2", "inAppPurchase {coin: 1000, bomb: 2}",
      "items pack at 0, ItemReward coin:1000, ItemReward bomb:2", "purchase pack at 0, ItemReward coin:1000, ItemReward bomb:2",
      "confirmed", "BuyInAppEvent"}},
    {R"("piggyBank":{"coins":3500})", Run(InAppPurchaseCommand{Product("piggy")}),
     "InAppPurchaseCommand(sp: Core.AppModule.Purchasing.SimpleProduct)",
     R"(+/items/0={"id":"coin","count":3500} /piggyBank/coins=0)",
     {"coin 0->3500", "inAppPurchase {coin: 3500}", "items piggy at 0, ItemReward coin:3500",
      "purchase piggy at 0, ItemReward coin:3500", "confirmed", "BuyInAppEvent"}},
    // A late payment: the piggy bank was emptied in the meantime. The player gets the promised 3500 coins, and the 40 stay in it.
    {R"("piggyBank":{"coins":40})", Run(InAppPurchaseCommand{Product("piggy")}),
     "InAppPurchaseCommand(sp: Core.AppModule.Purchasing.SimpleProduct)", R"(+/items/0={"id":"coin","count":3500})",
     {"coin 0->3500", "inAppPurchase {coin: 3500}", "items piggy at 0, ItemReward coin:3500",
      "purchase piggy at 0, ItemReward coin:3500", "confirmed", "BuyInAppEvent"}},
    {R"("inAppProducts":{"delayed":[{"purchaseId":1,"productId":"segment"},{"purchaseId":2,"productId":"segment"}]})",
     Run(MarkInAppProcessedCommand{"segment", 2}), "MarkInAppProcessedCommand(productId: segment)",
     "~/inAppProducts/delayed/1", {}},
    {R"("items":[{"id":"coin","count":250}])", Run(BuyShopOfferCommand{"live1ShopOffer", "NoLives"}),
     "BuyShopOfferCommand(offerId: live1ShopOffer; cause: NoLives)",
     "~/items/0 /lives/livesRefillTimeEnd=1700000000 /lives/extraLives=5 /lives/townLives/0/livesRefillTimeEnd=1700000000 /lives/townLives/0/extraLives=5",
     {"coin 250->0", "lives +5", "live1ShopOffer: {live: 5} for {coin: 250} at NoLives"}},
    // ---- settings
    {"", Run(ChangeLanguageCommand{Lang::lv}), "ChangeLanguageCommand(lang: lv)", R"(/language="lv")", {"texts lv"}},
    {"", Run(MuteMusicCommand{true}), "MuteMusicCommand()", "/settings/musicMuted=true", {}},
    {"", Run(MuteSoundCommand{true}), "MuteSoundCommand()", "/settings/soundsMuted=true", {}},
    {"", Run(SetAcceptedGDPRCommand{}), "SetAcceptedGDPRCommand()", "/tracking/isAcceptedGDPR=true", {}},
    {"", Run(SetAdvertiserIdCommand{"a1", true}), "SetAdvertiserIdCommand(advertisingId: a1; trackingEnabled: True)",
     R"(/tracking/advertisingId="a1" /tracking/trackingEnabled=true)", {"advertising params"}},
    {"", Run(SetPlayGamesUserIdCommand{}), "SetPlayGamesUserIdCommand()", R"(/tracking/playGamesUserId="g1")", {}},
    {"", Run(IgSetShortcutCreatedCommand{}), "IgSetShortcutCreatedCommand()", "/tracking/igShortcutCreated=true", {}},
    {"", Run(FacebookUpdateUserCommand{JsonValue::Parse(R"({"id":"f1","first_name":"Ann"})")}),
     "FacebookUpdateUserCommand(facebookUser: f1)", R"(/facebook/user={"id":"f1","first_name":"Ann"})",
     {"facebook params", "FacebookConnectDisconnectEvent"}},
    {R"("facebook":{"user":{"id":"f1"}})", Run(FacebookDisconnectCommand{}), "FacebookDisconnectCommand()", "/facebook/user=null",
     {"FacebookConnectDisconnectEvent"}},
    {"", Run(SetSocialDataCommand{7, "Ann"}), "SetSocialDataCommand(avatarEmbedded: 7; nick: Ann)",
     R"(/social/nick="Ann" /social/avatarEmbedded=7)", {}},
    {"", Run(SocialUpdateUserNickCommand{"Ann"}), "SocialUpdateUserNickCommand(nick: Ann)", R"(/social/nick="Ann")", {}},
    {R"("rateUs":{"delayedTimes":1})", Run(RateUsCommand{false}), "RateUsCommand(rate: False)",
     "/rateUs/lastDelayTime=1700000000 /rateUs/delayedTimes=2", {}},
    {R"("rateUs":{"delayedTimes":2,"lastDelayTime":1700000000})", Run(RateUsCommand{true}), "RateUsCommand(rate: True)",
     "/rateUs/lastDelayTime=null /rateUs/delayedTimes=null /rateUs/rated=true", {}},
    {"", Run(MarkMaterialSearchTutorialAsPassedCommand{}), "MarkMaterialSearchTutorialAsPassedCommand()",
     "/tutorial/materialSearchOpenedBefore=true", {}},
    // ---- bonuses
    {"", Run(AfterUpdateRewardCommand{gift}), "AfterUpdateRewardCommand(rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1})",
     {"coin 0->5", "hammer 0->1", "appUpdateReward {coin: 5, hammer: 1}"}},
    {R"("returnGift":{"needReward":true})", Run(AppPlayerReturnRewardCommand{gift}),
     "AppPlayerReturnRewardCommand(rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /returnGift=null)",
     {"coin 0->5", "hammer 0->1", "playerReturn {coin: 5, hammer: 1}"}},
    {"", Run(FacebookLoginRewardCommand{}), "FacebookLoginRewardCommand()",
     R"(+/items/0={"id":"coin","count":1000} /facebook/loginRewarded=true)", {"coin 0->1000", "facebookLogin {coin: 1000}"}},
    {"", Run(GiftLinkRewardsCommand{"spring", gift}),
     "GiftLinkRewardsCommand(giftLinkName: spring; rewards: ItemReward coin:5,ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /giftLink={"received1":"spring","received1TimeMillis":1700000000000})",
     {"coin 0->5", "hammer 0->1", "giftLink {coin: 5, hammer: 1}"}},
    {"", Run(TransferRewardsCommand(gift, StatRewardType::wheelOfFortune, 3)),
     "TransferRewardsCommand(rewardType: wheelOfFortune; rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1})",
     {"coin 0->5", "hammer 0->1", "wheelOfFortune3 {coin: 5, hammer: 1}"}},
    {R"("wheelOfFortune":{"progress":4})", Run(WheelOfFortuneProgressResetCommand{}), "WheelOfFortuneProgressResetCommand()",
     "/wheelOfFortune=null", {}},
    // ---- towns and rooms
    {R"("items":[{"id":"material1","count":9},{"id":"material2","count":9}])", Run(RestoreBuildingCommand{1}),
     "RestoreBuildingCommand(buildingId: 1)",
     R"(/items/0/count=7 /buildings/1/stateId=2 /buildings/1/disenchantedTimes=1 +/buildings/2={"id":2,"stateId":1})",
     {"material1 9->7", "building 1 step 1 available"}},
    {R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":2},{"id":3,"stateId":2},{"id":4,"stateId":1}],"items":[{"id":"material12","count":3},{"id":"material9","count":3}])",
     Run(RestoreBuildingCommand{4}), "RestoreBuildingCommand(buildingId: 4)",                      // the first of two steps
     "~/items/1 ~/items/0 /buildings/4/disenchantedTimes=1", {"material12 3->0", "material9 3->0", "building 4 step 1 broken"}},
    {"", Run(SetActiveTownCommand{2}), "SetActiveTownCommand(townId: 2)",
     R"(+/buildings/2={"id":27,"stateId":2} +/buildings/3={"id":28,"stateId":1} /towns/activeTownId=2 +/towns/towns/1={"id":2,"regionId":0})",
     {"town 2"}},
    {"", Run(DisenchantRegionCommand{1}), "DisenchantRegionCommand(regionId: 1)", "/towns/towns/0/regionId=1", {}},
    {"", Run(SetRandomBuildingCommand{4}), "SetRandomBuildingCommand(id: 4)", "/towns/towns/0/randomBuildingIdAtTheEnd=4", {}},
    {"", Run(SetTutorialBackToFirstTownShownCommand{true}), "SetTutorialBackToFirstTownShownCommand(value: True)",
     "/tutorial/backToFirstTown=true", {}},
    {"", Run(SetTutorialHouseComixShownCommand{3}), "SetTutorialHouseComixShownCommand(buildingId: 3)",
     "/tutorial/houseComixShown=[3]", {}},
    {"", Run(SetTutorialTownIntroShownCommand{1}), "SetTutorialTownIntroShownCommand(townId: 1)", "/tutorial/townComixShown=[1]",
     {}},
    {"", Run(MarkTutorForOpenCommand{BoosterId::LIGHTNING, true}), "MarkTutorForOpenCommand(boosterId: LIGHTNING; value: True)",
     "/tutorial/rainbowOpening=true", {}},
    {"", Run(AddTutorRewardCommand{{ItemReward(ItemId::bomb, 3)}}), "AddTutorRewardCommand(rewards: ItemReward bomb:3)",
     R"(+/items/0={"id":"bomb","count":3})", {"bomb 0->3", "tutorReward {bomb: 3}"}},
    {"", Run(ActivateRoomDecorCommand{1, now}), "ActivateRoomDecorCommand(roomDecorId: 1; activated: 1700000000000)",
     R"(+/items/0={"id":"decorCoupon","count":30} /roomDecors={"rooms":[{"id":1,"activated":1700000000000,"state":null,"steps":null}]})",
     {"decorCoupon 0->30"}},
    {"", Run(ActivateRoomDecorCommand{2, now}), "ActivateRoomDecorCommand(roomDecorId: 2; activated: 1700000000000)",
     R"(/roomDecors={"rooms":[{"id":2,"activated":1700000000000,"state":null,"steps":null}]})", {}},
    {R"("items":[{"id":"decorCoupon","count":5}],"roomDecors":{"rooms":[{"id":2,"steps":[1]}]})",
     Run(ApplyRoomDecorVariantCommand{2, 3, 2, 5}),
     "ApplyRoomDecorVariantCommand(roomDecorId: 2; stepIdx: 3; variant: 2; cost: 5)",
     "~/items/0 +/roomDecors/rooms/0/steps/1=0 +/roomDecors/rooms/0/steps/2=0 +/roomDecors/rooms/0/steps/3=2",
     {"decorCoupon 5->0"}},
    {R"("roomDecors":{"rooms":[{"id":2}]})", Run(FinishRoomDecorCommand(2, RoomDecorState::endedComplete)),
     "FinishRoomDecorCommand(roomDecorId: 2; state: endedComplete)", "/roomDecors/rooms/0/state=2", {"room 2 endedComplete"}},
    // ---- live events
    {"", Run(ActivateBundleEventCommand{Meta(EvtType::boatRace)}), "ActivateBundleEventCommand(eventMeta: 12)",
     R"(+/bundleEvents/events/0={"id":12,"activated":1700000000000})", {"activate 12 boatRace", "12 ready"}},
    {Event(EvtType::hourCompetition),
     Run(StartBundleEventCommand{Meta(EvtType::hourCompetition), now + TimeSpan::FromSeconds(1)}),
     "StartBundleEventCommand(eventMeta: 11)", "/bundleEvents/events/0/started=1700000001000", {"start 11 hourCompetition"}},
    {Event(EvtType::piggy), Run(BundleEventPopupShownCommand{static_cast<int>(EvtType::piggy), now + TimeSpan::FromMilliseconds(900)}),
     "BundleEventPopupShownCommand(eventId: 2; timeShown: 2023-11-14T22:13:20.9Z)",
     "/bundleEvents/events/0/lastPopupShownDate=1700000000", {}},
    {Event(EvtType::chest, R"("maxWinLevelNum":12)"), Run(MarkEventAnimationsCommand{static_cast<int>(EvtType::chest)}),
     "MarkEventAnimationsCommand(eventId: 1)", "/bundleEvents/events/0/animationsShown=[12]", {}},
    {Event(EvtType::firstTry), Run(IncrementFirstTryScoreCommand{static_cast<int>(EvtType::firstTry), 12}),
     "IncrementFirstTryScoreCommand(eventId: 5; levelNum: 12)",
     R"(/bundleEvents/events/0/firstTry={"score":1,"prevScore":0,"prevScoreForWinScreen":0,"playedLevels":[12]})", {}},
    {Event(EvtType::firstTry), Run(StoreFirstTryAttemptCommand{12, now}),
     "StoreFirstTryAttemptCommand(levelNum: 12; now: 2023-11-14T22:13:20Z)",
     R"(/bundleEvents/events/0/firstTry={"score":0,"prevScore":0,"prevScoreForWinScreen":0,"playedLevels":[12]})", {}},
    {Event(EvtType::firstTry), Run(TransferFirstTryRewardCommand{static_cast<int>(EvtType::firstTry), gift, 1}),
     "TransferFirstTryRewardCommand(id: 5; activeStepIndex: 1; rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /bundleEvents/events/0/finished=true /bundleEvents/events/0/rewardsTaken=[1])",
     {"coin 0->5", "hammer 0->1", "firstTryReward2 {coin: 5, hammer: 1}"}},
    {Event(EvtType::firstTry), Run(UpdateFirstTryOldScoreCommand{static_cast<int>(EvtType::firstTry), 2}),
     "UpdateFirstTryOldScoreCommand(id: 5; score: 2)",
     R"(/bundleEvents/events/0/firstTry={"score":0,"prevScore":2,"prevScoreForWinScreen":0,"playedLevels":[]})", {}},
    {Event(EvtType::firstTry, R"("firstTry":{"score":3})"),
     Run(UpdateFirstTryOldScoreWinScreenCommand{static_cast<int>(EvtType::firstTry), 2}),
     "UpdateFirstTryOldScoreWinScreenCommand(id: 5; score: 2)", "/bundleEvents/events/0/firstTry/prevScoreForWinScreen=2", {}},
    {Event(EvtType::bracelet, R"("bracelet":{"score":3,"prevScore":1})"),
     Run(UpdateBraceletScoreCommand{static_cast<int>(EvtType::bracelet), 4}), "UpdateBraceletScoreCommand(id: 4; score: 4)",
     "/bundleEvents/events/0/bracelet/score=7", {}},
    {Event(EvtType::bracelet, R"("bracelet":{"score":3,"prevScore":1})"),
     Run(UpdateBraceletPrevScoreCommand{static_cast<int>(EvtType::bracelet)}), "UpdateBraceletPrevScoreCommand(id: 4)",
     "/bundleEvents/events/0/bracelet/prevScore=null", {}},
    {Event(EvtType::bracelet, R"("bracelet":{"score":3})"), Run(TransferBraceletRewardCommand{static_cast<int>(EvtType::bracelet), {ItemReward::Coins(9)}}),
     "TransferBraceletRewardCommand(eventId: 4)",
     R"(+/items/0={"id":"coin","count":9} /bundleEvents/events/0/rewardsTaken=[0] /bundleEvents/events/0/bracelet=null)",
     {"coin 0->9", "braceletReward {coin: 9}"}},
    {Event(EvtType::bracelet, R"("rewardsTaken":[0])"), Run(TransferBraceletRewardCommand{static_cast<int>(EvtType::bracelet), gift}),
     "TransferBraceletRewardCommand(eventId: 4)",                  // takes the prize for the last gem
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /bundleEvents/events/0/finished=true +/bundleEvents/events/0/rewardsTaken/1=1)",
     {"coin 0->5", "hammer 0->1", "braceletReward {coin: 5, hammer: 1}"}},
    {Event(EvtType::segmentOffer), Run(SegmentOfferBoughtProductCommand{static_cast<int>(EvtType::segmentOffer), 1}),
     "SegmentOfferBoughtProductCommand(eventId: 6; productIdx: 1)",
     R"(/bundleEvents/events/0/segmentOffer={"boughtProducts":[1]})", {}},
    {Event(EvtType::segmentOffer), Run(FinishSegmentOfferCommand{static_cast<int>(EvtType::segmentOffer)}),
     "FinishSegmentOfferCommand(eventId: 6)", "/bundleEvents/events/0/finished=true", {}},
    {Event(EvtType::gemFever), Run(IncrementGemFeverLevelCommand{static_cast<int>(EvtType::gemFever)}),
     "IncrementGemFeverLevelCommand(eventId: 9)", R"(/bundleEvents/events/0/gemFever={"currentLevel":1})", {}},
    {Event(EvtType::gemRiver), Run(IncrementGemRiverLevelCommand{static_cast<int>(EvtType::gemRiver)}),
     "IncrementGemRiverLevelCommand(eventId: 10)", R"(/bundleEvents/events/0/gemRiver={"currentLevel":1})", {}},
    {"", Run(ApplyGemFeverRewardCommand{gift}), "ApplyGemFeverRewardCommand(rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1})",
     {"coin 0->5", "hammer 0->1", "gemFeverReward {coin: 5, hammer: 1}"}},
    {"", Run(ApplyGemRiverRewardCommand{gift}), "ApplyGemRiverRewardCommand(rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1})",
     {"coin 0->5", "hammer 0->1", "gemRiverReward {coin: 5, hammer: 1}"}},
    {R"("piggyBank":{"coins":4900})", Run(TransferPiggyCoinsCommand{300}), "TransferPiggyCoinsCommand(amount: 300)",
     "/piggyBank/coins=5000", {}},
    {R"("levels":[{"id":1,"complete":true}])", Run(AssignLevelToBuildingCommand{0}),
     "AssignLevelToBuildingCommand(buildingId: 0)", R"(+/levels/1={"id":2,"complete":false,"attempts":0} /buildings/0/levelId=2)",
     {}},
    {"", Run(WheelOfFortuneProgressIncCommand{true, now}),
     "WheelOfFortuneProgressIncCommand(isPayer: True; now: 2023-11-14T22:13:20Z)",
     R"(/wheelOfFortune={"progress":1,"payerSpinCountLastDay":1,"payerLastSpinTime":1700000000})", {}},
    {"", Run(ApplyDailyBonusCommand{gift}), "ApplyDailyBonusCommand(rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /dailyGift/openedTime=638355968000000000)",
     {"coin 0->5", "hammer 0->1", "dailyBonus {coin: 5, hammer: 1}"}},
    {Event(EvtType::levelOfTheDay), Run(LevelOfTheDayUpdateCommand{static_cast<int>(EvtType::levelOfTheDay), now}),
     "LevelOfTheDayUpdateCommand(eventId: 7; now: 2023-11-14T22:13:20Z)",
     R"(/bundleEvents/events/0/started=1699913600000 /bundleEvents/events/0/levelOfTheDay={"dayIndex":1,"stepState":1})", {}},
    {Event(EvtType::levelOfTheDay, R"("levelOfTheDay":{"stepState":1})"),
     Run(LevelOfTheDayFinishLevelCommand{static_cast<int>(EvtType::levelOfTheDay), true}),
     "LevelOfTheDayFinishLevelCommand(eventId: 7; success: True)", "/bundleEvents/events/0/levelOfTheDay/stepState=2",
     {"won 1 tier 1"}},
    {Event(EvtType::levelOfTheDay, R"("levelOfTheDay":{"stepState":2})"),
     Run(LevelOfTheDayTransferRewardCommand{static_cast<int>(EvtType::levelOfTheDay), gift}),
     "LevelOfTheDayTransferRewardCommand(eventId: 7; rewards: ItemReward coin:5, ItemReward hammer:1)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /bundleEvents/events/0/levelOfTheDay/stepState=3 /levelOfTheDay={"activeStep":1})",
     {"coin 0->5", "hammer 0->1", "levelOfTheDay1 {coin: 5, hammer: 1}"}},
    // ---- competitions
    {R"("tournaments":{"active":[{"id":3,"score":40}]})", Run(UpdateTOScoreCommand{3, 25}),
     "UpdateTOScoreCommand(toId: 3; score: 25)", "/tournaments/active/0/score=65", {}},
    {R"("tournaments":{"active":[{"id":3}]})", Run(UpdatePlayerPositionCommand{4, 3}),
     "UpdatePlayerPositionCommand(position: 4; id: 3)", "/tournaments/active/0/position=4", {}},
    {R"("tournaments":{"active":[{"id":3}]})", Run(UpdateOldGroupScoreCommand{70, 3}),
     "UpdateOldGroupScoreCommand(score: 70; eventId: 3)", "/tournaments/active/0/oldGroupScore=70", {}},
    {R"("tournaments":{"active":[{"id":3}]})", Run(UpdateOldPersonalScoreCommand{70, 3}),
     "UpdateOldPersonalScoreCommand(score: 70; id: 3)", "/tournaments/active/0/oldPersonalScore=70", {}},
    {Event(EvtType::tournament),
     [](TestGame& test) { test.commandsOld.Execute(TransferTournamentGoalRewardsCommand{gift, test.player().bundleEvents.Get(3), 50}); },
     "TransferTournamentGoalRewardsCommand(rewards: ItemReward coin:5,ItemReward hammer:1; goal: 50)",
     R"(+/items/0={"id":"coin","count":5} +/items/1={"id":"hammer","count":1} /bundleEvents/events/0/rewardsTaken=[50])",
     {"coin 0->5", "hammer 0->1", "goal50 {coin: 5, hammer: 1}"}},
    {"", Run(InitPersistentTournamentCommand{2}), "InitPersistentTournamentCommand(tntKind: 2)",
     R"(/tournaments/persistent=[{"kind":2,"leagueNum":1,"nextLeagueAdd":null}])", {}},
    {R"("tournaments":{"persistent":[{"kind":2,"leagueNum":4}]})", Run(InitLeagueNumCommand{Meta(EvtType::tournament)}),
     "InitLeagueNumCommand(event: 3)", "/tournaments/persistent/0/leagueNum=1", {}},
    {"", Run(TransferPrizesCommand{{{.count = 2, .itemId = ItemId::pick}}, StatRewardType::goal, 1}), "TransferPrizesCommand()",
     R"(+/items/0={"id":"pick","count":2})", {"pick 0->2", "goal1 {pick: 2}"}},
    {Event(EvtType::hourCompetition), Run(HCSetGroupCommand{static_cast<int>(EvtType::hourCompetition), "g7"}),
     "HCSetGroupCommand(bundleId: 11; groupId: g7)",
     R"(/bundleEvents/events/0/hourCompetition={"groupId":"g7","scoreStamps":[]})", {}},
    {Event(EvtType::hourCompetition, R"("started":1699999669100,"hourCompetition":{"groupId":"g7"})"),
     Run(HCAddScoreCommand{static_cast<int>(EvtType::hourCompetition), 12, now}), "HCAddScoreCommand(id: 11; score: 12)",
     R"(/bundleEvents/events/0/hourCompetition/score=12 +/bundleEvents/events/0/hourCompetition/scoreStamps/0={"time":330,"score":12})",
     {}},
    {Event(EvtType::hourCompetition, R"("started":1699990000000,"hourCompetition":{"groupId":"g7"})"),
     Run(HCActivePhaseEndedCommand{static_cast<int>(EvtType::hourCompetition), true, 12, now}),
     "HCActivePhaseEndedCommand(id: 11; isWin: True; score: 12)", "/bundleEvents/events/0/hourCompetition/activePhaseEnded=true",
     {"11 won with 12 rainingHearts"}},
    {Event(EvtType::hourCompetition), Run(HCFinishCommand{static_cast<int>(EvtType::hourCompetition)}), "HCFinishCommand(id: 11)",
     "/bundleEvents/events/0/finished=true", {}},
    {Event(EvtType::boatRace), Run(BRCreateSessionCommand{static_cast<int>(EvtType::boatRace), "g7", now, BoatRaceStartContext::autoStart}),
     "BRCreateSessionCommand(groupId: g7; now: 2023-11-14T22:13:20Z; bundleId: 12)",
     R"(/bundleEvents/events/0/boatRace={"currentSession":{"groupId":"g7","scoreStamps":[],"startTime":1700000000,"enemiesIds":[],"enemiesScores":[]},"sessionsCount":1})",
     {"12 race 1 by auto"}},
    {Race(), Run(BRAddScoreCommand{static_cast<int>(EvtType::boatRace), 1, now + TimeSpan::FromMilliseconds(150500)}),
     "BRAddScoreCommand(bundleId: 12; scoreToAdd: 1)",
     R"(/bundleEvents/events/0/boatRace/currentSession/score=1 +/bundleEvents/events/0/boatRace/currentSession/scoreStamps/0={"time":150,"score":1})",
     {}},
    {Race(), Run(BRSetFinishedCommand{static_cast<int>(EvtType::boatRace)}), "BRSetFinishedCommand(bundleId: 12)",
     "/bundleEvents/events/0/boatRace/currentSession/finished=true", {}},
    {Race(), Run(BRFinishSessionCommand{static_cast<int>(EvtType::boatRace), 3}), "BRFinishSessionCommand(bundleId: 12; playerPlace: 3)",
     "/bundleEvents/events/0/boatRace/currentSession=null /bundleEvents/events/0/boatRace/lastSessionPlace=3", {}},
    {Race(),
     Run(BRUpdateScoresCommand{static_cast<int>(EvtType::boatRace), {{.userId = "u1", .score = 3}, {.userId = "u2", .score = 17}}, now}),
     "BRUpdateScoresCommand(bundleId: 12; competitors: u1:3,u2:17; now: 2023-11-14T22:13:20Z)",
     R"(+/bundleEvents/events/0/boatRace/currentSession/enemiesIds/0="u1" +/bundleEvents/events/0/boatRace/currentSession/enemiesIds/1="u2" +/bundleEvents/events/0/boatRace/currentSession/enemiesScores/0=3 +/bundleEvents/events/0/boatRace/currentSession/enemiesScores/1=15)",
     {}},
    // ---- developers
    {coins, Run(AdmSetItemsCommand{ItemId::coin, 10, false}), "AdmSetItemsCommand(itemId: coin; value: 10; add: False)", "/items/0/count=10",
     {"coin 1000->10"}},
    {R"("items":[{"id":"rocket","count":1,"infiniteTimeEnd":1700000600}])", Run(AdmSetInfiniteItem{ItemId::rocket, false, 900}),
     "AdmSetInfiniteItem(itemId: rocket; seconds: 900; add: False)", "/items/0/infiniteTimeEnd=1700000000", {}},
    {"", Run(AdmSetInfiniteItem{ItemId::rocket, false, 900}), "", "", {}},
    {R"("lives":{"livesRefillTimeEnd":1600000000})", Run(AdmSetLivesCommand{-2, 600, true}),   // at first, no life is missing
     "AdmSetLivesCommand(addLives: -2; addUnlimited: 600; clearUnlimited: True)",
     "/lives/livesRefillTimeEnd=1700003600 /lives/townLives/0/livesRefillTimeEnd=1700003600", {"lives -2"}},
    {R"("lives":{"livesRefillTimeEnd":0,"extraLives":1})", Run(AdmSetLivesCommand{-6, 0, false}),
     "AdmSetLivesCommand(addLives: -6; addUnlimited: 0; clearUnlimited: False)",
     "/lives/livesRefillTimeEnd=1700009000 /lives/extraLives=null /lives/townLives/0/livesRefillTimeEnd=1700009000 /lives/townLives/0/extraLives=null",
     {"lives -6"}},
    {R"("levels":[{"id":7,"attempts":3}])", Run(AdmSetCampaignProgressCommand{1}), "AdmSetCampaignProgressCommand(progress: 1)",
     "/levels/0/id=1 /levels/0/complete=true /levels/0/attempts=1", {}},
    {Event(EvtType::tournament) + R"(,"tournaments":{"active":[{"id":3,"score":5}]})", Run(AdmRemoveBundleEventCommand{3}),
     "AdmRemoveBundleEventCommand(bundleEventId: 3)", "~/bundleEvents/events/0 /tournaments/active=null", {}},
    {Event(EvtType::piggy), Run(AdmEventStateCommand{2, [](Player& player, EventState& state) { state.finished = true, player.piggyBank.coins = 9; }}),
     "AdmEventStateCommand(eventId: 2)", "/bundleEvents/events/0/finished=true /piggyBank/coins=9", {}},
    {Race(), Run(AdmSetBRScoreCommand{12, 14}), "AdmSetBRScoreCommand(brId: 12; score: 14)", "/bundleEvents/events/0/boatRace/currentSession/score=14", {}},
    {"", Run(AdmUpdateStateCommand{[](Player& player) { player.tracking.firstPurchaseProgress = 4; }}), "AdmUpdateStateCommand()",
     "/tracking/firstPurchaseProgress=4", {}},
};
// clang-format on

// Removes members that are null. The journal contains them, but the expected changes in the table are shorter without them.
static JsonValue WithoutNulls(JsonValue value) {
    if (value.IsObject()) {
        std::erase_if(value.Members(), [](const JsonValue::Member& member) { return member.second.IsNull(); });
        for (auto& [name, member] : value.Members()) member = WithoutNulls(member);
    }
    return value;
}

static std::string Describe(const JsonValue& operations) {
    std::string text;
    for (const JsonValue& operation : operations.Items()) {
        const std::string& op = operation["op"].Text();
        text += (text.empty() ? "" : " ") + std::string(op == "add" ? "+" : op == "remove" ? "~" : "") + operation["path"].Text();
        if (op != "remove") text += "=" + WithoutNulls(operation["value"]).ToText();
    }
    return text;
}

TEST_CASE("Each command makes its changes, and its journal entry repeats them") {
    for (const Row& row : rows) {
        CAPTURE(row.entry);
        EventGame test(row.has);
        test.playGamesUserId = "g1";
        JsonValue state = test.Tree();
        row.run(test);
        std::string entry, changes;
        if (!test.Journal().empty()) {
            PlayerPatchDto patch = test.Journal().back().Read();
            entry = fmt::format("{}({})", patch.cmd, patch.cmdArgs);
            JsonValue operations = JsonValue::Parse(patch.diff.text);
            changes = Describe(operations);
            JsonPatch::Apply(state, operations);
        }
        CHECK(entry == row.entry);
        CHECK(changes == row.changes);
        CHECK(test.told == row.told);
        CHECK(JsonPatch::Differences(state, test.Tree()) == std::vector<std::string>());
        CHECK(test.warnings == TestGame::Lines());
    }
}

// Replaces every number by the greatest or smallest possible one, except in ids, kinds and versions.
static void PutInto(JsonValue& value, bool greatest) {
    if (value.IsInteger()) {
        const bool isLong = value.Integer() > INT32_MAX;
        value = isLong ? (greatest ? INT64_MAX : INT64_MIN) : (greatest ? INT32_MAX : INT32_MIN);
    } else if (value.IsArray()) {
        for (JsonValue& item : value.Items()) PutInto(item, greatest);
    } else if (value.IsObject()) {
        for (auto& [name, member] : value.Members())
            if (name != "id" && name != "kind" && name != "stateId" && name != "version") PutInto(member, greatest);
    }
}

// The sanitizers watch this test: no sum may overflow, whatever a server or a file contains.
TEST_CASE("A saved state with absurd numbers can still be read, whatever command changes it") {
    for (const Row& row : rows) {
        for (bool greatest : {false, true}) {
            CAPTURE(row.entry);
            EventGame test(row.has);
            JsonValue state = JsonValue::Parse(test.Json());
            PutInto(state, greatest);
            test.Load(DeserializePlayer(test.platform, state.ToText()));
            try {
                row.run(test);
            } catch (const Error&) { // the command refused to run
            }
            CHECK_NOTHROW(DeserializePlayer(test.platform, test.Json()));
        }
    }
}
