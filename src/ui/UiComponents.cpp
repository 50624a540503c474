#include "ui/UiComponents.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/TemplateReader.h"
#include "foundation/TimeFormat.h"
#include "ui/events/EventSystemListener.h"
#include "ui/events/GameEvents.h"
#include "ui/nls/LocalizedText.h"
#include "ui/screens/CommonPopup.h"
#include "ui/sound/Sounds.h"

void AddUiComponentTypes() {
    ComponentTypes::Add<UIEventProxy, EventSystemListener, GameEventHandler, TweenKeeper, Templates, CommonPopup, LocalizedText, Sounds, MusicPlayer>();
    TemplateReader::SetAfterRead(LocalizedText::AddToLabels);
    auto in = [](const TextId1& unit) { return [&unit](int64_t count) { return unit.GetText(count); }; };
    TimeFormatUtils::SetTexts({in(TextId::universal_daysShort), in(TextId::universal_hoursShort), in(TextId::universal_minutesShort),
                               in(TextId::universal_secondsShort)});
}
