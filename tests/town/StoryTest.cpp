#include "tests/helpers/ContentFolder.h"
#include "tests/town/OpenTown.h"
#include "town/buildings/TutorialRepairHouses.h"
#include "town/story/HouseComix.h"
#include "town/story/TutorialComix.h"
#include "town/story/TutorialShade.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/rewards/RewardCounters.h"

TEST_CASE("Town comic: a tap anywhere is reported and may close it, but a comic beside a house leaves taps to the house") {
    TownWorld world;
    auto& comix = Templates::Create<TutorialComix>().Init(TextId::tutor_highlight_house_0, {}, true, ComixVeil::Transparent,
                                                          ComixSpeaker::VillageGirl);
    CHECK_FALSE(comix.object->IsActive());
    std::vector<int> taps;
    comix.onClickElement.Add([&](int element) { taps.push_back(element); });
    comix.StartTask();
    world.Run(1);
    CHECK(comix.blackVeil->color.a == 0);
    CHECK(comix.speakerName->Text() == "Runa");
    CHECK(comix.speakerImage->sprite->name == "runa-large-friendly");
    world.Tap({1900, 1000});
    CHECK(taps == std::vector{-1});
    world.Run(1);
    CHECK_FALSE(World::FindFirst<TutorialComix>(true));
    for (auto speaks : {"TutorialComix", "TutorialComix_Right_VillageGirl"}) { // a tap on the text closes the comic, too
        CAPTURE(speaks);
        auto& talk = Templates::Create<TutorialComix>(speaks).Init(TextId::tutor_highlight_house_0, {}, true, {}, {});
        talk.StartTask();
        world.Run(1);
        world.Tap(*talk.comixPane->text);
        world.Run(1);
        CHECK_FALSE(World::FindFirst<TutorialComix>(true));
    }

    auto& pointing = Templates::Create<TutorialComix>(TutorialComix::beside).Init(TextId::tutor_highlight_house_1, {}, false, {}, {});
    pointing.StartTask();
    world.Run(1);
    CHECK(Pointer::HitsAt({960, 150}).empty());
    // The bubble is at the lower edge, unless it would cover more of the house there.
    auto middle = [&] { return pointing.comixPane->GetRectTransform().WorldRect().Center().y; };
    pointing.AvoidCovering([] { return Rect{800, 450, 300, 300}; });
    CHECK(middle() < 300);
    pointing.AvoidCovering([] { return Rect{800, 100, 300, 300}; });
    CHECK(middle() > 780);
    pointing.AvoidCovering([] { return Rect{800, 300, 300, 700}; });
    CHECK(middle() < 300);
    pointing.AvoidCovering([] { return Rect{800, 80, 300, 700}; });
    CHECK(middle() > 780);
}

TEST_CASE("Town comic: a tap before the text has appeared closes the comic without showing it") {
    TownWorld world;
    auto& comix = Templates::Create<TutorialComix>().Init(TextId::tutor_highlight_house_0, {}, true, {}, {});
    comix.StartTask();
    world.Run(0.4f);
    comix.rootClickable->Press();
    for (; World::FindFirst<TutorialComix>(); world.Frame()) CHECK(comix.comixPane->textPane->transform->LocalScale().x == 0);
}

TEST_CASE("Town comic: the veil over the town fades in and out, and stays while one speaker follows another") {
    TownWorld world;
    auto speak = [] {
        auto& comix = Templates::Create<TutorialComix>().Init(TextId::tutor_highlight_house_0, {}, true, ComixVeil::Black, {});
        comix.StartTask();
        return Ref(comix);
    };
    auto veil = [] {
        float alpha = 0;
        for (Image* image : World::FindAll<Image>())
            if (image->sprite && image->sprite->name == "speech-veil") alpha += image->color.a * CanvasGroup::At(image->transform).alpha;
        return alpha;
    };
    speak()->onFinish.Add(speak);
    world.Run(0.12f);
    CHECK(std::abs(veil() - 0.5f) < 0.3f);
    world.Run(1);
    world.Tap({1900, 1000});
    for (int frame = 0; frame < 30; ++frame, world.Frame()) CHECK(veil() == 1);
    world.Run(1);
    world.Tap({1900, 1000});
    world.Run(0.4f);
    CHECK(std::abs(veil() - 0.5f) < 0.3f);
    world.Run(1);
    CHECK(veil() == 0);
}

