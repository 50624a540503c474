#include "engine/motion/Tween.h"
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/Listeners.h"
#include "engine/draw/Canvas.h"

// Describes the owner of a tween, for errors in the log.
static std::string NameOf(const Referable* target) {
    auto* owner = dynamic_cast<const Owner*>(target);
    return owner ? "Tween of " + owner->Describe() : "Tween";
}

struct TweenState {
    Ref<const Referable> target;
    Ease ease = Ease::OutQuad;
    std::function<float(float)> curve;
    float delay = 0, duration = 0;
    int loops = 1;
    bool backAndForth = false;
    std::function<void()> begin;      // reads the start values
    std::function<void(float)> apply; // gets the eased progress: 0 start, 1 end
    Listeners<> onStart, onUpdate, onComplete;
    double elapsed = 0;
    bool begun = false, active = true, killed = false, paused = false, inSequence = false, keepsPace = false;
    int64_t madeIn = Clock::Frame();
    std::optional<CompletionSource<>> done;

    virtual ~TweenState() = default;
    bool IsAlive() const { return active && target; }

    void Call(const Listeners<>& listeners) {
        if (listeners) listeners.InvokeAll(NameOf(target.get()));
    }
    float Shaped(float t) const { return curve ? curve(t) : Eased(ease, t); }

    // Applies the values for this time, which counts from the tween's start and includes the delay. Returns whether it has ended.
    virtual bool GoTo(double time) {
        elapsed = time;
        double playing = time - delay;
        if (playing < 0) return false;
        if (!begun) {
            begun = true;
            if (begin) begin();
            Call(onStart);
            if (!active) return true;
        }
        bool ended = loops >= 0 && playing >= static_cast<double>(duration) * loops - 1e-6;
        double rounds = duration > 0 ? playing / duration : loops;
        auto round = static_cast<int64_t>(rounds);
        double part = rounds - static_cast<double>(round);
        if (ended) {
            round = loops - 1;
            part = 1;
        }
        if (backAndForth && round % 2 == 1) part = 1 - part;
        if (apply) apply(Shaped(static_cast<float>(part)));
        Call(onUpdate);
        return ended;
    }
    // Does the same as GoTo, and ends the tween when its time is over. An error ends only this tween.
    bool Advance(double time) {
        try {
            if (!GoTo(time)) return false;
            End(true);
        } catch (...) {
            EngineLog::Error(NameOf(target.get()), std::current_exception());
            End(false);
        }
        return true;
    }
    virtual void End(bool complete) {
        if (!std::exchange(active, false)) return;
        killed = !complete;
        if (complete) Call(onComplete);
        if (auto source = std::exchange(done, std::nullopt)) {
            if (complete) source->Set();
            else source->Cancel();
        }
    }
    virtual float Whole() const { return delay + duration * static_cast<float>(std::max(loops, 1)); }
    virtual void JumpToEnd() {
        loops = std::max(loops, 1);
        Advance(Whole());
    }
    // Prepares for another round of its sequence. The tween starts from the same values as in the first round.
    virtual void Rewind() { active = true; }
};

struct SequenceState : TweenState {
    struct Item {
        float at;
        std::shared_ptr<TweenState> tween; // null if the item is a callback
        std::function<void()> call;
        bool over = false;
    };
    std::vector<Item> items;
    // Whether `items` is sorted by time. GoTo sorts them if not, so that each tween starts from where an earlier one ended.
    bool inOrder = true;
    float end = 0, lastStart = 0;
    int round = 0;
    double passed = 0; // time of the rounds before this one

