#include "ui/nls/LocalizedText.h"
#include <fmt/ranges.h>
#include "engine/EngineLog.h"
#include "ui/nls/TextId.h"

std::string ReplaceTextDataBase::Replace(std::string localizedText) const {
    if (substringToReplace.empty()) throw ArgumentError("ReplaceData: substringToReplace is empty");
    const std::string value = newValue.GetText();
    for (size_t at = 0; (at = localizedText.find(substringToReplace, at)) != std::string::npos; at += value.size())
        localizedText.replace(at, substringToReplace.size(), value);
    return localizedText;
}

std::string UILocalizedTextData::GetText() const {
    std::string text;
    for (auto& piece : TextData) text += piece.GetText();
    for (auto& replacement : ReplaceData) text = replacement.Replace(std::move(text));
    return text;
}
std::string UILocalizedTextData::ToString() const {
    std::vector<std::string> pieces;
    for (auto& piece : TextData) pieces.push_back(piece.ToString());
    return fmt::format("UILocalizedTextData: {}", fmt::join(pieces, ", "));
}

// ---- the component

Label& LocalizedText::TextComponent() {
    if (!textComponent) textComponent = object->Need<Label>();
    return *textComponent;
}
std::string LocalizedText::Where() const { return object->name + " of root: " + transform->Root().object->name; }

void LocalizedText::Initialize(const TextId0& id) { Initialize(id.Key()); }
void LocalizedText::Initialize(std::string key) { Initialize(std::vector{LocalizedTextData(std::move(key))}); }
void LocalizedText::Initialize(std::vector<TextDataBase> pieces) {
    data.TextData = std::move(pieces);
    SetTextFromData();
}
void LocalizedText::Initialize(UILocalizedTextData newData) {
    data = std::move(newData);
    SetTextFromData();
}
void LocalizedText::InitializeHashtable(const JsonValue& table) {
    if (auto text = NLS::GetTextFromHashtable(table)) SetText(*text);
    else EngineLog::Write(LogLevel::error, "", "No english text for: " + Where());
}

static std::string LineOf(std::string_view text, int line) {
    for (; line > 0; --line) text.remove_prefix(std::min(text.find('\n'), text.size() - 1) + 1);
    return std::string(text.substr(0, text.find('\n')));
}

std::string LocalizedText::Composed() const {
    const std::string text = data.GetText();
    return line >= 0 ? LineOf(text, line) : text;
}

void LocalizedText::SetTextFromData() {
    if (data.TextData.empty()) {
        EngineLog::Write(LogLevel::warning, "", "Localized text is NOT initialized on: " + Where() + " !");
        return;
    }
    std::string text = Composed();
    TextComponent().SetText(text);
    shown = std::move(text);
    shownIn = NLS::CurrentLang();
}
void LocalizedText::SetText(std::string text) { TextComponent().SetText(std::move(text)); }

void LocalizedText::LanguageChanged() {
    if (data.TextData.empty() || shownIn == NLS::CurrentLang()) return;
    if (TextComponent().Text() == shown) SetTextFromData();
    else data = {}; // other code has changed the label's text: keep that text
}

void LocalizedText::OnEnabled() {
    if (!textId.empty() && !shownIn) ShowTemplateText();
    else LanguageChanged(); // the language may have changed while the label was hidden
    listening = NLS::onLocaleChanged.Add(this, [this] { LanguageChanged(); });
}
void LocalizedText::ShowTemplateText() {
    data.TextData = {LocalizedTextData(textId)};
    const std::string& there = TextComponent().Text();
    if (there == textId || there == Composed()) SetTextFromData();
    else data = {}; // other code set a text before the label was first shown: keep it
}
void LocalizedText::OnDisabled() { NLS::onLocaleChanged.Remove(listening); }

bool LocalizedText::IsKey(std::string_view text) {
    return text.contains('.') && !text.contains(' ') && !text.contains('/') && !text.ends_with('.');
}
void LocalizedText::AddToLabels(SceneObject& original) {
    for (Label* label : original.GetAllInChildren<Label>(true))
        if (IsKey(label->Text())) Of(*label).textId = label->Text();
}
