#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Style.h"
#include "tests/ui/UiWorld.h"
#include "ui/widgets/ProgressBars.h"
#include "ui/widgets/SmallViews.h"

TEST_CASE("Panels slide off the screen and back, and then call their callbacks") {
    UiWorld world;
    ContentFolder content("templates/Panels.json", R"({"size": [500, 500], "MoveOffScreenGroup": {}, "children": [
        {"name": "elements", "size": [200, 100], "MoveOffScreenByPivot": {"offPivotByNegated": [0, 1]}},
        {"name": "elements", "size": [200, 100], "MoveOffScreenByPivot": {"offPivotByNegated": [1, 0], "shown": false}}]})");
    auto& group = Templates::Load("Panels").Copy().Need<MoveOffScreenGroup>();
    auto pivot = [&](size_t i) { return group.elements[i]->GetRectTransform().Pivot(); };
    CHECK(pivot(0) == Vec2{0.5f, 0.5f});
    CHECK(pivot(1) == Vec2{-0.5f, 0.5f}); // the second panel waits off the screen

    std::string told;
    group.Show(false, true, [&] { told += "hidden "; });
    world.Run(0.1f);
    group.Show(true, true, [&] { told += "shown "; }); // shown again before the panels had slid out
    CHECK(told.empty());
    world.Run(0.3f);
    CHECK(told == "hidden shown ");
    CHECK(pivot(0) == Vec2{0.5f, 0.5f});
    CHECK(pivot(1) == Vec2{0.5f, 0.5f});
    group.Show(false, false, [&] { told += "at once"; });
    CHECK(told == "hidden shown at once");

    group.Show(true, false);
    group.ShowAnimated(true); // the panels slide the whole way again, although they are already visible
    world.Frame(0);
    CHECK(pivot(0).y == doctest::Approx(-0.5f));
    world.Run(0.3f);
    CHECK(pivot(0).y == 0.5f);
}

TEST_CASE("A panel that has slid off the screen can't be seen above a phone's own bar, nor after turning the phone") {
    UiWorld world;
    ContentFolder content("templates/Bar.json", R"({"fill": 0, "canvas": 1, "children": [{"fill": 0, "SafeAreaContainer": {}, "children": [
        {"name": "bar", "anchor": "bottom", "pivot": [0.5, 0], "size": [900, 200], "MoveOffScreenByPivot": {"offPivotByNegated": [0, -1], "shown": false}}]}]})");
    auto& bar = Templates::Load("Bar").Copy().GetInChildren<MoveOffScreenByPivot>(true)->GetRectTransform();
    for (const float bottom : {0.0f, 60.0f, 100.0f}) {
        Screen::SetInsets({.bottom = bottom});
        world.Frame();
        world.Frame();
        CHECK(bar.WorldRect().Top() == doctest::Approx(0).epsilon(0.01));
    }
}

TEST_CASE("Progress bars show how far something is") {
    UiWorld world;
    ContentFolder content("templates/Bars.json", R"({"size": [500, 200], "children": [
        {"size": [300, 50], "ProgressBarFilled": {}, "children": [{"name": "progressFill", "image": "coin", "Image": {"fill": "fromLeft"}}, {"name": "progressText", "label": ""}]},
        {"size": [300, 50], "ProgressBarSliced": {}, "children": [{"name": "progressImage", "size": [300, 50], "color": "leaf"}, {"name": "progressText", "label": ""}]}]})");
    SceneObject& bars = Templates::Load("Bars").Copy();
    auto& filled = *bars.GetInChildren<ProgressBarFilled>();
    struct {
        float value, max, fill;
        const char* text;
    } cases[] = {{7, 14, 0.5f, "7/14"}, {15, 12, 1, "15/12"}, {-3, 12, 0, "-3/12"}, {0.75f, 1, 0.75f, "1/1"}, {0, 0, 1, "0/0"}};
    for (auto& c : cases) {
        CAPTURE(c.text);
        filled.SetProgress(c.value, c.max);
        CHECK(filled.progressFill->fillAmount == c.fill);
        CHECK(filled.progressText->Text() == c.text);
    }
    filled.glides = true;
    filled.SetProgress(0);
    world.Run(0.12f);
    CHECK(filled.progressFill->fillAmount > 0.4f);
    world.Run(3);
    CHECK(filled.progressFill->fillAmount < 0.001f);

    auto& sliced = *bars.GetInChildren<ProgressBarSliced>();
    CHECK(sliced.progressText->Text() == "0%");
    sliced.SetProgress(0.5f);
    CHECK(sliced.progressImage->Size() == Vec2{150, 50});
    CHECK(sliced.progressText->Text() == "50%");

    content.Write("templates/Later.json", R"({"size": [300, 50], "active": false, "ProgressBarSliced": {}, "children": [
        {"name": "progressImage", "size": [300, 50], "color": "leaf"}]})");
    auto& later = Templates::Create<ProgressBarSliced>("Later");
    later.SetProgress(0.5f); // set before the bar is visible
    later.object->SetActive(true);
    CHECK(later.progressImage->Size() == Vec2{150, 50});
}

TEST_CASE("A bar of a plain colour fills like one with a picture") {
    UiWorld world;
    SceneObject& bar = SceneObject::NewRect("bar");
    bar.Add<Canvas>();
    auto& image = bar.Add<Image>();
    image.fill = Image::Fill::fromLeft;
    auto triangles = [&](float amount) {
        image.fillAmount = amount;
        SceneDrawing::Draw();
        return SceneDrawing::LastFrame().triangles;
    };
    CHECK(triangles(0.5f) > triangles(1)); // a half-filled bar is clipped, which adds triangles
}

TEST_CASE("A fitted picture grows until it covers its place") {
    UiWorld world;
    ContentFolder content("templates/Picture.json", R"({"size": [400, 100], "image": "button-leaf", "ImageStretcher": {}})");
    SceneObject& picture = Templates::Load("Picture").Copy();
    world.Frame();
    const Vec2 look = picture.Need<Image>().sprite->size;
    CHECK(picture.transform->LocalScale().x == doctest::Approx(std::max(4 * look.y / look.x, look.x / look.y / 4)));
}

TEST_CASE("Screens of hard levels look different") {
    UiWorld world;
    ContentFolder content("templates/Sign.json", R"({"size": [500, 500], "image": "panel", "children": [
        {"name": "tag", "image": "coin"}, {"name": "veil", "color": "veil"}, {"name": "title", "label": "12", "font": "ribbon"}, {"name": "other", "label": "12", "font": "count"}]})");
    struct {
        LevelHardnessType hardness;
        bool tag;
        const char *panel, *title, *veil;
    } cases[] = {{LevelHardnessType::NORMAL, false, "panel", "ribbon", "veil"},
                 {LevelHardnessType::TUTOR, false, "panel", "ribbon", "veil"},
                 {LevelHardnessType::HARD, true, "panel-hard", "hard ribbon", "hard veil"},
                 {LevelHardnessType::VERY_HARD, true, "panel-very-hard", "very hard ribbon", "very hard veil"}};
    for (auto& c : cases) {
        CAPTURE(EnumName(c.hardness));
        SceneObject& sign = Templates::Load("Sign").Copy();
        ShowHardness(sign, c.hardness);
        CHECK(sign.Find("tag")->IsActive() == c.tag);
        CHECK(sign.Need<Image>().sprite->name == c.panel);
        CHECK(sign.Find("veil")->Need<Image>().color == *Style::FindColor(c.veil));
        CHECK(sign.Find("title")->Need<Label>().LookName() == c.title);
        CHECK(sign.Find("other")->Need<Label>().LookName() == "count");
    }
}
