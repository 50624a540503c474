#pragma once
#include <functional>
#include <string>
#include <vector>
#include "engine/Ref.h"

template<class T> class Task;
template<class T> class Pending;
struct TaskChain;

// Whoever things in time belong to. Tasks, delayed calls, tweens and subscriptions are started on an owner and end with
// it, so that no callback outlives its screen. Components are owners; a plain object can have one as base or member.
//
//     owner.Start(ShowRewards());                      // runs at once up to its first wait
//     owner.Invoke(0.5f, [this] { Close(); });
//
// An owner may be destroyed from inside its own tasks and calls.
class Owner : public Referable {
public:
    Owner() = default;
    Owner(const Owner&) : Owner() {}                                         // a copy starts without tasks
    Owner& operator=(const Owner&) { return *this; }
    ~Owner() override;

    template<class T> Pending<T> Start(Task<T> task);
    Pending<void> Invoke(float seconds, std::function<void()> call);         // in game time
    // On schedule, whatever the length of the frames; at most once a frame. An error costs one call.
    Pending<void> InvokeRepeating(float firstAfter, float every, std::function<void()> call);
    void StopAll();                                                          // everything started so far

    virtual std::string Describe() const { return "Owner"; }                 // for logs

    static int RunningCount();                                               // tasks of all owners, for leak tests

private:
    friend struct TaskChain;
    std::vector<TaskChain*> chains;
};
