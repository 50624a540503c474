#include <sstream>
#include "engine/Device.h"
#include "engine/draw/Label.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/scene/ComponentFields.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/WindowInput.h"
#include "tests/helpers/TestWorld.h"

namespace {

// A screen of 1920 × 1080 with a canvas.
struct Stage {
    TestWorld world;
    SceneObject& canvas = SceneObject::NewRect("Canvas");
    Stage() { canvas.Add<Canvas>(); }
    RectTransform& Box(std::string name, Rect place, Transform* parent = nullptr) {
        auto& rect = SceneObject::NewRect(std::move(name), parent ? parent : canvas.transform).GetRectTransform();
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetPivot({0, 0});
        rect.SetAnchoredPosition({place.x, place.y});
        rect.SetSizeDelta(place.Size());
        rect.object->Add<Image>();
        return rect;
    }
};

// Handles every pointer event, and destroys itself during one of them.
struct Touchy : Component,
                PointerClickHandler,
                PointerDownHandler,
                PointerUpHandler,
                PointerEnterHandler,
                PointerExitHandler,
                BeginDragHandler,
                DragHandler,
                EndDragHandler,
                ScrollHandler,
                SelectHandler,
                SubmitHandler {
    std::string at;
    void If(const char* what) {
        if (at == what) object->Destroy();
    }
    void OnPointerClick(PointerEvent&) override { If("click"); }
    void OnPointerDown(PointerEvent&) override { If("down"); }
    void OnPointerUp(PointerEvent&) override { If("up"); }
    void OnPointerEnter(PointerEvent&) override { If("enter"); }
    void OnPointerExit(PointerEvent&) override { If("exit"); }
    void OnBeginDrag(PointerEvent&) override { If("begin drag"); }
    void OnDrag(PointerEvent&) override { If("drag"); }
    void OnEndDrag(PointerEvent&) override { If("end drag"); }
    void OnScroll(PointerEvent&) override { If("scroll"); }
    void OnSelect(bool isSelected) override { If(isSelected ? "select" : "deselect"); }
    void OnSubmit() override { If("submit"); }
};

// An object in the world that counts its taps.
struct House : Component, PointerClickHandler {
    int taps = 0;
    void OnPointerClick(PointerEvent&) override { ++taps; }
};

struct Types {
    Types() { ComponentTypes::Add<Touchy, House>(); }
} types;

}

TEST_CASE("A tap presses the topmost button, unless the button or its group is disabled") {
    Stage stage;
    int below = 0, above = 0;
    Button& first = stage.Box("first", {0, 0, 200, 200}).object->Add<Button>();
    Button& second = stage.Box("second", {100, 0, 200, 200}).object->Add<Button>();
    first.onClick.Add([&] { ++below; });
    second.onClick.Add([&] { ++above; });
    stage.world.Tap({150, 50});
    CHECK(above == 1);
    stage.world.Tap({50, 50});
    CHECK(below == 1);
    CanvasGroup& group = second.object->Add<CanvasGroup>();
    group.interactable = false;
    stage.world.Tap({150, 50});
    CHECK(above == 1);
    CHECK(below == 1);
    group.blocksRaycasts = false;
    stage.world.Tap({150, 50});
    CHECK(below == 2);
    first.SetInteractable(false);
    stage.world.Tap({150, 50});
    CHECK(below == 2);
}

TEST_CASE("Releasing the finger elsewhere is no tap, and a button may destroy itself when it is pressed") {
    Stage stage;
    int taps = 0;
    Button& button = stage.Box("button", {0, 0, 100, 100}).object->Add<Button>();
    button.onClick.Add([&] {
        ++taps;
        button.object->Destroy();
    });
    Pointer::Down({50, 50});
    Pointer::Move({500, 500});
    Pointer::Up({500, 500});
    stage.world.Frame();
    CHECK(taps == 0);
    for (int i = 0; i < 2; ++i) { // two taps within one frame
        Pointer::Down({50, 50});
        Pointer::Up({50, 50});
    }
    stage.world.Frame();
    CHECK(taps == 1);
}

