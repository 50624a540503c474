#pragma once
#include <deque>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

// The one log of the program: lines of the form "tag: text" in three levels. The last fifty, and the breadcrumbs among
// them, go into a crash report. Classes write through a logger of their own (foundation/Log.h).
enum class LogLevel { info, warning, error };

struct LogLine {
    LogLevel level = LogLevel::info;
    std::string tag, text;
    std::string ToString() const { return tag.empty() ? text : tag + ": " + text; }
};

namespace EngineLog {

void Write(LogLevel level, std::string_view tag, std::string_view text);
void Breadcrumb(std::string_view category, std::string_view message);       // where the player was, quietly
void Error(std::string_view tag, const std::exception_ptr& error);          // what went wrong in a hook, handler or task

const std::deque<LogLine>& Last();                                          // oldest first
int ErrorCount();                                                           // since the start

// Everybody who wants to hear each line: tests, the developer's overlay. Returns what was there before.
using Listener = std::function<void(const LogLine&)>;
Listener SetListener(Listener listener);
void SetPrinting(bool on);                                                  // to the terminal; on at the start

}
