#pragma once
#include <deque>
#include <exception>
#include <functional>
#include <string>
#include <string_view>

// The program's only log: lines of the form "tag: text" in three levels. It keeps the last fifty lines, including breadcrumbs, for crash
// reports. Classes write through their own logger (foundation/Log.h).
enum class LogLevel { info, warning, error };

struct LogLine {
    LogLevel level = LogLevel::info;
    std::string tag, text;
    std::string ToString() const { return tag.empty() ? text : tag + ": " + text; }
};

namespace EngineLog {

void Write(LogLevel level, std::string_view tag, std::string_view text);
void Breadcrumb(std::string_view category, std::string_view message); // notes where the player was, only for crash reports
void Error(std::string_view tag, const std::exception_ptr& error);    // logs an exception from a hook, handler or task

const std::deque<LogLine>& Last(); // the last fifty lines, oldest first
int ErrorCount();                  // number of errors logged since the start

// The listener receives every line except breadcrumbs; tests and tools use it. Returns the previous one.
using Listener = std::function<void(const LogLine&)>;
Listener SetListener(Listener listener);
void SetPrinting(bool on); // prints lines to the terminal; on by default

}
