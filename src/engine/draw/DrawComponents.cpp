#include "engine/draw/DrawComponents.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/TemplateReader.h"

void AddDrawComponentTypes() {
    ComponentTypes::Add<Image, SpriteRenderer, Label, Camera, BoxCollider, Canvas, CanvasGroup, RectMask, SpriteMask>();
    struct {
        const char *key, *component, *field;
    } constexpr shortForms[] = {{"image", "Image", "sprite"},
                                {"color", "Image", "color"},
                                {"corner", "Image", "scale"},
                                {"sprite", "SpriteRenderer", "sprite"},
                                {"order", "SpriteRenderer", "sortingOrder"},
                                {"label", "Label", "text"},
                                {"font", "Label", "font"},
                                {"fontSize", "Label", "size"},
                                {"textColor", "Label", "textColor"},
                                {"align", "Label", "align"},
                                {"valign", "Label", "valign"},
                                {"wrap", "Label", "wrap"},
                                {"rich", "Label", "rich"},
                                {"minSize", "Label", "minSize"},
                                {"canvas", "Canvas", "order"},
                                {"alpha", "CanvasGroup", "alpha"}};
    for (auto& form : shortForms) TemplateReader::AddShortForm(form.key, form.component, form.field);
}
