#include "ui/services/Offers.h"
#include <filesystem>
#include "commands/families/Adm.h"
#include "commands/families/EventLifecycle.h"
#include "commands/families/TownCommands.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "events/core/EventCalendar.h"
#include "foundation/EvtType.h"
#include "foundation/GameSettings.h"
#include "offers/DuvadeOfferPopup.h"
#include "offers/OfferManager.h"
#include "offers/Piggy.h"
#include "offers/SegmentOfferPopup.h"
#include "offers/StepPopups.h"
#include "player/gamedata/EventMetaDto.h"
#include "shop/ScriptedStore.h"
#include "tests/helpers/Decorator.h"
#include "tests/helpers/Way.h"
#include "tools/gameserver/OfferDesk.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/tooltips/FlexibleTooltip.h"

// A player who buys every offer and takes every gift.

namespace {

constexpr int piggy = 101, house = 102, nextHouse = 103, fever = 104, river = 105;
const Beginning begins{.level = 45, .coins = 90, .lives = 5};
std::string Beside(const char* name) { return std::filesystem::path(__FILE__).replace_filename(name); }

struct Buyer : ScriptedPlayer {
    using Events = std::vector<std::pair<int, EvtType>>;
    explicit Buyer(const ScriptedPlayer& player) : ScriptedPlayer(player) {}
    int free = 0, received = 0, inPig = 0;
    Events today;

    const Player& State() const { return game->playerProxy.Get(); }
    int Coins() const { return State().items.GetCoins(); }

    // Replaces the live events by those in `today`.
    void Begin() {
        const DateTime now = ServerTime::GetUtcNow();
        if (const int coins = std::exchange(inPig, 0))
            game->commands.ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) { player.piggyBank.coins = coins; }});
        auto& loaded = game->liveEvents.loaded.emplace();
        for (auto [id, type] : today) {
            BundleEventMeta& meta = loaded.emplace_back(BundleEventMeta{
                .id = id,
                .tpe = type,
                .name = EnumName(type),
                .start = now,
                .pass = now + TimeSpan::FromDays(2),
                .end = now + TimeSpan::FromDays(3),
            });
            if (type == EvtType::segmentOffer) {
                meta.durationMinutes = id == nextHouse ? 1 : 24 * 60;
                meta.segmentOffer = HouseOfTheCalendar();
            }
            if (!State().bundleEvents.Contains(id)) game->commandsOld.Execute(ActivateBundleEventCommand{meta});
        }
    }
    std::optional<SegmentOffer> HouseOfTheCalendar() const {
        const JsonValue calendar = JsonValue::Parse(Resources::LoadText("events/calendar.json").value(), "", JsonValue::Dialect::relaxed);
        const JsonValue file = EventCalendar::MakeEventsFile(calendar, {}, ServerTime::GetUtcNow(), [](const std::string&) {});
        for (auto& entry : file["events"].Items()) {
            if (entry["tpe"].Text() != "segmentOffer") continue;
            EventMetaDto dto;
            ReadJson(entry, dto);
            return MakeEventMeta(
                       dto, [this](const std::string& id) { return game->context.catalogue.GetProduct(id); }, [](const std::string&) {})
                .segmentOffer;
        }
        throw Error("The calendar has no house");
    }

    // Goes to the map and waits until nothing opens by itself any more.
    void GoToMap() {
        const auto show = std::exchange(onShow, {});
        Start();
        Wait("the events file", [this] { return game->liveEvents.loaded.has_value(); });
        Begin();
        WaitForMap();
        Settle();
        onShow = show;
    }
    void Settle() {
        isQuiet = false;
        Wait(
            "a quiet town",
            [this] {
                DoTown();
                return isQuiet;
            },
            600);
    }
    void GoOn(TownMain& town) override {
        if (seeksLevel) ScriptedPlayer::GoOn(town);
        else isQuiet = true;
    }
    bool DoTown() override {
        if (World::FindFirst<SimpleRewardsScreen>()) Receive();
        if (seeksLevel) return ScriptedPlayer::DoTown();
        // The house of offers opens by itself once a day. The town counts as quiet even while the house is open.
        isQuiet |= World::FindFirst<SegmentOfferPopup>() != nullptr;
        return !isQuiet && ScriptedPlayer::DoTown();
    }
    void StartAgainAndGoToMap(float hoursLater = 0) {
        StartAgain(hoursLater);
        GoToMap();
    }

    // Closes the screen that shows the goods that were bought. They already belong to the player.
    void Receive() {
        auto& goods = Wait<SimpleRewardsScreen>();
        Tap(*goods.okBtn);
        WaitUntilGone<SimpleRewardsScreen>();
        ++received;
    }
    template<class Popup> Popup& Open(const char* button) {
        Tap(std::string(button) + "/rootClickable");
        return Wait<Popup>();
    }
    template<class Popup> void Close() {
        Tap(*World::FindFirst<Popup>()->closeBtn);
        WaitUntilGone<Popup>();
    }

    void SeesNoOffers();
    void BuyPiggyTwice();
    void BuyHouse();
    void BuyHouseThatEnds();
    void TakeBothChains();
    void BuyPersonalOffers();
    static bool HasServer() { return !GameSettings::Get().offersServer.empty(); }
    void WaitForOffer(const std::string& marker); // `marker`: the moment of the game to which the offer belongs

    // ---- chains
    int Level(int id) const {
        return (id == fever ? State().bundleEvents.Get(id).gemFever : State().bundleEvents.Get(id).gemRiver).currentLevel;
    }
    static StepTab* Current() {
        for (auto* tab : World::FindAll<StepTab>())
            if (tab->buyBtn->object->IsActiveInTree()) return tab;
        return nullptr;
    }
    void TapStep() {
        Wait("the next step", [] { return Current() && Current()->buyBtn->IsInteractable(); }, 90);
        Tap(*Current()->buyBtn);
    }
    void TakeStep(int id) {
        const int before = Level(id);
        TapStep();
        free += !GemFeverGemRiverRewards::GetStep(id == fever ? EvtType::gemFever : EvtType::gemRiver, before).inApp;
        Wait("the step", [&] { return Level(id) > before; }, 90);
        if (GemFeverGemRiverRewards::GetStep(id == fever ? EvtType::gemFever : EvtType::gemRiver, before).inApp) ++received;
    }
    void TakeUpTo(int id, int level) {
        while (Level(id) < level) TakeStep(id);
    }

