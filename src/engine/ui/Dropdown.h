#pragma once
#include "engine/draw/Label.h"
#include "engine/ui/Selectable.h"

// Lets the player choose one of several texts. A tap opens the list on top of everything; a tap
// on an option or beside the list closes it.
//
//     hardness->SetOptions({"NORMAL", "HARD"});
//     hardness->onChanged.Add(this, [this](int index) { … });
class Dropdown : public Component, public PointerClickHandler {
public:
    Ref<Label> caption;
    Ref<RectTransform> list, items; // list: everything that opens; items: parent of the copies of `option`
    Ref<SceneObject> option;        // copied for each entry of the list; has a Button and a Label
    Ref<Button> beside;             // a button that covers everything around the list, and closes it
    float longest = 560;            // greatest height of the list; a longer list can be scrolled
    FIELDS(caption, list, items, option, beside, longest)

    void SetOptions(std::vector<std::string> newOptions); // keeps the selected index, if it still exists
    const std::vector<std::string>& Options() const { return options; }
    void Select(int index); // doesn't call onChanged; −1 clears the selection
    int Selected() const { return selected; }
    Listeners<int> onChanged; // called only when the user selects another option

    void Open();
    void Close();
    bool IsOpen() const { return list->object->IsActive(); }
    void OnCreated() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDisabled() override;
    void OnDestroyed() override;

private:
    std::vector<std::string> options;
    int selected = -1;
};
