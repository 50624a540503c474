#pragma once
#include <functional>
#include <memory>
#include <vector>
#include "engine/EngineLog.h"
#include "foundation/Either.h"

// A piece of work that has not begun: it can be chained, kept and run any number of times, and each run does all of it anew.
//
//     client.GetText(url, true).AndThen([](const std::string& text) { … }).Recover([](auto error) { … }).Run();
//
// A failure skips every step up to the next Recover; without one, Run raises it where the work came to its end. What a
// function given to AndThen throws is a failure, too; what any other throws reaches whoever delivered the result.
//
// New code waits with Tasks (engine/Task.h).
template<class A = Unit> class Async {
public:
    using Result = Either<std::exception_ptr, A>;
    using Completion = std::function<void(const Result&)>;          // called once for each run, at once or later

    explicit Async(std::function<void(Completion)> operation) : operation(std::move(operation)) {}
    explicit Async(std::function<void(std::function<void(const A&)> success, std::function<void(std::exception_ptr)> error)> twoWays)
        : operation([twoWays = std::move(twoWays)](Completion done) {
              twoWays([done](const A& value) { done(Result::Right(value)); },
                      [done](std::exception_ptr error) { done(Result::Left(error)); });
          }) {}

    static Async FromResult(A result) {
        return Async([result = std::move(result)](Completion done) { done(Result::Right(result)); });
    }
    static Async FromException(std::exception_ptr error) {
        return Async([error](Completion done) { done(Result::Left(error)); });
    }
    static const Async& Ready() requires std::is_same_v<A, Unit> {
        static const Async ready = FromResult(Unit::Default);
        return ready;
    }

    // f takes the value or nothing; the next step has what it answers, or Unit.
    template<class F> auto AndThen(F f) const {
        using B = decltype(Value(f, std::declval<const A&>()));
        using Next = typename Async<B>::Result;
        return Async<B>([source = operation, f = std::move(f)](typename Async<B>::Completion done) {
            source([f, done](const Result& result) {
                done([&] {                                          // outside the trap: a later step's error is not ours
                    if (result.IsLeft()) return Next::Left(result.GetLeft());
                    try {
                        return Next::Right(Value(f, result.GetRight()));
                    } catch (...) {
                        return Next::Left(std::current_exception());
                    }
                }());
            });
        });
    }

    // next: an Async, or a function of the value or of nothing that makes one.
    template<class B> Async<B> FollowedBy(Async<B> next) const {
        return FollowedBy([next = std::move(next)] { return next; });
    }
    template<class F> auto FollowedBy(F next) const {
        using Next = decltype(Value(next, std::declval<const A&>()));
        return Next([source = operation, next = std::move(next)](typename Next::Completion done) {
            source([next, done](const Result& result) {
                if (result.IsLeft()) done(Next::Result::Left(result.GetLeft()));
                else Value(next, result.GetRight()).Start(done);
            });
        });
    }

    // recover answers a value, an Either, or nothing; then a success is Unit as well.
    template<class F> auto Recover(F recover) const {
        using Recovered = std::invoke_result_t<const F&, std::exception_ptr>;
        if constexpr (std::is_void_v<Recovered>) {
            return Async<Unit>([source = operation, recover = std::move(recover)](Async<Unit>::Completion done) {
                source([recover, done](const Result& result) {
                    if (result.IsLeft()) recover(result.GetLeft());
                    done(Async<Unit>::Result::Right(Unit::Default));
                });
            });
        } else {
            return Async([source = operation, recover = std::move(recover)](Completion done) {
                source([recover, done](const Result& result) {
                    if (result.IsRight()) done(result);
                    else if constexpr (std::is_same_v<Recovered, Result>) done(recover(result.GetLeft()));
                    else done(Result::Right(recover(result.GetLeft())));
                });
            });
        }
    }
    template<class F> Async RecoverWith(F async) const {
        return Async([source = operation, async = std::move(async)](Completion done) {
            source([async, done](const Result& result) {
                if (result.IsRight()) done(result);
                else async(result.GetLeft()).Start(done);
            });
        });
    }

    void Run() const {
        operation([](const Result& result) {
            if (result.IsLeft()) std::rethrow_exception(result.GetLeft());
        });
    }
    void Start(Completion done) const { operation(std::move(done)); }      // for those who carry on with the outcome themselves

    // Starts all at once. The results stand in the order of the list; of several failures none is lost (AggregateError).
    using Progress = std::function<void(int finished, int all)>;
    static Async<std::vector<A>> WhenAll(std::vector<Async> list, Progress onProgress = {}) {
        return Async<std::vector<A>>(
            [list = std::move(list), onProgress](auto success, auto error) { WhenAll(list, success, error, onProgress); });
    }
    static void WhenAll(const std::vector<Async>& ops, std::function<void(const std::vector<A>&)> onSuccess,
                        std::function<void(std::exception_ptr)> onError, Progress onProgress = {}) {
        if (ops.empty()) return onSuccess({});
        auto group = std::make_shared<Group>(std::vector<A>(ops.size()), std::vector<std::exception_ptr>(ops.size()), 0,
                                             std::move(onSuccess), std::move(onError), std::move(onProgress));
        for (size_t i = 0; i < ops.size(); ++i) {
            ops[i]
                .AndThen([group, i](const A& value) {
                    group->results[i] = value;
                    group->CountOne();
                })
                .Recover([group, i](std::exception_ptr error) {
                    group->failures[i] = error;
                    group->CountOne();
                })
                .Run();
        }
    }

private:
    // What f makes of the value, whether it wants to have it or not; Unit when it answers nothing.
    template<class F> static auto Value(const F& f, const A& value) {
        auto call = [&]() -> decltype(auto) {
            if constexpr (std::is_invocable_v<const F&, const A&>) return f(value);
            else return f();
        };
        if constexpr (std::is_void_v<decltype(call())>) {
            call();
            return Unit::Default;
        } else {
            return call();
        }
    }

    struct Group {
        std::vector<A> results;
        std::vector<std::exception_ptr> failures;
        int finished;
        std::function<void(const std::vector<A>&)> onSuccess;
        std::function<void(std::exception_ptr)> onError;
        Progress onProgress;

        void CountOne() {
            const int all = static_cast<int>(results.size());
            ++finished;
            if (onProgress) onProgress(finished, all);
            if (finished != all) return;
            std::vector<std::exception_ptr> errors;
            for (auto& failure : failures)
                if (failure) errors.push_back(failure);
            if (!errors.empty()) return onError(std::make_exception_ptr(AggregateError(std::move(errors))));
            try {
                onSuccess(results);
            } catch (...) {
                EngineLog::Error("WhenAll", std::current_exception());      // the step around this one would swallow it
                throw;
            }
        }
    };

    std::function<void(Completion)> operation;
};