private:
    bool isQuiet = false, seeksLevel = false;
};

void Buyer::SeesNoOffers() {
    today = {{piggy, EvtType::piggy}, {house, EvtType::segmentOffer}, {fever, EvtType::gemFever}, {river, EvtType::gemRiver}};
    GoToMap();
    Frames(6);
    if (World::FindFirst<PiggyEventBtn>() || World::FindFirst<StepOfferBtn>() || World::FindFirst<SegmentOfferEventBtn>() ||
        World::FindFirst<DuvadeEventBtn>())
        throw Error("An offer is shown although there is no store");
}

void Buyer::BuyPiggyTwice() {
    inPig = 3600;
    today = {{piggy, EvtType::piggy}};
    GoToMap();
    Frames(6);
    Show("town");
    for (int time : {1, 2}) {
        auto& popup = Open<PiggyPopup>("PiggyEventBtn");
        if (time == 1) Show("piggy");
        Tap(*popup.buyBtn);
        WaitUntilGone<PiggyPopup>();
        Frames(1.5f);
    }
    Wait("the pig's coins", [this] { return Coins() == 90 + 3600; });
    Wait("the coins of the first payment", [this] { return Coins() == 90 + 2 * 3600; });
    received += 2;
}

void Buyer::BuyHouse() {
    today = {{house, EvtType::segmentOffer}};
    GoToMap();
    auto* popup = &Wait<SegmentOfferPopup>();
    Show("house");
    auto window = [&](size_t number) -> SegmentOfferHouseWindow& {
        return *popup->pack3->GetAllInChildren<SegmentOfferHouseWindow>()[number];
    };
    Tap(*window(0).buyBtn);
    Frames(0.4f);
    Show("a-window-opens");
    Receive();
    --received;
    ++free;
    Wait<SegmentOfferPopup>();
    Tap(*window(1).buyBtn);
    Receive();
    Wait<SegmentOfferPopup>();
    Tap(*window(2).buyBtn);
    Close<SegmentOfferPopup>();
    Wait("a late payment", [this] { return !State().inAppProducts.delayed.empty(); });
    Frames(1.2f);
    Show("something-waits");
    popup = &Open<SegmentOfferPopup>("SegmentOfferEventBtn");
    Receive();
    Frames(1.4f);
    Show("the-gift");
    Receive();
    --received;
    Wait<SegmentOfferPopup>();
    Show("sold-out");
    Close<SegmentOfferPopup>();
    if (!State().bundleEvents.Get(house).finished) throw Error("The house isn't sold out");
}

