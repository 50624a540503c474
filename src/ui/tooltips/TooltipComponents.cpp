#include "engine/scene/ComponentFields.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/tooltips/WrappedTooltip.h"

void AddTooltipComponents() {
    ComponentTypes::Add<TooltipBehaviour, TextTooltip, TooltipWrapper, FlexibleTooltipWrapper, SimpleFlexibleRewardsTooltip,
                        SimpleFlexibleTextTooltip, TooltipPositioner>();
}
