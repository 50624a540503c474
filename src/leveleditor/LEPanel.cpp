#include "leveleditor/LEPanel.h"
#include "foundation/text/TextParser.h"
#include "leveleditor/LECore.h"

void LEPanel::Changed() { LECore::Instance().Changed(); }

void LEPanel::Initialize() {
    closeBtn->SetCallback([this] { Hide(); });
    object->SetActive(false);
}
void LEPanel::Refill() {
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

TextInput& LEPanel::Field(SceneObject& row, const std::string& name, float width, TextInput::Kind kind, const std::string& text) {
    auto& input = *Put("LEField", row, name, width).GetInChildren<TextInput>();
    input.kind = kind;
    input.SetValue(text);
    return input;
}
TextInput& LEPanel::Field(SceneObject& row, const std::string& name, float width, TextInput::Kind kind, std::function<std::string()> get,
                          std::function<bool(const std::string&)> set) {
    auto& input = Field(row, name, width, kind, get());
    auto before = std::make_shared<std::string>(input.Value());
    auto report = [this, &ground = *input.object->GetInParents<Image>()](const std::string& newFault) {
        fault = newFault;
        ground.color = fault.empty() ? Color(0.08f, 0.10f, 0.14f, 1) : Color(0.55f, 0.13f, 0.16f, 1);
    };
    input.onLeave.Add(this, [=, &input](auto&) {
        report("");
        if (!input.IsActiveAndEnabled()) return; // the panel is being filled again, and the value may no longer exist
        *before = get();
        input.SetValue(*before);
    });
    input.onChanged.Add(this, [=, this, set = std::move(set)](const std::string& typed) {
        const bool isRead = set(typed);
        // Restores the value from before typing: "33", not the "3" that remained while it was being deleted.
        if (!isRead) set(*before);
        report(isRead ? "" : title->Text() + ", " + name + ": \"" + typed + "\" is no number");
        Changed();
    });
    return input;
}
void LEPanel::Number(SceneObject& row, const std::string& name, float width, std::function<int&()> value) {
    auto get = [value] { return std::to_string(value()); };
    Field(row, name, width, TextInput::Kind::whole, get, [value](const std::string& text) {
        const auto number = TextParser::Int(text);
        if (number) value() = *number;
        return number.has_value();
    });
}
TextInput& LEPanel::Number(SceneObject& row, const std::string& name, float width, std::function<float&()> value) {
    auto get = [value] { return fmt::format("{}", value()); };
    return Field(row, name, width, TextInput::Kind::decimal, get, [value](const std::string& text) {
        const auto number = TextParser::Float(text);
        if (number) value() = *number;
        return number.has_value();
    });
}