void Buyer::BuyHouseThatEnds() {
    today = {{nextHouse, EvtType::segmentOffer}};
    StartAgainAndGoToMap();
    auto& popup = Wait<SegmentOfferPopup>();
    Tap(*popup.pack3->GetAllInChildren<SegmentOfferHouseWindow>()[1]->buyBtn);
    Close<SegmentOfferPopup>();
    Wait("the event's end", [] { return !World::FindFirst<SegmentOfferEventBtn>(); }, 70);
    Receive();
}

void Buyer::TakeBothChains() {
    today = {{fever, EvtType::gemFever}, {river, EvtType::gemRiver}};
    StartAgainAndGoToMap();
    auto have = [this] {
        return std::array{Coins(), State().items.GetAmount(ItemId::pick), State().items.GetAmount(ItemId::hammer),
                          State().items.GetAmount(ItemId::hand)};
    };
    const auto before = have();
    Open<GemRiverPopup>("GemRiverEventBtn");
    Frames(1);
    Show("river");
    TakeUpTo(river, 3);
    TapStep();
    Close<GemRiverPopup>();

    Open<GemFeverPopup>("GemFeverEventBtn");
    Show("fever");
    TakeStep(fever);
    Frames(0.5f);
    Show("a-step-flies");
    TakeUpTo(fever, 3);
    Wait("the river's first payment", [this] { return !State().inAppProducts.delayed.empty(); });
    TakeUpTo(fever, 6);
    TapStep(); // the store cancels this payment
    Frames(2);
    TakeUpTo(fever, 9);
    TapStep(); // the store doesn't reply to this payment
    Frames(62);
    TakeUpTo(fever, 12);
    TapStep();
    Frames(2);
    StartAgainAndGoToMap(); // the payment arrives at the next start
    Open<GemFeverPopup>("GemFeverEventBtn");
    Wait("the step that was paid for", [this] { return Level(fever) == 13; });
    ++received;
    TakeUpTo(fever, 27);
    WaitUntilGone<GemFeverPopup>();

    Open<GemRiverPopup>("GemRiverEventBtn");
    Wait("the step that was paid for", [this] { return Level(river) == 4; });
    ++received;
    Frames(1.9f);
    Show("cards-hop");
    TakeUpTo(river, 51);
    WaitUntilGone<GemRiverPopup>();
    const auto after = have();
    const std::array all{213'900 + 212'900, 55 + 39, 52 + 65, 30 + 33};
    for (size_t i = 0; i < all.size(); ++i)
        if (after[i] - before[i] != all[i])
            throw Error(fmt::format("The chains gave {1} instead of {2} of item {0} (0 coins, 1 picks, 2 hammers, 3 hands)", i,
                                    after[i] - before[i], all[i]));
}

// Adds the offer that a server would send for a certain moment of the game. `marker` is the name of this moment.
void AddOffer(Game& game, const std::string& marker, int lasts = 0) {
    DuvadeOfferDto offer;
    ReadJson(OfferDesk::Find(marker), offer);
    offer.marker = marker;
    const auto seconds = offer.expires + lasts; // `expires` is a duration here; 0: until the marker occurs again
    if (seconds != 0) offer.expires = seconds + ServerTime::GetUtcNow().ToUnixSeconds();
    game.app.Get<DuvadeModule>().AddOffer(offer);
}
void Buyer::WaitForOffer(const std::string& marker) {
    if (!HasServer()) return AddOffer(*game, marker);
    Wait("the server's offer", [&] { return OfferManager::Of(game->app).personal.TryGetOfferForShow(marker); });
}

