#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Style.h"
#include "engine/scene/ComponentFields.h"
#include "tests/ui/UiWorld.h"
#include "ui/widgets/WhenUpright.h"

namespace {

struct CoinsEvent : UIEvent {};

struct TestPopup : CommonPopup {
    static constexpr UseTemplate useTemplate{"TestPopup"};
    int heard = 0;
    bool waitsForPictures = false; // true: as in a browser, where pictures may arrive late
    TestPopup& Init() {
        Initialized();
        return *this;
    }
    void Show(Callback onComplete = {}) override {
        if (!waitsForPictures) CommonPopup::Show(std::move(onComplete));
    }
    void OnUiEvent(const UIEvent& event) override { heard += event.Is<CoinsEvent>(); }
    bool CatchesTaps() const { return root->object->Get<CanvasGroup>()->blocksRaycasts; }
};

struct Popups : UiWorld {
    ContentFolder content{"templates/TestPopup.json",
                          R"({"use": "PopupFrame", "TestPopup": {}, "children": [{"name": "text", "label": "Hi"}]})"};
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};

    Popups() { ComponentTypes::Add<TestPopup>(); }
    TestPopup& New(const std::string& name = "TestPopup") {
        auto& popup = Templates::Create<TestPopup>();
        popup.object->name = name;
        return popup;
    }
    Lines Life() { // what the log says about popups
        Lines life;
        for (auto& line : std::exchange(lines, {}))
            if (line.starts_with("ui.popup")) life.push_back(line.substr(8));
        return life;
    }
};

}

TEST_CASE("A popup bounces in over its veil and can be tapped at the end") {
    Popups p;
    auto& popup = p.New();
    p.tasks.Enqueue(popup.Init());
    const Image& veil = *popup.blackVeil->TargetImage();
    CHECK(popup.root->LocalScale().x == 0);
    CHECK(veil.color.a == 0);
    CHECK_FALSE(popup.CatchesTaps());
    p.Frame(0);
    float highest = 0;
    for (int i = 0; i < 8; ++i) {
        p.Frame();
        highest = std::max(highest, popup.root->LocalScale().x);
        CHECK_FALSE(popup.CatchesTaps());
    }
    CHECK(highest == doctest::Approx(1.03).epsilon(0.01));
    p.Frame();
    CHECK(popup.root->LocalScale().x == 1);
    CHECK(veil.color == *Style::FindColor("veil"));
    CHECK(popup.CatchesTaps());

    bool closed = false;
    popup.HideAndClose([&] { closed = true; });
    CHECK_FALSE(popup.CatchesTaps());
    popup.HideAndClose(); // a second tap
    CHECK_THROWS_WITH(popup.HideAndClose([] {}),
                      "Unable to call onComplete in HideToFinish while in finishing state in TestPopup (TestPopup)");
    Ref<TestPopup> ref = popup;
    p.Run(0.27f);
    CHECK(closed);
    CHECK_FALSE(ref);
    CHECK(p.Life() == Lines{"Show: TestPopup", "Close: TestPopup"});
}

TEST_CASE("If the screen is still dark when a popup opens or returns, it stays as dark") {
    Popups p;
    auto& popup = p.New();
    SUBCASE("opens") {
        CommonPopup::UncoverInDusk(0.3f, 0.8f);
        p.Run(0.2f);
        p.tasks.Enqueue(popup.Init());
    }
    SUBCASE("returns") {
        p.tasks.Enqueue(popup.Init());
        p.Run(0.3f);
        auto& child = p.New("Child");
        popup.GoIn(child.Init());
        p.Run(0.3f);
        CommonPopup::UncoverInDusk(0.3f, 0.8f);
        child.object->Destroy();
        p.Frame();
    }
    CHECK(popup.blackVeil->TargetImage()->color.a == doctest::Approx(0.8f * Style::FindColor("veil")->a));
    CHECK_FALSE(World::Find("Dusk"));
}

