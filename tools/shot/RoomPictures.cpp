#include "tools/shot/RoomPictures.h"
#include "app/Game.h"
#include "commands/families/TownCommands.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "rooms/RoomDecorScene.h"
#include "tests/helpers/SameDay.h"
#include "tools/shot/Sheet.h"
#include "tools/shot/Stage.h"

static void Frames(float seconds) {
    for (double end = Clock::Time() + seconds; Clock::Time() < end - 1e-6;) Engine::Frame(1.0 / 60);
}

// Opens a room for a new player.
struct OpenedRoom {
    Game game;
    RoomDecorScene* scene = nullptr;

    explicit OpenedRoom(int id) {
        game.playerProxy.SetPlayer(std::make_unique<Player>(game.platform, "decorator"));
        game.changes.BeginJournal();
        game.commands.ExecuteOrFail(ActivateRoomDecorCommand{id, ServerTime::GetUtcNow()});
        auto loaded = Content::LoadScene(RoomDecors::addressById.at(id));
        while (!loaded.IsDone()) Engine::Frame(1.0 / 60);
        scene = World::FindFirst<RoomDecorScene>(true);
        if (!scene) throw Error(fmt::format("Room {} can't be shown", id));
        scene->Init(game.app);
    }
    ~OpenedRoom() {
        World::DestroyScene();
        Engine::Frame(0);
    }
    // Finishes the first steps of the room with these choices, and resets all others.
    void Decorate(const std::vector<int>& choices) {
        for (int i = 0; i < scene->StepCount(); ++i) {
            const bool isSimple = scene->decorStepList->AllSteps()[static_cast<size_t>(i)]->IsSimpleStep();
            const int choice = i >= static_cast<int>(choices.size()) ? 0 : isSimple ? 1 : choices[static_cast<size_t>(i)];
            game.commands.ExecuteOrFail(ApplyRoomDecorVariantCommand{scene->roomDecorId, i, choice, 0});
        }
        scene->Ui().UpdateDecorProgressBar(false);
        scene->RestoreState();
        Frames(0.4f);
    }
};

static Rect Around(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }
static bool Touches(const Rect& a, const Rect& b) { return !a.Intersection(b).IsEmpty(); }

// Returns the number of faults in the layout of the room's steps. Each step has a circle to tap, a ring around it and a popup.
// None of them may be partly outside the screen or under the room's UI. The popup may not cover the ring, and circles of a group
// may not touch.
static int PlacesOutOfReach(RoomDecorScene& room) {
    constexpr Vec2 circle{124, 124}, ring{200, 200}, popup{430, 320};
    const RoomDecorUi& ui = room.Ui();
    std::vector<Rect> covered;
    auto cover = [&](const auto&... parts) { (covered.push_back(parts->GetRectTransform().WorldRect()), ...); };
    cover(ui.decorCouponPane, ui.decorProgressBar, ui.timerPane, ui.backBtn, ui.playBtn);
    int count = 0;
    auto complain = [&](const DecorStep& step, const char* what) {
        std::printf("room %d, %s: %s\n", room.roomDecorId, step.Name().c_str(), what);
        ++count;
    };
    std::map<const Transform*, std::vector<Vec2>> groups;
    for (const DecorStep* step : room.decorStepList->AllSteps()) {
        const Vec2 spot = RoomDecorScene::WorldToCanvasPoint(step->actionPos->Position()),
                   opened = RoomDecorScene::WorldToCanvasPoint(step->popupArrowPos->Position());
        for (const Rect& part : {Around(spot, circle), Around(spot, ring), Around(opened, popup)}) {
            const Rect seen = part.Intersection({{}, {}, Screen::Size().x, Screen::Size().y});
            const bool isCovered = std::ranges::any_of(covered, [&](const Rect& other) { return Touches(part, other); });
            if (seen.width < part.width - 1 || seen.height < part.height - 1) complain(*step, "a part is outside the screen");
            else if (isCovered) complain(*step, "a part is covered by a button");
        }
        if (Touches(Around(spot, ring), Around(opened, popup))) complain(*step, "the popup covers the ring");
        for (Vec2 other : groups[step->transform->Parent()])
            if (step->transform->Parent() != room.decorStepList->transform && (other - spot).Length() < circle.x)
                complain(*step, "touches another circle");
        groups[step->transform->Parent()].push_back(spot);
    }
    return count;
}

static int DrawEachChoice(int roomId, Sheet& sheet) {
    OpenedRoom room(roomId);
    std::vector<int> before;
    int choices = 0;
    const auto& steps = room.scene->decorStepList->AllSteps();
    for (size_t i = 0; i < steps.size(); ++i) {
        const Vec2 spot = RoomDecorScene::WorldToCanvasPoint(steps[i]->actionPos->Position());
        const Rect place{std::clamp(spot.x - 340, 0.0f, 1240.0f), std::clamp(1080 - spot.y - 260, 0.0f, 560.0f), 680, 520};
        room.Decorate(before);
        sheet.Add(steps[i]->Name(), SceneDrawing::DrawPicture(1920, 1080), place);
        for (int choice = 1; choice <= static_cast<int>(steps[i]->decorVariants.size()); ++choice, ++choices) {
            std::vector<int> now = before;
            now.push_back(choice);
            room.Decorate(now);
            sheet.Add(fmt::format("{} {}", steps[i]->Name(), choice), SceneDrawing::DrawPicture(1920, 1080), place);
        }
        before.push_back(1 + static_cast<int>(i % 3));
    }
    return choices;
}
static int DrawChoices(int roomId, const SavePicture& save) {
    BeginWindow(1920, 1080);
    Sheet sheet;
    const int choices = DrawEachChoice(roomId, sheet); // this also closes the room, which must happen before the sheet is drawn
    save(fmt::format("room-{}-choices", roomId), sheet.Draw());
    return choices;
}

void DrawRooms(const std::vector<std::pair<int, int>>& sizes, const SavePicture& save) {
    int steps = 0, choices = 0, outOfReach = 0;
    for (int id : RoomDecors::roomIds) {
        for (auto [width, height] : sizes) {
            Clock::Reset();
            BeginSameDay();
            BeginWindow(width, height);
            OpenedRoom room(id);
            const int count = room.scene->StepCount();
            std::vector<int> mixed;
            for (int i = 0; i < count; ++i) mixed.push_back(1 + (i * 7 + i / 3 + id) % 3);
            const std::vector<std::pair<const char*, std::vector<int>>> looks{
                {"found", {}},
                {"gift", {mixed.begin(), mixed.begin() + 6}},
                {"half", {mixed.begin(), mixed.begin() + count / 2}},
                {"done-1", std::vector(static_cast<size_t>(count), 1)},
                {"done-2", std::vector(static_cast<size_t>(count), 2)},
                {"done-3", std::vector(static_cast<size_t>(count), 3)},
                {"mixed", mixed},
            };
            for (auto& [name, chosen] : looks) {
                room.Decorate(chosen);
                save(fmt::format("room-{}-{}-{}x{}", id, name, width, height), SceneDrawing::DrawPicture(width, height));
            }
            outOfReach += PlacesOutOfReach(*room.scene);
            if (width == sizes[0].first && height == sizes[0].second) steps += count;
        }
        choices += DrawChoices(id, save);
    }
    std::printf("rooms: %d steps, %d choices, %d places out of reach\n", steps, choices, outOfReach);
}
