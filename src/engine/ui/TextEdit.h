#pragma once
#include <functional>
#include <string>
#include "engine/ui/Pointer.h"

// One line of text while somebody types: what letters, keys and the clipboard do to it. Places count bytes and always lie
// between two letters.
class TextEdit {
public:
    std::function<bool(const std::string& whole)> accepts;  // may it become this? Pasted text is taken as far as it may
    bool isSecret = false;                                  // nothing of it reaches the clipboard

    const std::string& Text() const { return text; }
    void SetText(std::string value);                        // the caret keeps its way from the end
    const std::string& Composed() const { return composed; }        // the unfinished word of an input method, at the caret

    size_t Caret() const { return caret; }
    std::pair<size_t, size_t> Selection() const { return std::minmax(caret, other); }
    void PlaceCaret(size_t at, bool selects);               // selects: from where it was
    void SelectAll();

    // True: it was meant for the text. Enter, Escape, Tab and commands like Ctrl S are not.
    bool Hear(const PointerInput& input);

private:
    void Insert(const std::string& letters);
    void Erase(size_t from, size_t to);
    bool HearKey(const PointerInput& input);
    size_t Step(bool forward, bool wholeWord) const;
    std::string text, composed;
    size_t caret = 0, other = 0;                            // both ends of the selection
};

// The next, and the one before, of the places between letters.
size_t NextLetter(const std::string& text, size_t at);
size_t PreviousLetter(const std::string& text, size_t at);
