#include "shop/BuyBoostersPopup.h"
#include "shop/LivesPopups.h"
#include "tests/helpers/ShopCustomer.h"

// The released game sells nothing for money, but every button works. Each tap has a visible effect in the same frame, although the player
// can't pay the prices: a popup opens or closes, or the coin counter moves.

namespace {

struct Tester : ShopCustomer {
    using ShopCustomer::ShopCustomer;
    void Try(const Btn& button) {
        Wait(button.object->Path(), [&] { return button.IsInteractable(); });
        Frames(0.7f);
        const std::string before = WhatGoesOn();
        TapAt(PlaceOf(button));
        if (WhatGoesOn() == before) throw Error(button.object->Path() + " has no visible effect");
        ++answers;
    }
    template<class Popup> void TryToBuy(const Btn& opens, Ref<Btn> Popup::* buyBtn) {
        Try(opens);
        FindTooDear(buyBtn);
    }
    template<class Popup> void FindTooDear(Ref<Btn> Popup::* buyBtn) {
        auto& popup = Wait<Popup>();
        if (!(popup.*buyBtn)->TargetImage()->grey)
            throw Error("The price of " + popup.ToString() + " isn't grey, although the player can't pay it");
        Try(*(popup.*buyBtn));
        Frames(0.08f);
        Show("too-dear");
        Try(*popup.closeBtn);
        WaitUntilGone<Popup>();
        Frames(0.6f);
    }
    static std::string WhatGoesOn() {
        std::string all;
        for (auto* popup : World::FindAll<BasePopup>()) all += popup->ToString() + EnumName(popup->State()) + " ";
        for (auto* pane : World::FindAll<CoinsPane>()) all += fmt::format("{} ", pane->transform->LocalScale().x);
        return all;
    }
    int answers = 0;
};

}

std::string TryAllButtons(ScriptedPlayer& player) {
    Tester tester(player);
    tester.GoToMap();
    tester.Show("map");
    if (tester.Town().coinsPane->plusIcon->IsActive()) throw Error("The coin counter has a plus sign, although there is no bank");
    tester.Try(*tester.Town().livesPane->rootClickable);
    tester.Try(*tester.Wait<MaxLivesPopup>().okBtn);
    tester.WaitUntilGone<MaxLivesPopup>();
    const LevelPopup& popup = tester.OpenLevelPopup();
    for (size_t i = 0; i < 3; ++i) tester.TryToBuy(tester.Booster(popup, i), &BuyBoostersPopup::buyBtn);

    BeginAnew(tester, ShopCustomer::visit);
    tester.GoToMap();
    tester.Try(*tester.RunOutOfMoves().buyBtn);
    tester.Frames(0.08f);
    tester.Show("moves-too-dear");

    BeginAnew(tester, ShopCustomer::visit);
    tester.GoToMap();
    tester.BeginLevel();
    for (TrickId id : {TrickId::hammer, TrickId::pick, TrickId::hand}) tester.TryToBuy(tester.Trick(id), &BuyBoostersPopup::buyBtn);

    BeginAnew(tester, ShopCustomer::tired);
    tester.GoToMap();
    tester.OpenHotel();
    tester.FindTooDear(&NoLivesPopup::replenishBtn);
    return fmt::format("{} buttons answered", tester.answers);
}

static const Way noStore({.begins = ShopCustomer::visit, .store = "none", .ends = "23 buttons answered", .play = TryAllButtons});
