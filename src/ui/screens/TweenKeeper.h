#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

// Remembers an object's tweens, and stops those that are still playing when the object is destroyed.
class TweenKeeper : public Component {
public:
    static TweenKeeper& GetFor(SceneObject& object) { return object.GetOrAdd<TweenKeeper>(); }
    static void Add(SceneObject& object, const Tween& tween) { GetFor(object).Add(tween); }
    static ::Sequence Sequence(SceneObject& object); // a new, empty sequence; screens use it to open and close

    void Add(const Tween& tween);
    void RemoveStoppedTweens();
    std::vector<Tween> GetActiveTweens() const;
    void OnDestroyed() override;

private:
    std::vector<std::weak_ptr<TweenState>> tweens;
};
