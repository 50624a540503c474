#include "engine/ui/TextEdit.h"
#include "engine/Device.h"

static bool IsInside(char byte) { return (byte & 0xC0) == 0x80; } // a letter's second or later byte

size_t NextLetter(const std::string& text, size_t at) {
    if (at < text.size()) ++at;
    while (at < text.size() && IsInside(text[at])) ++at;
    return at;
}
size_t PreviousLetter(const std::string& text, size_t at) {
    if (at > 0) --at;
    while (at > 0 && IsInside(text[at])) --at;
    return at;
}

void TextEdit::SetText(std::string value) {
    const size_t fromEnd = text.size() - caret;
    text = std::move(value);
    caret = text.size() - std::min(fromEnd, text.size());
    while (caret < text.size() && IsInside(text[caret])) ++caret;
    other = caret;
}
void TextEdit::PlaceCaret(size_t at, bool selects) {
    caret = std::min(at, text.size());
    if (!selects) other = caret;
}
void TextEdit::SelectAll() {
    other = 0;
    caret = text.size();
}

void TextEdit::Erase(size_t from, size_t to) {
    // Doesn't ask `accepts`: if code has set a text that is much too long, the player must be able to delete letters from it.
    text.erase(from, to - from);
    caret = other = from;
}

void TextEdit::Insert(const std::string& letters) {
    auto [from, to] = Selection();
    const std::string before = text.substr(0, from), after = text.substr(to);
    std::string taken;
    for (size_t at = 0, next; at < letters.size(); at = next) {
        next = NextLetter(letters, at);
        const bool isLetter = static_cast<unsigned char>(letters[at]) >= ' ' && letters[at] != 127;
        const std::string more = taken + (isLetter ? letters.substr(at, next - at) : " "); // line breaks and the like become blanks
        if (!accepts || accepts(before + more + after)) taken = more;
    }
    if (taken.empty()) return; // nothing was accepted, so the selected text stays
    text = before + taken + after;
    caret = other = from + taken.size();
}

size_t TextEdit::Step(bool forward, bool wholeWord) const {
    auto step = [&](size_t at) { return forward ? NextLetter(text, at) : PreviousLetter(text, at); };
    auto isBlank = [&](size_t at) { return text[forward ? at : PreviousLetter(text, at)] == ' '; };
    const size_t end = forward ? text.size() : 0;
    size_t at = caret;
    if (!wholeWord) return step(at);
    while (at != end && isBlank(at)) at = step(at);
    while (at != end && !isBlank(at)) at = step(at);
    return at;
}

bool TextEdit::HandleInput(const PointerInput& input) {
    if (input.kind == PointerInput::compose) composed = input.text;
    else if (input.kind == PointerInput::type) {
        composed.clear();
        Insert(input.text);
    } else return input.kind == PointerInput::press && HandleKeyInput(input);
    return true;
}

bool TextEdit::HandleKeyInput(const PointerInput& input) {
    const std::string& key = input.text;
    auto [from, to] = Selection();
    const bool hasSelection = from != to;
    if (key == "Left" || key == "Right") {
        const bool forward = key == "Right";
        if (hasSelection && !input.shift) PlaceCaret(forward ? to : from, false);
        else PlaceCaret(Step(forward, input.control), input.shift);
    } else if (key == "Home" || key == "Up") {
        PlaceCaret(0, input.shift);
    } else if (key == "End" || key == "Down") {
        PlaceCaret(text.size(), input.shift);
    } else if (key == "Backspace" || key == "Delete") {
        if (hasSelection) Erase(from, to);
        else if (key == "Delete") Erase(caret, Step(true, input.control));
        else Erase(Step(false, input.control), caret);
    } else if (input.control && key == "a") {
        SelectAll();
    } else if (input.control && (key == "c" || key == "x")) {
        if (!hasSelection || isSecret) return true;
        Device::CopyToClipboard(text.substr(from, to - from));
        if (key == "x") Erase(from, to);
    } else if (input.control && key == "v") {
        Insert(Device::CopiedText());
    } else if (input.control) {
        return key == "z" || key == "y"; // there is no undo, but the game must not get these keys either
    } else {
        return key != "Return" && key != "Keypad Enter" && key != "Escape" && key != "Tab";
    }
    return true;
}
