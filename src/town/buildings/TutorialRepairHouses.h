#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// Explains how houses are repaired: win levels, collect materials, repair. Pictures, arrows and texts appear one after another. With its
// other template it explains how chests are opened; no screen uses that yet:
//
//     popup.GoIn(Templates::Create<TutorialRepairHouses>(TutorialRepairHouses::getStars).Init());
class TutorialRepairHouses : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TutorialRepairHouses", {"TutorialGetStars"}};
    static constexpr auto getStars = useTemplate.optionalPaths[0];
    Ref<SceneObject> step1, step2, step3, txtStep1, txtStep2, txtStep3;
    Optional<SceneObject> bubble1, bubble2; // speech bubbles with praise, shown before the last text
    Ref<Image> arrow1, arrow2, arrow3;
    Ref<Btn> okBtn;
    float delay = 1, duration = 1; // seconds from one step to the next, and of one animation
    float swing = 36;              // degrees that an arrow turns while it appears
    FIELDS_ON(CommonPopup, step1, step2, step3, txtStep1, txtStep2, txtStep3, bubble1, bubble2, arrow1, arrow2, arrow3, okBtn, delay,
              duration, swing)

    TutorialRepairHouses& Init();

protected:
    void BeforeFirstShow() override;

private:
    void Appear(Transform& part, float turn) const;
    void AppearMove(Image& arrow, float turn) const;
};
