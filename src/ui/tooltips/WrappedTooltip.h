#pragma once
#include "engine/draw/Canvas.h"
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/tooltips/TooltipBehaviour.h"

class WrappedTooltip;

// Covers the whole screen behind a tooltip, and closes the tooltip at the next tap anywhere.
//
//     if (auto* tooltip = TooltipWrapper::CreateIfNotShownAndHideOthers<PriceTooltip>(*anchor)) tooltip->Init(…).ShowTooltip();
class TooltipWrapper : public Component {
public:
    static constexpr UseTemplate useTemplate{"TooltipWrapper"};
    Ref<RectTransform> popupContainer;
    Ref<CanvasGroup> selfGroup;
    FIELDS(popupContainer, selfGroup)
    Ref<WrappedTooltip> child;
    void OnCreated() override;

    template<class T> static T& Create(const RectTransform& anchor) { return Templates::Create<T>(AnchoredTo(anchor)); }
    template<class T> static T& Create(std::string_view path, const RectTransform& anchor) {
        return Templates::Create<T>(path, AnchoredTo(anchor));
    }

    // Returns null if a tooltip of this type is shown already.
    template<class T>
    static T* CreateIfNotShown(const RectTransform& anchor, std::string_view path = "", const std::function<void(T&)>& onCreate = {}) {
        if (World::FindFirst<T>()) return nullptr;
        T& made = path.empty() ? Create<T>(anchor) : Create<T>(path, anchor);
        if (onCreate) onCreate(made);
        return &made;
    }
    // Closes all tooltips of this type. Returns null if one of them was shown at this anchor, because then the tap was meant to
    // close it.
    template<class T>
    static T* CreateIfNotShownAndHideOthers(const RectTransform& anchor, std::string_view path = "",
                                            const std::function<void(T&)>& onCreate = {}) {
        bool wasHere = false;
        for (T* shown : World::FindAll<T>()) {
            shown->HideAndClose();
            wasHere |= (shown->transform->Position() - anchor.Position()).Length() < 0.001f;
        }
        if (wasHere) return nullptr;
        T& made = path.empty() ? Create<T>(anchor) : Create<T>(path, anchor);
        if (onCreate) onCreate(made);
        return &made;
    }

private:
    static Templates::Instantiate AnchoredTo(const RectTransform& anchor);
};

// Base of tooltips in a wrapper. They open and close with a sound, and remove their wrapper.
class TooltipInWrapper : public BasePopup {
public:
    bool playOpenCloseSounds = true;
    void AutoHide(); // closes the tooltip if it is still open
    void Show(Callback onComplete = {}) override;
    void HideAndClose(Callback onComplete = {}) override;
    void CloseRaw() override;

protected:
    const char* ShowLogCategory() const override { return "ui.tooltipShow"; }
    const char* CloseLogCategory() const override { return "ui.tooltipClose"; }
    Ref<Component> wrapper;
};

// A tooltip that grows out of its anchor.
class WrappedTooltip : public TooltipInWrapper {
public:
    static constexpr float scaleTweenDuration = 0.25f, rootTargetScale = 1; // seconds; the scale when it is open

    void SetWrapper(TooltipWrapper& newWrapper);
    void ShowTooltip() { StartTask(); }

    static void ScaleShowAnim(BasePopup& popup, Callback onComplete);
    static void ScaleHideAnim(BasePopup& popup, Callback onComplete);

protected:
    void InitBindings() override;
    virtual void CommonInitialState() { transform->SetLocalScale(0); }
};
