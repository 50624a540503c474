#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "engine/scene/ComponentFields.h"
#include "tests/ui/TestApp.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/DynamicList.h"

namespace {

struct PriceTooltip : WrappedTooltip {
    static constexpr UseTemplate useTemplate{"PriceTooltip"};
    PriceTooltip& Init() {
        Initialized();
        return *this;
    }
};

struct PlainPopup : BasePopup {};

struct Tooltips : UiWorld {
    ContentFolder content{"templates/PriceTooltip.json", R"({"size": [200, 80], "PriceTooltip": {}})"};
    SceneObject& canvas = *SceneObject::NewRect("canvas").Add<Canvas>().object;
    Btn& chest = Place("chest", {500, 300});
    int taps = 0;

    Tooltips() { ComponentTypes::Add<PriceTooltip, PlainPopup>(); }
    Btn& Place(const char* name, Vec2 at) {
        SceneObject& object = SceneObject::NewRect(name, canvas.transform);
        object.transform->SetPosition(at);
        object.Add<Image>();
        return object.Add<Btn>();
    }
};

}

TEST_CASE("A tap closes a tooltip and presses what is below it, once; a drag only closes it") {
    Tooltips t;
    t.chest.onClick.Add([&] {
        ++t.taps;
        if (auto* tooltip = TooltipWrapper::CreateIfNotShownAndHideOthers<PriceTooltip>(t.chest.GetRectTransform()))
            tooltip->Init().ShowTooltip();
    });
    t.Tap({500, 300});
    t.Run(0.3f);
    Ref<PriceTooltip> tooltip = World::FindFirst<PriceTooltip>();
    REQUIRE(tooltip);
    CHECK(tooltip->transform->LocalScale().x == 1);
    CHECK_FALSE(TooltipWrapper::CreateIfNotShown<PriceTooltip>(t.chest.GetRectTransform()));
    t.Tap({500, 300}); // on the tooltip's source: this only closes the tooltip
    CHECK(t.taps == 2);
    t.Run(0.3f);
    CHECK_FALSE(tooltip);
    CHECK(World::FindAll<TooltipWrapper>().empty());
    t.Tap({500, 300});
    CHECK(World::FindFirst<PriceTooltip>());
    Pointer::Down({900, 600});
    Pointer::Move({500, 300});
    Pointer::Up({500, 300});
    t.Run(0.3f);
    CHECK_FALSE(World::FindFirst<PriceTooltip>());
    CHECK(t.taps == 3);
}

TEST_CASE("A notice about something at the screen's edge is fully visible") {
    Tooltips t;
    const Vec2 screen = Screen::Size();
    for (auto [place, inwards] :
         {std::pair(Vec2{0, 300}, Vec2{1, 0}), {{screen.x, 300}, {-1, 0}}, {{500, 0}, {0, 1}}, {{500, screen.y}, {0, -1}}}) {
        auto& notice = Templates::Create<TextTooltip>().Init(Vec3(place), "Locked", false, false);
        notice.ShowTooltip();
        t.Run(0.3f);
        const Rect seen = notice.root->WorldRect();
        CHECK((seen.Center() - place - inwards * (seen.Size() / 2)).Length() < 0.1f);
    }
}

TEST_CASE("A flying notice rises, stays and disappears") {
    Tooltips t;
    Ref<TextTooltip> notice = Templates::Create<TextTooltip>();
    notice->Init(Vec3{0, -108}, "Locked", true, true).ShowTooltip();
    t.Frame(0);
    CHECK(notice->root->AnchoredPosition().y == doctest::Approx(-308));
    t.Run(1.5f);
    CHECK(notice->root->AnchoredPosition().y == doctest::Approx(-108));
    CHECK(notice->textGroup->alpha == 1);
    SUBCASE("by itself") {
        t.Run(1.26f);
        CHECK_FALSE(notice);
    }
    SUBCASE("with a tap") {
        t.Tap(Screen::Size() / 2);
        t.Run(0.3f);
        CHECK_FALSE(notice);
    }
}