TEST_CASE("Town comic: in an upright window it is larger, but not after the window has been turned") {
    TownWorld world;
    Screen::SetDeviceSize({1080, 1920});
    auto& comix = Templates::Create<TutorialComix>().Init(TextId::tutor_highlight_house_0, {}, true, {}, {});
    comix.StartTask();
    for (const auto& [window, zoom] : {std::pair(Vec2{1080, 1920}, 1.28f), {{1920, 1080}, 1.0f}}) {
        Screen::SetDeviceSize(window);
        world.Run(1);
        CHECK(comix.transform->LocalScale().x == doctest::Approx(zoom));
        const Rect text = comix.comixPane->textPane->GetRectTransform().WorldRect();
        CHECK(text.Intersection({0, 0, Screen::Size().x, Screen::Size().y}) == text);
    }
}

TEST_CASE("Town comic: on an upright phone, what is said beside a house is as large as in the lessons, and doesn't shrink") {
    TownWorld world;
    Screen::SetDeviceSize({1170, 2532});
    auto& comix = Templates::Create<TutorialComix>(TutorialComix::beside).Init(TextId::tutor_highlight_house_1, {}, false, {}, {});
    const Rect below{0, 0, Screen::Size().x, 900};
    const float covered = comix.Covers(below);
    comix.StartTask();
    world.Run(1);
    CHECK(comix.Covers(below) == doctest::Approx(covered)); // its place was chosen before it appeared
    const Label& text = *comix.comixPane->text;
    CHECK(text.ShownSize() * text.transform->ToWorld().a > 0.044f * Screen::Size().x);
    comix.AvoidCovering([] { return Rect{800, 80, 300, 700}; });
    CHECK(comix.comixPane->textPane->GetRectTransform().WorldRect().Top() < Screen::Size().y);
}

TEST_CASE("Town comic: on a phone held sideways, it doesn't cover the house that it talks about") {
    OpenTown town("", {2532, 1170});
    Screen::SetDpi(460);
    for (int id : {0, 1, 2}) { // at the map's lower edge
        CAPTURE(id);
        town.RunTask(town.manager->CameraToBuildingTask(id, true, true));
        auto& comix = Templates::Create<TutorialComix>(TutorialComix::beside).Init(TextId::tutor_highlight_house_1, {}, false, {}, {});
        const Rect house = town.manager->GetBuildingOrFail(id).ScreenRect();
        comix.AvoidCovering([&] { return house; });
        CHECK(comix.Covers(house) == 0);
        comix.object->Destroy();
    }
}

TEST_CASE("Town comic: on a phone held sideways, the counters that a gift flies to don't cover what is said next") {
    TownWorld world;
    Screen::SetDeviceSize({2532, 1170});
    Screen::SetDpi(480);
    auto& comix = Templates::Create<TutorialComix>().Init(TextId::comix_house03_stage1_step1, {}, true, {}, {});
    comix.StartTask();
    world.Run(1);
    const Rect text = comix.comixPane->text->GetRectTransform().WorldRect();
    const auto& rows = Templates::Create<RewardCounters>().rowsAside;
    for (int i = 0; i < 3; ++i) CHECK(rows[i]->WorldRect().Intersection(text).IsEmpty());
}

TEST_CASE("Town comic: a house that waits for a tap is visible, wherever the map was dragged") {
    OpenTown town("", {1920, 1080}, "bakery");
    TownComix comix(town.app, *town.manager);
    TownTapTarget& bakery = town.manager->GetBuildingOrFail(3);
    for (float x : {-100.f, 100.f}) {
        town.manager->scrollView->PanTo(x, 0, {}, true);
        bool isOver = false;
        const UITaskRef story = comix.ShowBuildingComixTask(3, 0, 0);
        story->onEndQueue.Add([&] { isOver = true; });
        story->StartTask();
        town.Wait([&] { return bakery.IsHighlighted(); });
        CHECK(Rect{0, 0, 1920, 1080}.Contains(bakery.ScreenRect().Center()));
        town.Run(1);
        town.Tap(bakery.ScreenRect().Center());
        town.Wait([&] { return isOver; });
    }
}

