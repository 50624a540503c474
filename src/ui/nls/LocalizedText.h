#pragma once
#include "engine/draw/Label.h"
#include "ui/nls/NLS.h"

class TextId0;

// A text that is put together from keys and fixed pieces, and can be put together again in another language:
//
//     label.Initialize(UILocalizedTextData::WithReplaceConst("piggy.startEventDlg.Descr$1", "{1}", "3000"));

// A part of such a text: either the key of a translated text, or a text that is shown as it is.
struct TextDataBase {
    std::string text;
    bool isKey;
    std::string GetText() const { return isKey ? NLS::GetText(text) : text; }
    std::string ToString() const { return (isKey ? "LocalizedTextData: " : "ConstTextData: ") + text; }
};
inline TextDataBase LocalizedTextData(std::string textId) { return {std::move(textId), true}; }
inline TextDataBase ConstTextData(std::string text) { return {std::move(text), false}; }

// A replacement for a part of the text, such as {1}.
struct ReplaceTextDataBase {
    std::string substringToReplace;
    TextDataBase newValue;
    std::string Replace(std::string localizedText) const;
};
inline ReplaceTextDataBase ReplaceTextDataLocalized(std::string substring, std::string newValTextId) {
    return {std::move(substring), LocalizedTextData(std::move(newValTextId))};
}
inline ReplaceTextDataBase ReplaceTextDataConst(std::string substring, std::string text) {
    return {std::move(substring), ConstTextData(std::move(text))};
}

struct UILocalizedTextData {
    std::vector<TextDataBase> TextData;           // joined in this order
    std::vector<ReplaceTextDataBase> ReplaceData; // applied in this order, also to texts that earlier replacements inserted

    UILocalizedTextData() = default;
    explicit UILocalizedTextData(std::string textId) : TextData{LocalizedTextData(std::move(textId))} {}
    UILocalizedTextData(std::vector<TextDataBase> pieces, std::vector<ReplaceTextDataBase> replacements = {})
        : TextData(std::move(pieces)),
          ReplaceData(std::move(replacements)) {}
    static UILocalizedTextData SimpleConst(std::string text) { return {{ConstTextData(std::move(text))}}; }
    static UILocalizedTextData WithReplaceTextId(std::string textId, std::string substring, std::string newValTextId) {
        return {{LocalizedTextData(std::move(textId))}, {ReplaceTextDataLocalized(std::move(substring), std::move(newValTextId))}};
    }
    static UILocalizedTextData WithReplaceConst(std::string textId, std::string pattern1, std::string const1) {
        return {{LocalizedTextData(std::move(textId))}, {ReplaceTextDataConst(std::move(pattern1), std::move(const1))}};
    }
    static UILocalizedTextData WithReplaceConst(std::string textId, std::string pattern1, std::string const1, std::string pattern2,
                                                std::string const2) {
        UILocalizedTextData data = WithReplaceConst(std::move(textId), std::move(pattern1), std::move(const1));
        data.AddReplaceData(ReplaceTextDataConst(std::move(pattern2), std::move(const2)));
        return data;
    }
    void AddReplaceData(ReplaceTextDataBase replacement) { ReplaceData.push_back(std::move(replacement)); }

    std::string GetText() const;
    std::string ToString() const;
};

// Keeps the label on its object in the player's language. Every label of a template whose text is a key ("bank.title") has such a
// component. If code writes to the label directly, that text stays, in every language.
class LocalizedText : public Component {
public:
    std::string textId; // the key from the template
    int line = -1;      // only this line of the text, from 0; −1: all
    FIELDS(textId, line)

    void Initialize(const TextId0& id);
    void Initialize(std::string key);
    void Initialize(std::vector<TextDataBase> pieces); // keeps the replacements that were set before
    void Initialize(UILocalizedTextData newData);
    void InitializeConstant(std::string text) { Initialize(std::vector{ConstTextData(std::move(text))}); }
    void InitializeHashtable(const JsonValue& table); // language code → text
    void SetTextFromData();                           // composes the text again, in the current language
    void SetText(std::string text);
    Label& TextComponent();
    const UILocalizedTextData& Data() const { return data; }

    static LocalizedText& Of(Label& label) { return label.object->GetOrAdd<LocalizedText>(); }
    static void AddToLabels(SceneObject& original); // call it for a template that has just been read
    static bool IsKey(std::string_view text);       // true for "bank.title"; "0" and "Hm. Yes." are shown as they are

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void LanguageChanged();
    void ShowTemplateText();
    std::string Composed() const;
    std::string Where() const;
    Ref<Label> textComponent;
    UILocalizedTextData data;
    std::string shown; // the text that this component wrote last
    std::optional<Lang> shownIn;
    ListenerId listening;
};
