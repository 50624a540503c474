#include "ui/UiComponents.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/TemplateReader.h"
#include "foundation/time/TimeFormat.h"
#include "ui/adm/AdmBg.h"
#include "ui/effects/AnimationTools.h"
#include "ui/effects/FlyGroup.h"
#include "ui/effects/Highlights.h"
#include "ui/effects/TutorialFXShading.h"
#include "ui/events/ClickPropagator.h"
#include "ui/events/EventSystemListener.h"
#include "ui/events/GameEvents.h"
#include "ui/events/PointerClickHelper.h"
#include "ui/helpers/MobileHelper.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CommonPopup.h"
#include "ui/screens/CurtainUI.h"
#include "ui/screens/PlacePicture.h"
#include "ui/screens/TextMessagePopup.h"
#include "ui/services/LiveEventsInfo.h"
#include "ui/sound/MusicPlayer.h"
#include "ui/sound/Sounds.h"

// Each of these functions adds the component types of one subfolder.
void AddRewardComponents();
void AddTooltipComponents();
void AddWidgetComponents();

void AddUiComponentTypes() {
    AddRewardComponents();
    AddTooltipComponents();
    AddWidgetComponents();
    ComponentTypes::Add<AdmBg, UIEventProxy, EventSystemListener, GameEventHandler, ClickPropagator, PointerClickHelper, MobileHelper,
                        TweenKeeper, Templates, CommonPopup, TextMessagePopup, CurtainUI, PlacePicture, BlackScreen, GamePauseScreen,
                        LocalizedText, Sounds, MusicPlayer, FlyMover, AnimatorSidecar, SkeletonGraphicSimpleAnimController,
                        FlyGroupAnimatorImpl, FlyGroupPaneAnimator, FlyTextAnimator, TutorialFXShading, TutorialFXShadingOverlay,
                        TutorialFXPointers, HighlightElementId, HighlightsOverlay, SimpleHighlightsOverlay, EventHub>();
    TemplateReader::SetAfterRead(LocalizedText::AddToLabels);
    auto in = [](const TextId1& unit) { return [&unit](int64_t count) { return unit.GetText(count); }; };
    TimeFormatUtils::SetTexts({in(TextId::universal_daysShort), in(TextId::universal_hoursShort), in(TextId::universal_minutesShort),
                               in(TextId::universal_secondsShort)});
}
