#include "engine/SplitMix.h"
#include "engine/scene/ComponentFields.h"
#include "tests/ui/TestApp.h"
#include "ui/nls/NLS.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"

// A thousand popups and tooltips are opened, queued, nested and closed at random, while their sources disappear and the language changes.
// Whatever happens, the queue keeps its order and nothing is left behind.

namespace {

struct AnyPopup : CommonPopup {
    static constexpr UseTemplate useTemplate{"AnyPopup"};
    Listeners<> onFirstShow;
    void BeforeFirstShow() override { onFirstShow(); }
    AnyPopup& Init() {
        Initialized();
        return *this;
    }
};

struct Counts {
    int objects = World::ObjectCount(), tweens = Tweens::ActiveCount(), tasks = Owner::RunningCount(), waits = Loop::WaitCount();
    size_t handlers = UIEventManager::SubscriberCount(), labels = NLS::onLocaleChanged.Count();
};

class Session {
public:
    Session(UiWorld& world, uint32_t seed) : world(world), random(seed), seed(seed) {
        // The queue runs one chain of tasks after another, and must report each chain only once, by its first task. When a chain
        // ends, onSwitchTask is raised if another one is waiting, otherwise onEndQueue.
        tasks.onStartQueue.Add(
            [this](const UITaskRef& task) { Expect(!running && !ended.contains(task.get()), "start"), running = task.get(); });
        tasks.onSwitchTask.Add([this](const UITaskRef&, const UITaskRef& next) {
            Expect(running && waiting > 0, "switch");
            ended.insert(running);
            running = next.get();
        });
        tasks.onEndQueue.Add(
            [this](const UITaskRef&) { Expect(running != nullptr, "end"), ended.insert(std::exchange(running, nullptr)); });
    }

    void Run(int steps) {
        for (step = 0; step < steps; ++step) {
            DoSomething();
            world.Frame(static_cast<float>(random.NextDouble()) * 0.05f);
        }
    }
    void CloseAll() {
        for (int round = 0; round < 4000 && (tasks.IsBusy() || !open.empty()); ++round) {
            Forget();
            for (auto& popup : std::vector(open))
                if (popup) popup->HideAndClose();
            world.Frame();
        }
        Expect(!tasks.IsBusy(), "close");
    }
    int opened = 0;

private:
    AnyPopup& New() {
        AnyPopup& popup = Templates::Create<AnyPopup>().Init();
        popup.onFirstShow.Add([this, &popup] { Expect(IsAlone(popup), "show"); });
        popup.onFinish.Add([this, finished = std::make_shared<bool>(false)] { Expect(!std::exchange(*finished, true), "finish"); });
        open.push_back(popup);
        ++opened;
        return popup;
    }
    static bool IsAlone(const AnyPopup& popup) { // whether all other popups are closed or hidden
        return std::ranges::none_of(World::FindAll<AnyPopup>(), [&](AnyPopup* other) {
            return other != &popup && (other->State() == UITaskState::running || other->State() == UITaskState::inactive);
        });
    }
    void Forget() {
        std::erase_if(open, [](auto& popup) { return !popup || popup->IsFinishingOrFinished(); });
    }
    AnyPopup* Any() {
        Forget();
        return open.empty() ? nullptr : open[static_cast<size_t>(random.NextInt(0, static_cast<int>(open.size())))].get();
    }
    void Enqueue(UITaskRef task) {
        ++waiting;
        ended.erase(task.get()); // an earlier task may have had the same address
        task->onEndQueue.Add([this] { --waiting; });
        tasks.Enqueue(task);
    }
    void DoSomething() {
        AnyPopup* popup = Any();
        // clang-format off
        switch (random.NextInt(0, 12)) {
            case 0: case 1: Enqueue(New()); break;
            case 2: {
                AnyPopup& first = New();
                UITaskTools::AndThen(UITaskTools::AndThen(first, UITaskRef(SimpleUITask::WaitForSeconds(0.1f))), UITaskRef(New()));
                Enqueue(first);
                break;
            }
            case 3: if (popup && popup->State() == UITaskState::running) popup->GoIn(New()); break;
            case 4: if (popup && popup->State() == UITaskState::running) popup->GoInSubtask(SimpleUITask::WaitForSeconds(0.05f)); break;
            case 5: case 6: case 7: if (popup) popup->HideAndClose(); break;
            case 8: if (popup) popup->FinishAndClose(); break;
            case 9: if (popup) popup->object->Destroy(); break;
            case 10: NLS::SetLang(random.NextInt(0, 2) ? Lang::de : Lang::en); break;
            default: ShowTooltip();
        }
        // clang-format on
    }
    void ShowTooltip() {
        ++opened;
        SceneObject& source = SceneObject::NewRect("source");
        auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<SimpleFlexibleTextTooltip>(source.GetRectTransform(), {});
        if (tooltip) tooltip->Init("Hello", 0.2f).ShowTooltip();
        const bool goesByItself = random.NextInt(0, 2) == 0;
        auto& notice = Templates::Create<TextTooltip>().Init(source.transform->Position(), "Hello", goesByItself, false);
        notice.ShowTooltip();
        if (!goesByItself) notice.Invoke(0.3f, [&notice] { notice.OnClick(); });
        source.Destroy(static_cast<float>(random.NextDouble()));
    }
    void Expect(bool inOrder, const char* what) {
        CHECK_MESSAGE(inOrder, std::string(what), " out of order with seed ", seed, " at step ", step);
    }

    UiWorld& world;
    SplitMix random;
    const uint32_t seed;
    int step = 0, waiting = 0;
    SceneObject& screen = SceneObject::New("Screen");
    UITaskManager tasks{*screen.transform};
    const UITask* running = nullptr;
    std::set<const UITask*> ended;
    std::vector<Ref<AnyPopup>> open;
};

}

TEST_CASE("A thousand popups leave nothing behind") {
    UiWorld world;
    ContentFolder content(
        "templates/AnyPopup.json",
        R"({"use": "PopupFrame", "title": "bank.title", "AnyPopup": {}, "children": [{"name": "text", "label": "live_panel.full"}]})");
    ComponentTypes::Add<AnyPopup>();
    NLS::SetLang(Lang::en);
    auto playSession = [&](uint32_t seed, int steps) {
        int opened;
        {
            Session played(world, seed);
            played.Run(steps);
            played.CloseAll();
            opened = played.opened;
        }
        World::Find("Screen")->Destroy();
        world.Run(4); // the last notices fly away
        return opened;
    };
    playSession(1, 100); // loads all templates and sounds, so that the counts below don't include them
    const Counts before;
    int opened = 0;
    for (uint32_t seed = 2; opened < 1000; ++seed) opened += playSession(seed, 300);
    const Counts after;
    CHECK(after.objects == before.objects);
    CHECK(after.tweens == before.tweens);
    CHECK(after.tasks == before.tasks);
    CHECK(after.waits == before.waits);
    CHECK(after.handlers == before.handlers);
    CHECK(after.labels == before.labels);
    NLS::Forget();
}
