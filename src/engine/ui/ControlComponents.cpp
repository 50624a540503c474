#include "engine/ui/ControlComponents.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/TemplateReader.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"

void AddControlComponentTypes() {
    ComponentTypes::Add<Selectable, Button, Slider, ScrollView, TextInput, Dropdown, LayoutElement, LineLayout, GridLayout,
                        ContentFitter>();
    TemplateReader::AddShortForm("button", "Button");
}
