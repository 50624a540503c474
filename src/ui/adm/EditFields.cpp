#include "ui/adm/EditFields.h"
#include "engine/Errors.h"
#include "foundation/text/TextParser.h"

template<class DirtyType, class ValueType, class InValueType>
void BaseField<DirtyType, ValueType, InValueType>::RenderField0(const InValueType& value, const Apply& onApplyChanges,
                                                                const Input& guiField, bool useHorizontalLayout) {
    const DirtyType shown = ToDirty(value);
    std::optional<Gui::Row> row;
    if (useHorizontalLayout) row.emplace();
    if (label) Gui::Label(*label, {.width = labelWidth});
    DirtyType input = dirty.value_or(shown);
    guiField(input);
    if (dirty || input != shown) dirty = std::move(input);

    const bool isEdited = dirty && *dirty != shown;
    if (!forceShowApplyBtn && !isEdited) return;
    const std::optional<ValueType> parsed = ParseValue(dirty);
    bool applies = autoApply && parsed;
    if (!autoApply) {
        Gui::Disabled grey(!parsed);
        applies = Gui::Button("apply", {.width = 50});
    }
    if (!applies) return;
    dirty.reset();
    try {
        onApplyChanges(*parsed);
    } catch (const ArgumentError&) { // the new value was refused
    }
}

static std::function<void(std::string&)> TextInputOf(Gui::Size size) {
    return [size](std::string& text) { Gui::TextField(text, size); };
}

void IntField::Render(int value, const Apply& onApplyChanges, Gui::Size size, bool useHorizontalLayout) {
    RenderField0(value, onApplyChanges, TextInputOf(size), useHorizontalLayout);
}
std::optional<int> IntField::ParseValue(const std::optional<std::string>& edited) const { return edited ? TextParser::Int(*edited) : 0; }

void StringField::Render(const std::string& value, const Apply& onApplyChanges, Gui::Size size, bool useHorizontalLayout) {
    RenderField0(value, onApplyChanges, TextInputOf(size), useHorizontalLayout);
}

void BoolField::RenderField(bool value, const std::string& text, const Apply& onApplyChanges, Gui::Size size) {
    RenderField0(value, onApplyChanges, [&](bool& isOn) { Gui::Toggle(isOn, text, size); }, true);
}

void IntArrayField::RenderTextField(const std::vector<int>& value, const Apply& onApplyChanges, Gui::Size size) {
    RenderField0(value, onApplyChanges, TextInputOf(size), true);
}
std::optional<std::vector<int>> IntArrayField::ParseValue(const std::optional<std::string>& edited) const {
    std::vector<int> numbers;
    if (!edited || edited->empty()) return numbers;
    for (size_t from = 0, end; from <= edited->size(); from = end + 1) {
        end = std::min(edited->find(',', from), edited->size());
        const std::optional<int> number = TextParser::Int(std::string_view(*edited).substr(from, end - from));
        if (!number) return std::nullopt;
        numbers.push_back(*number);
    }
    return numbers;
}
