#include "engine/ui/Dropdown.h"
#include "engine/draw/Screen.h"

void Dropdown::SetOptions(std::vector<std::string> newOptions) {
    options = std::move(newOptions);
    Select(selected);
}
void Dropdown::Select(int index) {
    selected = index >= 0 && index < static_cast<int>(options.size()) ? index : -1;
    caption->SetText(selected < 0 ? "" : options[static_cast<size_t>(selected)]);
}

void Dropdown::OnCreated() {
    beside->onClick.Add(this, [this] { Close(); });
}
void Dropdown::OnPointerClick(PointerEvent& event) {
    if (event.button == 0 && !options.empty()) IsOpen() ? Close() : Open();
}
void Dropdown::Open() {
    for (Transform* child : std::vector(items->Children()))
        if (child->object != option.get()) child->object->Destroy();
    option->SetActive(false);
    const float height = option->transform ? option->GetRectTransform().Size().y : 40;
    for (size_t i = 0; i < options.size(); ++i) {
        SceneObject& copy = option->Copy(items.get());
        copy.name = options[i];
        copy.GetInChildren<Label>(true)->SetText(options[i]);
        copy.Need<Button>().onClick.Add(this, [this, i] {
            Close();
            if (selected == static_cast<int>(i)) return;
            Select(static_cast<int>(i));
            onChanged(selected);
        });
        copy.SetActive(true);
    }
    // The list opens below the caption, in front of everything else. If there isn't enough room below, it is moved up.
    const auto* own = &GetRectTransform();
    const Rect place = own->WorldRect();
    const float whole = height * static_cast<float>(options.size()), room = std::min(longest, Screen::Size().y - 40);
    list->SetSize({own->Size().x, std::min(whole, room)});
    list->SetParent(&transform->Root(), true);
    list->SetAsLastSibling();
    list->SetPivot({0, 1});
    const float scale = place.width / std::max(1.f, own->Size().x),
                top = std::clamp(place.y, std::min(whole, room) * scale + 8, Screen::Size().y - 8);
    list->SetPosition({place.x, top, 0});
    list->object->SetActive(true);
}
void Dropdown::Close() {
    list->object->SetActive(false);
    list->SetParent(transform, true);
}
void Dropdown::OnDisabled() {
    if (list && IsOpen()) list->object->SetActive(false);
}
void Dropdown::OnDestroyed() {
    if (list && list->Parent() != transform) list->object->Destroy();
}
