#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Label.h"
#include "engine/ui/TextEdit.h"

// A text field on a canvas: tap it and type. It shows its text like a label, on one line, and scrolls if it is too long. While the
// player types, the rest of the game gets no keys except commands like Ctrl+S. Tab goes to the next field of the screen, Escape ends the
// typing. A number is selected as a whole when its field gets the focus, and Escape restores it.
//
//     {"name": "nick", "use": "TextField", "width": 500, "most": 16}
//     input->onSubmit.Add(this, [this](const std::string& name) { Save(name); });        // "input" is an object in the TextField
class TextInput : public Label,
                  public PointerDownHandler,
                  public BeginDragHandler,
                  public DragHandler,
                  public SelectHandler,
                  public KeyHandler {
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
    void StartTyping(); // gives the field the focus
    void Commit();      // calls onLeave while the player is still typing; from then on, Escape restores this value

    void Draw(Painter& painter) override;
    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelect(bool isSelected) override;
    bool OnKey(const PointerInput& input) override;

private:
    bool IsNumber() const { return kind == Kind::whole || kind == Kind::decimal; }
    bool Accepts(const std::string& whole) const;
    void GoToNext(bool backwards);
    std::string Shown() const;          // the text as shown: with a word still being composed, or as dots
    size_t ToShown(size_t at) const;    // converts a position in the value to one in the shown text
    float XOf(size_t shownPlace) const; // distance from the text's start
    float StartX() const;               // where the text starts, in local coordinates
    size_t PlaceAt(Vec2 screenPoint) const;
    void Refresh();
    void Notify(Listeners<const std::string&>& listeners);

    TextEdit edit;
    bool isTyping = false, isPressed = false; // isPressed: pressed at least once since the field got the focus
    std::string before;                       // the value when the field got the focus
    float scrolled = 0;
    double caretSince = 0; // time at which the caret last moved: it blinks from then on
};
ENUM_NAMES(TextInput::Kind, text, whole, decimal, masked)