TEST_CASE("A tap counts although its target shrinks or moves meanwhile, as a pressed button and a house on a moving map do") {
    Stage stage;
    Camera& camera = SceneObject::New("Camera").Add<Camera>();
    SceneObject::New("house").Add<BoxCollider>().size = {2, 2};
    House& house = World::Find("house")->Add<House>();
    int taps = 0;
    stage.Box("button", {0, 0, 200, 200}).object->Add<Button>().onClick.Add([&] { ++taps; });
    for (int finger : {0, 1}) {
        for (Vec2 place : {Vec2{198, 198}, Vec2{960, 540}}) {
            Pointer::Down(place, finger);
            stage.world.Run(0.1f);
            camera.transform->SetPosition(camera.transform->Position() + Vec3{3, 0, 0});
            Pointer::Up(place, finger);
            stage.world.Run(0.2f);
            camera.transform->SetPosition({});
        }
    }
    CHECK(taps == 2);
    CHECK(house.taps == 2);
    for (int finger : {0, 1}) { // a finger may slide off the button a little, the mouse may not
        Pointer::Down({198, 100}, finger);
        Pointer::Up({210, 100}, finger);
        stage.world.Run(0.2f);
        CHECK(taps == 2 + finger);
    }
    Pointer::Down({20, 100}, 1); // leaves the button and comes back
    Pointer::Move({500, 100}, 1);
    Pointer::Up({180, 100}, 1);
    stage.world.Frame();
    CHECK(taps == 4);
}

TEST_CASE("What covers a button after it was pressed, even beside it, takes the tap; and the camera may be gone by then") {
    Stage stage;
    Screen::SetDpi(480);
    Ref<SceneObject> camera = SceneObject::New("Camera").Add<Camera>().object;
    SceneObject::New("house").Add<BoxCollider>().size = {2, 2};
    House& house = World::Find("house")->Add<House>();
    int taps = 0;
    stage.Box("button", {0, 0, 50, 50}).object->Add<Button>().onClick.Add([&] { ++taps; });
    for (Vec2 place : {Vec2{25, 25}, Vec2{70, 25}, Vec2{960, 540}}) {
        Pointer::Down(place, 1);
        stage.world.Frame();
        SceneObject& popup = *stage.Box("popup", {0, 0, 1920, 1080}).object;
        if (place.x == 960) camera->Destroy();
        stage.world.Frame();
        Pointer::Up(place, 1);
        stage.world.Frame();
        popup.Destroy();
        stage.world.Frame();
    }
    CHECK(taps + house.taps == 0);
}

TEST_CASE("A button that costs something ignores swipes, double taps, and taps that were meant for what it has just covered") {
    Stage stage;
    int presses = 0;
    SceneObject& popup = *stage.Box("popup", {0, 0, 400, 200}).object;
    Button& buy = stage.Box("buy", {0, 0, 400, 200}, popup.transform).object->Add<Button>();
    buy.isCostly = true;
    buy.onClick.Add([&] { ++presses; });
    for (float longest : {0.03f, 1.0f}) { // the second time, opening the popup takes a slow frame
        presses = 0;
        popup.SetActive(false);
        popup.SetActive(true);
        popup.transform->SetLocalScale(0); // it waits for its pictures
        stage.world.Run(2);
        popup.transform->SetLocalScale(1);
        stage.world.Frame(longest);
        for (float x : {100.0f, 900.0f, 100.0f, 900.0f, 100.0f, 900.0f, 100.0f}) { // meant for what the popup covers
            stage.world.Run(0.15f);
            stage.world.Tap({x, 100});
        }
        CHECK(presses == 0);
        for (auto [slide, counted] : {std::pair(50.0f, 0), {25.0f, 1}}) { // a swipe, and a tap by a thumb that slides
            stage.world.Run(0.5f);
            Pointer::Down({100, 100});
            Pointer::Move({100 + slide, 100});
            Pointer::Up({100 + slide, 100});
            stage.world.Frame();
            CHECK(presses == counted);
        }
        stage.world.Tap({100, 100}); // the second tap of a double tap
        CHECK(presses == 1);
        stage.world.Run(1);
        for (float x : {900.0f, 100.0f}) stage.world.Tap({x, 100}); // the popup has been there for two seconds, so this tap is meant for it
        CHECK(presses == 2);
    }
}

TEST_CASE("A button that costs something can be pressed while a thumb rests on the screen") {
    Stage stage;
    int presses = 0;
    Button& buy = stage.Box("buy", {0, 0, 400, 200}).object->Add<Button>();
    buy.isCostly = true;
    buy.onClick.Add([&] { ++presses; });
    Pointer::Down({1900, 100}, 1);
    stage.world.Run(1);
    stage.world.Tap({100, 100}, 2);
    CHECK(presses == 1);
}

