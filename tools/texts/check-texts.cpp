// Checks the settings and the texts of all languages, and prints one line for each fault:
//
//     texts.csv:212 piggy.startEventDlg.full [lv]: empty
#include <array>
#include <cstdio>
#include <filesystem>
#include <map>
#include <set>
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/WebRequest.h"
#include "engine/draw/Font.h"
#include "engine/draw/Label.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/scene/World.h"
#include "foundation/GameSettings.h"
#include "foundation/encoding/Signature.h"
#include "foundation/text/Csv.h"
#include "tools/Help.h"
#include "ui/nls/LocalizedText.h"

static int faults = 0;
static void Fault(const std::string& line) {
    std::puts(line.c_str());
    ++faults;
}

static std::string Read(const std::string& file) {
    auto text = Resources::LoadText(file);
    if (!text) throw InvalidOperationError("There is no " + file);
    return *text;
}

// "*" matches any text, "?" any single character.
static bool Matches(std::string_view pattern, std::string_view text) {
    if (pattern.empty()) return text.empty();
    if (pattern[0] == '*') return Matches(pattern.substr(1), text) || (!text.empty() && Matches(pattern, text.substr(1)));
    return !text.empty() && (pattern[0] == '?' || pattern[0] == text[0]) && Matches(pattern.substr(1), text.substr(1));
}

// ---- one text

struct Box {
    std::string key;
    float width = 0;
    int lines = 1;
    std::string font;
    float smallest = 0;
    FIELDS(key, width, lines, font, smallest)
};

static std::set<std::string> Placeholders(const std::string& text) {
    std::set<std::string> found;
    for (size_t at = 0; (at = text.find('{', at)) != std::string::npos; ++at) found.insert(text.substr(at, text.find('}', at) - at + 1));
    return found;
}

static std::string MissingLetters(std::string_view text) {
    std::string missing;
    for (size_t at = 0; at < text.size();) {
        const auto first = static_cast<unsigned char>(text[at]);
        const size_t length = first < 0x80 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        char32_t letter = length == 1 ? first : first & (0xFF >> (length + 1));
        for (size_t i = 1; i < length && at + i < text.size(); ++i)
            letter = letter << 6 | (static_cast<unsigned char>(text[at + i]) & 0x3F);
        if (letter > ' ' && !Font::HasLetter(letter)) missing += text.substr(at, length);
        at += length;
    }
    return missing;
}

// Finds a punctuation mark next to an ordinary space. The line could break there and separate the mark from its word.
static std::string MarkAfterSpace(std::string_view text) {
    for (const std::string pair : {" !", " ?", " :", " ;", " »", " %", " …", " –", " —", "« "})
        if (text.contains(pair)) return pair;
    return "";
}

// Replaces placeholders by the longest values that they can have.
static std::string Filled(std::string text, const std::string& key) {
    const bool isName = key.find("ompetition") != std::string::npos || key.find("BoatRace") != std::string::npos ||
                        key.find("WoodenLives") != std::string::npos;
    for (const char* place : {"{0}", "{1}", "{2}"})
        for (size_t at; (at = text.find(place)) != std::string::npos;) text.replace(at, 3, isName ? "1st place" : "21");
    return text;
}

static bool Fits(const std::string& text, const Box& box) {
    static Label& label = SceneObject::NewRect("label").Add<Label>();
    label.SetLook(box.font);
    label.wrap = box.lines > 1;
    label.minSize = box.smallest;
    label.GetRectTransform().SetSize(
        {box.width, 1.3f * std::max(box.smallest, label.Look().size * (box.lines > 1 ? 0.8f : 1)) * static_cast<float>(box.lines)});
    label.SetText(text);
    label.OnFieldsChanged();
    return !label.Overflows();
}

