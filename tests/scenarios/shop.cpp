#include "ui/services/Shop.h"
#include <filesystem>
#include "commands/families/Purchases.h"
#include "foundation/GameSettings.h"
#include "shop/BankPopup.h"
#include "shop/BuyBoostersPopup.h"
#include "shop/LivesPopups.h"
#include "shop/ScriptedStore.h"
#include "tests/helpers/ShopCustomer.h"

std::string TryAllButtons(ScriptedPlayer& player); // defined in no-store.cpp

// A customer who visits the shop four times, each time with only 90 coins.

namespace {

struct Customer : ShopCustomer {
    using ShopCustomer::ShopCustomer;
    // Taps a price, and waits for the store's answer.
    void Pay(const BankIapSlot& slot) {
        Tap(*slot.btnBuy);
        Wait("the store's answer", [] { return !World::FindFirst<BankPopup>() || !World::FindFirst<BankPopup>()->loading->IsActive(); });
    }
    const BankIapSlot& Slot(size_t number) { return *Wait<BankPopup>().object->GetAllInChildren<BankIapSlot>().at(number); }
    void PayForCoins() { Pay(Slot(2)); }

    void BuyOnTheMap();
    void BuyBomb();
    void BuyMoves();
    void BuyLives();
};

// The customer buys a pack, looks at the whole list, and cancels a purchase.
void Customer::BuyOnTheMap() {
    Tap(*Town().coinsPane->rootClickable);
    auto& bank = Wait<BankPopup>();
    Frames(0.8f);
    Show("bank");
    Tap(*Slot(0).btnBuy);
    Frames(0.4f);
    Show("asks-the-store");
    Wait("the pack", [this] { return Coins() == 1590; });
    Frames(0.7f);
    Show("coins-fly");
    Frames(3);
    Tap(*bank.object->GetAllInChildren<BankButtonNextSlot>().front()->btnNext);
    Frames(0.35f);
    Show("whole-list-comes");
    Frames(1.2f);
    Show("whole-list");
    const Vec2 list = PlaceOf(*bank.storeContent->Parent());
    Drag(list + Vec2{340, 0}, list - Vec2{660, 0});
    Show("whole-list-scrolls");
    Frames(1);
    const auto slots = Wait<BankPopup>().object->GetAllInChildren<BankIapSlot>();
    Pay(**std::ranges::min_element(slots, {}, [](auto* slot) { return (PlaceOf(*slot) - Screen::Size() / 2).Length(); }));
    Tap(*bank.closeBtn);
    WaitUntilGone<BankPopup>();
}

// Before a level, the customer buys a bomb that costs more than she has.
void Customer::BuyBomb() {
    const LevelPopup& level = OpenLevelPopup();
    Show("level-popup");
    Tap(Booster(level, 0));
    auto& sale = Wait<BuyBoostersPopup>();
    Show("a-bomb");
    Tap(*sale.buyBtn);
    PayForCoins();
    WaitUntilGone<BankPopup>();
    Tap(*sale.buyBtn);
    WaitUntilGone<BuyBoostersPopup>();
    Frames(0.6f);
    Show("bomb-is-chosen");
    if (!level.boosterPanel->GetSelected().IsBoosterSelected(BoosterId::BOMB)) throw Error("The bomb isn't chosen");
}

// In a level, the customer buys more moves. The first payment seems to fail, but its coins arrive later, while she looks for a
// move. She buys a hammer with them.
void Customer::BuyMoves() {
    auto& offer = RunOutOfMoves();
    Show("out-of-moves");
    Tap(*offer.buyBtn);
    PayForCoins();
    if (Coins() != 90) throw Error("Coins came without a payment");
    PayForCoins();
    Wait("the coins", [this] { return Coins() == 1090; });
    Tap(*World::FindFirst<BankPopup>()->closeBtn);
    WaitUntilGone<BankPopup>();
    Tap(*offer.buyBtn);
    WaitUntilGone<PreDefeatPopup>();
    Wait("the board", [] { return IsMyTurn(); });
    Wait("the late delivery", [this] { return Coins() == 1890; });
    Tap(Trick(TrickId::hammer));
    auto& sale = Wait<BuyBoostersPopup>();
    Show("a-hammer");
    Tap(*sale.buyBtn);
    WaitUntilGone<BuyBoostersPopup>();
    Tap(Trick(TrickId::hammer));
    Frames(0.6f);
    Show("aims-the-hammer");
}

// Without a life, the customer buys a refill and goes on to the level.
void Customer::BuyLives() {
    OpenHotel();
    auto& sleeping = Wait<NoLivesPopup>();
    Show("no-lives");
    Tap(*sleeping.replenishBtn);
    PayForCoins();
    WaitUntilGone<BankPopup>();
    Tap(*sleeping.replenishBtn);
    WaitUntilGone<NoLivesPopup>();
    BeginLevel();
}

std::string Script(const char* name) { return std::filesystem::path(__FILE__).replace_filename(name); } // a file beside this one

std::string Play(ScriptedPlayer& player) {
    if (!player.game->app.Get<Shop>().HasBank()) return TryAllButtons(player);
    size_t paid = 0, received = 0, asked = 0;
    const Owner ears;
    UIEventManager::Subscribe(&ears, [&](const UIEvent& event) { received += event.Is<BuyInAppEvent>(); });
    struct {
        const Beginning& begins;
        const char* store;
        void (Customer::*live)();
    } visits[] = {{Customer::visit, "shop.everyday.json", &Customer::BuyOnTheMap},
                  {Customer::visit, "shop.everyday.json", &Customer::BuyBomb},
                  {Customer::visit, "shop.late.json", &Customer::BuyMoves},
                  {Customer::tired, "shop.everyday.json", &Customer::BuyLives}};
    Customer customer(player);
    for (auto& [begins, store, live] : visits) {
        GameSettings::UseStore(Script(store));
        BeginAnew(customer, begins);
        customer.GoToMap();
        if (live == &Customer::BuyOnTheMap) customer.Show("map");
        (customer.*live)();
        const PaymentLog paymentLog = PaymentLog::Read();
        paid += paymentLog.payments.size();
        asked += static_cast<size_t>(paymentLog.asked);
    }
    const std::string all = fmt::format("{} paid, {} received, {} cancelled", paid, received, asked - paid);
    return all == "5 paid, 5 received, 1 cancelled" ? all : throw Error("Expected 5 paid, 5 received, 1 cancelled, not " + all);
}

// ---- for ./run kill, which kills the game between the tap on a price and the end of the next start

// Buys packs and coins in turn, which the store delivers immediately, late, twice or after a restart.
void PayInTurns(ScriptedPlayer& player) {
    Customer customer(player);
    customer.GoToMap();
    for (int i = 0; i < 6; ++i) {
        customer.Tap(*customer.Town().coinsPane->rootClickable);
        customer.Slot(0);
        customer.AllOrNothing(i % 2 == 0 ? "a pack" : "coins", [&] {
            customer.Tap(*customer.Slot(i % 2 == 0 ? 1 : 3).btnBuy);
            customer.Frames(2);
            customer.StartAgain();
            customer.GoToMap();
        });
    }
}
// Waits until the store has nothing left to deliver.
void TakeWhatIsOwed(ScriptedPlayer& player) {
    player.ToMap();
    player.Wait(
        "the end of all deliveries", [] { return std::ranges::all_of(PaymentLog::Read().payments, &PaymentLog::Payment::confirmed); }, 20);
}
std::string PaidAndReceived(ScriptedPlayer& player) {
    const Player& state = player.game->playerProxy.Get();
    JsonValue paid = JsonValue::Array(), all = JsonValue::Object();
    for (auto& payment : PaymentLog::Read().payments) paid.Items().push_back(payment.productId);
    all["paid"] = paid;
    for (ItemId item : {ItemId::coin, ItemId::bomb, ItemId::rocket, ItemId::rainbow, ItemId::pick})
        all[ItemIdTools::Name(item)] = state.items.GetAmount(item);
    return all.ToText();
}

const Way shop({.begins = Customer::visit,
                .store = Script("shop.kill.json"),
                .settings = [](GameSettings& all) { all.offersServer.clear(); }, // a personal offer would cover the board
                .play = Play,
                .playForKills = PayInTurns,
                .comeBack = TakeWhatIsOwed,
                .look = PaidAndReceived});

}