TEST_CASE("Speech bubbles appear beside their source") {
    Tooltips t;
    using Side = TooltipArrowDirection;
    t.content.Write("templates/SimpleFlexibleTextTooltip.json",
                    R"({"size": [0, 0], "SimpleFlexibleTextTooltip": {"rect": "."}, "children": [
        {"name": "body", "size": [200, 100], "children": [{"name": "mainTxt", "label": "x"}]}, {"name": "arrow", "size": [20, 20], "image": "tooltip-arrow"}]})");
    struct Case {
        Side side;
        Vec2 body, arrow;
        float angle, mirror;
    };
    const Case cases[] = {{Side::TopRight, {500, 250}, {500, 307}, 0, -1},
                          {Side::BottomLeft, {500, 350}, {500, 300}, 180, 1},
                          {Side::Left, {600, 300}, {497, 300}, 90, 1},
                          {Side::Right, {400, 300}, {503, 300}, -90, -1}};
    auto check = [&](Btn& source, const Case& c) {
        CAPTURE(EnumName(c.side));
        auto& tooltip = FlexibleTooltipWrapper::Create<SimpleFlexibleTextTooltip>(source.GetRectTransform(), {c.side});
        tooltip.Init("Hi", 150).ShowTooltip();
        CHECK((Vec2(tooltip.body->Position()) - c.body).Length() < 0.01f);
        CHECK((Vec2(tooltip.arrow->Position()) - c.arrow).Length() < 0.01f);
        CHECK(tooltip.arrow->LocalAngle() == c.angle);
        CHECK(tooltip.arrow->LocalScale().x == c.mirror);
        tooltip.HideAndClose();
        t.Frame();
    };
    for (auto& c : cases) check(t.chest, c);
    // Near an edge the bubble stays on the screen, and only its arrow follows the source.
    check(t.Place("low", {1900, 25}), {Side::Right, {1800, 60}, {1903, 25}, -90, -1});
    check(t.Place("right", {1860, 300}), {Side::BottomLeft, {1810, 350}, {1860, 300}, 180, 1});
}

TEST_CASE("The tap that closes a bubble doesn't open it again") {
    Tooltips t;
    TestApp app;
    t.chest.onClick.Add([&] {
        if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<SimpleFlexibleRewardsTooltip>(
                t.chest.GetRectTransform(), {TooltipArrowDirection::Left}))
            tooltip->Init(app, {ItemReward::Coins(50), LifeReward(1)}, "", 1)
                .SetLayout(SimpleFlexibleRewardsTooltip::Constraint::FixedColumnCount, 2)
                .ShowTooltip();
    });
    auto isOpen = [] { return World::FindFirst<SimpleFlexibleRewardsTooltip>() != nullptr; };
    t.Tap({500, 300});
    CHECK(isOpen());
    CHECK_FALSE(World::FindFirst<SimpleFlexibleRewardsTooltip>()->titleTxt->object->IsActive());
    t.Tap({500, 300});
    CHECK_FALSE(isOpen());
    t.Tap({500, 300});
    CHECK(isOpen());
    t.Run(1.1f);
    CHECK_FALSE(isOpen()); // the tooltip closes by itself after a second
}

TEST_CASE("A bubble closes together with the popup that it belongs to") {
    Tooltips t;
    SceneObject& popup = SceneObject::NewRect("popup", t.canvas.transform);
    t.chest.transform->SetParent(popup.transform);
    auto& host = popup.Add<PlainPopup>();
    host.Initialized();
    host.StartTask();
    FlexibleTooltipWrapper::Create<SimpleFlexibleTextTooltip>(t.chest.GetRectTransform(), {TooltipArrowDirection::Left})
        .Init("Hi", 150)
        .ShowTooltip();
    t.Run(1);
    CHECK(World::FindFirst<SimpleFlexibleTextTooltip>());
    host.HideAndClose(); // a popup also closes like this when its event ends
    t.Run(0.1f);
    CHECK_FALSE(World::FindFirst<SimpleFlexibleTextTooltip>());
}

TEST_CASE("Only one bubble of a kind is open, and asking for it again closes it") {
    Tooltips t;
    Btn& other = t.Place("other", {900, 300});
    auto open = [&](Btn& source) {
        using Text = SimpleFlexibleTextTooltip;
        auto* tooltip =
            FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Text>(source.GetRectTransform(), {TooltipArrowDirection::Left});
        if (tooltip) tooltip->Init("Hi", 150).ShowTooltip();
        t.Frame();
        auto shown = World::FindAll<SimpleFlexibleTextTooltip>();
        return shown.size() == 1 ? shown[0]->Source()->object->name : std::to_string(shown.size());
    };
    CHECK(open(t.chest) == "chest");
    CHECK(open(t.chest) == "0");
    CHECK(open(t.chest) == "chest");
    CHECK(open(other) == "other");
}

