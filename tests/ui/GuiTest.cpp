#include "engine/scene/ComponentFields.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/ui/TestApp.h"
#include "ui/adm/AdmPane.h"
#include "ui/adm/EditFields.h"
#include "ui/adm/GUITools.h"

namespace {

// Draws whatever the test says.
struct Panel : Component {
    std::function<void()> draw;
    void OnGui() override { draw(); }
};
struct Types {
    Types() { ComponentTypes::Add<Panel>(); }
} types;

struct GuiWorld : UiWorld {
    DeveloperHand hand;
    Panel& Show(std::function<void()> draw) {
        auto& panel = SceneObject::New("Panel").Add<Panel>();
        panel.draw = std::move(draw);
        return panel;
    }
};

}

TEST_CASE("A press acts once, on the control that was visible at that place") {
    GuiWorld world;
    int coins = 0, resets = 0, frames = 0;
    bool asks = false;
    world.Show([&] {
        Gui::Row row;
        Gui::Label("Coins");
        if (Gui::Button("+1k", {.width = 50})) coins += 1000;
        if (Gui::Button("+10k", {.width = 50})) coins += 10000;
        Gui::Disabled grey(true);
        if (Gui::Button("= 0")) coins = 0;
    });
    world.Show([&] {
        Gui::SetScale({0, 300}, 2);
        if (!asks) asks = Gui::Button("Reset " + std::to_string(++frames), {.width = 100}); // a caption may change at any time
        else resets += Gui::Button("Confirm", {.width = 100});
    });
    world.hand.Press("+10k", "Coins");
    CHECK(coins == 10000);
    CHECK_FALSE(world.hand.CanPress("= 0"));

    // Two taps within one slow frame. When the second one is handled, another button has moved to that place.
    const Vec2 at = [&] {
        for (auto& control : Gui::Controls())
            if (control.caption.starts_with("Reset")) return control.place.Center();
        return Vec2{};
    }();
    for (int i = 0; i < 2; ++i) {
        Pointer::Down(at);
        Pointer::Up(at);
    }
    world.Frame();
    world.Frame();
    CHECK(asks);
    CHECK(resets == 0);
    world.Run(0.1f);
    CHECK(resets == 1); // the second tap waited until "Confirm" was visible, and pressed it

    int below = 0, above = 0;
    for (int* presses : {&below, &above})
        world.Show([presses] {
            Gui::SetScale({0, 600}, 1);
            *presses += Gui::Button("Expand");
        });
    world.hand.Press("Expand");
    CHECK(above == 1);
    CHECK(below == 0);
}

TEST_CASE("The game gets no input that belongs to the developers' controls, from the first touch on") {
    GuiWorld world;
    std::string text = "25";
    world.Show([&] {
        Gui::TextField(text, {.width = 100});
        Gui::Button("Quit");
    });
    SceneObject& canvas = SceneObject::NewRect("Canvas");
    canvas.Add<Canvas>();
    canvas.Add<Image>();
    int taps = 0;
    canvas.Add<Button>().onClick.Add([&] { ++taps; });
    world.Run(0.1f);
    const Vec2 quit = Gui::Controls().back().place.Center();
    Pointer::Down(quit, 1); // a finger that hasn't touched the screen before
    world.Frame();
    CHECK_FALSE((Pointer::IsDown() || Pointer::WentDown()));
    Pointer::Up(quit, 1);
    world.Run(0.1f);
    CHECK(taps == 0);
    Pointer::Move(quit);
    world.Frame();
    CHECK(Pointer::IsOverUi());

    const Vec2 field = Gui::Controls().front().place.Center();
    world.Tap(field);
    world.Run(0.1f);
    Pointer::Press("x");
    Pointer::Type("x");
    world.Frame();
    CHECK_FALSE(Pointer::WasKeyPressed("x"));
    CHECK(text == "x");
    world.Tap({1900, 20}); // beside the controls: the game gets the keys again
    world.Run(0.1f);
    Pointer::Press("x");
    world.Frame();
    CHECK(Pointer::WasKeyPressed("x"));
    CHECK(taps == 1);
}

