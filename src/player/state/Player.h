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

// Everything that is remembered about one player. Screens and rules see a `const Player&`; how a command comes to change it
// is told in PlayerProxy.h.
class Player {
public:
    static constexpr int64_t returnRewardTimeMs = 604'800'000;         // away for a week: a gift waits

    Player(const Platform& platform, std::string userId);              // a new player
    Player(const Platform& platform, const PlayerDto& dto);
    PlayerDto ToDto() const;
    PlayerDto ToDtoWithoutJournal() const;                             // without `patchInfo`, which may be long

    int ActiveTownId() const { return towns.ActiveTown().id; }
    int CampaignProgress() const { return levels.CampaignProgress(); }
    int WonLevels() const;                                             // those of earlier passes through the campaign, too
    void RaiseEventsTo(Notices* notices);

    static Lang ParseLang(const Platform& platform, const std::optional<std::string>& text);
    static Lang GetInitialLanguage(const Platform& platform);

    std::string userId;
    Version initVer;                   // the client that made this state
    Version curClientVer;              // the client to which it was last brought
    int timeInGame = 0;                // seconds
    int64_t lastVisitActionDate = 0;   // Unix milliseconds of the last start; 0: never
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