    double Playing() const { return elapsed - delay - passed; }
    bool GoTo(double time) override {
        elapsed = time;
        const double playing = Playing();
        if (playing < 0) return false;
        if (!begun) {
            begun = true;
            Call(onStart);
        }
        if (!std::exchange(inOrder, true)) std::ranges::stable_sort(items, {}, &Item::at);
        for (size_t i = 0, count = items.size(); i < count; ++i) { // items that a callback adds play from the next frame on
            if (!active) return true;
            if (items[i].at > playing + 1e-6) break;
            if (!items[i].over) PlayItem(i, playing);
        }
        Call(onUpdate);
        if (playing < end - 1e-6 || !std::ranges::all_of(items, &Item::over)) return false;
        if (round + 1 == loops || end <= 0) return true;
        ++round;
        passed += end;
        RewindItems();
        return false;
    }
    void PlayItem(size_t i, double playing) { // takes an index: a reference would break if a callback added items
        if (auto tween = items[i].tween) {
            if (!tween->target) tween->End(false);
            if (!tween->active || tween->Advance(playing - items[i].at)) items[i].over = true;
            return;
        }
        items[i].over = true;
        try {
            std::function<void()>(items[i].call)();
        } catch (...) {
            EngineLog::Error(NameOf(target.get()), std::current_exception());
        }
    }
    void End(bool complete) override {
        bool wasActive = active;
        TweenState::End(complete);
        if (wasActive && !complete)
            for (auto& item : std::vector(items))
                if (item.tween) item.tween->End(false);
    }
    float Whole() const override { return delay + end * static_cast<float>(std::max(loops, 1)); }
    void JumpToEnd() override {
        loops = round + 1;
        Advance(delay + passed + end);
    }
    void RewindItems() {
        for (auto& item : items) {
            item.over = false;
            if (item.tween) item.tween->Rewind();
        }
    }
    void Rewind() override {
        TweenState::Rewind();
        round = 0;
        passed = 0;
        RewindItems();
    }
};

// ---- the list

static std::vector<std::shared_ptr<TweenState>>& All() {
    static std::vector<std::shared_ptr<TweenState>> all;
    return all;
}

static std::shared_ptr<TweenState> Register(std::shared_ptr<TweenState> state) {
    All().push_back(state);
    return state;
}

void Tweens::Update(float seconds) {
    for (size_t i = 0, end = All().size(); i < end; ++i) {
        auto tween = All()[i];
        if (tween->inSequence || !tween->active) continue;
        if (!tween->target) {
            tween->End(false);
            continue;
        }
        if (tween->paused) continue;
        // In the frame in which it was created, a tween only applies its start values.
        double now = tween->elapsed + (tween->madeIn == Clock::Frame() ? 0 : tween->keepsPace ? Clock::PacedFrameTime() : seconds);
        tween->Advance(now);
    }
    std::erase_if(All(), [](auto& tween) { return !tween->active || tween->inSequence; });
}
int Tweens::ActiveCount() {
    return static_cast<int>(std::ranges::count_if(All(), [](auto& tween) { return tween->IsAlive() && !tween->inSequence; }));
}
void Tweens::Kill(const Referable* target, bool complete) {
    for (auto& tween : std::vector(All()))
        if (tween->active && !tween->inSequence && tween->target.get() == target) Tween(tween).Kill(complete);
}

// ---- handles

Tween& Tween::SetEase(Ease ease) { return state->ease = ease, *this; }
Tween& Tween::SetCurve(std::function<float(float)> curve) { return state->curve = std::move(curve), *this; }
Tween& Tween::SetDelay(float seconds) { return state->delay = seconds, *this; }
Tween& Tween::SetLoops(int count, bool backAndForth) { return state->loops = count, state->backAndForth = backAndForth, *this; }
Tween& Tween::KeepPace() { return state->keepsPace = true, *this; }
Tween& Tween::OnStart(std::function<void()> call) { return state->onStart.Add(std::move(call)), *this; }
Tween& Tween::OnUpdate(std::function<void()> call) { return state->onUpdate.Add(std::move(call)), *this; }
Tween& Tween::OnComplete(std::function<void()> call) { return state->onComplete.Add(std::move(call)), *this; }
Tween& Tween::Pause() { return state->paused = true, *this; }
Tween& Tween::Play() { return state->paused = false, *this; }
bool Tween::IsActive() const { return state && state->IsAlive(); }
bool Tween::IsPlaying() const { return IsActive() && !state->paused; }
float Tween::Duration() const { return state->Whole(); }

void Tween::Kill(bool complete) {
    auto keep = state;
    if (!IsActive()) return;
    if (complete) keep->JumpToEnd();
    keep->End(complete);
}
Pending<> Tween::Done() const {
    if (state->active) {
        if (!state->done) state->done.emplace();
        return state->done->Get();
    }
    CompletionSource<> over;
    if (state->killed) over.Cancel();
    else over.Set();
    return over.Get();
}

// ---- sequences

Sequence Tweens::NewSequence(const Referable* target) {
    auto state = std::make_shared<SequenceState>();
    state->target = target;
    return Sequence(Register(state));
}

static SequenceState& Of(const Tween& tween) { return static_cast<SequenceState&>(*tween.state); }

