#pragma once
#include <exception>
#include <string>
#include <string_view>
#include "engine/EngineLog.h"
#include "engine/TypeName.h"

// A class's own logger, with the class's name as the tag of every line.
//
//     static const Log log = Log::create<GameCore>();
//     log.warn("No spawn cell");                       // WARNING GameCore: No spawn cell
class Log {
public:
    static Log create(std::string_view facility) { return Log(facility); }
    template<class T> static Log create() { return Log(TypeName<T>()); }

    void info(std::string_view message) const { EngineLog::Write(LogLevel::info, facility, message); }
    void warn(std::string_view message) const { EngineLog::Write(LogLevel::warning, facility, message); }
    void error(std::string_view message) const { EngineLog::Write(LogLevel::error, facility, message); }
    // These add a space and the error's text to the message.
    void info(std::string_view message, const std::exception_ptr& e) const { info(With(message, e)); }
    void warn(std::string_view message, const std::exception_ptr& e) const { warn(With(message, e)); }
    void error(std::string_view message, const std::exception_ptr& e) const { error(With(message, e)); }

private:
    explicit Log(std::string_view facility) : facility(facility) {}
    static std::string With(std::string_view message, const std::exception_ptr& e);
    std::string facility;
};
