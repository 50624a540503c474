#pragma once
#include "ui/adm/GUIScale.h"
#include "ui/screens/Templates.h"
#include "ui/tasks/UITask.h"

// The plain panel behind developer controls in the corner of a screen. It hides what is below it and blocks taps on it.
class AdmBg : public Component {
public:
    static constexpr UseTemplate useTemplate{"AdmBg"};
    Ref<RectTransform> pane;
    FIELDS(pane)

    AdmBg& Init(const UITaskRef& parent = {}); // closes together with `parent`
    void SetActive(bool isActive) { object->SetActive(isActive); }
    AdmBg& SetSize(Vec2 size, const GUIScale& scale); // size: before it is multiplied by the scale
    AdmBg& SetSize(float width, float height, const GUIScale& scale) { return SetSize({width, height}, scale); }
};
