#include "events/competitions/BoatRacePopup.h"
#include "events/competitions/BoatRaceSmallScreens.h"
#include "shop/BankPopup.h"
#include "tests/Decorator.h"
#include "tests/RunningEvents.h"
#include "tests/Way.h"

// A look into the shop, a room and a race.
static const Way visits({.begins = {.level = RoomDecors::firstRoomMinLevel + 1}, .store = "scripted", .ends = "shop, room, race", .play = [](ScriptedPlayer& player) {
    player.ToMap();
    Decorator guest(player);
    guest.EnterRoom(RoomDecors::firstRoomId);
    guest.WatchIntro();
    guest.Show("room");
    guest.LeaveRoom();
    guest.Rest();
    guest.Tap(*World::FindFirst<TownMain>()->coinsPane->rootClickable);
    auto& bank = guest.Wait<BankPopup>();
    guest.Show("shop");
    guest.Tap(*bank.closeBtn);
    guest.WaitUntilGone<BankPopup>();
    BeginRaceAndPiggy(*guest.game);
    guest.StartAgain();
    guest.ToMap();
    guest.Rest();
    guest.Tap(*World::FindFirst<BoatRaceEventBtn>());
    const auto& race = guest.Wait<BoatRaceLeaderboardPopup>();
    guest.Wait("the boats", [&] { return race.leaderboardItemsPane->IsActive(); });
    guest.Frames(1);
    guest.Show("race");
    return std::string("shop, room, race");
}});