static std::vector<std::string> FaultsOf(const std::string& text, Lang lang, const std::string& english, const std::string& key,
                                         const Box& box) {
    if (text.find_first_not_of(" \n") == std::string::npos) return {"empty"};
    std::vector<std::string> found;
    if (Placeholders(text) != Placeholders(english)) found.push_back("the placeholders differ from the English ones");
    if (lang != Lang::en && text == english && std::ranges::count(text, ' ') >= 2) found.push_back("not translated");
    if (auto missing = MissingLetters(text); !missing.empty()) found.push_back("the font has no " + missing);
    if (auto pair = MarkAfterSpace(text); !pair.empty()) found.push_back(fmt::format("\"{}\" needs a no-break space", pair));
    if (!Fits(NLS::PrepareValue(Filled(text, key)), box))
        found.push_back(fmt::format("too long for {} line{} of {:.0f}: {}", box.lines, box.lines == 1 ? "" : "s", box.width, text));
    return found;
}

// Returns the keys of all texts.
static std::set<std::string> CheckTexts(const std::vector<CsvParser::Record>& rows) {
    const std::string boxText = Read("texts/boxes.csv");
    const auto boxes = ReadCsv<Box>(boxText, "boxes.csv");
    std::map<std::string, size_t> column;
    for (size_t i = 0; i < rows[0].size(); ++i) column[rows[0][i]] = i;
    std::set<std::string> keys;
    for (size_t line = 1; line < rows.size(); ++line) {
        const auto& row = rows[line];
        const std::string& key = row.at(column["key"]);
        const std::string place = fmt::format("texts.csv:{} {}", line + 1, key);
        if (!keys.insert(key).second) Fault(place + ": the key is already in another line");
        if (row.size() != rows[0].size()) {
            Fault(fmt::format("{}: {} cells instead of {}", place, row.size(), rows[0].size()));
            continue;
        }
        const auto box = std::ranges::find_if(boxes, [&](auto& one) { return Matches(one.key, key); });
        for (Lang lang : EnumValues<Lang>())
            for (auto& fault : FaultsOf(row[column[EnumName(lang)]], lang, row[column["en"]], key, *box))
                Fault(fmt::format("{} [{}]: {}", place, EnumName(lang), fault));
    }
    return keys;
}

// ---- which keys are used

static void CollectKeys(const JsonValue& json, std::set<std::string>& keys) {
    if (json.IsText() && LocalizedText::IsKey(json.Text())) keys.insert(json.Text());
    if (json.IsArray())
        for (auto& item : json.Items()) CollectKeys(item, keys);
    if (json.IsObject())
        for (auto& [name, value] : json.Members()) CollectKeys(value, keys);
}

static std::set<std::string> KeysIn(const std::string& file) {
    std::set<std::string> keys;
    CollectKeys(JsonValue::Parse(Read(file), file, JsonValue::Dialect::relaxed), keys);
    return keys;
}

static void CheckUse(const std::string& user, std::string key, const std::set<std::string>& keys) {
    for (size_t at; (at = key.find("{0}")) != std::string::npos;) key.replace(at, 3, "*");
    if (std::ranges::none_of(keys, [&](auto& known) { return Matches(key, known); }))
        Fault(fmt::format("{}: there is no text {}", user, key));
}

static void CheckUses(const std::set<std::string>& keys) {
    std::set<std::string> neverShown;
    for (auto& row : CsvParser::Parse(Read("texts/never-shown.txt"))) neverShown.insert(row.at(0));
    for (auto& key : neverShown)
        if (!keys.contains(key)) Fault("texts/never-shown.txt: there is no text " + key);
    for (const std::string folder : {"templates/", "scenes/"})
        for (auto& name : Resources::ListFiles(folder)) {
            const std::string file = folder + name;
            for (auto& key : KeysIn(file)) {
                CheckUse(file, key, keys);
                if (neverShown.contains(key)) Fault(fmt::format("{} shows {}: remove it from texts/never-shown.txt", file, key));
            }
        }
    for (auto& row : CsvParser::Parse(Read("texts/old-names.csv")))
        if (row[0] != "name") CheckUse("texts/old-names.csv", row.at(1), keys);
    for (auto [file, column] : {std::pair{"tables/boosters.csv", "description"}, {"tables/buildings.csv", "title"}}) {
        auto rows = CsvParser::Parse(Read(file));
        const auto at = static_cast<size_t>(std::ranges::find(rows.at(0), column) - rows[0].begin());
        for (size_t i = 1; i < rows.size(); ++i) CheckUse(file, rows[i].at(at), keys);
    }
}