TEST_CASE("An object can destroy itself in any pointer handler") {
    for (const char* at :
         {"click", "down", "up", "enter", "exit", "begin drag", "drag", "end drag", "scroll", "select", "deselect", "submit"}) {
        CAPTURE(at);
        Stage stage;
        Ref<SceneObject> box = stage.Box("box", {0, 0, 100, 100}).object;
        box->Add<Touchy>().at = at;
        stage.world.Tap({50, 50});
        Pointer::Press("Return");
        Pointer::Scroll({50, 50}, {0, 1});
        stage.world.Frame();
        Pointer::Down({50, 50});
        Pointer::Move({90, 90});
        Pointer::Move({500, 500});
        Pointer::Up({500, 500});
        stage.world.Frame();
        stage.world.Tap({500, 500});
        CHECK_FALSE(box);
    }
}

TEST_CASE("In the world a tap reaches what is drawn in front, unless a canvas covers it") {
    Stage stage;
    SceneObject::New("Camera").Add<Camera>();
    auto build = [](const char* name, int order, float z) -> House& {
        SceneObject& house = SceneObject::New(name);
        house.transform->SetPosition({0, 0, z});
        house.Add<BoxCollider>().size = {4, 4};
        SceneObject::New("roof", house.transform).Add<SpriteRenderer>().sortingOrder = order;
        return house.Add<House>();
    };
    House &low = build("low", 1, 0), &far = build("far", 2, 5), &near = build("near", 2, 3), &later = build("later", 2, 3);
    SceneObject& scenery = SceneObject::New("scenery"); // this object is in front of everything, but handles no taps
    scenery.Add<BoxCollider>().size = {9, 9};
    scenery.Add<SpriteRenderer>().sortingOrder = 99;
    for (House* front : {&later, &near, &far, &low}) {
        stage.world.Tap({960, 540});
        CHECK_MESSAGE(front->taps == 1, front->Name());
        CHECK_FALSE(Pointer::IsOverUi());
        front->object->Destroy();
        stage.world.Frame();
    }
    House& covered = build("covered", 1, 0);
    stage.Box("popup", {900, 500, 100, 100});
    stage.world.Tap({960, 540});
    stage.world.Tap({100, 100}); // taps beside the popup
    CHECK(covered.taps == 0);
}

TEST_CASE("The mouse pointer is a hand over buttons and houses, unless they are disabled or as large as a veil or a map") {
    Stage stage;
    SceneObject::New("Camera").Add<Camera>();
    auto build = [](const char* name, float size) {
        SceneObject& object = SceneObject::New(name);
        object.Add<BoxCollider>().size = {size, size};
        object.Add<House>();
    };
    build("map", 99);
    auto isHand = [&] {
        Pointer::Move({960, 540});
        stage.world.Frame();
        return Pointer::IsOverButton();
    };
    CHECK_FALSE(isHand());
    build("house", 2);
    CHECK(isHand());
    stage.Box("veil", {0, 0, 1920, 1080}).object->Add<Button>();
    CHECK_FALSE(isHand());
    auto& button = stage.Box("button", {900, 500, 100, 100}).object->Add<Button>();
    CHECK(isHand());
    button.SetInteractable(false);
    CHECK_FALSE(isHand());
}

TEST_CASE("A tap goes through the transparent parts of a picture") {
    Stage stage;
    Pixels half(10, 10);
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 10; ++x) half.At(x, y)[3] = x < 5 ? 255 : 100;
    Image& shade = stage.Box("shade", {0, 0, 200, 100}).object->Need<Image>();
    shade.sprite = SpriteRef(Sprite::FromPixels(half));
    CHECK(Pointer::HitsAt({150, 50}).size() == 1);
    shade.tapThreshold = 0.8f;
    CHECK(Pointer::HitsAt({150, 50}).empty());
    CHECK(Pointer::HitsAt({50, 50}).size() == 1);
    shade.mirrored = true;
    CHECK(Pointer::HitsAt({50, 50}).empty());

    shade.mirrored = false; // next, a picture with transparent corners
    shade.sprite = Sprite::Find("star");
    CHECK(Pointer::HitsAt({100, 50}).size() == 1);
    CHECK(Pointer::HitsAt({3, 97}).empty());
}

TEST_CASE("A button shows the picture of its state, and afterwards its own again") {
    Stage stage;
    Button& button = stage.Box("button", {0, 0, 100, 100}).object->Add<Button>();
    Image& image = *button.TargetImage();
    const SpriteRef normal = Sprite::Find("cell-a"), pressed = Sprite::Find("cell-b");
    REQUIRE((normal && pressed));
    button.SetSprite(normal);
    button.looks.pressed = pressed;
    Pointer::Down({50, 50});
    stage.world.Run(0.1f);
    CHECK((image.sprite == pressed));
    CHECK(button.transform->LocalScale().x == doctest::Approx(button.pressedScale));
    Pointer::Up({50, 50});
    stage.world.Run(0.3f);
    CHECK((image.sprite == normal));
    CHECK(button.transform->LocalScale().x == 1);
    button.SetInteractable(false);
    CHECK(button.CurrentState() == Selectable::State::disabled);
    CHECK(image.grey);
    button.SetInteractable(true);
    CHECK_FALSE(image.grey);
}

