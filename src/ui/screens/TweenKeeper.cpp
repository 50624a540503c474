#include "ui/screens/TweenKeeper.h"

Sequence TweenKeeper::Sequence(SceneObject& object) {
    TweenKeeper& keeper = GetFor(object);
    ::Sequence sequence = Tweens::NewSequence(&keeper);
    keeper.Add(sequence);
    return sequence;
}

void TweenKeeper::Add(const Tween& tween) {
    RemoveStoppedTweens();
    tweens.push_back(tween.state);
}
void TweenKeeper::RemoveStoppedTweens() {
    std::erase_if(tweens, [](auto& state) { return !Tween(state.lock()).IsActive(); });
}
std::vector<Tween> TweenKeeper::GetActiveTweens() const {
    std::vector<Tween> active;
    for (auto& state : tweens)
        if (Tween tween(state.lock()); tween.IsActive()) active.push_back(tween);
    return active;
}
void TweenKeeper::OnDestroyed() {
    for (Tween& tween : GetActiveTweens())
        if (tween.IsPlaying()) tween.Kill();
}
