#include "ui/effects/FlyGroup.h"
#include "engine/GlobalRandom.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "ui/App.h"
#include "ui/effects/AnimationTools.h"
#include "ui/screens/Templates.h"
#include "ui/screens/TweenKeeper.h"

FlyGroup::FlyGroup(int delta, Transform& source, FlyOptions options)
    : FlyOptions(std::move(options)),
      trigger(*source.object),
      delta(delta),
      source(source) {}

FlyGroup FlyGroup::Coins(int delta, Transform& source, Camera* camera, std::optional<std::string> targetSlotTag) {
    return {delta, source, {.camera = camera, .targetSlotTag = std::move(targetSlotTag), .maxRotation = 45}};
}
FlyGroup FlyGroup::Gems(int delta, Transform& source, Camera* camera, std::optional<std::string> targetSlotTag) {
    return {delta, source, {.camera = camera, .targetSlotTag = std::move(targetSlotTag), .maxRotation = 10}};
}
static FlyGroup FromPlace(int delta, Vec2 place) {
    SceneObject& source = SceneObject::New("FlySource");
    source.transform->SetPosition(place);
    source.Destroy(20);
    return {delta, *source.transform, {.maxRotation = 45}};
}
FlyGroup FlyGroup::FromCenter(int delta) { return FromPlace(delta, Screen::Size() / 2); }
FlyGroup FlyGroup::FromRandom(int delta) {
    auto any = [](float size) { return static_cast<float>(GlobalRandom().NextInt(0, static_cast<int>(size))); };
    return FromPlace(delta, {any(Screen::Size().x), any(Screen::Size().y)});
}
Vec2 FlyGroup::TransformPoint(Vec3 offset) const {
    return camera ? Vec2(camera->WorldToScreen(source->Position() + offset)) : source->WorldPoint(offset);
}

// ---- choosing a counter

void FlyGroupConnector::ConnectAnimator(FlyGroupAnimatorImpl* animator) {
    if (!animator) throw NullReferenceError("ConnectAnimator: animator is null");
    animators.push_back(animator);
}
Pending<> FlyGroupConnector::TriggerAnim(const FlyGroup& flyGroup) {
    std::erase(animators, nullptr);
    if (flyGroup.delta == 0 || animators.empty()) return Pending<>::Done();
    return animators.back()->RunItemsAnim(flyGroup).Task();
}

void FlyOwnCoins(const App& app, int coins, Transform& source) {
    FlyGroup group = FlyGroup::Coins(coins, source);
    group.numberOverride = app.player().items.GetCoins() - coins;
    app.flyHub.coins.TriggerAnim(group);
}

// ---- the flight

int FlyGroupAnimatorImpl::CommonItemsFromDelta(int value) {
    return value < 38 ? value : static_cast<int>(std::log(static_cast<double>(value)) / std::log(1.1));
}

TaskTrigger FlyGroupAnimatorImpl::RunItemsAnim(const FlyGroup& source) {
    // `numberOverride` includes the amounts of icons that are still flying for earlier requests. They are subtracted here,
    // because the counter adds them when those icons land.
    if (source.numberOverride) number = *source.numberOverride - flyingNum - heldBack;
    else heldBack -= std::clamp(source.delta, 0, heldBack);
    if (source.numberOverrideDouble) numberDouble = *source.numberOverrideDouble - flyingNumDouble;
    if (source.hideSource) source.hideSource->SetActive(false);
    const int items = std::clamp(itemsFromDelta ? itemsFromDelta(source.delta) : 0, source.delta > 0 ? 1 : 0, maxItems);
    if (!source.source || items == 0) { // nothing can fly: the counter shows the new amount immediately
        number = number + source.delta;
        numberDouble = numberDouble + source.deltaDouble;
        return TaskTrigger::Complete();
    }
    flyingNum += source.delta;
    flyingNumDouble += source.deltaDouble;

    const float interval = static_cast<float>(0.2 / std::sqrt(static_cast<double>(items))); // seconds between two icons
    auto request = requests.emplace_back(std::make_shared<Request>(source.trigger));
    // SetCancel only works after Task() has been called. Without this call, a caller that begins to wait after SetCancel would
    // wait forever.
    static_cast<void>(source.trigger.Task());
    Sequence sequence = TweenKeeper::Sequence(*object);
    AnimateTxt(sequence, source, items, interval);
    for (int i = 0; i < items; ++i) AnimateItem(sequence, source, *request, i, items, source.delay + static_cast<float>(i) * interval);
    if (targetIcon) AnimateTargetIconScale(sequence, source, items, interval);
    sequence.OnComplete([this, request] {
        std::erase(requests, request);
        if (requests.empty()) {
            flyingNum = 0;
            flyingNumDouble = 0;
        }
        request->trigger.SetResult();
    });
    return source.trigger;
}

// Counts up from the moment when the first icon lands.
void FlyGroupAnimatorImpl::AnimateTxt(Sequence& sequence, const FlyGroup& source, int items, float interval) {
    const double perUnit = source.deltaDouble / source.delta;
    auto count = [this, perUnit, counted = std::make_shared<int>(0)](int now) {
        const int more = now - std::exchange(*counted, now);
        flyingNum -= more;
        flyingNumDouble -= perUnit * more;
        number = number + more;
        numberDouble = numberDouble + perUnit * more;
    };
    sequence.Insert(source.delay + interval + scatterDuration + waitDuration + flyDuration,
                    Tweens::Int(this, 0, source.delta, static_cast<float>(items) * interval, count).SetEase(Ease::Linear));
}

