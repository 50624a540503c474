#include "ui/adm/GUITools.h"
#include "foundation/text/TextParser.h"

bool GUISection::Title(const std::string& title, float titleWidth, bool& opened) {
    if (Gui::Button((opened ? "[-] " : "[+] ") + title, {.width = titleWidth})) opened = !opened;
    return opened;
}

// ---- fields

int GUIFields::IntFieldResult(int value, Gui::Size size) {
    std::string text = std::to_string(value);
    Gui::TextField(text, size);
    return GUITools::ToIntOrZero(text);
}
bool GUIFields::IntField(int& value, Gui::Size size) { return std::exchange(value, IntFieldResult(value, size)) != value; }

bool GUIFields::IntRangeFields(IntRange& range, Gui::Size size) {
    const int min = IntFieldResult(range.min, size);
    Gui::Label("/", {.width = 10});
    const int max = IntFieldResult(range.max, size);
    if (min == range.min && max == range.max) return false;
    range = {min, std::max(min, max)};
    return true;
}

// ---- tools

int GUITools::ToIntOrZero(std::string value) {
    if (value.ends_with('-')) {
        value.pop_back();
        if (value.starts_with('-')) value.erase(0, 1);
        else value.insert(0, "-");
    }
    return TextParser::Int(value).value_or(0);
}
std::optional<int> GUITools::ToIntOptional(const std::string& value) {
    const int number = ToIntOrZero(value);
    return number ? std::optional(number) : std::nullopt;
}

int GUITools::DropdownOf(const std::vector<std::string>& texts, int chosen, bool& dropdownOpened, const DropdownLook& look) {
    if (chosen < 0 && !look.allowUndefined && !texts.empty()) chosen = 0;
    std::optional<Gui::Column> column;
    if (look.verticalWrapper) column.emplace();
    if (!GUISection::Title(chosen < 0 ? "<undefined>" : texts[static_cast<size_t>(chosen)], 200, dropdownOpened)) return chosen;
    int now = chosen;
    for (size_t i = 0; i < texts.size(); ++i) {
        Gui::Row row;
        Gui::Space(look.itemsIndent);
        const bool isMarked = static_cast<int>(i) == chosen;
        if (!Gui::Button(isMarked ? texts[i] + " ✓" : texts[i], {.width = look.itemWidth})) continue;
        now = static_cast<int>(i);
        dropdownOpened = false;
    }
    return now;
}
void GUITools::Dropdown(const std::vector<std::string>& items, std::string& currentValue, bool& dropdownOpened, DropdownLook look) {
    const auto found = std::ranges::find(items, currentValue);
    const int chosen = DropdownOf(items, found == items.end() ? -1 : static_cast<int>(found - items.begin()), dropdownOpened, look);
    if (chosen >= 0) currentValue = items[static_cast<size_t>(chosen)];
}

void GUITools::FieldListInt(std::vector<int>& items, float itemWidth, bool horizontalWrapper) {
    std::optional<Gui::Row> row;
    if (horizontalWrapper) row.emplace();
    for (size_t i = 0; i < items.size(); ++i) {
        GUIFields::IntField(items[i], {.width = itemWidth});
        if (Gui::Button("x", {.width = 20})) items.erase(items.begin() + static_cast<std::ptrdiff_t>(i));
    }
    if (!items.empty()) Gui::Space(5);
    if (Gui::Button("+", {.width = 30})) items.push_back(0);
}