TEST_CASE("A button that is tapped while it appears still grows to its full size") {
    Stage stage;
    Button& button = stage.Box("button", {0, 0, 100, 100}).object->Add<Button>();
    button.transform->SetLocalScale(0.5f);
    Tweens::Scale(button.transform, 1, 0.3f);
    stage.world.Run(0.1f);
    Pointer::Down({20, 20});
    stage.world.Run(0.05f);
    Pointer::Up({20, 20});
    stage.world.Run(0.5f);
    CHECK(button.transform->LocalScale().x == 1);
}

TEST_CASE("A slider follows the finger, in whole steps if it counts things") {
    Stage stage;
    RectTransform& bar = stage.Box("bar", {100, 0, 400, 40});
    Slider& slider = bar.object->Add<Slider>();
    RectTransform& fill = stage.Box("fill", {}, &bar);
    fill.SetAnchors({0, 0}, {0, 1});
    slider.fill = fill;
    slider.maxValue = 10;
    slider.wholeNumbers = true;
    std::vector<float> told;
    slider.onValueChanged.Add([&](float value) { told.push_back(value); });
    Pointer::Down({222, 20});
    Pointer::Move({312, 20});
    Pointer::Move({900, 300});
    Pointer::Up({900, 300});
    stage.world.Frame();
    CHECK(told == std::vector<float>{3, 5, 10});
    CHECK(fill.Size().x == 400);
    slider.SetValue(-5, false);
    CHECK(fill.Size().x == 0);
    CHECK(told.size() == 3);
}

TEST_CASE("The game sees a single pointer, and never misses a tap") {
    Stage stage;
    Pointer::Move({700, 700});
    Pointer::Down({100, 100}, 3); // a whole tap and the press of a second one within one slow frame
    Pointer::Up({110, 110}, 3);
    Pointer::Down({200, 200}, 3);
    Pointer::Down({900, 900}, 4); // a second finger, which only rests on the screen
    stage.world.Frame();
    CHECK((Pointer::WentDown() && !Pointer::WentUp()));
    CHECK(Pointer::Position() == Vec2{100, 100});
    stage.world.Frame();
    CHECK((Pointer::WentUp() && !Pointer::WentDown() && !Pointer::IsDown()));
    CHECK(Pointer::Position() == Vec2{110, 110});
    stage.world.Frame();
    CHECK((Pointer::WentDown() && Pointer::IsDown()));
    CHECK(Pointer::TouchCount() == 2);
    Pointer::Cancel(4);
    stage.world.Frame();
    CHECK_FALSE(Pointer::WentUp());
    CHECK(Pointer::Position() == Vec2{200, 200});
    Pointer::Up({210, 210}, 3);
    stage.world.Frame();
    CHECK(Pointer::WentUp());
    Pointer::Down({50, 50}, 0, 1); // the right mouse button
    stage.world.Frame();
    CHECK((Pointer::WentDown(1) && Pointer::IsDown(1)));
    CHECK_FALSE((Pointer::WentDown() || Pointer::IsDown()));
    Pointer::Up({50, 50}, 0, 1);
    stage.world.Frame();
    CHECK((Pointer::WentUp(1) && !Pointer::IsDown(1) && !Pointer::WentUp()));
}