TEST_CASE("A finger that scrolls a list presses nothing in it") {
    GuiWorld world;
    int presses = 0;
    std::array<Vec2, 2> scrolled;
    size_t list = 0;
    std::string text;
    world.Show([&] {
        Gui::ScrollView view(scrolled[list], {.width = 200, .height = 200});
        Gui::TextField(text, {.width = 150});
        for (int i = 1; i < (list == 0 ? 50 : 5); ++i) presses += Gui::Button("row " + std::to_string(i), {.width = 150});
    });
    world.Run(0.1f);
    for (const float top : {1070.0f, 1000.0f}) { // on the text field, and on a button
        Pointer::Down({50, top});
        for (int i = 1; i <= 5; ++i) {
            Pointer::Move({50, top + 10.0f * static_cast<float>(i)});
            world.Frame();
        }
        Pointer::Up({50, top + 50});
        world.Run(0.1f);
    }
    CHECK(scrolled[0].y == doctest::Approx(100));
    CHECK(presses == 0);
    Pointer::Press("x");
    world.Frame();
    CHECK(Pointer::WasKeyPressed("x")); // the text field hasn't got the focus
    world.hand.Press("row 49");         // the hand scrolls to the row first
    CHECK(presses == 1);
    CHECK(scrolled[0].y == doctest::Approx(50 * 25 - 4 - 200));
    for (const size_t other : {1, 0}) {
        list = other;
        world.Run(0.1f);
    }
    CHECK(scrolled[0].y == doctest::Approx(50 * 25 - 4 - 200)); // each list keeps its place
}

TEST_CASE("A list follows the finger that scrolls it, even over the controls of another component") {
    GuiWorld world;
    Vec2 scrolled;
    world.Show([&] {
        Gui::SetScale({0, 100}, 1);
        const Gui::ScrollView view(scrolled, {.width = 200, .height = 200});
        for (int i = 0; i < 50; ++i) Gui::Label("row " + std::to_string(i));
    });
    world.Show([] { Gui::Button("above the list", {.width = 200}); });
    world.Run(0.1f);
    Pointer::Down({50, 900});
    for (const float y : {1000.0f, 1070.0f}) {
        Pointer::Move({50, y});
        world.Run(0.1f);
        CHECK(scrolled.y == doctest::Approx(y - 900));
    }
    Pointer::Up({50, 1070});
    world.Run(0.1f);
    CHECK(scrolled.y == doctest::Approx(170));
}

TEST_CASE("An error ends only its own part of the panel, and is logged once") {
    GuiWorld world;
    bool fails = true;
    world.Show([&] {
        {
            Gui::Disabled grey(true);
            Gui::Row row;
            Gui::Try("Tab", [&] {
                Gui::Column column;
                Gui::Label("above");
                if (Gui::Button("once") || fails) throw Error("no such event");
            });
        }
        Gui::Button("below");
    });
    world.Run(0.3f);
    CHECK(world.TakeErrors().size() == 1);
    CHECK(world.hand.Sees("no such event"));
    CHECK(world.hand.CanPress("below"));
    fails = false;
    CHECK_FALSE(world.hand.Sees("no such event"));
    fails = true; // a new error is logged again
    world.Frame();
    CHECK(world.TakeErrors().size() == 1);
}

TEST_CASE("Players never see developers' controls, and no time is spent on them") {
    UiWorld world;
    int passes = 0;
    SceneObject::New("Panel").Add<Panel>().draw = [&] { Gui::Button("+1k"), ++passes; };
    Pointer::Press("F1");
    world.Run(0.1f);
    CHECK(passes == 0);
    CHECK(Pointer::WasKeyPressed("F1") == false);
    CHECK(Gui::Controls().empty());
}

