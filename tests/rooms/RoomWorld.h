#pragma once
#include "commands/families/TownCommands.h"
#include "engine/scene/ComponentFields.h"
#include "player/state/RoomDecors.h"
#include "rooms/RoomDecorScene.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/level/ScreensWorld.h"

Feature TutorialFeature();
Feature TownFeature();
Feature RoomsFeature();

// A small room: first an old blind is removed, then a cupboard and flowers can be added in any order, then a mat. Each step costs 10
// coupons, and each new thing has two variants.
struct RoomWorld : ScreensWorld {
    explicit RoomWorld(const std::string& playerFields = R"("items":[{"id":"decorCoupon","count":40}])") : ScreensWorld(playerFields) {
        TutorialFeature().addComponents();
        TownFeature().addComponents();
        RoomsFeature().addComponents();
        RoomsFeature().registerServices(app);
        app.changes = &player.changes;
    }
    static std::string Step(const std::string& name, int choices, int cost = 10) {
        std::string variants, icons;
        for (int i = 0; i < choices; ++i) {
            variants += R"(, {"name": "variant", "active": false, "sprite": "coin", "BoxCollider": {}, "DecorVariant": {}})";
            icons += i > 0 ? R"(, "coin")" : R"("coin")";
        }
        return fmt::format(R"({{"name": "{}", "DecorStep": {{"cost": {}, "actionIcon": "coin", "decorIcons": [{}]}}, "children": [
            {{"name": "actionPos"}}, {{"name": "popupArrowPos", "at": [3, 0]}}, {{"name": "removeObject", "sprite": "gift"}}{}]}})",
                           name, cost, icons, variants);
    }
    static std::string Scene(const std::string& steps) {
        return R"({"layer": "Room", "RoomDecorScene": {"roomDecorId": 2, "finalRewards": "coin: 70"}, "children": [
            {"name": "camera", "tag": "MainCamera", "z": -10, "Camera": {"orthographicSize": 4.909}}, )" +
               steps + "]}";
    }
    static std::string Scene() {
        return Scene(R"({"name": "decorStepList", "DecorStepList": {"steps": ["blind", "group", "mat"]}, "children": [)" +
                     Step("blind", 0) + R"(, {"name": "group", "DecorStepList": {"steps": ["cupboard", "flowers"]}, "children": [)" +
                     Step("cupboard", 2) + ", " + Step("flowers", 2) + "]}, " + Step("mat", 2) + "]}");
    }
    // Opens the room as on a later visit, because the first visit begins with a story.
    RoomDecorScene& Open(const std::string& scene = Scene()) {
        content.Write("templates/SmallRoom.json", scene);
        player.commands.ExecuteOrFail(ActivateRoomDecorCommand{2, ServerTime::GetUtcNow()});
        auto& room = Templates::Load("SmallRoom").Copy().Need<RoomDecorScene>();
        room.Init(app);
        Run(0.3f);
        return room;
    }
    std::string Steps() const {
        std::string text;
        for (int step : player.player().roomDecors.GetByIdOrFail(2).steps) text += std::to_string(step);
        return text;
    }
    int Coupons() const { return player.player().items.GetAmount(ItemId::decorCoupon); }

    void Drag(Vec2 from, Vec2 to, bool isCancelled = false) {
        Pointer::Down(from);
        Frame();
        Pointer::Move(from + Vec2{0, 130}); // quick, so the drag begins far from the icon, which must catch up
        Frame();
        Pointer::Move(to);
        Frame();
        if (isCancelled) Pointer::Cancel(0);
        else Pointer::Up(to);
        Frame();
    }
    void DoAction(DecorStep& step) {
        ActionPopup& popup = *step.Popup();
        Tap(*popup.actionIcon);
        Run(0.6f);
        Drag(popup.actionIcon->transform->Position(), popup.targetRing->Position());
        Run(0.3f);
    }

    ContentFolder content;
};
