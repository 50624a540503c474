#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/Ref.h"

template<class T> class Task;
template<class T> class Pending;
struct TaskChain;

// Tasks, delayed calls, tweens and subscriptions are started on an owner and end with it, so that no callback outlives its screen.
// Components are owners; any other class can have an Owner as its base or as a member.
//
//     owner.Start(ShowRewards());                      // runs immediately up to its first wait
//     owner.Invoke(0.5f, [this] { Close(); });
//
// An owner may be destroyed from inside its own tasks and calls.
class Owner : public Referable {
public:
    Owner() = default;
    Owner(const Owner&) : Owner() {} // a copy starts without tasks
    Owner& operator=(const Owner&) { return *this; }
    ~Owner() override;

    template<class T> Pending<T> Start(Task<T> task);
    Pending<void> Invoke(float seconds, std::function<void()> call); // calls `call` once, after these game seconds
    // Runs `call` at fixed times, however long frames take, but at most once a frame. An exception in `call` is logged, and
    // doesn't stop the repetition.
    Pending<void> InvokeRepeating(float firstAfter, float every, std::function<void()> call);
    void StopAll(); // stops everything started so far

    virtual std::string Describe() const { return "Owner"; } // name of the owner in logs

    static int RunningCount(); // number of running tasks, for leak tests

private:
    friend struct TaskChain;
    std::vector<TaskChain*> chains;
};
