#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Label.h"
#include "engine/ui/TextEdit.h"

// A text field on a canvas: tap it and type. It shows its text like a label, on one line, and scrolls if it is too long. While the
// player types, the rest of the game gets no keys except commands like Ctrl+S. Escape ends the typing.
//
//     {"name": "nick", "use": "TextField", "width": 500, "most": 16}
//     nick->onSubmit.Add(this, [this](const std::string& name) { Save(name); });
class TextInput : public Label, public PointerDownHandler, public DragHandler, public SelectHandler, public KeyHandler {
public:
    enum class Kind { text, whole, decimal, masked } kind = Kind::text; // numbers may begin with "-"; masked fields show dots
    int most = 0;                                                       // the highest number of letters; 0: any
    Optional<Label> hint;                                               // shown while the field is empty
    FIELDS_ON(Label, kind, most, hint)

    const std::string& Value() const { return edit.Text(); }
    void SetValue(std::string value);        // doesn't call onChanged
    Listeners<const std::string&> onChanged; // called only when the player changes the text
    Listeners<const std::string&> onSubmit;  // called when the player presses Enter
    Listeners<const std::string&> onLeave;   // called when the field loses the focus
    bool IsTyping() const { return isTyping; }
    void StartTyping(); // does the same as a tap on the field

    void Draw(Painter& painter) override;
    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelect(bool isSelected) override;
    bool OnKey(const PointerInput& input) override;

private:
    bool Accepts(const std::string& whole) const;
    std::string Shown() const;          // the text as shown: with a word still being composed, or as dots
    size_t ToShown(size_t at) const;    // converts a position in the value to one in the shown text
    float XOf(size_t shownPlace) const; // distance from the text's start
    float StartX() const;               // where the text starts, in local coordinates
    size_t PlaceAt(Vec2 screenPoint) const;
    void Refresh();
    void Notify(Listeners<const std::string&>& listeners);

    TextEdit edit;
    bool isTyping = false;
    float scrolled = 0;
    double caretSince = 0; // time at which the caret last moved: it blinks from then on
};
ENUM_NAMES(TextInput::Kind, text, whole, decimal, masked)
