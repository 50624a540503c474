#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// How houses are mended: win levels, bring home materials, repair. The steps come one after another.
class TutorialRepairHouses : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TutorialRepairHouses"};
    Ref<SceneObject> step1, arrow1, step2, arrow2, step3;
    Ref<Btn> okBtn;
    float delay = 0.5f, duration = 0.35f;               // seconds between two steps, and of one
    FIELDS_ON(CommonPopup, step1, arrow1, step2, arrow2, step3, okBtn, delay, duration)

    TutorialRepairHouses& Init();

protected:
    void BeforeFirstShow() override;

private:
    void Appear(SceneObject& part, float after) const;
};
