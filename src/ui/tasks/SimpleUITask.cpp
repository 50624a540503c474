#include "ui/tasks/SimpleUITask.h"
#include "engine/scene/ComponentFields.h"

// Runs the timers of tasks that only wait for some time. It is kept across scenes, so that they continue when the scene changes.
struct SimpleUITaskBehavior : Component {
    static SimpleUITaskBehavior& GetBehavior() {
        static Ref<SimpleUITaskBehavior> behavior;
        if (!behavior) {
            static const bool isKnown = (ComponentTypes::Add<SimpleUITaskBehavior>(), true);
            static_cast<void>(isKnown);
            SceneObject& host = SceneObject::New("SimpleUITaskBehavior");
            host.KeepAcrossScenes();
            behavior = host.Add<SimpleUITaskBehavior>();
        }
        return *behavior;
    }
};

std::shared_ptr<SimpleUITask> SimpleUITask::Make(Work work) {
    auto task = std::make_shared<SimpleUITask>();
    task->work = std::move(work);
    task->state = UITaskState::initialized;
    return task;
}
std::shared_ptr<SimpleUITask> SimpleUITask::New(Action action) {
    return Make([action = std::move(action)](const SimpleUITask&, Finished finished) { action(std::move(finished)); });
}
std::shared_ptr<SimpleUITask> SimpleUITask::New(std::function<void()> action) {
    return Make([action = std::move(action)](const SimpleUITask&, const Finished& finished) {
        action();
        finished();
    });
}
std::shared_ptr<SimpleUITask> SimpleUITask::New(TaskFn taskFn, bool allowNull) {
    return Make([taskFn = std::move(taskFn), allowNull](const SimpleUITask& self, const Finished& finished) {
        if (UITaskRef resolved = taskFn()) {
            resolved->onEndQueue.Add(finished);
            return self.StartInSameQueue(resolved);
        }
        finished();
        if (!allowNull) throw NullReferenceError(std::string("NRE in SimpleUITask after resolving fn: ") + taskFn.target_type().name());
    });
}
std::shared_ptr<SimpleUITask> SimpleUITask::With(const std::function<void(const std::shared_ptr<SimpleUITask>&)>& selfFn) {
    auto task = Empty();
    selfFn(task);
    return task;
}
std::shared_ptr<SimpleUITask> SimpleUITask::WaitForSeconds(float seconds) {
    return New([seconds](Finished finished) { SimpleUITaskBehavior::GetBehavior().Invoke(seconds, std::move(finished)); });
}

void SimpleUITask::OnStartTask() {
    if (state != UITaskState::initialized)
        throw InvalidOperationError(fmt::format("Not initialized to start: {} in {}", EnumName(state), ToString()));
    state = UITaskState::running;
    const Work now = std::move(work); // frees what the function has captured as soon as it has run
    work = nullptr;
    now(*this, [self = shared_from_this()] { self->Finish(); });
}

// ---- tools

UITaskRef UITaskTools::AndThen(const UITaskRef& self, UITaskRef task) {
    if (!task || !self) return task ? task : self;
    UITaskRef last = self;
    while (last->Next()) last = last->Next();
    last->SetNext(task);
    return task;
}
UITaskRef UITaskTools::AndThenNullableFn(const UITaskRef& self, SimpleUITask::TaskFn taskFn) {
    return taskFn ? AndThen(self, UITaskRef(SimpleUITask::New(std::move(taskFn), true))) : self;
}

UITaskRef UITaskTools::ParallelWith(const UITaskRef& t1, const UITaskRef& t2) {
    if (!t1 || !t2) return t1 ? t1 : t2;
    return SimpleUITask::Make([t1, t2](const SimpleUITask& self, const SimpleUITask::Finished& finished) {
        auto ended = [open = std::make_shared<int>(2), finished] {
            if (--*open == 0) finished();
        };
        t1->onEndQueue.Add(ended);
        t2->onEndQueue.Add(ended);
        // A task that can't start counts as finished; the other task is started anyway.
        std::exception_ptr error;
        for (auto& task : {t1, t2}) {
            try {
                self.StartInSameQueue(task);
            } catch (...) {
                if (!error) error = std::current_exception();
            }
        }
        if (error) std::rethrow_exception(error);
    });
}

Pending<> UITaskTools::Await(Listeners<>& moment) {
    struct Wait {
        CompletionSource<> source;
        ~Wait() { source.Cancel(); }
    };
    auto wait = std::make_shared<Wait>();
    moment.Add([wait] { wait->source.Set(); });
    return wait->source.Get();
}