TEST_CASE("An unfinished edit survives changes of the value until it is applied") {
    GuiWorld world;
    int score = 7;
    std::vector<int> shown{3, 4}, applied;
    bool isFinished = false;
    IntField field("score"), forced("forced", {}, true);
    IntArrayField list("comix");
    BoolField finished("finished", {}, true, true);
    world.Show([&] {
        field.RenderField(score, [&](int value) { score = value; }, {.width = 70});
        forced.RenderField(5, [&](int value) { applied = {value}; }, {.width = 70});
        list.RenderTextField(shown, [&](const std::vector<int>& value) { applied = value; }, {.width = 100});
        finished.RenderField(isFinished, "on", [&](bool value) { isFinished = value; });
    });
    auto& hand = world.hand;
    CHECK_FALSE(hand.Sees("apply", "score"));
    for (const char* wrong : {"7x", "", "99999999999"}) {
        hand.Type("score", wrong);
        CHECK_FALSE(hand.CanPress("apply", "score"));
        CHECK(hand.Sees("apply", "score"));
    }
    hand.Type("score", "12");
    score = 8;
    CHECK(hand.Field("score") == "12");
    hand.Press("apply", "score");
    CHECK(score == 12);
    CHECK_FALSE(hand.Sees("apply", "score"));

    hand.Press("apply", "forced"); // although nothing was edited
    CHECK(applied == std::vector{0});
    hand.Type("comix", "1,,2");
    CHECK_FALSE(hand.CanPress("apply", "comix"));
    hand.Type("comix", "1, 2,3");
    hand.Press("apply", "comix");
    CHECK(applied == std::vector{1, 2, 3});
    hand.Type("comix", "");
    hand.Press("apply", "comix");
    CHECK(applied.empty());

    isFinished = true;
    world.Run(0.1f);
    CHECK(isFinished); // nobody has pressed the switch, so it must not set the value
    hand.Press("on");
    CHECK_FALSE(isFinished);
}

TEST_CASE("Number fields understand unfinished input") {
    for (auto& [text, number] :
         std::map<std::string, int>{{"42", 42}, {"42-", -42}, {"-42-", 42}, {"-", 0}, {"", 0}, {"x", 0}, {"4200000000", 0}})
        CHECK_MESSAGE(GUITools::ToIntOrZero(text) == number, text);
    GuiWorld world;
    int number = 7;
    std::vector<int> items;
    std::string kind = "gone";
    bool isOpen = false;
    world.Show([&] {
        {
            Gui::Row row;
            Gui::Label("number");
            GUIFields::IntField(number, {.width = 70});
        }
        GUITools::FieldListInt(items, 50, true);
        GUITools::Dropdown({"redGem", "bomb"}, kind, isOpen);
    });
    world.hand.Type("number", "25-7");
    CHECK(number == -257);
    CHECK(world.hand.Field("number") == "-257");
    CHECK(kind == "redGem");
    world.hand.Press("[+] redGem");
    CHECK(world.hand.Sees("redGem ✓"));
    world.hand.Press("bomb");
    CHECK(kind == "bomb");
    CHECK_FALSE(isOpen);
    world.hand.Press("+");
    world.hand.Press("+");
    world.hand.Press("x");
    CHECK(items == std::vector{0});
}

TEST_CASE("A popup's developer pane opens only for developers, on a panel of exactly its size") {
    GuiWorld world;
    TestApp app;
    struct Popup : CommonPopup {
        AdmPane pane;
        void OnGui() override {
            if (pane.StartGui()) Gui::Label("Coins:");
        }
        void Run() { Initialized(), StartTask(); }
    };
    ComponentTypes::Add<Popup>();
    ContentFolder content("templates/Popup.json", R"({"use": "PopupFrame", "Popup": {}})");
    for (bool isDeveloper : {true, false}) {
        CAPTURE(isDeveloper);
        AdmModule::isDeveloperRun = isDeveloper;
        auto& popup = Templates::Create<Popup>("Popup");
        popup.pane = AdmPane(app, popup, {210, 450});
        world.Run(0.1f);
        CHECK_FALSE(world.hand.Sees("Expand Adm | fps: ")); // the pane is hidden until the popup opens
        popup.Run();
        CHECK(world.hand.Sees("Expand Adm | fps: ") == isDeveloper);
        if (!isDeveloper) continue;
        auto* background = World::FindFirst<AdmBg>();
        REQUIRE(background);
        CHECK(background->pane->WorldRect() == Rect{0, 1080 - 21, 200, 21});
        world.Run(1.2f);
        world.hand.Press("Expand Adm | fps: 33.3");
        CHECK(world.hand.Sees("Coins:"));
        CHECK(background->pane->WorldRect() == Rect{0, 1080 - 450, 210, 450});
        popup.GoIn(SimpleUITask::WaitForSeconds(1)); // the popup is hidden, together with its pane
        world.Run(0.5f);
        CHECK_FALSE(world.hand.Sees("Coins:"));
        CHECK_FALSE(background->pane->object->IsActiveInTree());
        world.Run(1);
        world.hand.Press("Close");
        CHECK_FALSE(world.hand.Sees("Expand Adm"));
        CHECK_FALSE(background->pane->object->IsActiveInTree());
    }
}
