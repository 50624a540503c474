#pragma once
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

// Remembers tweens that were started for an object, and ends with the object those that still play.
class TweenKeeper : public Component {
public:
    static TweenKeeper& GetFor(SceneObject& object) { return object.GetOrAdd<TweenKeeper>(); }
    static void Add(SceneObject& object, const Tween& tween) { GetFor(object).Add(tween); }
    static ::Sequence Sequence(SceneObject& object);        // a new, empty one; screens build their entrances on it

    void Add(const Tween& tween);
    void RemoveStoppedTweens();
    std::vector<Tween> GetActiveTweens() const;
    void OnDestroyed() override;

private:
    std::vector<std::weak_ptr<TweenState>> tweens;
};
