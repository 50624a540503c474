#pragma once
#include <algorithm>
#include <cmath>
#include "engine/Clock.h"
#include "engine/Task.h"
#include "foundation/Log.h"

// Processes values one after the other, never two in parallel. Only the newest value waits: a new one replaces it.
//
//     QueueActionExecutor<Save> executor([](auto& queue) -> Task<> { … });
//     executor.AddValueAndRun(save);
//
// The processor is called until the queue is empty. It must remove each value that it has finished; a value that it leaves in the
// queue is tried again.

template<class A> class SingleItemExecutorQueue {
public:
    int Count() const { return inner ? 1 : 0; }
    void Enqueue(A item) { inner = std::move(item); }
    A Dequeue() {
        if (!inner) throw InvalidOperationError("Dequeue on empty queue");
        return *std::exchange(inner, std::nullopt);
    }
    const A& Peek() const {
        if (!inner) throw InvalidOperationError("Peek on empty queue");
        return *inner;
    }

private:
    std::optional<A> inner;
};

template<class T> class QueueActionExecutor : public Owner {
public:
    using Queue = SingleItemExecutorQueue<T>;
    using Processor = std::function<Task<>(Queue&)>;
    using ExceptionHandler = std::function<float(const std::exception_ptr&)>; // returns seconds until the next run; fractions don't count

    explicit QueueActionExecutor(Processor processor, ExceptionHandler exceptionHandler = {})
        : asyncProcessor(std::move(processor)),
          exceptionHandler(std::move(exceptionHandler)) {
        if (!asyncProcessor) throw InvalidOperationError("No processors defined");
    }
    ~QueueActionExecutor() override { StopAll(); } // the task must end before `asyncProcessor` is destroyed
    std::string Describe() const override { return "QueueActionExecutor"; }

    void AddValueAndRun(T value) {
        values.Enqueue(std::move(value));
        if (!runningNow) Start(RunAction());
    }

    float processStartCooldown = 0; // game seconds before each run

private:
    struct Running {
        bool& now;
        explicit Running(bool& now) : now(now) { now = true; }
        ~Running() { now = false; }
    };

    Task<> RunAction() {
        Running running(runningNow);
        while (values.Count() > 0) {
            const double began = Clock::Time();
            if (processStartCooldown > 0) co_await Seconds(processStartCooldown);
            std::optional<float> retryDelay;
            Task<> run = asyncProcessor(values); // throws nothing here, because a task starts only when it is awaited
            try {
                co_await run;
            } catch (...) {
                const std::exception_ptr error = std::current_exception();
                if (exceptionHandler) retryDelay = exceptionHandler(error);
                else log.error("Unhandled exception", error);
            }
            if (retryDelay) co_await Seconds(std::isnan(*retryDelay) ? 0 : std::floor(std::clamp(*retryDelay, 0.f, 2147483520.f)));
            // Without this pause, a processor that returns immediately and leaves its value in the queue would freeze the game.
            else if (values.Count() > 0 && Clock::Time() == began) co_await NextFrame();
        }
    }

    const Log log = Log::create("QueueActionExecutor");
    Processor asyncProcessor;
    ExceptionHandler exceptionHandler;
    Queue values;
    bool runningNow = false;
};
