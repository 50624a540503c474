#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/json/Json.h"
#include "engine/overlay/Gui.h"
#include "foundation/Random.h"

// Draws a title that opens and closes the section below it. The caller stores `opened`, which is also returned.
namespace GUISection {
bool Title(const std::string& title, float titleWidth, bool& opened);
}

// Number fields that apply each key immediately: text that isn't a number yet counts as 0. Functions that return a bool return
// true if the value was changed.
namespace GUIFields {
bool IntField(int& value, Gui::Size size = {});
int IntFieldResult(int value, Gui::Size size = {});
bool IntRangeFields(IntRange& range, Gui::Size size = {}); // the upper end is never below the lower one
}

namespace GUITools {

// Reads a number field that is still being edited: a "-" after the digits changes the sign; invalid text is 0.
int ToIntOrZero(std::string value);
std::optional<int> ToIntOptional(const std::string& value); // empty for 0 and for invalid text

struct DropdownLook {
    float itemWidth = 200;
    bool verticalWrapper = true;
    float itemsIndent = 10;
    bool allowUndefined = false; // false: a value that isn't in the list is replaced by the list's first one
};
void Dropdown(const std::vector<std::string>& items, std::string& currentValue, bool& dropdownOpened, DropdownLook look = {});

// Like Dropdown, but with indices instead of texts; −1 means that nothing is chosen.
int DropdownOf(const std::vector<std::string>& texts, int chosen, bool& dropdownOpened, const DropdownLook& look);

// A dropdown of pairs: the texts are shown, the keys are selected.
template<class Key>
void Dropdown2(const std::vector<std::pair<Key, std::string>>& items, Key& currentValue, bool& dropdownOpened, DropdownLook look = {}) {
    int chosen = -1;
    std::vector<std::string> texts;
    for (auto& [key, text] : items) {
        if (chosen < 0 && key == currentValue) chosen = static_cast<int>(texts.size());
        texts.push_back(text);
    }
    if (const int now = DropdownOf(texts, chosen, dropdownOpened, look); now >= 0) currentValue = items[static_cast<size_t>(now)].first;
}

// Edits a record as JSON text. Text that can't be parsed leaves the record unchanged. Returns true if the text was edited.
template<class T> bool JsonField(T& value, const std::function<void(std::string&)>& field) {
    const std::string before = JsonHelper::SerializeToString(value);
    std::string text = before;
    field(text);
    if (text == before) return false;
    try {
        value = JsonHelper::Deserialize<T>(text);
    } catch (const std::exception&) { // the text is incomplete, because it is still being typed
    }
    return true;
}

void FieldListInt(std::vector<int>& items, float itemWidth, bool horizontalWrapper);

}
