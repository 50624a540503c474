#pragma once
#include <map>
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextInput.h"
#include "ui/screens/UiBase.h"
#include "ui/widgets/UniversalButton.h"

// A panel over the palette: rows of words, numbers, switches and choices. What is typed counts at once. Text that can't be
// read leaves what stood there before, and is a fault until it is mended or the panel shows that value.
class LEPanel : public UIElement {
public:
    Ref<Label> title;
    Ref<UniversalButton> closeBtn;
    Ref<RectTransform> rows;
    FIELDS(title, closeBtn, rows)

    void Initialize();
    void Refill();                                      // shows what is stored now
    void OnOtherValues() { IsShowed() ? Refill() : faults.clear(); }           // in the level, by somebody else
    std::string Fault() const { return faults.empty() ? "" : faults.begin()->second; }     // "Goals, amount: …"; empty: none

protected:
    virtual void Fill() = 0;
    void OnShow() override { Refill(); }

    static void Empty(Transform& place, size_t from = 0);       // of its children
    SceneObject& Row(float height = 48);
    Label& Text(SceneObject& row, const std::string& text, float width);
    void Icon(SceneObject& row, const std::string& path);
    UniversalButton& Command(SceneObject& row, const std::string& text, float width, std::function<void()> onClick);
    void Switch(SceneObject& row, const std::string& text, float width, bool isOn, std::function<void(bool)> set);
    Dropdown& Choice(SceneObject& row, const std::string& name, float width, std::vector<std::string> options, int chosen,
                     std::function<void(int)> set);
    // `set` answers whether it could read the text. Without one the field has nothing to do with the level.
    TextInput& Field(SceneObject& row, const std::string& name, float width, TextInput::Kind kind, const std::string& text,
                     std::function<bool(const std::string&)> set);
    void Number(SceneObject& row, const std::string& name, float width, std::function<int&()> value);
    TextInput& Number(SceneObject& row, const std::string& name, float width, std::function<float&()> value);
    static void Changed();                              // the level has other settings now

private:
    SceneObject& Put(const char* fragment, SceneObject& row, const std::string& name, float width);
    std::map<const TextInput*, std::string> faults;
};
