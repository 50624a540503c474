#include "engine/scene/ComponentFields.h"
#include "ui/widgets/DynamicList.h"
#include "ui/widgets/Layouts.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/ProgressBars.h"
#include "ui/widgets/SafeArea.h"
#include "ui/widgets/SmallViews.h"
#include "ui/widgets/SoundSwitch.h"
#include "ui/widgets/TownBtn.h"
#include "ui/widgets/UniversalButton.h"
#include "ui/widgets/WhenUpright.h"

void AddWidgetComponents() {
    ComponentTypes::Add<BtnTextRich, GrayscaleEffect, UniversalButton, CoinsPane, LivesPane, DecorCouponPane, DecorProgressBar, TimerPane,
                        EventButtonsPane, FullScreenBtn, SoundSwitch, ImageStretcher, UiPositionAnimator, AnimationUIElement, PaneText,
                        ComixPane, MoveOffScreenByPivot, MoveOffScreenGroup, ArcLayout, GridLayoutGroupTailCentering, DynamicList,
                        DemoStarterDynamicList, ProgressBarFilled, ProgressBarSliced, SafeAreaContainer, ScreenCorner, WhenUpright>();
}