TEST_CASE("On a slow device, a popup doesn't open in slow motion, but a single long frame doesn't skip its bounce") {
    for (bool isSlow : {true, false}) {
        Popups p;
        p.Frame(isSlow ? 0.3f : 0.016f);
        auto& popup = p.New();
        p.tasks.Enqueue(popup.Init());
        p.Frame(0.3f);
        CHECK_FALSE(popup.CatchesTaps()); // it has not been seen yet, so taps were meant for something else
        p.Frame(isSlow ? 0.3f : 0.016f);
        CHECK(popup.CatchesTaps() == isSlow);
    }
}

TEST_CASE("A popup that was never initialised can't be shown, and the next one opens") {
    Popups p;
    Ref<TestPopup> raw = p.New("Raw");
    raw->SetNext(p.New("Next").Init());
    CHECK_THROWS_WITH(p.tasks.Enqueue(raw.get()), "Not initialized to start: created in TestPopup (Raw)");
    p.Frame();
    CHECK_FALSE(raw);
    CHECK(p.Life() == Lines{"Show: Next", "Close: Raw"});
}

TEST_CASE("A popup is hidden while it shows another one, and returns afterwards") {
    Popups p;
    auto &popup = p.New("Bank"), &child = p.New("Child");
    p.tasks.Enqueue(popup.Init());
    p.Run(0.3f);
    popup.GoIn(child.Init());
    CHECK(popup.State() == UITaskState::shaded);
    p.Run(0.3f);
    CHECK_FALSE(popup.object->IsActive());

    SUBCASE("the child closes") {
        child.HideAndClose();
        p.Run(0.6f);
        CHECK(popup.State() == UITaskState::running);
        CHECK(popup.CatchesTaps());
    }
    SUBCASE("the child is destroyed") {
        child.object->Destroy();
        p.Run(0.3f);
        CHECK(popup.State() == UITaskState::running);
        CHECK(popup.CatchesTaps());
    }
    SUBCASE("it closes meanwhile: the next popup still waits for the child") {
        auto &second = p.New("Second"), &next = p.New("Next");
        popup.SetNext(second.Init());
        p.tasks.Enqueue(next.Init());
        int finished = 0;
        popup.onFinish.Add([&] { ++finished; });
        SUBCASE("closed") { popup.HideAndClose(); }
        SUBCASE("destroyed") { popup.object->Destroy(); }
        p.Run(0.3f);
        CHECK(finished == 0);
        CHECK(second.State() == UITaskState::initialized);
        child.HideAndClose();
        p.Run(0.3f);
        CHECK(finished == 1);
        CHECK(second.State() == UITaskState::running);
        second.HideAndClose();
        p.Run(0.3f);
        CHECK(next.State() == UITaskState::running);
    }
}

TEST_CASE("A child popup that ends immediately leaves its parent visible and ready for taps") {
    Popups p;
    auto& popup = p.New();
    p.tasks.Enqueue(popup.Init());
    p.Run(0.3f);
    popup.GoIn(SimpleUITask::Empty());
    p.Run(0.3f);
    CHECK(popup.object->IsActive());
    CHECK(popup.CatchesTaps());
    CHECK(popup.root->LocalScale().x == 1);
}

TEST_CASE("If a waiting popup closes, the popup linked to it takes its place") {
    Popups p;
    auto &first = p.New("First"), &waits = p.New("Waits"), &heir = p.New("Heir"), &last = p.New("Last");
    waits.SetNext(heir.Init());
    p.tasks.Enqueue(first.Init());
    p.tasks.Enqueue(waits.Init());
    p.tasks.Enqueue(last.Init());
    bool inChain = false;
    SUBCASE("in the queue") {}
    SUBCASE("linked to the popup on the screen") {
        inChain = true;
        first.SetNext(p.New("Second").Init());
        auto& second = static_cast<TestPopup&>(*first.Next());
        second.SetNext(p.New("Third").Init());
        second.HideAndClose();
    }
    waits.HideAndClose();
    CHECK(heir.State() == UITaskState::initialized);
    first.HideAndClose();
    p.Run(0.3f);
    if (inChain) {
        static_cast<TestPopup*>(World::Find("Third")->Get<TestPopup>())->HideAndClose();
        p.Run(0.3f);
    }
    CHECK(heir.State() == UITaskState::running);
    heir.HideAndClose();
    p.Run(0.3f);
    CHECK(last.State() == UITaskState::running);
}

