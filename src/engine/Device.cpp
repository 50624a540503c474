#include "engine/Device.h"
#include <SDL.h>
#include <chrono>
#include <ctime>
#include <optional>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/draw/Window.h"
#include "engine/json/JsonValue.h"

namespace Device {

static constexpr int64_t ticksToUnixEpoch = 719'162LL * 86'400 * ticksPerSecond;

struct SetClock {
    int64_t ticks;
    double atGameTime;
};
static std::optional<SetClock> setClock;

int64_t UtcTicks() {
    if (setClock) return setClock->ticks + static_cast<int64_t>((Clock::Time() - setClock->atGameTime) * ticksPerSecond);
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return ticksToUnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(sinceEpoch).count() / 100;
}
void SetUtcTicks(int64_t ticks) { setClock = {ticks, Clock::Time()}; }
void UseRealTime() { setClock.reset(); }

int64_t LocalTicks() {
    if (setClock) return UtcTicks(); // tests set the clock, and their local time is UTC
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return UtcTicks() + local.tm_gmtoff * ticksPerSecond;
}
int64_t UtcOffsetSeconds() {
    constexpr std::time_t quarter = 91 * 86'400; // seconds; one of the four moments is always in standard time
    std::time_t moment = std::time(nullptr);
    std::tm local{};
    for (int i = 0; i < 4; ++i, moment += quarter)
        if (localtime_r(&moment, &local); local.tm_isdst <= 0) break;
    return local.tm_gmtoff;
}

std::string SystemLanguage() {
    std::string language = "en";
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        if (locales[0].language) language = locales[0].language;
        SDL_free(locales);
    }
    return language;
}
std::string UniqueId() { return ""; }

static std::string opened;
const std::string& OpenedAddress() { return opened; }

static bool Open(const std::string& address) {
    opened = address;
    if (!Window::HasDisplay()) return true;
    if (HasBrowser() && SDL_OpenURL(address.c_str()) == 0) return true;
    EngineLog::Write(LogLevel::warning, "Device", "There is no browser to open " + address);
    return false;
}
bool OpenAddress(const std::string& address) {
    if (address.starts_with("https://") || address.starts_with("http://")) return Open(address);
    EngineLog::Write(LogLevel::error, "Device", "Not a web address: " + address);
    return false;
}
bool OpenOwnPage(const std::string& file) { return Open(AddressOfOwnPage(file)); }

static std::string copied;
void CopyToClipboard(const std::string& text) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) copied = text;
    else if (SDL_SetClipboardText(text.c_str()) != 0) EngineLog::Write(LogLevel::warning, "Device", SDL_GetError());
    NotifyPage("copied", JsonValue(text).ToText()); // in a browser, SDL doesn't share its clipboard with other programs
}
std::string CopiedText() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return copied;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

}
