#include "ui/widgets/TownBtn.h"
#include "engine/draw/Screen.h"
#include "engine/scene/ComponentFields.h"
#include "engine/ui/Layout.h"
#include "tests/ui/TestApp.h"
#include "ui/nls/NLS.h"

namespace {

struct OfferBtn : TownBtn {
    static constexpr UseTemplate useTemplate{"OfferBtn"};
    DateTime end;
    bool isPiggy = false;
    void Init(App& app, int seconds) {
        BaseInit(app);
        end = ServerTime::GetUtcNow() + TimeSpan::FromSeconds(seconds);
        StartTimer(1);
    }
    bool StandsOnTop() const override { return isPiggy; }
    DateTime GetFinishTime() const override { return end; }
};

}

TEST_CASE("Buttons at the town's edge shrink together, and disappear when their time is over") {
    UiWorld world;
    TestApp app;
    ContentFolder content("templates/OfferBtn.json", R"({"size": [180, 200], "OfferBtn": {}, "children": [
        {"name": "rootClickable", "fill": 0, "image": "gift", "button": true}, {"name": "text", "label": "0"}]})");
    ComponentTypes::Add<OfferBtn>();
    auto& pane = Templates::Load("EventButtonsPane").Copy().Need<EventButtonsPane>();
    pane.container->SetSize({190, 600});
    pane.verticalLayout->spacing = 0;
    pane.defaultHeight = 200;
    pane.Init();
    std::vector<Ref<OfferBtn>> buttons;
    for (int seconds : {3, 3600, 90061}) {
        buttons.push_back(pane.CreateAndAddButton<OfferBtn>());
        buttons.back()->Init(app, seconds);
    }
    CHECK(buttons[0]->transform->LocalScale().x == 1);
    OfferBtn& piggy = pane.CreateAndAddButton<OfferBtn>();
    piggy.isPiggy = true;
    piggy.Init(app, 7200);
    OfferBtn& last = pane.CreateAndAddButton<OfferBtn>();
    last.Init(app, 7200);
    CHECK(piggy.transform->SiblingIndex() == 0);
    CHECK(last.transform->LocalScale().x == doctest::Approx(0.6));
    world.Run(1.1f);
    const Rect column = pane.container->WorldRect(), lowest = last.GetRectTransform().WorldRect();
    CHECK(lowest.y == doctest::Approx(column.y)); // the buttons fill the pane exactly
    CHECK(lowest.height == doctest::Approx(120));
    CHECK(buttons[2]->text->Text() == "1d 1h");
    NLS::SetLang(Lang::ru);
    CHECK(buttons[2]->text->Text() == "1д 1ч");
    NLS::Forget();

    buttons[1]->object->SetActive(false);
    int seen = 0;
    pane.RunOnActiveButtons([&](TownBtn&) { ++seen; });
    CHECK(seen == 4);
    buttons[0]->end = ServerTime::GetUtcNow();
    world.Run(1.2f);
    CHECK_FALSE(buttons[0]);
    CHECK(last.transform->LocalScale().x == 1);
}

TEST_CASE("On a phone, buttons at the town's edge form two columns before they become small") {
    UiWorld world;
    TestApp app;
    ContentFolder content(
        "templates/OfferBtn.json",
        R"({"size": [160, 152], "OfferBtn": {}, "children": [{"name": "rootClickable", "fill": 0, "image": "gift", "button": true}]})");
    ContentFolder town("templates/Edge.json", R"({"fill": 0, "canvas": 0, "children": [
        {"use": "EventButtonsPane", "name": "pane", "anchor": "rightEdge", "pivot": [0.5, 1], "at": [-102, -152], "size": [190, -402]}]})");
    ComponentTypes::Add<OfferBtn>();
    Screen::SetDeviceSize({844, 390});
    for (const float dpi : {96.0f, 160.0f}) { // a small window; a phone
        CAPTURE(dpi);
        Screen::SetDpi(dpi);
        auto& pane = Templates::Load("Edge").Copy().Find("pane")->Need<EventButtonsPane>();
        world.Frame();
        pane.Init();
        std::vector<Rect> places;
        for (int i = 0; i < 5; ++i) pane.CreateAndAddButton<OfferBtn>().Init(app, 3600);
        world.Run(0.3f);
        for (TownBtn* button : pane.Buttons()) places.push_back(button->GetRectTransform().WorldRect());
        const bool hasTwo = places[3].Right() <= places[0].x;
        CHECK(hasTwo == (dpi == 160));
        CHECK((places[3].y == doctest::Approx(places[0].y)) == hasTwo);
        CHECK((places[0].height == doctest::Approx(152)) == hasTwo);
    }
}

TEST_CASE("A button at the town's edge shows its name when the pointer rests on it") {
    UiWorld world;
    TestApp app;
    ContentFolder content("templates/OfferBtn.json", R"({"size": [180, 200], "OfferBtn": {}, "children": [
        {"name": "rootClickable", "fill": 0, "image": "gift", "button": true},
        {"name": "nameTag", "active": false, "size": [200, 80], "children": [{"name": "title", "label": "BoatRace.title"}]}]})");
    ComponentTypes::Add<OfferBtn>();
    auto& button = Templates::Load("OfferBtn").Copy().Need<OfferBtn>();
    button.Init(app, 3600);
    PointerEvent event;
    button.rootClickable->OnPointerEnter(event);
    world.Run(0.1f);
    CHECK_FALSE(button.nameTag->IsActive());
    world.Run(0.4f);
    CHECK(button.nameTag->IsActive());
    button.rootClickable->OnPointerExit(event);
    world.Run(0.1f);
    CHECK_FALSE(button.nameTag->IsActive());

    int opened = 0;
    button.onClick.Add(&button, [&] { ++opened; });
    button.rootClickable->OnPointerEnter(event);
    for (float held : {0.1f, 1.0f}) { // a tap opens the event; a long press only shows the name
        button.rootClickable->OnPointerDown(event);
        world.Run(held);
        button.rootClickable->OnPointerUp(event);
        button.rootClickable->OnPointerClick(event);
        world.Run(0.1f);
    }
    CHECK(opened == 1);
}
