#include "engine/draw/Label.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "tests/TestWorld.h"

namespace {

// A screen of 1920 × 1080 with a canvas.
struct Stage {
    TestWorld world;
    SceneObject& canvas = SceneObject::NewRect("Canvas");
    Stage() {
        Screen::SetDeviceSize({1920, 1080});
        canvas.Add<Canvas>();
    }
    RectTransform& Box(std::string name, Rect place, Transform* parent = nullptr) {
        auto& rect = static_cast<RectTransform&>(*SceneObject::NewRect(std::move(name), parent ? parent : canvas.transform).transform);
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetPivot({0, 0});
        rect.SetAnchoredPosition({place.x, place.y});
        rect.SetSizeDelta(place.Size());
        rect.object->Add<Image>();
        return rect;
    }
    void Tap(Vec2 at) {
        Pointer::Down(at);
        world.Frame();
        Pointer::Up(at);
        world.Frame();
    }
};

}

TEST_CASE("A tap presses the topmost button, unless a group or the button says no") {
    Stage stage;
    int below = 0, above = 0;
    Button& first = stage.Box("first", {0, 0, 200, 200}).object->Add<Button>();
    Button& second = stage.Box("second", {100, 0, 200, 200}).object->Add<Button>();
    first.onClick.Add([&] { ++below; });
    second.onClick.Add([&] { ++above; });
    stage.Tap({150, 50});
    CHECK(above == 1);
    stage.Tap({50, 50});
    CHECK(below == 1);
    CanvasGroup& group = second.object->Add<CanvasGroup>();
    group.interactable = false;
    stage.Tap({150, 50});
    CHECK(above == 1);
    CHECK(below == 1);
    group.blocksRaycasts = false;
    stage.Tap({150, 50});
    CHECK(below == 2);
    first.SetInteractable(false);
    stage.Tap({150, 50});
    CHECK(below == 2);
}

TEST_CASE("Letting go elsewhere is no tap, and a button may destroy itself") {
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
    stage.Tap({50, 50});
    stage.Tap({50, 50});
    CHECK(taps == 1);
}

TEST_CASE("A list is dragged, glides on and springs back at its end") {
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
    stage.world.Run(1);
    CHECK(content.AnchoredPosition().y > dragged + 50);
    CHECK(taps == 0);
    view.SetPosition({0, 0});
    Pointer::Down({100, 100});
    Pointer::Move({100, 400});
    stage.world.Frame();
    CHECK(content.AnchoredPosition().y > 0);
    Pointer::Up({100, 400});
    stage.world.Run(2);
    CHECK(content.AnchoredPosition().y == doctest::Approx(0).epsilon(0.01));
}

TEST_CASE("Layouts place what is shown and follow its changes") {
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

TEST_CASE("A text wraps evenly, never at a hard blank, and shrinks until it fits") {
    Stage stage;
    RectTransform& box = stage.Box("text", {0, 0, 400, 200});
    Label& label = box.object->Add<Label>();
    label.wrap = true;
    label.SetText("Match three of a kind, and they fly to you");
    int lines = label.LineCount();
    CHECK(lines > 1);
    CHECK_FALSE(label.Overflows());
    label.SetText("Match\u00a0three\u00a0of\u00a0a\u00a0kind,\u00a0and\u00a0they\u00a0fly");
    CHECK(label.Overflows());
    label.minSize = 10;
    label.SetText("Match\u00a0three\u00a0of\u00a0a\u00a0kind, and they fly");
    CHECK_FALSE(label.Overflows());
    CHECK(label.ShownSize() < 46);
}

TEST_CASE("Rich text knows its tags and shows all others") {
    auto runs = ParseRichText("Win <color=#ff0000>two <size=30>big</size></color> <b>gems</b> < 3");
    REQUIRE(runs.size() == 4);
    CHECK(runs[1].text == "two ");
    CHECK(runs[1].color == Color{1, 0, 0, 1});
    CHECK(runs[2].size == 30);
    CHECK(runs[3].text == " <b>gems</b> < 3");
}
