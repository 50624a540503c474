#include "engine/draw/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/scene/ComponentFields.h"
#include "tests/ui/TestApp.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CurtainUI.h"
#include "ui/screens/UIPopupBase.h"
#include "ui/screens/WaitSign.h"
#include "ui/widgets/UniversalButton.h"

namespace {

struct TestHud : UiBase {
    static constexpr UseTemplate useTemplate{"TestHud"};
};
struct TestStrip : UiBase {}; // the template is found by the name of this type

}

TEST_CASE("Screens outside of the popup queue can be found until they are closed") {
    UiWorld world;
    TestApp app;
    ContentFolder content("templates/TestHud.json", R"({"fill": 0, "canvas": 0, "TestHud": {}})");
    content.Write("templates/Prefabs/UI/PREF_UI_TestStrip.json", R"({"fill": 0, "canvas": 0, "TestStrip": {}})");
    ComponentTypes::Add<TestHud, TestStrip>();
    UiManager::Init();
    TestHud& hud = UiManager::GetOrCreateUi<TestHud>(app);
    TestStrip& strip = UiManager::CreateUi<TestStrip>(app);
    CHECK(&UiManager::GetOrCreateUi<TestHud>(app) == &hud);
    CHECK(UiManager::GetLastOpenedUI() == &strip);
    strip.Hide();
    CHECK(UiManager::GetLastOpenedUI() == &hud);
    World::DestroyScene();
    world.Frame();
    CHECK(UiManager::GetUI<TestHud>() == &hud); // the screen outlives the scene

    int finished = 0;
    hud.onFinish.Add([&] { ++finished; });
    hud.CloseUI();
    hud.CloseUI();
    CHECK(finished == 1);
    CHECK_FALSE(UiManager::GetUI<TestHud>());
}

TEST_CASE("During a noticeable wait the player sees a sign") {
    UiWorld world;
    {
        WaitSign sign;
        auto isSeenAfter = [&](float seconds) {
            world.Run(seconds);
            sign.Wait();
            return World::Find("WaitSign") != nullptr;
        };
        CHECK_FALSE(isSeenAfter(0.3f));
        CHECK(isSeenAfter(0.1f));
    }
    world.Frame();
    CHECK_FALSE(World::Find("WaitSign"));
}

TEST_CASE("The curtain shows the right trick for the level") {
    UiWorld world;
    TestApp app;
    UiManager::Init();
    auto& curtain = UiManager::CreateUi<CurtainUI>(app);
    auto shown = [&] {
        std::string numbers;
        for (size_t i = 0; i < curtain.bonuses.size(); ++i)
            if (curtain.bonuses[i]->IsActive()) numbers += std::to_string(i);
        return numbers;
    };
    curtain.Initialize(8);
    CHECK(shown() == "3");
    curtain.Initialize(5);
    CHECK(shown().size() == 1);
    curtain.Initialize(std::nullopt);
    CHECK(shown().empty());
    CHECK(curtain.loadingText->Text() == TextId::universal_loadingEllipsis.GetText());
    world.Run(1.1f);
    CHECK(curtain.verticalGroup->alpha == 1);
    curtain.FadeOut();
    world.Run(0.8f);
    CHECK(curtain.object->Need<CanvasGroup>().alpha == 0);
}

TEST_CASE("The black screen stays until it is black and its caller is ready") {
    UiWorld world;
    TestApp app;
    UiManager::Init();
    auto& black = UiManager::CreateUi<BlackScreen>(app);
    BlackScreen::Action fadeOut;
    black.Show();
    CHECK(black.GetCanvas().mode == Canvas::Mode::onTop); // otherwise the start screen would cover it
    black.FadeOut([&](BlackScreen::Action action) { fadeOut = std::move(action); });
    world.Run(0.3f);
    CHECK_FALSE(fadeOut);
    SUBCASE("it fades") {
        world.Run(0.3f);
        REQUIRE(fadeOut);
        fadeOut();
        world.Run(0.3f);
        CHECK(UiManager::GetUI<BlackScreen>());
        world.Run(0.3f);
    }
    SUBCASE("it is closed: the fade runs to its end first") {
        black.CloseUI();
        CHECK(fadeOut);
    }
    CHECK_FALSE(UiManager::GetUI<BlackScreen>());
    world.Frame();
    fadeOut(); // called after the screen has closed: it does nothing
}

TEST_CASE("A pause stops the game's time until a tap") {
    UiWorld world;
    GamePauseScreen::CreateAndShow();
    GamePauseScreen::CreateAndShow();
    CHECK(World::FindAll<GamePauseScreen>().size() == 1);
    const double before = Clock::Time();
    world.Frame();
    world.Frame();
    CHECK(Clock::Time() == before);
    world.Tap(Screen::Size() / 2);
    world.Frame();
    CHECK(Clock::Time() > before);
}

TEST_CASE("Toggles switch, and in a group only one button is selected") {
    UiWorld world;
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    auto make = [&](const char* name, float x) -> UniversalButton& {
        SceneObject& copy = Templates::Load(name).Copy(canvas.transform);
        copy.transform->SetPosition({x, 500, 0});
        return copy.Need<UniversalButton>();
    };
    auto& toggle = make("Toggle", 200);
    int switched = 0;
    toggle.onClickEvent.Add([&](UniversalButton&) { ++switched; });
    CHECK(toggle.selected);
    world.Tap({200, 500});
    CHECK_FALSE(toggle.selected);
    CHECK_FALSE(toggle.checkMark->object->IsActive());
    CHECK(switched == 1);
    toggle.SetEnabled(false);
    world.Tap({200, 500});
    CHECK(switched == 1);

    auto &first = make("Tab", 600), &second = make("Tab", 1000);
    first.SelectToggle(true, false);
    world.Tap({600, 500}); // taps the tab that is already selected
    CHECK(first.selected);
    world.Tap({1000, 500});
    CHECK_FALSE(first.selected);
    CHECK(second.selected);
    ContentFolder content(
        "templates/PlainTab.json",
        R"({"size": [99, 99], "image": "tab", "Selectable": {}, "GrayscaleEffect": {}, "UniversalButton": {"groupName": "tabs"}, "children": [
                              {"name": "icon", "image": "coin"}]})");
    auto& plain = make("PlainTab", 1400); // a tab without a check mark
    int pressed = 0;
    plain.SetCallback([&] { ++pressed; });
    world.Tap({1400, 500});
    world.Tap({600, 500});
    CHECK(pressed == 1);
    CHECK(first.selected);
    for (bool isOn : {false, true}) { // the icon of a disabled tab is grey as well
        plain.SetEnabled(isOn);
        CHECK(plain.icon->grey == !isOn);
    }
    CHECK_THROWS_WITH(toggle.SetIcon("coin"), "Icon image not setted!");
}
