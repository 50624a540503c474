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

// Darkens the whole screen except for one element, which is moved above the shade and can be used. The shade is part of the
// screen's template, where it is hidden.
//
// The element gets a new parent, but keeps its anchored position. It stays at its place on the screen only if its anchor (a
// corner or the centre of the parent) is at the same place on the screen in both parents. If the old parent has slid off the
// screen, the element appears where it was before the parent slid away.
//
//     tasks.Enqueue(shade->ShadeAndPointToTask(*roomDecorBtn->object));
//     roomDecorBtn->onClick.Add(this, [this] { shade->UnShadeIfAny(); … });
class TutorialShade : public Component {
public:
    std::vector<Ref<TutorialShadeUIElement>> tutorialElements;
    Optional<RectTransform> holder; // parent of the element while it is above the shade; none: the shade itself
    FIELDS(tutorialElements, holder)

    UITaskRef ShadeAndPointToTask(SceneObject& element); // the task runs until UnShadeIfAny is called
    void UnShadeIfAny();
    void ShowArrowOnlyFor(const SceneObject& element);

private:
    void Shade(const Ref<SceneObject>& element, SimpleUITask::Finished finished);
    Ref<SceneObject> shaded;
    Ref<Transform> parent; // the element's original parent
    int siblingIndex = 0;
    SimpleUITask::Finished shadeTaskFinish;
};
