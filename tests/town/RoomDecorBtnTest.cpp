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

TEST_CASE("A tap on the time, the progress or a mark of a button in town presses the button") {
    TownWorld world;
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    for (const char* name : {"EventToken", "RoomDecorBtn"}) {
        SceneObject& token = Templates::Load(name).Copy(canvas.transform);
        token.transform->SetPosition(Screen::Size() / 2);
        for (auto* part : token.GetAllInChildren<Transform>(true)) part->object->SetActive(true);
        const Btn& button = *token.GetInChildren<Btn>();
        for (auto* text : token.GetAllInChildren<Label>()) {
            const Vec2 place = text->GetRectTransform().WorldRect().Center();
            if (!button.TargetImage()->Hits(place)) continue; // such as the name beside the button
            CHECK_MESSAGE(Pointer::HandlerFor<PointerClickHandler>(Pointer::HitsAt(place).at(0)->object) == button.object,
                          text->Describe());
        }
        token.Destroy();
        world.Frame();
    }
}

TEST_CASE("The plate with the time takes taps for its button in town, also where it is outside the button's picture") {
    TownWorld world;
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    for (auto [name, plate] : {std::pair("EventToken", "tileContainer"), {"RoomDecorBtn", "bgTextPane"}}) {
        SceneObject& token = Templates::Load(name).Copy(canvas.transform);
        token.transform->SetPosition(Screen::Size() / 2);
        const Rect place = token.Find(plate)->GetRectTransform().WorldRect();
        for (Vec2 edge : {Vec2{place.x + 3, place.Center().y}, {place.Center().x, place.y + 3}}) {
            const auto hits = Pointer::HitsAt(edge);
            CHECK_MESSAGE((!hits.empty() && Pointer::HandlerFor<PointerClickHandler>(hits[0]->object) == token.Find("rootClickable")),
                          name);
        }
        token.SetActive(false);
    }
}

TEST_CASE("A tap on the arrow that points at a missing material presses the material") {
    TownWorld world;
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    SceneObject& slot = Templates::Load("MaterialSlot").Copy(canvas.transform);
    slot.transform->SetPosition(Screen::Size() / 2);
    SceneObject& arrow = *slot.Find("card/arrowContainer");
    arrow.SetActive(true);
    const Vec2 place = arrow.GetRectTransform().WorldRect().Center();
    CHECK(Pointer::HandlerFor<PointerClickHandler>(Pointer::HitsAt(place).at(0)->object) == slot.Find("card"));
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
