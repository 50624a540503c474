#pragma once
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextInput.h"
#include "ui/screens/UiBase.h"
#include "ui/widgets/UniversalButton.h"

// A panel that covers the palette, with rows of text, number fields, switches and dropdowns. Input takes effect immediately. If a text
// can't be read, the previous value stays, and the field shows it again when the designer leaves the field.
class LEPanel : public UIElement {
public:
    Ref<Label> title;
    Ref<UniversalButton> closeBtn;
    Ref<RectTransform> rows;
    FIELDS(title, closeBtn, rows)

    void Initialize();
    void Refill(); // rebuilds the rows from the current values
    // Call it when the level's values were changed outside this panel.
    void OnOtherValues() {
        if (IsShowed()) Refill();
    }
    // Returns the message about the text being typed if it can't be read, such as "Goals, amount: …"; otherwise empty.
    const std::string& Fault() const { return fault; }

protected:
    virtual void Fill() = 0;
    void OnShow() override { Refill(); }

    static void Empty(Transform& place, size_t from = 0); // removes its children, beginning with number `from`
    SceneObject& Row(float height = 48);
    Label& Text(SceneObject& row, const std::string& text, float width);
    void Icon(SceneObject& row, const std::string& path);
    UniversalButton& Command(SceneObject& row, const std::string& text, float width, std::function<void()> onClick);
    void Switch(SceneObject& row, const std::string& text, float width, bool isOn, std::function<void(bool)> set);
    Dropdown& Choice(SceneObject& row, const std::string& name, float width, std::vector<std::string> options, int chosen,
                     std::function<void(int)> set);
    TextInput& Field(SceneObject& row, const std::string& name, float width, TextInput::Kind kind, const std::string& text);
    // A field for a value of the level. `set` returns whether it could read the text.
    TextInput& Field(SceneObject& row, const std::string& name, float width, TextInput::Kind kind, std::function<std::string()> get,
                     std::function<bool(const std::string&)> set);
    void Number(SceneObject& row, const std::string& name, float width, std::function<int&()> value);
    TextInput& Number(SceneObject& row, const std::string& name, float width, std::function<float&()> value);
    static void Changed(); // marks the level's settings as changed

private:
    SceneObject& Put(const char* fragment, SceneObject& row, const std::string& name, float width);
    std::string fault;
};