static void Add(const Tween& sequence, float at, std::shared_ptr<TweenState> tween, std::function<void()> call, float length) {
    SequenceState& state = Of(sequence);
    at = std::max(at, static_cast<float>(state.Playing()));
    if (tween) tween->inSequence = true;
    if (state.killed) {
        if (tween) tween->End(false);
        return;
    }
    state.items.push_back({at, std::move(tween), std::move(call)});
    state.inOrder = false;
    state.lastStart = at;
    state.end = std::max(state.end, at + length);
    if (!state.active) { // the sequence had ended: it continues with the new items
        state.active = true;
        state.madeIn = Clock::Frame();
        if (std::ranges::find(All(), sequence.state) == All().end()) Register(sequence.state);
    }
}
Sequence& Sequence::Append(Tween tween) { return Insert(Of(*this).end, std::move(tween)); }
Sequence& Sequence::Join(Tween tween) { return Insert(Of(*this).lastStart, std::move(tween)); }
Sequence& Sequence::Insert(float at, Tween tween) { return Add(*this, at, tween.state, {}, tween.Duration()), *this; }
Sequence& Sequence::AppendInterval(float seconds) {
    SequenceState& state = Of(*this);
    state.lastStart = std::exchange(state.end, state.end + seconds);
    return *this;
}
Sequence& Sequence::SetLoops(int count) { return state->loops = count, *this; }
Sequence& Sequence::AppendCallback(std::function<void()> call) { return InsertCallback(Of(*this).end, std::move(call)); }
Sequence& Sequence::InsertCallback(float at, std::function<void()> call) { return Add(*this, at, nullptr, std::move(call), 0), *this; }

// ---- kinds

template<class T, class Get, class Set> static Tween Make(const Referable* target, Get get, Set set, T to, float seconds) {
    if (!target) throw NullReferenceError("A tween needs a target");
    auto state = std::make_shared<TweenState>();
    state->target = target;
    state->duration = seconds;
    auto from = std::make_shared<T>(to);
    state->begin = [from, get] { *from = get(); };
    state->apply = [from, set, to](float t) { set(t == 1 ? to : Lerp(*from, to, t)); };
    return Tween(Register(std::move(state)));
}

// Changes one axis of a position; the others stay as they are.
template<class Get, class Set> static Tween MakeAxis(const Referable* target, Get get, Set set, int axis, float to, float seconds) {
    auto part = [axis](auto& v) -> float& { return axis == 0 ? v.x : v.y; };
    return Make<float>(
        target,
        [=] {
            auto v = get();
            return part(v);
        },
        [=](float value) {
            auto v = get();
            part(v) = value, set(v);
        },
        to, seconds);
}

