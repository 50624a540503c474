#include "tests/app/FreshGame.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/Decorator.h"

TEST_CASE("A room is closed after its week, and the next one opens") {
    FreshGame fresh;
    fresh.ToMap(RoomDecors::firstRoomMinLevel);
    Decorator player(ScriptedPlayer(*fresh.game));
    player.EnterRoom(RoomDecors::firstRoomId);
    player.WatchIntro();
    player.DoStep();
    player.LeaveRoom();
    Device::SetUtcTicks(Device::UtcTicks() + 8 * 24 * 3600 * Device::ticksPerSecond);
    player.Wait("the end of the room's week", [&] { return player.State(RoomDecors::firstRoomId) == RoomDecorState::endedTimeout; });
    CHECK(fresh.game->playerProxy.Get().roomDecors.GetNextNewRoomId() == 2);
}

TEST_CASE("A broken room logs why and leads back to the map, and its week doesn't begin") {
    ContentFolder content("scenes/RoomDecor/Emily.json",
                          R"({"children": [{"RoomDecorScene": {"roomDecorId": 1, "finalRewards": "coin: 5"}, "children": [
        {"name": "camera", "Camera": {}}, {"name": "decorStepList", "DecorStepList": {"steps": ["sofa"]}, "children": [
            {"name": "sofa", "DecorStep": {"actionIcon": "coin"}, "children": [{"name": "actionPos"}, {"name": "popupArrowPos"}]}]}]}]})");
    FreshGame fresh;
    fresh.ToMap(RoomDecors::firstRoomMinLevel);
    fresh.game->EnterRoom("RoomDecor/Emily");
    fresh.Run(4);
    CHECK(fresh.game->fsm.Get<TownState>());
    CHECK_FALSE(UiManager::GetUI<CurtainUI>());
    CHECK_FALSE(fresh.game->playerProxy.Get().roomDecors.HasRoom(RoomDecors::firstRoomId));
    const auto told = fresh.TakeErrors();
    REQUIRE(told.size() == 1);
    CHECK(told[0] == Containing("scenes/RoomDecor/Emily.json"));
    CHECK(told[0] == Containing("sofa: Cost must be positive"));
}

TEST_CASE("No dark line shows between the copies of a wallpaper or floor") {
    GameWorld world;
    for (auto& [id, address] : RoomDecors::addressById)
        for (DecorVariant* surface : Resources::LoadScene(address)->Copy().GetAllInChildren<DecorVariant>(true)) {
            if (!surface->isSurface) continue;
            CAPTURE(surface->object->Path());
            const auto copies = surface->object->GetAllInChildren<SpriteRenderer>(true);
            CHECK(copies.size() > 1);
            auto left = [](const SpriteRenderer& copy) { return copy.transform->Position().x + copy.Bounds().x; };
            for (size_t i = 1; i < copies.size(); ++i) CHECK(left(*copies[i]) < left(*copies[i - 1]) + copies[i - 1]->Bounds().width);
        }
}
