#pragma once
#include <functional>
#include <memory>
#include <vector>
#include "engine/EngineLog.h"
#include "foundation/async/Either.h"

// A chain of asynchronous steps that hasn't started yet. It can be extended, stored and run any number of times; each run does all steps.
//
//     client.GetText(url, true).AndThen([](const std::string& text) { … }).Recover([](auto error) { … }).Run();
//
// A failure skips all steps up to the next Recover. Without a Recover, it is thrown to the code that delivered the result. An exception in
// a function passed to AndThen counts as a failure; exceptions in all other functions are thrown to the code that delivered the result.
//
// New code should use tasks (engine/Task.h).
template<class A = Unit> class Async {
public:
    using Result = Either<std::exception_ptr, A>;
    using Completion = std::function<void(const Result&)>; // called once for each run, immediately or later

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

    // f takes the value or no argument. The next step receives f's result, or Unit if it returns nothing.
    template<class F> auto AndThen(F f) const {
        using B = decltype(Value(f, std::declval<const A&>()));
        using Next = typename Async<B>::Result;
        return Async<B>([source = operation, f = std::move(f)](typename Async<B>::Completion done) {
            source([f, done](const Result& result) {
                done([&] { // outside the try block, which must not catch errors of later steps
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

    // next: an Async, or a function that returns one and takes the value or no argument.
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

    // recover takes the error and returns a value, an Either, or nothing. If it returns nothing, the next step always gets Unit,
    // even after a success.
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
    void Start(Completion done) const { operation(std::move(done)); } // for callers that handle the result themselves

    // Runs all operations of the list in parallel. Results are in the order of the list. If any fail, the failure is an
    // AggregateError with all their errors.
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
    // Calls f, with the value if it takes one, and returns its result; Unit if it returns nothing.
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
                EngineLog::Error("WhenAll", std::current_exception()); // otherwise the Recover in WhenAll would hide the error
                throw;
            }
        }
    };

    std::function<void(Completion)> operation;
};