// Returns whether the game can use this address after adding a path such as "/init" to it.
static bool IsServerAddress(std::string_view address) {
    return IsSafeAddress(address) && !address.ends_with('/') && !address.contains(' ');
}

// Checks that a page exists in every language, unless it is on the web.
static void CheckPage(std::string_view setting, const std::string& address) {
    if (address.empty() || address.contains("://")) return;
    for (Lang lang : EnumValues<Lang>()) {
        std::string file = address;
        if (const size_t at = file.find("{lang}"); at != std::string::npos) file.replace(at, 6, EnumName(lang));
        if (!Resources::FindFile(file)) return Fault(fmt::format("settings.json: {}: there is no page {}", setting, file));
    }
}

// The game reads its settings when it starts. With a mistake in them, players would get a page that doesn't start.
static void CheckSettings() {
    try {
        const GameSettings& settings = GameSettings::Get();
        std::set<std::string_view> known = {"version", "scramblerKey", "signatureSeed", "signatureMultiplier"};
        GameSettings::EachField(settings, [&](FieldKey key, const auto& value) {
            known.insert(key.name);
            const bool isServer = key.name.ends_with("Server") || key.name.starts_with("remoteContent") || key.name == "eventsUrl";
            if constexpr (std::is_same_v<decltype(value), const std::string&>)
                if (isServer && !value.empty() && !IsServerAddress(value))
                    Fault(fmt::format("settings.json: {} needs an https address without a slash at the end, not {}", key.name, value));
        });
        const JsonValue json = JsonValue::Parse(Read("settings.json"), "settings.json");
        for (auto& [name, value] : json.Members())
            if (!known.contains(name)) Fault("settings.json: the game has no setting " + name);
        if (!json.Find("version")) Fault("settings.json: version is missing");
        if (settings.eventsUrl.ends_with(".json")) // the game adds the file's name
            Fault("settings.json: eventsUrl needs the address of the folder that contains events.json, not " + settings.eventsUrl);
        if (!settings.offersServer.empty() && BytesOfHex(settings.offersKey).size() != 32)
            Fault("settings.json: offersKey needs 64 hex digits, because there is an offersServer");
        if (!Contains(std::array{"", "none", "scripted"}, settings.store) && !Files::Read(settings.store))
            Fault(fmt::format("settings.json: store must be none, scripted or a file like content/store.json, not {}", settings.store));
        if (!settings.storePageUrl.empty() && !settings.storePageUrl.contains("://"))
            Fault(fmt::format("settings.json: storePageUrl needs an address on the web, not {}", settings.storePageUrl));
        CheckPage("privacyPolicyUrl", settings.privacyPolicyUrl);
        CheckPage("termsOfUseUrl", settings.termsOfUseUrl);
    } catch (const Error& error) {
        Fault(fmt::format("The settings can't be read: {}", error.what()));
    }
}

int main(int count, char** words) {
    static constexpr const char* usage =
        "check-texts [FOLDER]     checks the settings and the texts of all languages; files in FOLDER replace those of the game\n";
    if (PrintedHelp(count, words, usage)) return 0;
    if (count > 2 || (count == 2 && !std::filesystem::is_directory(words[1]))) {
        std::fputs(usage, stderr);
        return 2;
    }
    Engine::Start();
    if (count == 2) {
        auto folders = Resources::SetFolders({});
        folders.insert(folders.begin(), words[1]);
        Resources::SetFolders(folders);
    }
    EngineLog::SetPrinting(false);
    CheckSettings();
    const auto rows = CsvParser::Parse(Read("texts/texts.csv"));
    std::vector<std::string> columns = {NLS::textIdColumn};
    for (Lang lang : EnumValues<Lang>()) columns.push_back(EnumName(lang));
    for (auto& column : columns)
        if (rows.empty() || !Contains(rows[0], column)) {
            std::printf("texts.csv: there is no column %s\n", column.c_str());
            return 1;
        }
    const std::set<std::string> keys = CheckTexts(rows);
    CheckUses(keys);
    std::printf("%zu keys, %zu languages, %d faults\n", keys.size(), EnumValues<Lang>().size(), faults);
    World::Clear();
    return faults ? 1 : 0;
}
