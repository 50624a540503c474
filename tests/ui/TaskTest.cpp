#include "tests/ui/UiWorld.h"

namespace {

// Tasks that end when the test says so, and a queue whose every step is recorded.
struct Queue : UiWorld {
    SceneObject& screen = SceneObject::New("Screen");
    std::optional<UITaskManager> tasks{std::in_place, *screen.transform};
    std::map<UITask*, std::string> names;
    std::map<std::string, SimpleUITask::Finished> running;
    Lines told;

    Queue() {
        auto tell = [this](const std::string& line) { told.push_back(line); };
        tasks->onStartQueue.Add([=, this](const UITaskRef& t) { tell("start " + names[t.get()]); });
        tasks->onSwitchTask.Add(
            [=, this](const UITaskRef& a, const UITaskRef& b) { tell("switch " + names[a.get()] + " " + names[b.get()]); });
        tasks->onEndQueue.Add([=, this](const UITaskRef& t) { tell("end " + names[t.get()]); });
    }
    std::shared_ptr<SimpleUITask> Task(const std::string& name) {
        auto task = SimpleUITask::New(SimpleUITask::Action([this, name](SimpleUITask::Finished finished) {
            told.push_back(name);
            running[name] = std::move(finished);
        }));
        Name(task, name);
        return task;
    }
    void Name(const std::shared_ptr<SimpleUITask>& task, const std::string& name) {
        names[task.get()] = name;
        task->onFinish.Add([this, name] { told.push_back(name + " finished"); });
    }
    void End(const std::string& name) { std::exchange(running[name], nullptr)(); }
    Lines TakeLog() { return std::exchange(told, {}); }
};

}

TEST_CASE("A queue runs one chain after the other") {
    Queue q;
    auto a = q.Task("A"), b = q.Task("B"), c = q.Task("C");
    a->SetNext(c);
    q.tasks->Enqueue(a);
    q.tasks->Enqueue(b);
    q.End("A");
    CHECK(q.tasks->GetActive() == UITaskRef(a));
    q.End("C");
    q.End("B");
    CHECK(q.TakeLog() == Lines{"start A", "A", "A finished", "C", "C finished", "switch A B", "B", "B finished", "end B"});
    CHECK_FALSE(q.tasks->IsBusy());
}

TEST_CASE("Tasks that end immediately run inside the call") {
    Queue q;
    auto empty = SimpleUITask::Empty();
    q.Name(empty, "empty");
    auto second = SimpleUITask::Empty();
    q.Name(second, "second");
    UITaskTools::AndThen(empty, UITaskRef(second));
    q.tasks->Enqueue(empty);
    CHECK(q.TakeLog() == Lines{"start empty", "empty finished", "second finished", "end empty"});
}

TEST_CASE("A waiting task can be found in the queue, a running one can't") {
    Queue q;
    CHECK(q.tasks->EnqueueUniqueType(q.Task("A")));
    CHECK(q.tasks->EnqueueUniqueType(q.Task("B")));
    CHECK_FALSE(q.tasks->EnqueueUniqueType(q.Task("C")));
    CHECK(q.names[q.tasks->GetTask<SimpleUITask>()] == "B");
    CHECK_FALSE(q.tasks->HasTask<BasePopup>());
    q.End("A");
    q.End("B");
}

TEST_CASE("Tasks can be chained, chosen late and run in parallel") {
    Queue q;
    auto a = q.Task("A"), b = q.Task("B"), c = q.Task("C");
    CHECK(UITaskTools::AndThen(a, nullptr) == UITaskRef(a));
    CHECK(UITaskTools::AndThen(nullptr, UITaskRef(b)) == UITaskRef(b));
    UITaskRef last = UITaskTools::AndThen(a, [&]() -> UITaskRef { return UITaskTools::ParallelWith(b, c); });
    UITaskTools::AndThen(last, [&] { q.told.push_back("done"); });
    UITaskTools::AndThen(a, [&]() -> UITaskRef { return nullptr; });
    q.tasks->Enqueue(a);
    q.End("A");
    q.End("C");
    CHECK(q.TakeLog() == Lines{"start A", "A", "A finished", "B", "C", "C finished"});
    q.End("B");
    CHECK(q.TakeLog() == Lines{"B finished", "done", "end A"});
    CHECK(UITaskTools::ParallelWith(nullptr, b) == UITaskRef(b));
    CHECK_FALSE(UITaskTools::ParallelWith(nullptr, nullptr));
}