void Buyer::BuyPersonalOffers() {
    today = {};
    StartAgainAndGoToMap();
    auto buy = [this](const char* picture) {
        auto& popup = Wait<DuvadeOfferPopup>();
        Show(picture);
        Tap(*popup.object->GetAllInChildren<DuvadeOfferPopupTile>().front()->buyBtn);
    };
    auto buyAndClose = [&](const char* picture) {
        buy(picture);
        Receive();
        Wait<DuvadeOfferPopup>();
        Close<DuvadeOfferPopup>();
    };
    const auto show = std::exchange(onShow, {});
    Decorator decorator(*this);
    decorator.EnterRoom(RoomDecors::firstRoomId);
    decorator.WatchIntro();
    onShow = show;
    game->commands.ExecuteOrFail(AdmSetItemsCommand{ItemId::decorCoupon, 0, false});
    if (!HasServer()) AddOffer(*game, "roomDecorNoCoupons", 3600); // a server sends this offer itself
    decorator.PullRing();
    buyAndClose("offer-in-a-room");
    decorator.WaitForScreen();
    decorator.LeaveRoom();

    seeksLevel = true;
    // This player must lose the next level. So `badDay` makes OpenNextLevel() take no boosters: the offers have given the player
    // unlimited ones, with which the level can't be lost.
    badDay = State().CampaignProgress() + 1;
    OpenNextLevel();
    seeksLevel = false;
    Wait("the curtain", [] { return UiManager::GetUI<CurtainUI>(); }, 3);
    WaitForOffer("startGame");
    buyAndClose("offer-at-the-start");
    Wait("the first move", [] { return IsMyTurn(); });
    if (PlayMoves(true) != End::outOfMoves) throw Error("The level can't be lost");
    WaitForOffer("preDefeat");
    Tap(*Wait<PreDefeatPopup>().buyBtn);
    buyAndClose("offer-when-moves-run-out");
    Wait("the first move", [] { return IsMyTurn(); });
    if (PlayMoves(true) != End::outOfMoves) throw Error("The level can't be lost");
    Tap(*Wait<PreDefeatPopup>().closeBtn);
    SeeFilm();
    Tap(*Wait<RetryMatch3Popup>().closeBtn);
    WaitForOffer("endGame");
    WaitForMap();
    buy("offer-after-the-level");
    Frames(2);
    const int before = received;
    StartAgainAndGoToMap(25); // 25 hours later, so that the offer has ended when the payment arrives
    if (received == before) Receive();
}

// ---- for ./run kill, which kills the game between the tap on a price and the end of the next start

const Buyer::Events allOffers{
    {piggy, EvtType::piggy}, {house, EvtType::segmentOffer}, {fever, EvtType::gemFever}, {river, EvtType::gemRiver}};

// Waits for the store's deliveries, and opens each offer whose goods wait to be taken.
void TakeWhatIsOwed(ScriptedPlayer& player) {
    Buyer buyer(player);
    buyer.today = allOffers;
    buyer.GoToMap();
    if (World::FindFirst<SegmentOfferPopup>()) buyer.Close<SegmentOfferPopup>();
    buyer.Wait(
        "the end of all deliveries", [] { return std::ranges::all_of(PaymentLog::Read().payments, &PaymentLog::Payment::confirmed); }, 20);
    buyer.Settle();
    const auto isOwed = [&](int id) {
        return OfferManager::Of(buyer.game->app)
            .FindOwed(id == house   ? OfferKind::house
                      : id == fever ? OfferKind::gemFever
                                    : OfferKind::gemRiver,
                      id)
            .has_value();
    };
    while (isOwed(house)) {
        buyer.Open<SegmentOfferPopup>("SegmentOfferEventBtn");
        buyer.Receive();
        buyer.Wait<SegmentOfferPopup>();
        buyer.Close<SegmentOfferPopup>();
    }
    if (isOwed(fever))
        buyer.Open<GemFeverPopup>("GemFeverEventBtn"), buyer.Wait("the fever's step", [&] { return !isOwed(fever); }),
            buyer.Close<GemFeverPopup>();
    if (isOwed(river))
        buyer.Open<GemRiverPopup>("GemRiverEventBtn"), buyer.Wait("the river's step", [&] { return !isOwed(river); }),
            buyer.Close<GemRiverPopup>();
    if (OfferManager::Of(buyer.game->app).FindOwed(OfferKind::personal, 0)) {
        buyer.Open<DuvadeOfferPopup>("DuvadeEventBtn");
        buyer.Receive();
        buyer.Wait<DuvadeOfferPopup>();
        buyer.Close<DuvadeOfferPopup>();
    }
    buyer.Wait("the delivery of everything that was paid", [&] { return buyer.State().inAppProducts.delayed.empty(); }, 30);
}
std::string PaidAndReceived(ScriptedPlayer& player) {
    const Player& state = player.game->playerProxy.Get();
    JsonValue paid = JsonValue::Array(), all = JsonValue::Object();
    for (auto& payment : PaymentLog::Read().payments) paid.Items().push_back(payment.productId);
    all["paid"] = paid;
    all["owed"] = static_cast<int>(state.inAppProducts.delayed.size());
    all["fever"] = state.bundleEvents.Get(fever).gemFever.currentLevel;
    all["river"] = state.bundleEvents.Get(river).gemRiver.currentLevel;
    all["windows"] = static_cast<int>(state.bundleEvents.Get(house).segmentOffer.boughtProducts.size());
    int bundles = 0;
    for (auto& offer : OfferManager::Of(player.game->app).personal.OfferList())
        for (auto& bundle : offer.bundles) bundles += bundle.bought;
    all["bundles"] = bundles;
    for (ItemId item : {ItemId::coin, ItemId::bomb, ItemId::rocket, ItemId::rainbow, ItemId::pick, ItemId::hammer, ItemId::hand})
        all[ItemIdTools::Name(item)] = state.items.GetAmount(item);
    return all.ToText();
}

