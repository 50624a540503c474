#pragma once
#include "engine/draw/Label.h"
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"

// A tooltip that needs no queue: it is shown immediately, and a tap on it closes it.
class BaseTooltip : public BasePopup {
public:
    void ShowTooltip() { StartTask(); }
    virtual void OnClick() { HideAndClose(); }
    void OnCreated() override;

protected:
    const char* ShowLogCategory() const override { return "ui.tooltipShow"; }
    const char* CloseLogCategory() const override { return "ui.tooltipClose"; }
};

// A tooltip that fades in and out.
class CommonTooltip : public BaseTooltip {
public:
    static constexpr float tweenDuration = 0.25f; // seconds
    Ref<RectTransform> root;                      // must have a CanvasGroup
    FIELDS(root)
    void StandAt(Vec3 place); // centres the tooltip at `place`, or as near as the screen allows

protected:
    void InitBindings() override;
    void SetInitialState() override { root->SetLocalScale(0); }
    static void ScaleAndFadeShowAnim(BasePopup& popup, Callback onComplete);
    static void ScaleAndFadeHideAnim(BasePopup& popup, Callback onComplete);
};

// A tooltip with a text. It can also rise, stay for a moment and disappear by itself.
class TextTooltip : public CommonTooltip {
public:
    static constexpr UseTemplate useTemplate{"TextTooltip"};
    static constexpr float fadeInDuration = 1.5f, fadeOutDuration = 0.2f, showDuration = 1, flyHeight = 200; // seconds; pixels
    Ref<Label> text;
    Ref<CanvasGroup> textGroup;
    FIELDS_ON(CommonTooltip, text, textGroup)

    TextTooltip& Init(Vec3 position, std::string newText, bool isHideAndCloseAnim, bool isAnchorPos);
    TextTooltip& Init(const RectTransform& anchor, std::string newText, bool isHideAndCloseAnim, bool isAnchorPos) {
        return Init(anchor.Position(), std::move(newText), isHideAndCloseAnim, isAnchorPos);
    }
    void Hide(Callback onComplete = {}) override;

private:
    static void FadeShowAndHide(BasePopup& popup, Callback onComplete);
    Tween flySequence;
};
