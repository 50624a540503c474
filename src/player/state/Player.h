#pragma once
#include "foundation/Platform.h"
#include "foundation/Version.h"
#include "player/state/Buildings.h"
#include "player/state/EventStates.h"
#include "player/state/Items.h"
#include "player/state/Lang.h"
#include "player/state/Levels.h"
#include "player/state/Lives.h"
#include "player/state/PatchInfo.h"
#include "player/state/RoomDecors.h"
#include "player/state/SmallStates.h"
#include "player/state/Tournaments.h"
#include "player/state/TownStates.h"

// The complete state of one player. Screens and rules get a `const Player&`; PlayerProxy.h explains how commands change it.
class Player {
public:
    static constexpr int64_t returnRewardTimeMs = 604'800'000; // a week; a player who was away that long gets a gift

    Player(const Platform& platform, std::string userId); // a new player
    Player(const Platform& platform, const PlayerDto& dto);
    PlayerDto ToDto() const;
    PlayerDto ToDtoWithoutJournal() const; // without `patchInfo`, which may be long

    int ActiveTownId() const { return towns.ActiveTown().id; }
    int CampaignProgress() const { return levels.CampaignProgress(); }
    int WonLevels() const; // including those won in earlier passes through the campaign
    void RaiseEventsTo(PlayerListener* playerListener);

    static Lang ParseLang(const Platform& platform, const std::optional<std::string>& text);
    static Lang GetInitialLanguage(const Platform& platform);

    std::string userId;
    Version initVer;                 // the version of the game that created this state
    Version curClientVer;            // the version to which this state was last migrated
    int timeInGame = 0;              // seconds
    int64_t lastVisitActionDate = 0; // when the last visit began, in Unix milliseconds; 0: never
    PlayerPatchInfo patchInfo;
    Lang lang;
    PlayerItems items;
    PlayerLives lives;
    PlayerSettings settings;
    PlayerFacebook facebook;
    PlayerTracking tracking;
    PlayerTutorial tutorial;
    PlayerDailyGift dailyGift;
    PlayerReturnGift returnGift;
    PlayerBundleEvents bundleEvents;
    PlayerServerCommands serverCommands;
    PlayerPiggyBank piggyBank;
    PlayerLevelOfTheDay levelOfTheDay;
    PlayerTournaments tournaments;
    PlayerSocial social;
    PlayerRateUs rateUs;
    PlayerGiftLink giftLink;
    PlayerWheelOfFortune wheelOfFortune;
    PlayerInAppProducts inAppProducts;
    PlayerAbTests abTests;
    PlayerBuildings buildings;
    PlayerTowns towns;
    PlayerZqLevels levels;
    PlayerZqLevelStats levelStats;
    PlayerRoomDecors roomDecors;
    PlayerWoodenLives woodenLives;
};
