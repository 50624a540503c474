#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Label.h"
#include "engine/ui/TextEdit.h"

// The text field of all canvases: tap it and type. It shows its text like a label, on one line, and scrolls where that is too
// long. While it has the keys, the rest of the game hears none but Escape and commands like Ctrl S.
//
//     {"name": "nick", "use": "TextField", "width": 500, "most": 16}
//     nick->onSubmit.Add(this, [this](const std::string& name) { Save(name); });
class TextInput : public Label, public PointerDownHandler, public DragHandler, public SelectHandler, public KeyHandler {
public:
    enum class Kind { text, whole, decimal, masked } kind = Kind::text;    // numbers may begin with "-"; masked ones show dots
    int most = 0;                                           // letters; 0: any number
    Optional<Label> hint;                                   // seen while there is nothing else
    FIELDS_ON(Label, kind, most, hint)

    const std::string& Value() const { return edit.Text(); }
    void SetValue(std::string value);                       // tells nobody
    Listeners<const std::string&> onChanged;                // by the player
    Listeners<const std::string&> onSubmit;                 // Enter
    Listeners<const std::string&> onLeave;                  // somebody else has the keys now
    bool IsTyping() const { return isTyping; }
    void StartTyping();                                     // as a tap does

    void Draw(Painter& painter) override;
    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnSelect(bool isSelected) override;
    bool OnKey(const PointerInput& input) override;

private:
    bool Accepts(const std::string& whole) const;
    std::string Shown() const;                              // with the unfinished word, or as dots
    size_t ToShown(size_t at) const;                        // a place in the value → in what is seen
    float XOf(size_t shownPlace) const;                     // from the text's start
    float StartX() const;                                   // of the text, in its own space
    size_t PlaceAt(Vec2 screenPoint) const;
    void Refresh();
    void Tell(Listeners<const std::string&>& listeners);

    TextEdit edit;
    bool isTyping = false;
    float scrolled = 0;
    double caretSince = 0;                                  // it blinks, but not while it moves
};
ENUM_NAMES(TextInput::Kind, text, whole, decimal, masked)
