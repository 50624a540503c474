#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>
#include <fmt/ranges.h>
#include "engine/overlay/Gui.h"

// Input fields for the developers' screens. They keep an unfinished edit until "apply" is pressed, even if the value changes in the
// meantime.
//
//     IntField score{"score"};                         // a member of the screen
//     score.RenderField(state.score, [&](int value) { … }, {.width = 70});
template<class DirtyType, class ValueType, class InValueType = ValueType> class BaseField {
public:
    static constexpr float defaultLabelWidth = 150;
    virtual ~BaseField() = default;
    void Reset() { dirty.reset(); } // discards the edit

protected:
    using Apply = std::function<void(const ValueType&)>;
    using Input = std::function<void(DirtyType&)>; // draws the control, which writes to its argument when it is edited

    BaseField(std::optional<std::string> label, std::optional<float> labelWidth, bool forceShowApplyBtn, bool autoApply)
        : label(std::move(label)),
          labelWidth(labelWidth.value_or(defaultLabelWidth)),
          forceShowApplyBtn(forceShowApplyBtn),
          autoApply(autoApply) {}
    virtual DirtyType ToDirty(const InValueType& value) const = 0;
    virtual std::optional<ValueType> ParseValue(const std::optional<DirtyType>& edited) const = 0; // empty if it isn't valid

    void RenderField0(const InValueType& value, const Apply& onApplyChanges, const Input& guiField, bool useHorizontalLayout);

private:
    std::optional<DirtyType> dirty; // the unfinished edit
    std::optional<std::string> label;
    float labelWidth;
    bool forceShowApplyBtn, autoApply;
};

class IntField : public BaseField<std::string, int> {
public:
    explicit IntField(std::optional<std::string> label = {}, std::optional<float> labelWidth = {}, bool forceShowApplyBtn = false)
        : BaseField(std::move(label), labelWidth, forceShowApplyBtn, false) {}
    void RenderField(int value, const Apply& onApplyChanges, Gui::Size size = {}) { Render(value, onApplyChanges, size, true); }
    void RenderFieldNoHorizontalLayout(int value, const Apply& onApplyChanges, Gui::Size size = {}) {
        Render(value, onApplyChanges, size, false);
    }

private:
    void Render(int value, const Apply& onApplyChanges, Gui::Size size, bool useHorizontalLayout);
    std::string ToDirty(const int& value) const override { return std::to_string(value); }
    std::optional<int> ParseValue(const std::optional<std::string>& edited) const override;
};

class StringField : public BaseField<std::string, std::string> {
public:
    explicit StringField(std::optional<std::string> label = {}, std::optional<float> labelWidth = {}, bool forceShowApplyBtn = false)
        : BaseField(std::move(label), labelWidth, forceShowApplyBtn, false) {}
    void RenderField(const std::string& value, const Apply& onApplyChanges, Gui::Size size = {}) {
        Render(value, onApplyChanges, size, true);
    }
    void RenderFieldNoHorizontalLayout(const std::string& value, const Apply& onApplyChanges, Gui::Size size = {}) {
        Render(value, onApplyChanges, size, false);
    }

private:
    void Render(const std::string& value, const Apply& onApplyChanges, Gui::Size size, bool useHorizontalLayout);
    std::string ToDirty(const std::string& value) const override { return value; }
    std::optional<std::string> ParseValue(const std::optional<std::string>& edited) const override { return edited.value_or(""); }
};

class BoolField : public BaseField<bool, bool> {
public:
    explicit BoolField(std::optional<std::string> label = {}, std::optional<float> labelWidth = {}, bool forceShowApplyBtn = false,
                       bool autoApply = false)
        : BaseField(std::move(label), labelWidth, forceShowApplyBtn, autoApply) {}
    void RenderField(bool value, const std::string& text, const Apply& onApplyChanges, Gui::Size size = {});

private:
    bool ToDirty(const bool& value) const override { return value; }
    std::optional<bool> ParseValue(const std::optional<bool>& edited) const override { return edited; }
};

class IntArrayField : public BaseField<std::string, std::vector<int>> {
public:
    explicit IntArrayField(std::optional<std::string> label = {}, std::optional<float> labelWidth = {})
        : BaseField(std::move(label), labelWidth, false, false) {}
    void RenderTextField(const std::vector<int>& value, const Apply& onApplyChanges, Gui::Size size = {});

private:
    std::string ToDirty(const std::vector<int>& value) const override { return fmt::format("{}", fmt::join(value, ", ")); }
    std::optional<std::vector<int>> ParseValue(const std::optional<std::string>& edited) const override;
};
