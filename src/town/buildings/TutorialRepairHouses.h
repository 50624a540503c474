#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// How houses are mended: win levels, bring home materials, repair. Pictures, arrows and words come one after another.
class TutorialRepairHouses : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TutorialRepairHouses"};
    Ref<SceneObject> step1, step2, step3, txtStep1, txtStep2, txtStep3, bubble1, bubble2;
    Ref<Image> arrow1, arrow2, arrow3;
    Ref<Btn> okBtn;
    float delay = 1, duration = 1;                      // seconds between two steps, and of one
    FIELDS_ON(CommonPopup, step1, step2, step3, txtStep1, txtStep2, txtStep3, bubble1, bubble2, arrow1, arrow2, arrow3, okBtn, delay,
              duration)

    TutorialRepairHouses& Init();

protected:
    void BeforeFirstShow() override;

private:
    static void Appear(Transform& part, float delay, float duration);
    static void AppearMove(Image& arrow, float delay, float duration);
};
