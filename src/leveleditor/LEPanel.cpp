#include "leveleditor/LEPanel.h"
#include "engine/ui/Layout.h"
#include "foundation/TextParser.h"
#include "leveleditor/LECore.h"

void LEPanel::Changed() { LECore::Instance().Changed(); }

void LEPanel::Initialize() {
    closeBtn->SetCallback([this] { Hide(); });
    object->SetActive(false);
}
void LEPanel::Refill() {
    faults.clear();
    Empty(*rows);
    Fill();
}
void LEPanel::Empty(Transform& place, size_t from) {
    const std::vector children(place.Children().begin() + static_cast<ptrdiff_t>(from), place.Children().end());
    for (Transform* child : children) {
        child->object->SetActive(false);
        child->object->Destroy();
    }
}

SceneObject& LEPanel::Put(const char* fragment, SceneObject& row, const std::string& name, float width) {
    SceneObject& copy = Templates::Load(fragment).Copy(row.transform);
    copy.name = name;
    copy.GetRectTransform().SetSizeAlong(0, width);
    return copy;
}
SceneObject& LEPanel::Row(float height) {
    SceneObject& row = Templates::Load("LERow").Copy(rows.get());
    row.GetRectTransform().SetSizeAlong(1, height);
    return row;
}
Label& LEPanel::Text(SceneObject& row, const std::string& text, float width) {
    auto& label = Put("LEText", row, text, width).Need<Label>();
    label.SetText(text);
    return label;
}
void LEPanel::Icon(SceneObject& row, const std::string& path) {
    SceneObject& icon = SceneObject::NewRect("icon", row.transform);
    icon.GetRectTransform().SetSize({42, 42});
    auto& image = icon.Add<Image>();
    image.keepAspect = true;
    image.sprite = ResourcesHelper::LoadSprite(path);
}
UniversalButton& LEPanel::Command(SceneObject& row, const std::string& text, float width, std::function<void()> onClick) {
    auto& button = Put("LEButton", row, text, width).Need<UniversalButton>();
    button.SetLabel(text);
    button.SetCallback(std::move(onClick));
    return button;
}
void LEPanel::Switch(SceneObject& row, const std::string& text, float width, bool isOn, std::function<void(bool)> set) {
    auto& button = Put("LESwitch", row, text, width).Need<UniversalButton>();
    button.SetLabel(text);
    button.SelectToggle(isOn, false);
    button.onClickEvent.Add(this, [set = std::move(set)](UniversalButton& clicked) {
        set(clicked.selected);
        Changed();
    });
}
Dropdown& LEPanel::Choice(SceneObject& row, const std::string& name, float width, std::vector<std::string> options, int chosen,
                          std::function<void(int)> set) {
    auto& dropdown = Put("LEChoice", row, name, width).Need<Dropdown>();
    dropdown.SetOptions(std::move(options));
    dropdown.Select(chosen);
    dropdown.onChanged.Add(this, [set = std::move(set)](int index) {
        set(index);
        Changed();
    });
    return dropdown;
}

TextInput& LEPanel::Field(SceneObject& row, const std::string& name, float width, TextInput::Kind kind, const std::string& text,
                          std::function<bool(const std::string&)> set) {
    SceneObject& field = Put("LEField", row, name, width);
    auto& input = *field.GetInChildren<TextInput>();
    input.kind = kind;
    input.SetValue(text);
    if (!set) return input;
    auto before = std::make_shared<std::string>(text);
    input.onLeave.Add(this, [this, before, &input](const std::string& left) {
        if (!faults.contains(&input)) *before = left;
    });
    input.onChanged.Add(this, [this, name, set = std::move(set), before, &input, ground = &field.Need<Image>()](const std::string& typed) {
        const bool isRead = set(typed);
        // Restores the value from before typing: "33", not the "3" that remained while it was being deleted.
        if (!isRead) set(*before);
        ground->color = isRead ? Color(0.08f, 0.10f, 0.14f, 1) : Color(0.55f, 0.13f, 0.16f, 1);
        if (!isRead) faults[&input] = title->Text() + ", " + name + ": \"" + typed + "\" is no number";
        else faults.erase(&input);
        Changed();
    });
    return input;
}
void LEPanel::Number(SceneObject& row, const std::string& name, float width, std::function<int&()> value) {
    Field(row, name, width, TextInput::Kind::whole, std::to_string(value()), [value](const std::string& text) {
        const auto number = TextParser::Int(text);
        if (number) value() = *number;
        return number.has_value();
    });
}
TextInput& LEPanel::Number(SceneObject& row, const std::string& name, float width, std::function<float&()> value) {
    return Field(row, name, width, TextInput::Kind::decimal, fmt::format("{}", value()), [value](const std::string& text) {
        const auto number = TextParser::Float(text);
        if (number) value() = *number;
        return number.has_value();
    });
}