TEST_CASE("With two thumbs on the screen, the game follows the one that moves or taps, not the one that rests") {
    struct {
        // thumbs: the input. heard: the presses and releases that the game sees.
        // l and r are the thumbs, m is the mouse. + presses, ~ moves as little as a resting thumb, > moves farther, - releases.
        std::string thumbs, heard;
    } const cases[] = {{"l+ r+ r> r- r+ r- r+ r> r- l> l-", "l+ r+ r- r+ r- r+ r- "},
                       {"l+ l> r+ l- r> r- l+ l> r+ r> l- r-", "l+ l- r+ r- l+ r+ r- "}, // the thumbs take turns
                       {"l+ r+ l- r-", "l+ l- r+ r- "},
                       {"l+ r+ l~ r> r- l-", "l+ r+ r- "},
                       {"r+ l+ r> l> r- l-", "r+ r- "}, // a pinch: the first finger counts
                       {"m+ l+ l- m> m-", "m+ l+ l- "}};
    for (auto& [thumbs, heard] : cases) {
        CAPTURE(thumbs);
        Stage stage;
        Screen::SetDpi(480);
        std::string told;
        std::istringstream steps(thumbs);
        for (std::string step; steps >> step;) {
            const int thumb = step[0] == 'm' ? 0 : step[0] == 'l' ? 1 : 2;
            const Vec2 start{thumb * 500.0f, 100}, end{thumb * 500.0f, 200};
            if (step[1] == '+') Pointer::Down(start, thumb);
            else if (step[1] == '~') Pointer::Move(start + Vec2{0, 40}, thumb);
            else if (step[1] == '>') Pointer::Move(end, thumb);
            else Pointer::Up(end, thumb);
            for (int frame = 0; frame < 3; ++frame) {
                const bool wasDown = Pointer::IsDown();
                stage.world.Frame();
                if (!Pointer::WentDown() && !Pointer::WentUp()) continue;
                CHECK(wasDown == Pointer::WentUp()); // the old pointer is released before the new one is pressed
                told += step.substr(0, 1) + (Pointer::WentDown() ? "+ " : "- ");
                CHECK(Pointer::Position() == (Pointer::WentDown() ? start : end));
            }
        }
        CHECK(told == heard);
        CHECK_FALSE(Pointer::IsDown());
    }
}

TEST_CASE("A touch that the system cancels presses nothing, and doesn't get stuck") {
    Stage stage;
    int taps = 0;
    stage.Box("button", {0, 0, 100, 100}).object->Add<Button>().onClick.Add([&] { ++taps; });
    for (bool isSlow : {false, true}) { // false: touch and cancellation in one frame
        Pointer::Down({50, 50}, 3);
        if (!isSlow) stage.world.Frame();
        Pointer::Cancel(3);
        for (int frame = 0; frame < 2; ++frame) {
            stage.world.Frame();
            CHECK_FALSE(Pointer::WentUp());
        }
        CHECK_FALSE(Pointer::IsDown());
        CHECK(Pointer::TouchCount() == 0);
    }
    CHECK(taps == 0);
    Pointer::Down({50, 50}, 0, 1); // the mouse's right button
    Pointer::Cancel(0);            // releases all of its buttons
    for (int frame = 0; frame < 2; ++frame) stage.world.Frame();
    CHECK_FALSE(Pointer::IsDown(1));
    Pointer::Down({50, 50}, 3);
    Pointer::Up({50, 50}, 3);
    stage.world.Frame();
    CHECK(taps == 1);
}

TEST_CASE("A tap that closes a popup reaches nothing beneath it, even in a slow frame") {
    Stage stage;
    SceneObject& popup = *stage.Box("popup", {0, 0, 200, 200}).object;
    popup.Add<Button>().onClick.Add([&] { popup.SetActive(false); });
    for (int tap = 0; tap < 2; ++tap) { // the second tap is meant for an object below the popup
        Pointer::Down({100, 100});
        Pointer::Up({100, 100});
    }
    for (bool isOverUi : {true, true, false, false}) {
        stage.world.Frame();
        CHECK(Pointer::IsOverUi() == isOverUi);
    }
}

TEST_CASE("The game receives a held key once, and all wheel turns of one frame together") {
    Stage stage;
    Pointer::Press("b");
    Pointer::Press("b", true);
    Pointer::Scroll({5, 5}, {0, 1});
    Pointer::Scroll({5, 5}, {0, 2});
    stage.world.Frame();
    CHECK((Pointer::IsKeyDown("b") && Pointer::WasKeyPressed("b")));
    CHECK(Pointer::Wheel() == Vec2{0, 3});
    Pointer::Press("b", true);
    stage.world.Frame();
    CHECK((Pointer::IsKeyDown("b") && !Pointer::WasKeyPressed("b") && Pointer::WasKeyRepeated("b")));
    CHECK(Pointer::Wheel() == Vec2{});
}

TEST_CASE("Ctrl+S counts even if all keys are released within the same frame") {
    Stage stage;
    for (const char* key : {"Left Ctrl", "s"}) Pointer::Press(key);
    for (const char* key : {"s", "Left Ctrl"}) Pointer::Release(key);
    for (bool isThere : {true, false}) {
        stage.world.Frame();
        CHECK((Pointer::IsKeyDown("Left Ctrl") && Pointer::WasKeyPressed("s")) == isThere);
    }
}

