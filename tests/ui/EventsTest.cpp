#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "engine/scene/ComponentFields.h"
#include "tests/ui/UiWorld.h"
#include "ui/effects/AnimationTools.h"
#include "ui/effects/FlyGroup.h"
#include "ui/events/ClickPropagator.h"
#include "ui/events/GameEvents.h"
#include "ui/events/PointerClickHelper.h"
#include "ui/widgets/Btn.h"
#include "ui/widgets/SafeArea.h"

namespace {

struct LessonStarted : GameEvent {
    explicit LessonStarted(int number) : number(number) {}
    int number;
};

std::string heard; // the panes that were tapped
struct Pane : ClickPropagator {
    void OnSelfPointerClick(PointerEvent&) override { heard += Name() + " "; }
};

}

TEST_CASE("Listeners for one type of event are called while their object is enabled") {
    UiWorld world;
    Lines told;
    auto listener = [&](const char* name) -> SceneObject& {
        SceneObject& object = SceneObject::New(name);
        GameEventHandler::AddTo<LessonStarted>(
            object, [&told, name](const LessonStarted& event) { told.push_back(name + std::to_string(event.number)); });
        return object;
    };
    GameEvents<LessonStarted>::Fire(LessonStarted(0));
    SceneObject& first = listener("first");
    SceneObject& second = listener("second");
    GameEvents<LessonStarted>::Fire(LessonStarted(1));
    first.SetActive(false);
    GameEvents<LessonStarted>::Fire(LessonStarted(2));
    first.SetActive(true);
    GameEvents<LessonStarted>::Fire(LessonStarted(3));
    second.Destroy();
    world.Frame();
    GameEvents<LessonStarted>::Fire(LessonStarted(4));
    CHECK(told == Lines{"first1", "second1", "second2", "second3", "first3", "first4"});
}

TEST_CASE("A pane receives a tap and passes it on to the first object below it") {
    UiWorld world;
    ComponentTypes::Add<Pane>();
    SceneObject& canvas = *SceneObject::NewRect("canvas").Add<Canvas>().object;
    auto place = [&](const char* name) -> SceneObject& {
        SceneObject& object = SceneObject::NewRect(name, canvas.transform);
        object.transform->SetPosition({500, 500});
        object.Add<Image>();
        return object;
    };
    int pressed = 0;
    place("button").Add<Btn>().onClick.Add([&] { ++pressed; });
    place("below").Add<Pane>();
    auto tap = [&] {
        heard.clear();
        world.Tap({500, 500});
    };
    tap();
    CHECK(heard == "below ");
    CHECK(pressed == 1);
    place("above").Add<Pane>(); // the lower pane now passes the tap to the upper pane, not to the button
    tap();
    CHECK(heard == "above below ");
    CHECK(pressed == 1);
}

TEST_CASE("A click can be passed on to a button elsewhere, but never in a circle") {
    UiWorld world;
    ContentFolder content("templates/Far.json", R"({"fill": 0, "canvas": 1, "children": [
        {"name": "picture", "anchor": "bottomLeft", "at": [100, 100], "image": "coin", "PointerClickHelper": {"button": "../play"}},
        {"name": "play", "anchor": "bottomLeft", "at": [900, 500], "image": "coin", "button": true, "PointerClickHelper": {"button": "../picture"}}]})");
    SceneObject& screen = Templates::Load("Far").Copy();
    int played = 0;
    const Referable owner;
    screen.Find("play")->Need<Button>().onClick.Add(&owner, [&] { ++played; });
    world.Tap({100, 100});
    CHECK(played == 1);
    screen.Find("picture")->Need<PointerClickHelper>().SetEnabled(false);
    world.Tap({100, 100});
    CHECK(played == 1);
}

