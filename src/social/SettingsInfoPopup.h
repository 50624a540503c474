#pragma once
#include "social/ProfileParts.h"

// Shows buttons that open the legal pages, and the id that support asks for.
class SettingsInfoPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"SettingsInfoPopup"};
    Ref<Btn> closeBtn, termsOfUseBtn, privacyPolicyBtn;
    Ref<Label> devId, build;
    Ref<FlyTextAnimator> flyText;
    FIELDS_ON(CommonPopup, closeBtn, termsOfUseBtn, privacyPolicyBtn, devId, build, flyText)
    SettingsInfoPopup& Init(App& app);
};