TEST_CASE("A shortcut belongs to a key, whatever letter the player's keyboard layout puts there") {
    CHECK(KeyName(0x441, 6) == "c"); // a Russian keyboard
    CHECK(KeyName('z', 28) == "z");  // German: on an English keyboard this key is the Y
    CHECK(KeyName(0x40000059, 89) == "Keypad 1");
}

TEST_CASE("A text field accepts typed and pasted characters as far as its kind allows") {
    using Kind = TextInput::Kind;
    struct {
        Kind kind;
        int most;
        const char* text;
        std::vector<std::string> keys; // "<Left>" is a key, "^a" is Ctrl+A, others are typed
        const char* result;
    } const cases[] = {
        {Kind::text, 0, "Ana", {"<Left>", "n", "<Home>", "<Delete>", "H"}, "Hnna"},
        {Kind::text, 0, "", {"\u0416\u0443\u043a", "<Backspace>", "<Left>", "<Left>", "<Backspace>"}, "\u0416\u0443"},
        {Kind::text, 0, "Ann", {"^a", "^c", "<End>", " ", "^v", "^v"}, "Ann AnnAnn"},
        {Kind::text, 0, "the old harbour", {"^<Left>", "^<Backspace>", "<Shift+End>", "^x", "^v"}, "the harbour"},
        {Kind::text, 0, "", {"a\nb", "\u4f60", "c"}, "a bc"}, // drops line breaks, and letters that the font lacks
        {Kind::text, 4, "", {"Marina"}, "Mari"},
        {Kind::text, 4, "Marina", {"x", "<Backspace>", "<Backspace>", "<Backspace>", "k"}, "Mark"}, // a text that is already too long
        {Kind::whole, 0, "", {"-1", "2x", ".5", "-"}, "-125"},
        {Kind::decimal, 0, "3", {",", "1", ".4"}, "3.14"},
        {Kind::masked, 0, "key", {"^a", "^c", "<End>", "^v"}, "key"}};
    for (auto& [kind, most, text, keys, result] : cases) {
        Stage stage;
        Device::CopyToClipboard("");
        TextInput& field = stage.Box("field", {0, 0, 300, 80}).object->Add<TextInput>();
        field.kind = kind;
        field.most = most;
        field.OnCreated();
        field.SetValue(text);
        field.StartTyping();
        for (std::string key : keys) {
            const bool control = key[0] == '^', shift = key.starts_with("<Shift+");
            if (control) {
                key.erase(0, 1);
                Pointer::Press("Left Ctrl");
            }
            if (shift) {
                key.erase(1, 6);
                Pointer::Press("Left Shift");
            }
            if (key[0] == '<') Pointer::Press(key.substr(1, key.size() - 2));
            else if (control) Pointer::Press(key);
            else Pointer::Type(key, true);
            if (control) Pointer::Type("\u0444", true); // a Russian keyboard's letter, as X11 reports it
            Pointer::Release("Left Ctrl");
            Pointer::Release("Left Shift");
        }
        stage.world.Frame();
        CHECK(field.Value() == result);
        CHECK((field.Text() == result) == (kind != Kind::masked));
    }
}

TEST_CASE("While a text field has the focus the game gets no keys, until Enter, Escape or a tap elsewhere") {
    Stage stage;
    TextInput& field = stage.Box("field", {0, 0, 300, 80}).object->Add<TextInput>();
    std::string told;
    field.onChanged.Add([&](const std::string& text) { told += "changed " + text + ", "; });
    field.onSubmit.Add([&](const std::string& text) { told += "enter " + text + ", "; });
    field.onLeave.Add([&](const std::string&) { told += "left, "; });
    auto press = [&](const std::string& key) {
        Pointer::Press(key);
        Pointer::Release(key);
        stage.world.Frame();
    };
    stage.world.Tap({50, 50});
    Pointer::Compose("ni"); // an input method is still composing
    stage.world.Frame();
    CHECK((field.Text() == "ni" && field.Value().empty()));
    Pointer::Type("no");
    press("n");
    CHECK_FALSE(Pointer::WasKeyPressed("n"));
    Pointer::Press("Left Ctrl");
    press("s"); // a shortcut reaches the game, and the field keeps the focus
    CHECK(Pointer::WasKeyPressed("s"));
    press("z");
    CHECK_FALSE(Pointer::WasKeyPressed("z"));
    Pointer::Release("Left Ctrl");
    press("Return");
    CHECK(told == "changed no, enter no, left, ");
    press("Escape");
    CHECK(Pointer::WasKeyPressed("Escape")); // the field had lost the focus, so the game gets the key
    for (bool taps : {true, false}) {
        stage.world.Tap({50, 50});
        CHECK(field.IsTyping());
        taps ? stage.world.Tap({900, 900}) : press("Escape");
        CHECK_FALSE(field.IsTyping());
    }
}