TEST_CASE("Layouts put children on an arch, or into a grid with a centred last row") {
    Tooltips t;
    SceneObject& group = SceneObject::NewRect("group", t.canvas.transform);
    auto& rect = group.GetRectTransform();
    auto add = [&](int count) {
        for (int i = 0; i < count; ++i) SceneObject::NewRect(std::to_string(i), &rect);
    };
    auto places = [&](auto&& coordinate) {
        std::string text;
        for (Transform* child : rect.Children())
            if (child->object->IsActive()) text += fmt::format("{:.0f} ", coordinate(child->GetRectTransform()));
        return text;
    };
    SUBCASE("arch") {
        rect.SetSize({400, 100});
        auto& arch = group.Add<ArcLayout>();
        add(4);
        rect.Children()[1]->object->SetActive(false);
        Layout::RebuildNow(rect);
        CHECK(places([](auto& child) { return child.LocalPosition().x; }) == "-100 0 100 ");
        CHECK(places([](auto& child) { return child.LocalPosition().y; }) == "35 50 35 ");
        arch.childAlignment = LayoutGroup::Alignment::lowerCenter;
        Layout::RebuildNow(rect);
        CHECK(places([](auto& child) { return child.LocalPosition().y; }) == "-35 -50 -35 ");
    }
    SUBCASE("grid") {
        using Grid = GridLayoutGroupTailCentering;
        auto& grid = group.Add<Grid>();
        grid.spacing = {10, 10};
        auto left = [&](RectTransform& child) { return child.LocalPosition().x - 50 + rect.Size().x / 2; };
        auto top = [&](RectTransform& child) { return rect.Size().y / 2 - child.LocalPosition().y - 50; };
        grid.constraint = Grid::Constraint::FixedColumnCount;
        struct {
            int columns, children;
            const char* x;
        } cases[] = {
            {3, 7, "0 110 220 0 110 220 110 "}, {4, 6, "0 110 220 330 110 220 "}, {3, 6, "0 110 220 0 110 220 "}, {5, 3, "110 220 330 "}};
        for (auto& c : cases) {
            CAPTURE(c.children);
            for (Transform* child : std::vector(rect.Children())) child->object->Destroy();
            t.Frame();
            rect.SetSize({static_cast<float>(c.columns) * 110 - 10, 320});
            grid.SetConstraintCount(c.columns);
            add(c.children);
            Layout::RebuildNow(rect);
            CHECK(places(left) == c.x);
        }
        // The only row of a wide grid is centred.
        for (auto alignment : {Grid::Alignment::upperLeft, Grid::Alignment::upperCenter}) {
            grid.childAlignment = alignment;
            grid.constraint = Grid::Constraint::Flexible;
            Layout::RebuildNow(rect);
            CHECK(places(left) == "110 220 330 ");
        }
        grid.startAxis = Grid::Axis::Vertical;
        grid.constraint = Grid::Constraint::FixedRowCount;
        grid.SetConstraintCount(3);
        add(1);
        Layout::RebuildNow(rect);
        CHECK(places(top) == "0 110 220 110 ");
        grid.startCorner = Grid::Corner::LowerLeft;
        Layout::RebuildNow(rect);
        CHECK(places(top) == "220 110 0 110 ");
    }
}

TEST_CASE("A long list creates only the rows that are visible") {
    Tooltips t;
    t.content.Write("templates/List.json", R"({"size": [400, 500], "ScrollView": {"viewport": "."}, "DynamicList": {}, "children": [
        {"name": "content", "anchor": "top", "pivot": [0.5, 1], "size": [400, 100], "children": []},
        {"name": "itemTemplate", "size": [400, 100], "active": false, "label": "0"}]})");
    SceneObject& copy = Templates::Load("List").Copy(t.canvas.transform);
    auto& list = copy.Need<DynamicList>();
    std::vector<JsonValue> rows(1000);
    int filled = 0;
    list.Initialize(rows, [&](SceneObject&, const JsonValue&) { ++filled; });
    RectTransform& content = *copy.Need<ScrollView>().content;
    CHECK(content.Size().y == 6 + 103 * 1000);
    auto shown = [&] {
        std::string numbers;
        for (Transform* child : content.Children())
            if (child->object->IsActive()) numbers += child->object->name + " ";
        return numbers;
    };
    CHECK(shown() == "0 1 2 3 4 5 ");
    CHECK(content.Children()[5]->LocalPosition().y == -563.5f);
    content.SetAnchoredPosition({0, 1030});
    copy.Need<ScrollView>().onValueChanged({});
    CHECK(shown() == "9 10 11 12 13 14 15 ");
    CHECK(filled == 13);
    content.SetAnchoredPosition({0, 0});
    copy.Need<ScrollView>().onValueChanged({});
    CHECK(shown() == "0 1 2 3 4 5 ");
    CHECK(filled == 13); // the rows are kept, not filled again
}

TEST_CASE("The demo of a long list shows its numbers") {
    UiWorld world;
    SceneObject& sample = Templates::Load("DemoList").Copy();
    world.Frame();
    std::string shown;
    for (Label* label : sample.Find("list/content")->GetAllInChildren<Label>()) shown += label->Text() + " ";
    CHECK(shown == "0 1 2 3 4 5 6 7 8 ");
}