void FlyGroupAnimatorImpl::AnimateItem(Sequence& sequence, const FlyGroup& source, Request& request, int number, int items, float at) {
    RectTransform& original = source.spawnIconOverride ? *source.spawnIconOverride : *spawnIcon;
    SceneObject& icon = original.object->Copy(targetRect->Parent());
    request.icons.push_back(icon);
    icon.SetActive(true);
    Canvas& canvas = icon.GetOrAdd<Canvas>(); // in front of screens and popups
    canvas.overrideSorting = true;
    canvas.sortingOrder = CanvasSortOrder::viewFlying;
    Transform* t = icon.transform;
    const float size = source.spawnIconScale;
    t->SetPosition(source.TransformPoint({}));
    t->SetLocalScale(initialItemScale * size);

    // The icon first flies to a random place in a circle or, with spreadEvenly, to its own place in a pattern that fills the circle
    // evenly.
    constexpr double goldenAngle = 2.39996;
    auto part = [&](double seed) { return source.spreadEvenly ? seed - std::floor(seed) : GlobalRandom().NextDouble(); };
    const auto angle = static_cast<float>(part(number * goldenAngle / (2 * std::numbers::pi)) * 2 * std::numbers::pi);
    const float radius = animScatterRadius * static_cast<float>(std::sqrt(part((number + 0.5) / items)));
    const Vec2 offset{radius * std::cos(angle), radius * std::sin(angle)};
    const Vec2 scatter = source.scatterOnScreenCenter ? Screen::Size() / 2 + offset : source.TransformPoint(offset);
    const auto turn = static_cast<float>(part(number * 0.618) * 2 - 1) * source.maxRotation;
    sequence.Insert(at, Tweens::Move(t, scatter, scatterDuration).SetEase(Ease::OutQuint));
    sequence.Insert(at, Tweens::Scale(t, scatterItemScale * size, scatterDuration).SetEase(Ease::OutQuint));
    sequence.Insert(at, Tweens::Rotate(t, turn, scatterDuration));

    const float leaves = at + scatterDuration + waitDuration;
    sequence.Insert(
        leaves, FlyMoverTweenExtensions::TweenMoveWithCurvatureY(t, targetRect->Position(), curvatureY, flyDuration).SetEase(Ease::InBack));
    sequence.Insert(leaves, Tweens::Scale(t, flyItemScale * size, flyDuration).SetEase(Ease::InSine));
    sequence.InsertCallback(leaves + flyDuration, [this, landed = Ref<SceneObject>(icon)] {
        onIconReachedDestination.InvokeAll("FlyGroup");
        if (landed) landed->Destroy();
    });
}

void FlyGroupAnimatorImpl::AnimateTargetIconScale(Sequence& sequence, const FlyGroup& source, int items, float interval) {
    const float first = source.delay + scatterDuration + waitDuration + flyDuration;
    const float last = std::max(first + receiveDuration, first + static_cast<float>(items - 1) * interval);
    sequence.Insert(first, Tweens::Scale(targetIcon.get(), targetIconReceiveScale, receiveDuration));
    sequence.Insert(last, Tweens::Scale(targetIcon.get(), targetIconFinalScale, receiveDuration));
}

void FlyGroupAnimatorImpl::OnDestroyed() {
    for (auto& request : std::exchange(requests, {})) {
        request->trigger.SetCancel();
        for (auto& icon : request->icons)
            if (icon) icon->Destroy();
    }
}

// ---- a counter on a pane

void FlyGroupPaneAnimator::SubscribeToSourceProperty(Label& label, const Observable<int>& property) {
    numberTxt = label;
    property.Subscribe(this, [this](int value) { OnUpdateItems(value); });
    number.Subscribe(this, [this](int value) { numberTxt->SetText(std::to_string(std::max(0, value))); });
}
void FlyGroupPaneAnimator::OnUpdateItems(int value) { number = value - flyingNum - heldBack; }
void FlyGroupPaneAnimator::OnNewAnimation(const FlyGroup& anim) {
    if (IsActiveAndEnabled() && (!anim.targetSlotTag || *anim.targetSlotTag == slotTag)) RunItemsAnim(anim);
}
void FlyGroupPaneAnimator::DeferIncrease(int amount) {
    heldBack += amount;
    number = number - amount;
}

void FlyTextAnimator::PlayFlyTextAnim(const FlyText& data) {
    IsPlayAnimNow = true;
    if (rising) rising->Destroy();
    SceneObject& copy = object->Copy(transform->Parent());
    rising = copy;
    FlyTextAnimator& flying = copy.Need<FlyTextAnimator>();
    Label& label = *flying.text;
    label.SetEnabled(true);
    label.SetText(data.text);
    label.raycastTarget = false; // it rises over buttons
    Tweens::MoveY(label.transform, transform->Position().y + static_cast<float>(data.distance), data.duration);
    Tweens::Fade(&label.object->GetOrAdd<CanvasGroup>(), 0, data.duration / 2)
        .SetDelay(data.duration / 2)
        .OnComplete([self = Ref<FlyTextAnimator>(this), &copy] {
            if (self) self->IsPlayAnimNow = false;
            copy.Destroy();
        });
}
