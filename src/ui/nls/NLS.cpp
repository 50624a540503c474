#include "ui/nls/NLS.h"
#include "engine/Device.h"
#include "engine/files/Resources.h"
#include "foundation/Log.h"
#include "foundation/text/Csv.h"

static const Log logger = Log::create<NLS>();

Listeners<> NLS::onLocaleChanged;
Lang NLS::currentLang = LangUtils::GetSystemLanguage();
CultureInfo NLS::culture = LangUtils::CultureInfoFromLang(NLS::currentLang);
std::optional<NLS::Data> NLS::data;

CultureInfo LangUtils::CultureInfoFromLang(Lang lang) { return {EnumName(lang), lang == Lang::en ? '.' : ','}; }

void NLS::SetLang(Lang lang) {
    if (!data || data->empty() || lang != currentLang) Load(lang); // unless the first label has already loaded these texts
    logger.info("Language changed to: " + EnumName(lang));
    Device::NotifyPage("language", '"' + EnumName(lang) + '"');
    onLocaleChanged.InvokeAll("NLS");
}
void NLS::Load(Lang lang) {
    Data loaded;
    try {
        LoadDataCsv(loaded, csvFilePath, lang);
    } catch (...) {
        if (!data) data.emplace(); // an empty table, so that not every label reads the file again
        throw;
    }
    currentLang = lang;
    data = std::move(loaded);
    culture = LangUtils::CultureInfoFromLang(lang);
}
void NLS::Forget() {
    data.reset();
    currentLang = LangUtils::GetSystemLanguage();
    culture = LangUtils::CultureInfoFromLang(currentLang);
}

void NLS::LoadDataCsv(Data& result, const std::string& path, Lang lang) {
    auto text = Resources::LoadText("texts/" + path + ".csv");
    if (!text) throw InvalidOperationError("texts/" + path + ".csv is missing among the game's content");
    CsvParser parser(*text);
    CsvParser::Record row;
    parser.Next(row);
    auto column = [&](const std::string& name) {
        auto found = std::ranges::find(row, name);
        if (found == row.end()) throw InvalidOperationError(fmt::format("No column \"{}\" in nls file {}", name, path));
        return static_cast<size_t>(found - row.begin());
    };
    const size_t key = column(textIdColumn), own = column(EnumName(lang)), english = column("en");

    auto fault = [](const std::string& line) { EngineLog::Write(LogLevel::error, "", line); };
    for (int line = 2; parser.Next(row); ++line) {
        const size_t shown = row.size() > own && !row[own].empty() ? own : english;
        if (row.size() > key && row[key].empty()) fault(fmt::format("{}: Empty textId for line {}", path, line));
        else if (row.size() <= std::max(key, shown))
            fault(fmt::format("{}: Error on line {}: it has only {} cells", path, line, row.size()));
        else if (row[shown].empty()) fault(path + ": No nls for : " + row[key]);
        else result[row[key]] = PrepareValue(row[shown]);
    }
}

std::string NLS::PrepareValue(std::string text) {
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    std::ranges::replace(text, '|', '\n');
    return text;
}

// ---- looking up texts

const NLS::Data& NLS::GetDataLazyInit() {
    if (!data) Load(currentLang); // onLocaleChanged isn't raised, because no label shows a text yet
    return *data;
}
const std::string* NLS::Find(std::string_view key) {
    auto& all = GetDataLazyInit();
    auto found = all.find(std::string(key));
    return found == all.end() ? nullptr : &found->second;
}
bool NLS::HasText(std::string_view key) { return Find(key) != nullptr; }

static const std::string undefined = "undefined";
const std::string& NLS::GetText(std::string_view key) {
    if (const std::string* text = Find(key)) return *text;
    logger.error("No localization for key: " + std::string(key));
    return undefined;
}
const std::string& NLS::GetTextOrWarn(std::string_view key) {
    if (const std::string* text = Find(key)) return *text;
    logger.warn("No localization for key: " + std::string(key));
    return undefined;
}

std::optional<std::string> NLS::GetTextFromHashtable(const JsonValue& table) {
    const JsonValue* own = table.Find(EnumName(currentLang));
    return own && own->IsText() ? std::optional(own->Text()) : GetEnTextFromHashtable(table);
}
std::optional<std::string> NLS::GetEnTextFromHashtable(const JsonValue& table) {
    const JsonValue* english = table.Find("en");
    return english && english->IsText() ? std::optional(english->Text()) : std::nullopt;
}