TEST_CASE("A task that can't start doesn't block the others") {
    Queue q;
    auto fails = SimpleUITask::New(SimpleUITask::Action([](SimpleUITask::Finished) { throw Error("no popup"); }));
    q.Name(fails, "fails");
    fails->SetNext(q.Task("A"));
    CHECK_THROWS_WITH(q.tasks->Enqueue(fails), "no popup"); // the error is thrown to the caller
    CHECK(q.TakeLog() == Lines{"start fails", "fails finished", "A"});
    q.tasks->Enqueue(fails); // a second time, after it has finished
    q.tasks->Enqueue(q.Task("B"));
    q.End("A");
    CHECK(q.TakeLog() == Lines{"A finished", "switch fails fails", "switch fails B", "B"});
    CHECK(q.TakeErrors().size() == 1); // if the queue starts a task, its error is only logged
    q.End("B");
    CHECK_THROWS_WITH(q.names.size() ? q.tasks->Enqueue(SimpleUITask::New([]() -> UITaskRef { return nullptr; }, false)) : UITaskRef(),
                      doctest::Contains("NRE in SimpleUITask after resolving fn: "));
}

TEST_CASE("A listener that throws doesn't block the others") {
    Queue q;
    auto a = q.Task("A");
    a->onFinish.Add([] { throw Error("no coins"); });
    a->onFinish.Add([&] { q.told.push_back("heard"); });
    q.tasks->Enqueue(a);
    q.tasks->Enqueue(q.Task("B"));
    q.End("A");
    CHECK(q.TakeLog() == Lines{"start A", "A", "A finished", "heard", "switch A B", "B"});
    CHECK(q.TakeErrors().size() == 1);
    q.End("B");
}

TEST_CASE("Pauses count game time, and nothing follows a pause whose screen was destroyed") {
    Queue q;
    auto pause = SimpleUITask::WaitForSeconds(0.3f);
    q.Name(pause, "pause");
    pause->SetNext(q.Task("A"));
    q.tasks->Enqueue(pause);
    SUBCASE("the screen stays") {
        q.Run(0.27f);
        CHECK(q.TakeLog() == Lines{"start pause"});
        q.Run(0.06f);
        CHECK(q.TakeLog() == Lines{"pause finished", "A"});
        q.End("A");
    }
    SUBCASE("the screen is destroyed") {
        q.TakeLog();
        q.screen.Destroy();
        q.Run(0.5f);
        CHECK(q.TakeLog().empty());
    }
    SUBCASE("the queue is destroyed") {
        q.TakeLog();
        q.tasks.reset();
        q.Run(0.5f);
        CHECK(q.TakeLog().empty());
    }
}

TEST_CASE("Code that awaits a task learns that it has ended, or that it never will") {
    Queue q;
    std::string told;
    auto wait = [&](UITask& task) {
        q.screen.transform->Start([](Pending<> end, std::string& told) -> Task<> {
            try {
                co_await end;
                told += "finished ";
            } catch (const CancelledError&) {
                told += "cancelled ";
            }
        }(UITaskTools::ToTaskOnEndQueue(task), told));
    };
    auto a = q.Task("A"), b = q.Task("B");
    wait(*a);
    wait(*b);
    a->StartTask();
    q.End("A");
    q.names.clear();
    b.reset();
    CHECK(told == "finished cancelled ");
}