TEST_CASE("Typing replaces a tapped number, Escape restores it, and Tab goes to the next field that isn't covered, and scrolls to it") {
    Stage stage;
    RectTransform &window = stage.Box("window", {0, 0, 300, 200}), &content = stage.Box("content", {0, -800, 300, 1000}, &window);
    ScrollView& view = window.object->Add<ScrollView>();
    view.viewport = window;
    view.content = content;
    auto add = [&](float y) -> TextInput& {
        TextInput& field = stage.Box("field", {0, y, 300, 100}, &content).object->Add<TextInput>();
        field.kind = TextInput::Kind::whole;
        field.SetValue("33");
        return field;
    };
    TextInput &first = add(900), &second = add(50);
    stage.Box("covered", {500, 0, 300, 100}).object->Add<TextInput>();
    stage.Box("popup", {400, 0, 900, 900});
    stage.world.Tap({50, 150});
    Pointer::Type("20");
    Pointer::Press("Tab");
    Pointer::Type("5");
    stage.world.Frame();
    CHECK(second.GetRectTransform().WorldRect().y == 0);
    Pointer::Press("Tab");
    Pointer::Type("7");
    stage.world.Frame();
    CHECK((first.Value() == "7" && second.Value() == "5"));
    Pointer::Press("Escape");
    stage.world.Frame();
    CHECK((first.Value() == "20" && !first.IsTyping()));
    first.StartTyping();
    Pointer::Press("Left Shift");
    Pointer::Press("Tab");
    stage.world.Frame();
    CHECK(second.IsTyping());
}

TEST_CASE("Enter presses the button that was pressed last, unless something covers it") {
    Stage stage;
    int presses = 0;
    Button& button = stage.Box("button", {0, 0, 100, 100}).object->Add<Button>();
    button.onClick.Add([&] { ++presses; });
    stage.world.Tap({50, 50});
    Pointer::Move({500, 500});
    stage.world.Frame();
    CHECK(button.CurrentState() == Selectable::State::selected);
    Pointer::Press("Return");
    stage.world.Frame();
    CHECK(presses == 2);
    RectTransform& popup = stage.Box("popup", {0, 0, 1000, 1000});
    Pointer::Press("Return");
    stage.world.Frame();
    CHECK(presses == 2);
    popup.object->Destroy();
    stage.world.Tap({1500, 50}); // beside all buttons: nothing is selected
    CHECK(button.CurrentState() == Selectable::State::normal);
}

TEST_CASE("A list can be dragged, continues to move until a tap stops it, which presses nothing, and springs back at its end") {
    Stage stage;
    RectTransform& window = stage.Box("window", {0, 0, 300, 500});
    ScrollView& view = window.object->Add<ScrollView>();
    RectTransform& content = stage.Box("content", {0, -1500, 300, 2000}, &window);
    view.viewport = window;
    view.content = content;
    int taps = 0;
    stage.Box("row", {0, 0, 300, 2000}, &content).object->Add<Button>().onClick.Add([&] { ++taps; });
    stage.world.Frame();
    CHECK(view.Position().y == doctest::Approx(1));
    Pointer::Down({100, 100});
    for (int i = 1; i <= 10; ++i) {
        Pointer::Move({100, 100.0f + 30 * i});
        stage.world.Frame();
    }
    float dragged = content.AnchoredPosition().y;
    CHECK(dragged > -1300);
    Pointer::Up({100, 400});
    stage.world.Run(0.3f);
    const float stopped = content.AnchoredPosition().y;
    CHECK(stopped > dragged + 50);
    for (int expected : {0, 1}) {
        stage.world.Tap({100, 100});
        CHECK(content.AnchoredPosition().y == stopped);
        CHECK(taps == expected);
    }
    view.SetPosition({0, 0});
    Pointer::Down({100, 100});
    Pointer::Move({100, 400});
    stage.world.Frame();
    CHECK(content.AnchoredPosition().y > 0);
    Pointer::Up({100, 400});
    stage.world.Frame();
    stage.world.Tap({100, 100}); // too early: it springs back faster than it glides
    CHECK(taps == 1);
    stage.world.Run(2);
    CHECK(content.AnchoredPosition().y == doctest::Approx(0).epsilon(0.01));

    view.SetPosition({0, 1});
    stage.world.Frame();
    Pointer::Down({100, 100});
    for (int i = 1; i <= 10; ++i) { // dragged slowly, on a slow device
        Pointer::Move({100, 100.0f + 20 * i});
        stage.world.Frame(0.1f);
    }
    Pointer::Up({100, 300});
    for (int i = 0; i < 4; ++i) stage.world.Frame(0.1f);
    stage.world.Tap({100, 100}); // after 0.4 s, it hardly moves any more
    CHECK(taps == 2);
}

