#include "ui/UiComponents.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/TemplateReader.h"
#include "foundation/TimeFormat.h"
#include "ui/effects/AnimationTools.h"
#include "ui/events/EventSystemListener.h"
#include "ui/events/GameEvents.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/CurtainUI.h"
#include "ui/sound/Sounds.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/DynamicList.h"
#include "ui/widgets/Panes.h"
#include "ui/widgets/SafeArea.h"
#include "ui/widgets/SmallViews.h"
#include "ui/widgets/TownBtn.h"
#include "ui/widgets/UniversalButton.h"

void AddUiComponentTypes() {
    ComponentTypes::Add<                                                                    // each folder's own
        UIEventProxy, EventSystemListener, GameEventHandler, ClickPropagator,
        TweenKeeper, Templates, CommonPopup, CurtainUI, BlackScreen, GamePauseScreen,
        LocalizedText, Sounds, MusicPlayer,
        FlyMover, AnimatorSidecar, SkeletonGraphicSimpleAnimController, FlyGroupAnimatorImpl, FlyGroupPaneAnimator, FlyTextAnimator,
        TooltipBehaviour, TextTooltip, TooltipWrapper, FlexibleTooltipWrapper, SimpleRewardItem, SimpleFlexibleRewardsTooltip,
        SimpleFlexibleTextTooltip, TooltipPositioner,
        BtnTextRich, GrayscaleEffect, UniversalButton, CoinsPane, LivesPane, DecorCouponPane, DecorProgressBar, TimerPane,
        EventButtonsPane, FullScreenBtn, ImageStretcher, UiPositionAnimator, AnimationUIElement, PaneText, ComixPane, MoveOffScreenByPivot, MoveOffScreenGroup, ArcLayout,
        GridLayoutGroupTailCentering, DynamicList, SafeAreaContainer>();
    TemplateReader::SetAfterRead(LocalizedText::AddToLabels);
    auto in = [](const TextId1& unit) { return [&unit](int64_t count) { return unit.GetText(count); }; };
    TimeFormatUtils::SetTexts({in(TextId::universal_daysShort), in(TextId::universal_hoursShort), in(TextId::universal_minutesShort),
                               in(TextId::universal_secondsShort)});
}
