#include "engine/draw/Label.h"
#include <ctime>
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"
#include "engine/draw/RichText.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "tests/helpers/TestWorld.h"

TEST_CASE("A text wraps evenly, never at a non-breaking space, and shrinks until it fits") {
    TestWorld world;
    SceneObject& box = SceneObject::NewRect("text");
    box.GetRectTransform().SetSizeDelta({400, 200});
    Label& label = box.Add<Label>();
    label.wrap = true;
    label.SetText("Match three of a kind, and they fly to you");
    int lines = label.LineCount();
    CHECK(lines > 1);
    CHECK(label.PreferredSize(400).x < 1.15f * label.PreferredSize().x / static_cast<float>(lines)); // lines of similar length
    CHECK_FALSE(label.Overflows());
    label.SetText("Match\u00a0three\u00a0of\u00a0a\u00a0kind,\u00a0and\u00a0they\u00a0fly");
    CHECK(label.Overflows());
    label.minSize = 10;
    label.SetText("Match\u00a0three\u00a0of\u00a0a\u00a0kind, and they fly");
    CHECK_FALSE(label.Overflows());
    CHECK(label.ShownSize() < 46);
}

TEST_CASE("A long text without line breaks is laid out quickly, even if one of its words is too wide") {
    TestWorld world;
    SceneObject& box = SceneObject::NewRect("text");
    box.GetRectTransform().SetSizeDelta({400, 200});
    Label& label = box.Add<Label>();
    label.wrap = true;
    for (const std::string word : {"line", "/usr/local/lib/python/site-packages/levels/middleware.py"}) {
        std::string page = word;
        for (int i = 0; i < 2000; ++i) page += " line";
        label.SetText(page);
        const std::clock_t start = std::clock();
        CHECK((label.LineCount() == 2001) == (word != "line"));
        CHECK(std::clock() - start < CLOCKS_PER_SEC);
    }
}

TEST_CASE("On a phone, small text grows until it is readable, as far as its place allows") {
    static constexpr struct {
        Vec2 place;
        float dpi, size;
    } cases[] = {{{600, 60}, 96, 20}, {{600, 60}, 480, 34.9f}, {{600, 30}, 480, 30}, {{60, 60}, 480, 20}};
    for (auto& [place, dpi, size] : cases) {
        CAPTURE(place.x);
        TestWorld world;
        Screen::SetDeviceSize({2532, 1170});
        Screen::SetDpi(dpi);
        SceneObject& box = SceneObject::NewRect("text");
        box.GetRectTransform().SetSizeDelta(place);
        Label& label = box.Add<Label>();
        label.SetSize(20);
        label.SetText("Day 7, 9h");
        CHECK(label.ShownSize() == doctest::Approx(size).epsilon(0.01));
    }
}

TEST_CASE("Rich text applies the tags that it knows, and shows all others") {
    auto runs = ParseRichText("Win <color=#ff0000>two <size=30>big</size></color> <b>gems</b> < 3");
    REQUIRE(runs.size() == 4);
    CHECK(runs[1].text == "two ");
    CHECK(runs[1].color == Color{1, 0, 0, 1});
    CHECK(runs[2].size == 30);
    CHECK(runs[3].text == " <b>gems</b> < 3");
}

TEST_CASE("A popup that appears by growing draws its new letters over several frames, and letters never disappear again") {
    TestWorld world;
    SceneObject& popup = SceneObject::NewRect("popup");
    popup.Add<Canvas>();
    SceneObject& window = SceneObject::NewRect("window", popup.transform);
    for (const char* text : {"abcdefghijklmnopqrstuvwxyz0123456789", "ABCDEFGHIJKLMNOPQRSTUVWXYZ"})
        SceneObject::NewRect("text", window.transform).Add<Label>().SetText(text);
    auto lettersAt = [&](float scale) {
        window.transform->SetLocalScale(scale);
        SceneDrawing::Draw();
        return SceneDrawing::LastFrame().triangles / 2;
    };
    Font::Forget();
    CHECK(lettersAt(0.2f) == 36);
    CHECK(lettersAt(0.4f) == 36 + 26);
    Font::Forget();
    CHECK(lettersAt(0.2f) == 36 + 26); // letters that were visible never disappear
}