TEST_CASE("A list that fits completely doesn't move with the finger, and its buttons take taps by a thumb that slides, but no swipes") {
    Stage stage;
    RectTransform& window = stage.Box("window", {0, 0, 300, 500});
    ScrollView& view = window.object->Add<ScrollView>();
    RectTransform& content = stage.Box("content", {0, 0, 300, 500}, &window);
    view.viewport = window;
    view.content = content;
    int taps = 0;
    stage.Box("row", {0, 0, 300, 500}, &content).object->Add<Button>().onClick.Add([&] { ++taps; });
    for (float slide : {25.0f, 300.0f}) {
        Pointer::Down({100, 100});
        Pointer::Move({100, 100 + slide});
        stage.world.Frame();
        CHECK(content.AnchoredPosition() == Vec2());
        Pointer::Up({100, 100 + slide});
        stage.world.Frame();
        CHECK(taps == 1);
    }
}

TEST_CASE("Layouts arrange their visible children and react to changes") {
    Stage stage;
    RectTransform& row = stage.Box("row", {0, 0, 500, 100});
    LineLayout& line = row.object->Add<LineLayout>();
    line.spacing = 10;
    line.childAlignment = LayoutGroup::Alignment::middleCenter;
    RectTransform& a = stage.Box("a", {0, 0, 100, 50}, &row);
    RectTransform& b = stage.Box("b", {0, 0, 50, 50}, &row);
    RectTransform& c = stage.Box("c", {0, 0, 100, 50}, &row);
    stage.world.Frame();
    CHECK(a.WorldRect() == Rect{115, 25, 100, 50});
    CHECK(c.WorldRect() == Rect{285, 25, 100, 50});
    b.object->SetActive(false);
    stage.world.Frame();
    CHECK(a.WorldRect().x == 145);
    CHECK(c.WorldRect().x == 255);

    RectTransform& grid = stage.Box("grid", {0, 300, 320, 320});
    GridLayout& cells = grid.object->Add<GridLayout>();
    cells.spacing = {10, 10};
    std::vector<RectTransform*> all;
    for (int i = 0; i < 7; ++i) all.push_back(&stage.Box("cell", {}, &grid));
    stage.world.Frame();
    CHECK(all[2]->WorldRect() == Rect{220, 520, 100, 100});
    CHECK(all[6]->WorldRect() == Rect{0, 300, 100, 100});
}

TEST_CASE("A change deep inside a layout updates everything around it in one frame") {
    Stage stage;
    // The tree of objects: column ( bubble (fits its text), panel ( row ( gem, gem ) ) )
    RectTransform& column = stage.Box("column", {0, 0, 500, 500});
    column.object->Add<LineLayout>().vertical = true;
    RectTransform& bubble = stage.Box("bubble", {0, 0, 400, 10}, &column);
    Label& text = bubble.object->Add<Label>();
    text.wrap = true;
    text.SetText("Hello");
    SceneObject::Destroy(bubble.object->Need<Image>());
    bubble.object->Add<ContentFitter>();
    RectTransform& panel = stage.Box("panel", {0, 0, 500, 100}, &column);
    RectTransform& row = stage.Box("row", {0, 0, 500, 100}, &panel);
    LineLayout& line = row.object->Add<LineLayout>();
    RectTransform& first = stage.Box("gem", {0, 0, 100, 100}, &row);
    RectTransform& second = stage.Box("gem", {0, 0, 100, 100}, &row);
    stage.world.Frame();
    const float oneLine = bubble.Size().y;
    CHECK(panel.WorldRect().Top() == doctest::Approx(500 - oneLine));
    CHECK(second.WorldRect().x == 100);

    text.SetText("Match three of a kind, and they fly to you, and more of them come from above");
    first.SetSizeDelta({50, 100});
    stage.world.Frame();
    CHECK(bubble.Size().y > oneLine * 1.5f);
    CHECK(panel.WorldRect().Top() == doctest::Approx(500 - bubble.Size().y));
    CHECK(second.WorldRect().x == 50);
    line.spacing = 7;
    line.MarkForRebuild();
    stage.world.Frame();
    CHECK(second.WorldRect().x == 57);
}
