#pragma once
#include "engine/draw/Label.h"
#include "engine/ui/Selectable.h"

// One of several words. Tap it and they fold out over everything; tap one, or beside them.
//
//     hardness->SetOptions({"NORMAL", "HARD"});
//     hardness->onChanged.Add(this, [this](int index) { … });
class Dropdown : public Component, public PointerClickHandler {
public:
    Ref<Label> caption;
    Ref<RectTransform> list, items;             // list: all that folds out; items: what holds a copy of `option` for each
    Ref<SceneObject> option;                    // with a Button and a Label
    Ref<Button> beside;                         // all around the list
    float longest = 560;                        // the list scrolls beyond this height
    FIELDS(caption, list, items, option, beside, longest)

    void SetOptions(std::vector<std::string> newOptions);       // the chosen place stays, if there is one
    const std::vector<std::string>& Options() const { return options; }
    void Select(int index);                     // tells nobody; −1: nothing
    int Selected() const { return selected; }
    Listeners<int> onChanged;                   // by the user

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
