#include "town/story/TutorialShade.h"
#include "engine/draw/Canvas.h"
#include "foundation/Log.h"
#include "ui/screens/CommonPopup.h"

static const Log logger = Log::create<TutorialShade>();

UITaskRef TutorialShade::ShadeAndPointToTask(SceneObject& element) {
    return SimpleUITask::New(
        [self = Ref(this), element = Ref(element)](SimpleUITask::Finished finished) { self->Shade(element, std::move(finished)); });
}

void TutorialShade::Shade(const Ref<SceneObject>& element, SimpleUITask::Finished finished) {
    if (!element) throw NullReferenceError("element is null");
    logger.info("Shaded " + element->Path());
    UnShadeIfAny();
    shadeTaskFinish = std::move(finished);
    shaded = element;
    parent = element->transform->Parent();
    siblingIndex = element->transform->SiblingIndex();
    object->SetActive(true);
    transform->SetAsLastSibling();
    element->transform->SetParent(holder ? holder.get() : transform);
    ShowArrowOnlyFor(*element);
}

void TutorialShade::ShowArrowOnlyFor(const SceneObject& element) {
    for (auto& entry : tutorialElements) {
        const bool isIt = entry->component == &element;
        if (isIt && entry->pointer) entry->pointer->transform->SetAsLastSibling();
        entry->ShowPointer(isIt);
    }
}

// Calls the task's callback last, because it may start the next shade.
void TutorialShade::UnShadeIfAny() {
    if (!shadeTaskFinish) return;
    if (shaded) {
        logger.info("Unshaded " + shaded->Path());
        shaded->transform->SetParent(parent.get());
        shaded->transform->SetSiblingIndex(siblingIndex);
    }
    ShowArrowOnlyFor(*object); // hides the arrow, which may be a part of the element
    object->SetActive(false);
    constexpr float untilPopup = 0.3f; // seconds that the next popup may take to load
    if (auto* fading = object->Get<CanvasGroup>()) CommonPopup::UncoverInDusk(untilPopup, fading->alpha);
    std::exchange(shadeTaskFinish, nullptr)();
}
