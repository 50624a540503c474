#include "app/LostHeart.h"
#include "engine/EngineLog.h"
#include "engine/Preferences.h"

static constexpr const char* preference = "levelUnderWay";
static bool isUnderWay = false;

static void Note(bool begins) {
    isUnderWay = begins;
    try {
        begins ? Preferences::Set(preference, 1) : Preferences::Remove(preference);
    } catch (const std::exception& error) {             // a note that can't be written must not stop the level
        EngineLog::Write(LogLevel::warning, "LostHeart", error.what());
    }
}

void LostHeart::OnLevelBegins(bool costsLife) {
    if (costsLife) Note(true);
}
void LostHeart::OnLevelEnds() {
    if (isUnderWay) Note(false);
}
bool LostHeart::TakeNews() {
    const bool isNews = Preferences::Has(preference);
    if (isNews) Note(false);
    return isNews;
}