// Buys each offer in turn, and takes the gifts between them.
void BuyInTurns(ScriptedPlayer& player) {
    Buyer buyer(player);
    buyer.today = allOffers;
    buyer.GoToMap();
    if (World::FindFirst<SegmentOfferPopup>()) buyer.Close<SegmentOfferPopup>();
    auto buy = [&](const std::string& what, auto&& act) {
        buyer.AllOrNothing(what, [&] {
            act();
            buyer.Frames(1);
            buyer.StartAgain();
            TakeWhatIsOwed(buyer);
        });
    };
    buyer.game->commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& state) {
        state.bundleEvents.Get(fever).gemFever.currentLevel = 2;
        state.bundleEvents.Get(river).gemRiver.currentLevel = 3;
    }});
    for (size_t window : {0, 1}) {
        buyer.game->commands.ExecuteOrFail(AdmUpdateStateCommand{[](Player& state) { state.piggyBank.coins = 3600; }});
        auto& pig = buyer.Open<PiggyPopup>("PiggyEventBtn");
        buy("the pig", [&] { buyer.Tap(*pig.buyBtn); });
        buyer.Open<GemFeverPopup>("GemFeverEventBtn");
        buy("a step of gem fever", [&] { buyer.TapStep(); });
        buyer.Open<GemRiverPopup>("GemRiverEventBtn");
        buy("a step of gem river", [&] { buyer.TapStep(); });
        auto& windows = buyer.Open<SegmentOfferPopup>("SegmentOfferEventBtn");
        buy("a window", [&] { buyer.Tap(*windows.pack3->GetAllInChildren<SegmentOfferHouseWindow>()[window]->buyBtn); });
        AddOffer(*buyer.game, "endGame");
        World::FindFirst<TownMain>()->taskManager.Enqueue(*buyer.game->app.Get<DuvadeModule>().CreateOfferPopup("endGame"));
        auto& basket = buyer.Wait<DuvadeOfferPopup>();
        buy("a personal offer", [&] { buyer.Tap(*basket.object->GetAllInChildren<DuvadeOfferPopupTile>()[window]->buyBtn); });
    }
}

std::string Play(ScriptedPlayer& player) {
    Buyer buyer(player);
    GameSettings::UseStore("none"); // the setting of the released game
    buyer.StartAgain();
    buyer.SeesNoOffers();
    GameSettings::UseStore(Beside("offers.store.json"));
    buyer.StartAgain();
    buyer.BuyPiggyTwice();
    buyer.StartAgain();
    buyer.BuyHouse();
    buyer.BuyHouseThatEnds();
    buyer.TakeBothChains();
    buyer.BuyPersonalOffers();
    player.game = buyer.game;
    size_t paid = 0;
    for (auto& payment : PaymentLog::Read().payments) paid += payment.confirmed;
    return fmt::format("{} paid, {} received, {} free", paid, buyer.received, buyer.free);
}

// Begin() makes the live events. An events file from a server would replace them, so eventsUrl is empty.
const Way offers({.begins = begins,
                  .store = Beside("offers.kill.json"),
                  .settings = [](GameSettings& settings) { settings.eventsUrl.clear(); },
                  .ends = "25 paid, 25 received, 63 free",
                  .play = Play,
                  .playForKills = BuyInTurns,
                  .comeBack = TakeWhatIsOwed,
                  .look = PaidAndReceived});

}
