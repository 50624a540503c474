#include "competitions/BoatRacePopup.h"
#include "competitions/BoatRaceSmallScreens.h"
#include "shop/BankPopup.h"
#include "social/EditProfilePopup.h"
#include "tests/helpers/Decorator.h"
#include "tests/helpers/Way.h"

// The player opens a room and the shop, and joins a boat race on the next day (a Thursday).
static std::string Play(ScriptedPlayer& player) {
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

    guest.StartAgain(24);
    guest.ToMap();
    guest.Wait("the race", [] { return World::FindFirst<BoatRaceEventBtn>(); });
    guest.Rest();
    guest.Tap(*World::FindFirst<BoatRaceEventBtn>());
    auto& start = guest.Wait<BoatRaceStartPopup>();
    guest.Tap(*start.startBtn); // the game asks for a name first
    auto& profile = guest.Wait<EditProfilePopup>();
    guest.Tap(*profile.input);
    guest.Type("Clover");
    guest.Tap(*profile.okBtn);
    guest.WaitUntilGone<EditProfilePopup>();
    guest.Tap(*start.startBtn);
    const auto& race = guest.Wait<BoatRaceLeaderboardPopup>();
    guest.Wait("the boats", [&] { return race.leaderboardItemsPane->IsActive(); });
    guest.Frames(1);
    guest.Show("race");
    return std::string("room, shop, race");
}

static const Way visits({.begins = {.level = 40}, .store = "scripted", .ends = "room, shop, race", .play = Play});
