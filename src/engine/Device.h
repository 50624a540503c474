#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// Information about the device and its user, and services of the system such as the browser and the clipboard. (Screen: draw/Screen.h.)
namespace Device {

constexpr int64_t ticksPerSecond = 10'000'000; // a tick is 100 ns

// The device's own clock, in ticks since the start of year 1. Game rules use ServerTime instead.
int64_t UtcTicks();
int64_t LocalTicks();
int64_t UtcOffsetSeconds();      // offset of the time zone, without daylight saving
void SetUtcTicks(int64_t ticks); // for tests; from then on the clock advances with game time
void UseRealTime();

std::string SystemLanguage(); // such as "de", from the system's settings; "en" if they name none
std::string UniqueId();       // id that the system gives this device; always empty at present

// How a phone or tablet is held. Undefined on devices that can't be rotated.
enum class Orientation { Undefined, Portrait, Landscape };
inline Orientation orientation = Orientation::Undefined; // set by the web page that the game runs in, or by tests

// Open a page in the system's browser; return false if there is no browser. Without a display, they only record the address, see
// OpenedAddress.
bool OpenAddress(const std::string& address); // accepts only http and https
bool OpenOwnPage(const std::string& file);    // opens a page from the game's own content
const std::string& OpenedAddress();           // address of the last page opened
void CopyToClipboard(const std::string& text);
std::string CopiedText(); // the clipboard's text; without a window, only what the game has copied

// The launch parameters of the web page that the game runs in, as JSON; "null" if the page has none, nullopt without a page.
std::optional<std::string> LaunchData();
// Sends an event to that page, if there is one: "language", "copied", "inLevel", "rest", "synced", "level_up" or "purchase".
void NotifyPage(const std::string& event, const std::string& json);
// Asks a script on the page for something only it knows. onAnswer gets JSON, once, immediately or much later – or never, if there is no
// such script.
void AskPage(const std::string& question, std::function<void(const std::string& json)> onAnswer);

// Used only by Device.cpp.
bool HasBrowser();
std::string AddressOfOwnPage(const std::string& file);

}