TEST_CASE("Code can wait for the end of an animation clip") {
    UiWorld world;
    ContentFolder content("animations/chest.json", R"({"states": {"shut": {"to": {"open": "opening"}},
        "opening": {"clip": {".": {"scale": [[0, 1], [0.3, 2]]}}, "finishTrigger": "opened"}}})");
    content.Write("templates/Chest.json", R"({"size": [100, 100], "Animator": {"animation": "chest"}})");
    auto& chest = Templates::Load("Chest").Copy().Need<Animator>();
    world.Frame();
    const Pending<> opened = AnimatorSidecar::Get(chest).GetTaskTrigger("opened").Task();
    const Pending<> never = AnimatorSidecar::Get(chest).GetTaskTrigger("closed").Task();
    chest.SetTrigger("open");
    world.Run(0.2f);
    CHECK_FALSE(opened.IsDone());
    world.Run(0.2f);
    CHECK(opened.IsDone());
    AnimatorSidecar::Get(chest).ResetTaskTriggers();
    CHECK(never.IsCancelled());
}

TEST_CASE("A copy of the text rises and fades, and a newer one replaces it, because two would overlap") {
    UiWorld world;
    ContentFolder content("templates/Price.json",
                          R"({"size": [200, 100], "FlyTextAnimator": {}, "children": [{"name": "text", "label": "0"}]})");
    SceneObject& parent = SceneObject::NewRect("parent");
    auto& price = Templates::Load("Price").Copy(parent.transform).Need<FlyTextAnimator>();
    price.PlayFlyTextAnim({80, "-90", 1});
    CHECK(price.IsPlayAnimNow);
    CHECK(price.text->Text() == "0");
    Label& flying = *parent.transform->Children().at(1)->object->Need<FlyTextAnimator>().text;
    CHECK(flying.Text() == "-90");
    world.Run(0.51f);
    CHECK(flying.object->Need<CanvasGroup>().alpha > 0.95f);
    CHECK(flying.transform->Position().y > price.transform->Position().y + 40);
    world.Run(0.35f);
    CHECK(flying.object->Need<CanvasGroup>().alpha < 0.5f);
    world.Run(0.2f);
    CHECK_FALSE(price.IsPlayAnimNow);
    CHECK(parent.transform->Children().size() == 1);
    for (const char* text : {"-90", "-20"}) price.PlayFlyTextAnim({80, text, 1});
    world.Frame();
    CHECK(parent.transform->Children().size() == 2);
    CHECK(parent.transform->Children().at(1)->object->Need<FlyTextAnimator>().text->Text() == "-20");
}

TEST_CASE("A text that rises over a button lets taps through") {
    UiWorld world;
    SceneObject& canvas = SceneObject::NewRect("canvas");
    canvas.Add<Canvas>();
    auto& text = Templates::Load("FlyText").Copy(canvas.transform).Need<FlyTextAnimator>();
    text.transform->SetPosition(Screen::Size() / 2);
    text.PlayFlyTextAnim({0, "Copied", 1});
    world.Frame();
    CHECK(Pointer::HitsAt(Screen::Size() / 2).empty());
}

TEST_CASE("Developers can try other safe areas") {
    UiWorld world;
    const Vec2 screen = Screen::Size();
    int changed = 0;
    const ListenerId id = SafeAreaProxy::onChanged.Add([&] { ++changed; });
    SafeAreaProxy::SetOverridePads(SafeAreaProxy::Pads{0.1f, 0.05f, 0.1f, 0.05f});
    auto isNear = [&](Rect r) {
        const Rect now = SafeAreaProxy::SafeArea();
        return std::abs(now.x - r.x) + std::abs(now.y - r.y) + std::abs(now.width - r.width) + std::abs(now.height - r.height) < 0.5f;
    };
    CHECK(isNear({0.1f * screen.x, 0.05f * screen.y, 0.8f * screen.x, 0.9f * screen.y}));
    SafeAreaProxy::SetMode(SafeAreaProxy::Mode::forceIos);
    CHECK(isNear({0.05f * screen.x, 0.01f * screen.y, 0.9f * screen.x, 0.98f * screen.y}));
    SafeAreaProxy::SetMode(SafeAreaProxy::Mode::automatic);
    SafeAreaProxy::SetOverridePads({});
    SafeAreaProxy::onChanged.Remove(id);
    CHECK(isNear(Screen::SafeArea()));
    CHECK(changed == 4);
}