namespace Tweens {

// clang-format off
Tween Move(Transform* t, Vec3 to, float s) { return Make<Vec3>(t, [t] { return t->Position(); }, [t](Vec3 v) { t->SetPosition(v); }, to, s); }
Tween MoveX(Transform* t, float to, float s) { return MakeAxis(t, [t] { return t->Position(); }, [t](Vec3 v) { t->SetPosition(v); }, 0, to, s); }
Tween MoveY(Transform* t, float to, float s) { return MakeAxis(t, [t] { return t->Position(); }, [t](Vec3 v) { t->SetPosition(v); }, 1, to, s); }
Tween LocalMove(Transform* t, Vec3 to, float s) { return Make<Vec3>(t, [t] { return t->LocalPosition(); }, [t](Vec3 v) { t->SetLocalPosition(v); }, to, s); }
Tween LocalMoveX(Transform* t, float to, float s) { return MakeAxis(t, [t] { return t->LocalPosition(); }, [t](Vec3 v) { t->SetLocalPosition(v); }, 0, to, s); }
Tween LocalMoveY(Transform* t, float to, float s) { return MakeAxis(t, [t] { return t->LocalPosition(); }, [t](Vec3 v) { t->SetLocalPosition(v); }, 1, to, s); }
Tween AnchorMove(RectTransform* t, Vec2 to, float s) { return Make<Vec2>(t, [t] { return t->AnchoredPosition(); }, [t](Vec2 v) { t->SetAnchoredPosition(v); }, to, s); }
Tween AnchorMoveX(RectTransform* t, float to, float s) { return MakeAxis(t, [t] { return t->AnchoredPosition(); }, [t](Vec2 v) { t->SetAnchoredPosition(v); }, 0, to, s); }
Tween AnchorMoveY(RectTransform* t, float to, float s) { return MakeAxis(t, [t] { return t->AnchoredPosition(); }, [t](Vec2 v) { t->SetAnchoredPosition(v); }, 1, to, s); }
Tween Scale(Transform* t, Vec3 to, float s) { return Make<Vec3>(t, [t] { return t->LocalScale(); }, [t](Vec3 v) { t->SetLocalScale(v); }, to, s); }
Tween Scale(Transform* t, float to, float s) { return Scale(t, Vec3{to, to, to}, s); }
Tween Rotate(Transform* t, float to, float s) { return Make<float>(t, [t] { return t->LocalAngle(); }, [t](float v) { t->SetLocalAngle(v); }, to, s); }
Tween Pivot(RectTransform* t, Vec2 to, float s) { return Make<Vec2>(t, [t] { return t->Pivot(); }, [t](Vec2 v) { t->SetPivot(v); }, to, s); }
Tween Size(RectTransform* t, Vec2 to, float s) { return Make<Vec2>(t, [t] { return t->SizeDelta(); }, [t](Vec2 v) { t->SetSizeDelta(v); }, to, s); }
Tween Tint(Drawable* d, const Color& to, float s) { return Make<Color>(d, [d] { return d->color; }, [d](Color c) { d->color = c; }, to, s); }
Tween Fade(Drawable* d, float to, float s) { return Make<float>(d, [d] { return d->color.a; }, [d](float a) { d->color.a = a; }, to, s); }
Tween Fade(CanvasGroup* g, float to, float s) { return Make<float>(g, [g] { return g->alpha; }, [g](float a) { g->alpha = a; }, to, s); }
// clang-format on

Tween Float(const Referable* target, std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
    return Make<float>(target, std::move(get), std::move(set), to, seconds);
}
Tween Between(const Referable* target, float from, float to, float seconds, std::function<void(float)> set) {
    return Make<float>(target, [from] { return from; }, std::move(set), to, seconds);
}
Tween Int(const Referable* target, int from, int to, float seconds, std::function<void(int)> set) {
    return Make<float>(
        target, [from] { return static_cast<float>(from); }, [set](float v) { set(static_cast<int>(std::lround(v))); },
        static_cast<float>(to), seconds);
}

// A curve through all points. At each point its direction is that from the previous point to the next one.
static Vec3 OnCurve(const std::vector<Vec3>& p, float place) {
    auto last = static_cast<int>(p.size()) - 1;
    int i = std::clamp(static_cast<int>(place), 0, last - 1);
    float u = place - static_cast<float>(i);
    Vec3 a = p[static_cast<size_t>(i)], b = p[static_cast<size_t>(i) + 1];
    Vec3 before = i > 0 ? p[static_cast<size_t>(i) - 1] : a * 2 - b, after = i + 2 <= last ? p[static_cast<size_t>(i) + 2] : b * 2 - a;
    return a + (b - before) * (u * 0.5f) + (before * 2 - a * 5 + b * 4 - after) * (u * u * 0.5f) +
           (a * 3 - before - b * 3 + after) * (u * u * u * 0.5f);
}
static constexpr int stepsInPiece = 10;
// Returns the distance along the curve from the first point to each step. Path needs it to move the target at an even speed.
static std::vector<float> MeasureCurve(const std::vector<Vec3>& points) {
    std::vector<float> distances{0};
    const int steps = (static_cast<int>(points.size()) - 1) * stepsInPiece;
    for (int i = 1; i <= steps; ++i) {
        auto at = [&](int step) { return OnCurve(points, static_cast<float>(step) / stepsInPiece); };
        distances.push_back(distances.back() + (at(i) - at(i - 1)).Length());
    }
    return distances;
}
Tween Path(Transform* target, std::vector<Vec3> through, float seconds) {
    struct Curve {
        std::vector<Vec3> points;
        std::vector<float> distances;
    };
    auto curve = std::make_shared<Curve>(Curve{std::move(through), {}});
    Tween tween = Between(target, 0, 1, seconds, [=](float t) {
        const auto& distances = curve->distances;
        const float gone = std::clamp(t, 0.0f, 1.0f) * distances.back();
        const auto next =
            std::clamp<size_t>(static_cast<size_t>(std::ranges::lower_bound(distances, gone) - distances.begin()), 1, distances.size() - 1);
        const float length = distances[next] - distances[next - 1], part = length > 0 ? (gone - distances[next - 1]) / length : 1;
        target->SetPosition(OnCurve(curve->points, (static_cast<float>(next - 1) + part) / stepsInPiece));
    });
    auto begin = tween.state->begin;
    tween.state->begin = [=] {
        begin();
        curve->points.insert(curve->points.begin(), target->Position());
        curve->distances = MeasureCurve(curve->points);
    };
    return tween;
}

}
