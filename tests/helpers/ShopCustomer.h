#pragma once
#include "level/LevelPopup.h"
#include "level/Match3Screens.h"
#include "tests/helpers/Way.h"

// A player at level 8 who has 90 coins and no boosters, and needs things that cost more.
struct ShopCustomer : ScriptedPlayer {
    static inline const Beginning visit{
        .level = 8, .coins = 90, .lives = 5, .items = {{ItemId::bomb, 0}, {ItemId::rocket, 0}, {ItemId::rainbow, 0}}};
    static inline const Beginning tired{.level = 8, .coins = 90, .lives = 0, .items = visit.items};

    explicit ShopCustomer(const ScriptedPlayer& player) : ScriptedPlayer(player) {}
    int Coins() const { return game->playerProxy.Get().items.GetCoins(); }
    static TownMain& Town() { return *World::FindFirst<TownMain>(); }

    void GoToMap() { // saves no pictures: other playthroughs already show the start
        const auto show = std::exchange(onShow, {});
        ToMap();
        Rest();
        onShow = show;
    }
    // Opens the hotel, where this customer starts levels.
    void OpenHotel() { Town().OpenBuildingAvailablePopup(TownInfos::firstBuildingId); }
    LevelPopup& OpenLevelPopup() {
        OpenHotel();
        return Wait<BuildingAvailablePopup>();
    }
    static Btn& Booster(const LevelPopup& popup, size_t number) {
        return *popup.boosterPanel->object->GetAllInChildren<BoosterSlot>().at(number)->btn;
    }

    void BeginLevel() {
        Tap(*OpenLevelPopup().playBtn);
        WaitForLevel();
        Wait("the first move", [] { return IsMyTurn(); });
    }
    PreDefeatPopup& RunOutOfMoves() { // several tries, because some boards are won by luck
        for (int tries = 0; tries < 5; ++tries) {
            BeginLevel();
            if (PlayMoves(true) == End::outOfMoves) return Wait<PreDefeatPopup>();
            BeginAnew(*this, visit);
            GoToMap();
        }
        throw Error("Level 8 can't be lost");
    }
    static Btn& Trick(TrickId id) { return *UiManager::GetUI<Match3MainUI>()->tricks.at(static_cast<size_t>(id))->button; }
};
