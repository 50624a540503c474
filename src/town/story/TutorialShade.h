#pragma once
#include "ui/tasks/SimpleUITask.h"

// Something that the shade can point at, with its arrow.
struct TutorialShadeUIElement : Component {
    Ref<SceneObject> component;
    Optional<SceneObject> pointer;
    FIELDS(component, pointer)
    void ShowPointer(bool show) {
        if (pointer) pointer->SetActive(show);
    }
};

// Darkens a whole screen but for one thing, which is lifted above the shade and can be used. It stands in the shade as in its
// holder, even when that has slid away: so both must share the corner that it is tied to, or the middle. The shade stands hidden in
// the screen's template.
//
//     tasks.Enqueue(shade->ShadeAndPointToTask(*roomBtn->object));
//     roomBtn->onClick.Add(this, [this] { shade->UnShadeIfAny(); … });
class TutorialShade : public Component {
public:
    std::vector<Ref<TutorialShadeUIElement>> tutorialElements;
    Optional<RectTransform> holder;                     // where it stands meanwhile; none: in the shade itself
    FIELDS(tutorialElements, holder)

    UITaskRef ShadeAndPointToTask(SceneObject& element);            // runs until the shade goes
    void UnShadeIfAny();
    void ShowArrowOnlyFor(const SceneObject& element);

private:
    void Shade(const Ref<SceneObject>& element, SimpleUITask::Finished finished);
    Ref<SceneObject> shaded;
    Ref<Transform> parent;                              // where it came from
    int siblingIndex = 0;
    SimpleUITask::Finished shadeTaskFinish;
};
