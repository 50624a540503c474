#include "engine/files/Preferences.h"
#include "engine/EngineLog.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"

static std::string Path() { return Files::DataFolder() + "/preferences.json"; }

// A file that can't be read counts as empty: the game must start even if its settings are lost.
static JsonValue Load() {
    try {
        if (auto text = Files::Read(Path())) {
            JsonValue all = JsonValue::Parse(*text, Path());
            if (all.IsObject()) return all;
            EngineLog::Write(LogLevel::warning, "Preferences", Path() + " is ignored: it isn't a JSON object");
        }
    } catch (const Error& error) {
        EngineLog::Write(LogLevel::warning, "Preferences", error.what());
    }
    return JsonValue::Object();
}

bool Preferences::Has(std::string_view key) { return Load().Find(key); }

int64_t Preferences::GetInt(std::string_view key, int64_t otherwise) {
    const JsonValue all = Load();
    const JsonValue* value = all.Find(key);
    return value && value->IsInteger() ? value->Integer() : otherwise;
}
std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
    const JsonValue all = Load();
    const JsonValue* value = all.Find(key);
    return value && value->IsText() ? value->Text() : std::string(otherwise);
}

void Preferences::Set(std::string_view key, JsonValue value) {
    JsonValue all = Load();
    all[key] = std::move(value);
    AtomicWrite(Path(), all.ToIndentedText());
}
void Preferences::Remove(std::string_view key) {
    JsonValue all = Load();
    if (all.Remove(key)) AtomicWrite(Path(), all.ToIndentedText());
}
