#pragma once
#include <functional>
#include <string>
#include "engine/ui/Pointer.h"

// One line of text that can be edited with letters, keys and the clipboard. Positions are byte offsets, and always lie
// between two letters.
class TextEdit {
public:
    // Returns whether the text may become `whole`. Letters of a pasted text that this function refuses are left out.
    std::function<bool(const std::string& whole)> accepts;
    bool isSecret = false; // true: it can't be copied to the clipboard

    const std::string& Text() const { return text; }
    void SetText(std::string value);                         // the caret keeps its distance from the end
    const std::string& Composed() const { return composed; } // the unfinished word of an input method, at the caret

    size_t Caret() const { return caret; }
    std::pair<size_t, size_t> Selection() const { return std::minmax(caret, other); }
    void PlaceCaret(size_t at, bool selects); // if `selects` is true, extends the selection to `at`
    void SelectAll();

    // Returns whether the input was meant for the text. Enter, Escape, Tab and commands like Ctrl+S are not.
    bool HandleInput(const PointerInput& input);

private:
    void Insert(const std::string& letters);
    void Erase(size_t from, size_t to);
    bool HandleKeyInput(const PointerInput& input);
    size_t Step(bool forward, bool wholeWord) const;
    std::string text, composed;
    size_t caret = 0, other = 0; // both ends of the selection
};

// The position after the next letter, and the one before the previous letter.
size_t NextLetter(const std::string& text, size_t at);
size_t PreviousLetter(const std::string& text, size_t at);
