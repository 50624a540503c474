#include "engine/EngineLog.h"
#include <cstdio>
#include "engine/Errors.h"

namespace EngineLog {

static constexpr size_t keptLines = 50;
static std::deque<LogLine> last;
static int errorCount = 0;
static Listener listener;
static bool printing = true;

static void Keep(LogLine line) {
    if (last.size() == keptLines) last.pop_front();
    last.push_back(std::move(line));
}

void Write(LogLevel level, std::string_view tag, std::string_view text) {
    LogLine line{level, std::string(tag), std::string(text)};
    if (level == LogLevel::error) ++errorCount;
    if (printing) {
        const char* mark = level == LogLevel::error ? "ERROR " : level == LogLevel::warning ? "WARNING " : "";
        std::fprintf(stderr, "%s%s\n", mark, line.ToString().c_str());
    }
    Keep(line);
    if (listener) listener(line);
}

void Breadcrumb(std::string_view category, std::string_view message) {
    Keep({LogLevel::info, std::string(category), std::string(message)});
}

void Error(std::string_view tag, const std::exception_ptr& error) { Write(LogLevel::error, tag, MessageOf(error)); }

const std::deque<LogLine>& Last() { return last; }
int ErrorCount() { return errorCount; }
Listener SetListener(Listener next) { return std::exchange(listener, std::move(next)); }
void SetPrinting(bool on) { printing = on; }

}
