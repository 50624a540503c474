#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// How houses are mended: win levels, bring home materials, repair. Pictures, arrows and words come one after another.
// Or how chests are opened, which no screen explains yet:
//
//     popup.GoIn(Templates::Create<TutorialRepairHouses>(TutorialRepairHouses::getStars).Init());
class TutorialRepairHouses : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TutorialRepairHouses", {"TutorialGetStars"}};
    static constexpr auto getStars = useTemplate.optionalPaths[0];
    Ref<SceneObject> step1, step2, step3, txtStep1, txtStep2, txtStep3;
    Optional<SceneObject> bubble1, bubble2;             // praise, before the last words
    Ref<Image> arrow1, arrow2, arrow3;
    Ref<Btn> okBtn;
    float delay = 1, duration = 1;                      // seconds between two steps, and of one
    float swing = 36;                                   // degrees by which an arrow turns into its place
    FIELDS_ON(CommonPopup, step1, step2, step3, txtStep1, txtStep2, txtStep3, bubble1, bubble2, arrow1, arrow2, arrow3, okBtn, delay,
              duration, swing)

    TutorialRepairHouses& Init();

protected:
    void BeforeFirstShow() override;

private:
    void Appear(Transform& part, float turn) const;
    void AppearMove(Image& arrow, float turn) const;
};
