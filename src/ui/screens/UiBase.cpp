#include "ui/screens/UiBase.h"
#include "engine/ui/Pointer.h"
#include "player/state/Constants.h"
#include "ui/events/UIEvents.h"

void UIElement::Show() {
    object->SetActive(true);
    OnShow();
}
void UIElement::Hide() {
    object->SetActive(false);
    OnHide();
}
void UIElement::ShowIfNeed() {
    if (!IsShowed()) Show();
}
void UIElement::HideIfNeed() {
    if (IsShowed()) Hide();
}

// ---- screens

void UiBase::OnCreated() { UIEventManager::OnEvent(UICreatedEvent(*this)); }
void UiBase::SetCamera(Camera& camera) {
    object->layer = Layers::Number("UI");
    GetCanvas().SetCamera(&camera, Constants::UiCameraDistance);
}
void UiBase::SetInteractable(bool interactable) { object->GetOrAdd<CanvasGroup>().interactable = interactable; }

void UiBase::CloseUI() {
    if (std::exchange(isDestroyed, true)) return;
    object->Destroy();
    UiManager::RemoveFromListOpenedUIs(*this);
    UIEventManager::OnEvent(UIClosedEvent(*this));
    onFinish.InvokeAll(Describe());
}
void UiBase::OnDoDestroy() { UiManager::RemoveFromListOpenedUIs(*this); } // in case the screen was destroyed without CloseUI

// ---- the list of open screens

void UiManager::Init() {
    openedUIs.clear();
    SceneObject* there = World::Find("UICamera", true);
    if (!there) {
        there = &Templates::Load("Prefabs/Ui/UICamera").Copy();
        there->transform->SetLocalPosition(Constants::UIPosition);
        there->KeepAcrossScenes();
    }
    camera = there->Need<Camera>();
    camera->cullingMask = Layers::Mask("UI");
}
void UiManager::Initialize(App& app, UiBase& ui) {
    ui.object->KeepAcrossScenes();
    ui.SetApp(app);
    if (!camera) throw InvalidOperationError("UiManager::Init must be called before a screen is created");
    ui.SetCamera(*camera);
    openedUIs.push_back(ui);
}
UiBase* UiManager::GetLastOpenedUI() {
    for (size_t i = openedUIs.size(); i-- > 0;)
        if (openedUIs[i] && openedUIs[i]->IsActiveAndEnabled()) return openedUIs[i].get();
    return nullptr;
}
void UiManager::RemoveFromListOpenedUIs(const UiBase& ui) {
    std::erase_if(openedUIs, [&](auto& one) { return !one || one.get() == &ui; });
}
bool UiManager::IsInputBlockedByUi() { return Pointer::IsOverUi(); }
