#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/overlay/Gui.h"
#include "foundation/Json.h"
#include "foundation/Random.h"

// A title that opens and closes what stands below it. The caller keeps `opened`, and gets it back.
namespace GUISection {
bool Title(const std::string& title, float titleWidth, bool& opened);
}

// Fields without a kept edit: they are drawn from their value in every pass. True: it has changed.
namespace GUIFields {
bool IntField(int& value, Gui::Size size = {});
int IntFieldResult(int value, Gui::Size size = {});
bool IntRangeFields(IntRange& range, Gui::Size size = {});     // the greater end is never below the smaller one
}

namespace GUITools {

// What stands in a number field while somebody types: a "-" behind the digits turns the sign, rubbish is 0.
int ToIntOrZero(std::string value);
std::optional<int> ToIntOptional(const std::string& value);    // none for 0, too

struct DropdownLook {
    float itemWidth = 200;
    bool verticalWrapper = true;
    float itemsIndent = 10;
    bool allowUndefined = false;                        // else a value that is not in the list becomes the first that is
};
void Dropdown(const std::vector<std::string>& items, std::string& currentValue, bool& dropdownOpened, DropdownLook look = {});

int DropdownOf(const std::vector<std::string>& texts, int chosen, bool& dropdownOpened, const DropdownLook& look); // by place; −1: none

// Over pairs: the keys are what is chosen, the texts what is seen.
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

// A record as JSON text. What can't be read changes nothing; true: the text was changed.
template<class T> bool JsonField(T& value, const std::function<void(std::string&)>& field) {
    const std::string before = JsonHelper::SerializeToString(value);
    std::string text = before;
    field(text);
    if (text == before) return false;
    try {
        value = JsonHelper::Deserialize<T>(text);
    } catch (const std::exception&) {                   // somebody is still typing
    }
    return true;
}

void FieldListInt(std::vector<int>& items, float itemWidth, bool horizontalWrapper);

}
