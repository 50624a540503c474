#include "town/RoomDecorBtn.h"
#include "commands/families/Adm.h"
#include "tests/town/TownWorld.h"
#include "ui/events/UIEvents.h"
#include "ui/widgets/Panes.h"

TEST_CASE("The town's room button counts down the room's week, and shows double coupons only while there is a room") {
    TownWorld world(fmt::format(R"({},"roomDecors":{{"rooms":[{{"id":1,"activated":{}}}]}})", Event(EvtType::happyTimes),
                                (now - TimeSpan::FromDays(7) + TimeSpan::FromSeconds(3)).ToUnixMillis()));
    auto& button = Templates::Load("RoomDecorBtn").Copy().Need<RoomDecorBtn>();
    button.Init(world.app);
    world.Frame();
    CHECK(button.textPane->IsActive());
    CHECK(button.x2Badge->IsActive());
    CHECK_FALSE(button.exclamationSign->IsActive());
    world.Run(5);
    CHECK(world.player.player().roomDecors.GetByIdOrFail(1).state == RoomDecorState::endedTimeout);
    CHECK_FALSE(button.textPane->IsActive());
    CHECK(button.exclamationSign->IsActive()); // the next room can be started
    const BundleEventMeta& happy = Meta(EvtType::happyTimes);
    UIEventManager::OnEvent(BundleActiveEvent({happy, world.player.player().bundleEvents.Get(happy.id)}, happy.tpe));
    CHECK_FALSE(button.x2Badge->IsActive());
}

TEST_CASE("The town's room button still works after a developer has removed all rooms") {
    TownWorld world(fmt::format(R"("roomDecors":{{"rooms":[{{"id":1,"activated":{}}}]}})", now.ToUnixMillis()));
    auto& button = Templates::Load("RoomDecorBtn").Copy().Need<RoomDecorBtn>();
    button.Init(world.app);
    world.player.commands.ExecuteOrFail(AdmRoomDecorsCommand{[](Player& player) { player.roomDecors.rooms.clear(); }});
    world.Run(1.5f);
    CHECK_FALSE(button.textPane->IsActive());
}

TEST_CASE("Double coupons can end while the player is in a room") {
    TownWorld world(Event(EvtType::happyTimes));
    BundleEventMeta& happy = world.player.events->at(static_cast<size_t>(EvtType::happyTimes));
    happy.pass = happy.end = now + TimeSpan::FromSeconds(2);
    auto& coupons = Templates::Create<DecorCouponPane>("DecorCouponPane");
    coupons.Init(world.app);
    world.Frame();
    CHECK(coupons.doubleCoupon->IsActive());
    world.Run(3.2f);
    CHECK_FALSE(coupons.doubleCoupon->IsActive());
}