TEST_CASE("When a scene ends, nothing else in a chain of popups runs") {
    Popups p;
    int made = 0;
    // In the game, such a function uses objects of the town. So it must not be called after the town's scene has ended.
    auto make = [&]() -> UITaskRef {
        ++made;
        return nullptr;
    };
    auto &first = p.New("First"), &second = p.New("Second"), &third = p.New("Third");
    second.onFinish.Add([&] { ++made; });
    UITaskRef last = UITaskTools::AndThen(UITaskTools::AndThen(first.Init(), make), UITaskRef(second.Init()));
    UITaskTools::AndThen(UITaskTools::AndThen(UITaskTools::AndThen(last, make), UITaskRef(third.Init())), make);
    std::vector<SceneObject*> all{&p.screen, first.object, second.object, third.object};
    auto eachOrder = [&] {
        SUBCASE("destroyed from its beginning") {}
        SUBCASE("destroyed from its end") { std::ranges::reverse(all); }
    };
    SUBCASE("on the screen") {
        p.tasks.Enqueue(first);
        eachOrder();
    }
    SUBCASE("queued after another one") {
        p.tasks.Enqueue(p.New("Before").Init());
        p.tasks.Enqueue(first);
        eachOrder();
    }
    SUBCASE("before it was queued") { eachOrder(); }
    for (SceneObject* object : all) object->Destroy();
    p.Run(0.3f);
    CHECK(made == 0);
}

TEST_CASE("Popups receive events while they are enabled, even if they are still waiting") {
    Popups p;
    auto& popup = p.New();
    CHECK(popup.root->LocalScale().x == 0);
    UIEventManager::OnEvent(CoinsEvent());
    popup.object->SetActive(false);
    UIEventManager::OnEvent(CoinsEvent());
    popup.object->SetActive(true);
    UIEventManager::OnEvent(CoinsEvent());
    CHECK(popup.heard == 2);
}

TEST_CASE("A popup with an animator waits for its clips") {
    Popups p;
    p.content.Write("animations/door.json", R"({"states": {"shut": {"to": {"open": "opening"}},
        "opening": {"clip": {"root": {"scale": [[0, 0], [0.3, 1]]}}, "calls": [[0.3, "OnAnimOpened"]], "to": {"close": "closing"}},
        "closing": {"clip": {"root": {"scale": [[0, 1], [0.2, 0]]}}, "calls": [[0.2, "OnAnimClosed"]]}}})");
    p.content.Write("templates/TestPopup.json",
                    R"({"use": "PopupFrame", "TestPopup": {"animator": "."}, "Animator": {"animation": "door", "enabled": false}})");
    Ref<TestPopup> popup = p.New();
    p.tasks.Enqueue(popup->Init());
    p.Run(0.27f);
    CHECK_FALSE(popup->CatchesTaps());
    p.Run(0.1f);
    CHECK(popup->CatchesTaps());
    popup->HideAndClose();
    p.Run(0.3f);
    CHECK_FALSE(popup);

    popup = p.New();
    popup->waitsForPictures = true;
    p.tasks.Enqueue(popup->Init());
    popup->HideAndClose(); // the popup was never visible, so it closes without an animation
    p.Frame();
    CHECK_FALSE(popup);
    CHECK_FALSE(p.tasks.IsBusy());
}

TEST_CASE("A popup waits for the pictures that it will show, which may be others in an upright window") {
    Popups p;
    Screen::SetDeviceSize({1080, 1920});
    auto& popup = p.New();
    popup.waitsForPictures = true;
    const Image& veil = *popup.blackVeil->TargetImage();
    const SpriteRef tall(Sprite::FromPixels(Pixels(1, 2)));
    veil.object->Add<WhenUpright>().image = tall;
    p.tasks.Enqueue(popup.Init());
    CHECK(veil.sprite == tall);
}
