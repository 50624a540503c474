#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// What the game knows of the machine and its owner besides the screen (draw/Screen.h).
namespace Device {

constexpr int64_t ticksPerSecond = 10'000'000;              // a tick is 100 ns

// The device's own clock, in ticks since the start of the year 1. Rules of the game read ServerTime instead.
int64_t UtcTicks();
int64_t LocalTicks();
int64_t UtcOffsetSeconds();                                 // the time zone's, without daylight saving
void SetUtcTicks(int64_t ticks);                            // stands there and moves with the game's clock; for tests
void UseRealTime();

std::string SystemLanguage();                               // "de", from the system's settings; "en" when there is none
std::string UniqueId();                                     // empty: this machine gives none

// How a phone or tablet is held. Undefined: this machine can't be turned.
enum class Orientation { Undefined, Portrait, Landscape };
inline Orientation orientation = Orientation::Undefined;    // set by the page that we run in; by tests

// In the system's browser. False: nobody can open it. Where there is no display it is only noted.
bool OpenAddress(const std::string& address);               // http and https only
bool OpenOwnPage(const std::string& file);                  // of the game's own content
const std::string& OpenedAddress();                         // the last one
void CopyToClipboard(const std::string& text);
std::string CopiedText();                                   // by the game itself, where there is no window

// The web page that we run in; elsewhere there is none. LaunchData: what it says at the start, as JSON ("null" if nothing).
std::optional<std::string> LaunchData();
void TellPage(const std::string& event, const std::string& json);       // "language", "copied", "inLevel", "rest", "level_up", "purchase"
// What only a script of the page knows. It answers once, in JSON, at once or much later; without such a script never.
void AskPage(const std::string& question, std::function<void(const std::string& json)> onAnswer);

// For Device.cpp.
bool HasBrowser();
std::string AddressOfOwnPage(const std::string& file);

}
