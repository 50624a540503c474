#pragma once
#include <optional>
#include <unordered_map>
#include "engine/Listeners.h"
#include "engine/json/JsonValue.h"
#include "player/state/Lang.h"

// How numbers are written in a language.
struct CultureInfo {
    std::string name;
    char decimalSign = '.';
};

namespace LangUtils {
CultureInfo CultureInfoFromLang(Lang lang);
}

// The game's texts in the player's language, by key. They are in content/texts/texts.csv, with a column for each language. A text
// that is missing in a language is shown in English. Code uses the name of a text (TextId::bank_title), templates use its key
// ("bank.title").
class NLS {
public:
    static constexpr const char *textIdColumn = "key", *csvFilePath = "texts";
    using Data = std::unordered_map<std::string, std::string>;

    // Updates the labels on screen, too. If the table can't be read, the language stays as it was and the error is thrown to the
    // caller.
    static void SetLang(Lang lang);
    static Lang CurrentLang() { return currentLang; }
    static const CultureInfo& Culture() { return culture; } // the format of numbers in texts; never used in saves
    static Listeners<> onLocaleChanged;

    static const std::string& GetText(std::string_view key); // "undefined", and an error in the log, for a missing key
    static const std::string& GetTextOrWarn(std::string_view key);
    static bool HasText(std::string_view key);

    // Returns the text of a downloaded table (language code → text) in the current language, otherwise in English; empty if the
    // table has neither.
    static std::optional<std::string> GetTextFromHashtable(const JsonValue& table);
    static std::optional<std::string> GetEnTextFromHashtable(const JsonValue& table);

    static void LoadDataCsv(Data& result, const std::string& path, Lang lang);
    static std::string PrepareValue(std::string text); // "|" and "\n" become line breaks
    static void Forget();                              // for tests: back to the state at the program's start

private:
    static void Load(Lang lang);
    static const Data& GetDataLazyInit();
    static const std::string* Find(std::string_view key);
    static Lang currentLang;
    static CultureInfo culture;
    static std::optional<Data> data;
};
