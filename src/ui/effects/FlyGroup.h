#pragma once
#include "engine/Observable.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Label.h"
#include "engine/motion/Tween.h"
#include "foundation/async/TaskTrigger.h"

struct App;

// A FlyGroup is a request to show how an amount flies to its counter: icons burst out of the place where it was won and fly to the
// counter, which counts up as they land.
//
//     co_await app.flyHub.coins.TriggerAnim(FlyGroup::Coins(50, *chest));

// Optional settings of a request.
struct FlyOptions {
    double deltaDouble = 0;   // the amount by which the counter's `numberDouble` rises
    Camera* camera = nullptr; // the camera that shows the source, if the source is in the world
    float delay = 0;          // seconds
    bool scatterOnScreenCenter = false;
    std::optional<std::string> targetSlotTag; // for OnNewAnimation: only panes with this slotTag show the request
    std::optional<int> numberOverride;        // the number at which the counter starts
    std::optional<double> numberOverrideDouble;
    RectTransform* spawnIconOverride = nullptr; // this icon flies instead of the counter's own one
    float spawnIconScale = 1;
    float maxRotation = 0;             // degrees
    bool spreadEvenly = false;         // the icons spread evenly, like the seeds of a sunflower, not at random
    SceneObject* hideSource = nullptr; // hidden immediately, even if the icons leave after a `delay`
};

struct FlyGroup : FlyOptions {
    FlyGroup(int delta, Transform& source, FlyOptions options = {});
    static FlyGroup Coins(int delta, Transform& source, Camera* camera = nullptr, std::optional<std::string> targetSlotTag = {});
    static FlyGroup Gems(int delta, Transform& source, Camera* camera = nullptr, std::optional<std::string> targetSlotTag = {});
    static FlyGroup FromCenter(int delta);  // from the centre of the screen
    static FlyGroup FromRandom(int delta);  // from a random place on the screen
    Vec2 TransformPoint(Vec3 offset) const; // the place on the screen at `offset` from the source

    TaskTrigger trigger; // completes when all icons have landed
    int delta;
    Ref<Transform> source;
};

class FlyGroupAnimatorImpl;

// Passes requests to the counter that was connected last and still exists.
class FlyGroupConnector {
public:
    void ConnectAnimator(FlyGroupAnimatorImpl* animator);
    Pending<> TriggerAnim(const FlyGroup& flyGroup);

private:
    std::vector<Ref<FlyGroupAnimatorImpl>> animators; // oldest first
};

struct FlyHub {
    FlyGroupConnector coins, gems;
};

// Shows how coins that the player has already received fly to the counter. The counter starts from the amount without them.
void FlyOwnCoins(const App& app, int coins, Transform& source);

// A counter with an icon.
class FlyGroupAnimatorImpl : public Component {
public:
    Vec3 initialItemScale{0.3f, 0.3f}, scatterItemScale{1.5f, 1.5f}, flyItemScale{0.8f, 0.8f};
    Vec3 targetIconReceiveScale{1.2f, 1.2f}, targetIconFinalScale{1, 1};
    float animScatterRadius = 100;
    float curvatureY = 0; // height of the flight's arc, as a fraction of its length; 0: straight
    float scatterDuration = 0.2f, waitDuration = 0.15f, flyDuration = 0.8f, receiveDuration = 0.2f; // seconds
    int maxItems = 100;
    Ref<RectTransform> targetRect;      // where the icons fly to
    Optional<RectTransform> targetIcon; // grows while icons land
    Ref<RectTransform> spawnIcon;       // copied for each flying icon
    FIELDS(initialItemScale, scatterItemScale, flyItemScale, targetIconReceiveScale, targetIconFinalScale, animScatterRadius, curvatureY,
           scatterDuration, waitDuration, flyDuration, receiveDuration, maxItems, targetRect, targetIcon, spawnIcon)

    TaskTrigger RunItemsAnim(const FlyGroup& source);
    Listeners<> onIconReachedDestination;
    std::function<int(int)> itemsFromDelta = CommonItemsFromDelta;
    static int CommonItemsFromDelta(int value); // how many icons fly; for a large amount, one icon represents many units
    Observable<int> number = 0;                 // the number that is shown
    Observable<double> numberDouble = 0;
    void OnDestroyed() override;

protected:
    int flyingNum = 0; // the amount that was requested, but isn't counted yet
    int heldBack = 0;  // the player already has this amount, but its flight hasn't been requested yet
    double flyingNumDouble = 0;

private:
    struct Request {
        TaskTrigger trigger;
        std::vector<Ref<SceneObject>> icons;
    };
    void AnimateTxt(Sequence& sequence, const FlyGroup& source, int items, float interval);
    void AnimateItem(Sequence& sequence, const FlyGroup& source, Request& request, int number, int items, float at);
    void AnimateTargetIconScale(Sequence& sequence, const FlyGroup& source, int items, float interval);
    std::vector<std::shared_ptr<Request>> requests;
};

// A counter on a pane. It shows what the player has, minus what is still flying.
class FlyGroupPaneAnimator : public FlyGroupAnimatorImpl {
public:
    Ref<Label> numberTxt;
    std::string slotTag; // flights with another targetSlotTag are not for this pane
    FIELDS_ON(FlyGroupAnimatorImpl, numberTxt, slotTag)
    void SubscribeToSourceProperty(Label& label, const Observable<int>& property);
    // Shows the flight if the pane is visible and slotTag fits. Other panes may show it, too.
    void OnNewAnimation(const FlyGroup& anim);
    void DeferIncrease(int amount); // the player has the amount already, but the counter adds it when the icons land

private:
    void OnUpdateItems(int value);
};

// A text that rises and fades. FlyTextAnimator shows it in a copy of its label. A newer text replaces one that is still rising.
struct FlyText {
    int distance = 0;
    std::string text;
    float duration = 1; // seconds
};
class FlyTextAnimator : public Component {
public:
    Ref<Label> text;
    FIELDS(text)
    bool IsPlayAnimNow = false;
    void PlayFlyTextAnim(const FlyText& data);

private:
    Ref<SceneObject> rising;
};
