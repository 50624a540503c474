#include "engine/ui/UiComponents.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/TemplateReader.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"

void AddControlComponentTypes() {
    ComponentTypes::Add<Selectable, Button, Slider, ScrollView, LayoutElement, LineLayout, GridLayout, ContentFitter>();
    TemplateReader::AddShortForm("button", "Button");
}