TEST_CASE("House comic: one bubble follows the other, each only once it can be read") {
    TownWorld world(
        R"("buildings":[{"id":0,"stateId":2},{"id":1,"stateId":2},{"id":2,"stateId":2},{"id":3,"stateId":1,"disenchantedTimes":1}])");
    auto open = [&](std::string_view path, int houseId) { UiManager::CreateUi<HouseComix>(world.app, path).Initialize(houseId); };
    auto says = [](const TextId0& text, const std::string& speaker) {
        auto* comix = UiManager::GetUI<HouseComix>();
        return comix && comix->text->Text() == text.GetText() && comix->speakerName->Text() == speaker;
    };
    open(HouseComix::useTemplate.path, 3);
    world.Run(1.8f);
    world.Tap({960, 540}); // too early: the bubble is still growing
    CHECK(says(TextId::comix_house03_stage1_step0, "Mila"));
    world.Run(0.3f);
    world.Tap({960, 540});
    CHECK(says(TextId::comix_house03_stage1_step1, "Mila"));
    world.Run(1.1f);
    world.Tap({960, 540});
    CHECK_FALSE(UiManager::GetUI<HouseComix>());

    open(HouseComix::briefing, 31);
    CHECK(says(TextId::comix_house31_stage0_step0_villageGirl, "Runa"));
    world.Run(2.1f);
    world.Tap({960, 540});
    CHECK(says(TextId::comix_house31_stage0_step1_emily, "Mila"));
    UiManager::GetUI<HouseComix>()->CloseUI();

    // If a house has no story, the comic closes by itself.
    for (auto [path, closesAfter] : {std::pair(HouseComix::useTemplate.path, 0.1f), {HouseComix::briefing, 2.f}}) {
        open(path, 27);
        world.Run(closesAfter - 0.07f);
        CHECK(UiManager::GetUI<HouseComix>());
        world.Run(0.15f);
        CHECK_FALSE(UiManager::GetUI<HouseComix>());
    }
}

TEST_CASE("Town tutorials: they show one step after the other, and the button last") {
    TownWorld world;
    for (auto [path, turns] : {std::pair(TutorialRepairHouses::useTemplate.path, 9.f), {TutorialRepairHouses::getStars, 7.f}}) {
        CAPTURE(path);
        auto& popup = Templates::Create<TutorialRepairHouses>(path).Init();
        auto size = [](const SceneObject& part) { return part.transform->LocalScale().x; };
        popup.StartTask();
        world.Run(turns * popup.delay);
        CHECK(size(*popup.txtStep3) == 1);
        CHECK(size(*popup.okBtn->object) < 0.5f);
        world.Run(popup.duration + 0.1f);
        world.Tap(*popup.okBtn);
        world.Run(1);
        CHECK_FALSE(World::FindFirst<TutorialRepairHouses>(true));
    }
}

TEST_CASE("Town shade: it raises one element above itself, with an arrow, and puts it back before any callback runs") {
    TownWorld world;
    ContentFolder content("templates/Screen.json", R"({"fill": 0, "canvas": 0, "children": [
        {"name": "hud", "fill": 0, "children": [{"name": "play", "size": [10, 10]}, {"name": "room", "size": [10, 10], "at": [40, 30]}, {"name": "train", "size": [10, 10]}]},
        {"name": "shade", "fill": 0, "active": false, "TutorialShade": {"tutorialElements": ["toRoom", "toTrain"]}, "children": [
            {"name": "toRoom", "TutorialShadeUIElement": {"component": "../../hud/room", "pointer": "arrow"}, "children": [{"name": "arrow", "active": false}]},
            {"name": "toTrain", "TutorialShadeUIElement": {"component": "../../hud/train", "pointer": "arrow"}, "children": [{"name": "arrow"}]}]}]})");
    SceneObject& screen = Templates::Load("Screen").Copy();
    auto& shade = *screen.GetInChildren<TutorialShade>(true);
    SceneObject &room = *screen.Find("hud/room"), &hud = *screen.Find("hud");
    const Vec3 place = room.transform->Position();

    shade.UnShadeIfAny();
    bool isBack = false;
    UITaskRef task = shade.ShadeAndPointToTask(room);
    task->onFinish.Add([&] { isBack = room.transform->Parent() == hud.transform && room.transform->SiblingIndex() == 1; });
    shade.UnShadeIfAny(); // does nothing, because the task hasn't begun
    task->StartTask();
    CHECK(shade.object->IsActive());
    CHECK(room.transform->Parent() == shade.transform);
    CHECK(room.transform->Position() == place);
    CHECK(screen.Find("shade/toRoom/arrow")->IsActive());
    CHECK_FALSE(screen.Find("shade/toTrain/arrow")->IsActive());
    shade.UnShadeIfAny();
    CHECK(isBack);
    CHECK_FALSE(shade.object->IsActive());
}
