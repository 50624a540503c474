#pragma once
#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

// Uses another time zone, such as "CET-1CEST,M3.5.0,M10.5.0/3", as long as this object exists.
class InTimeZone {
public:
    explicit InTimeZone(const std::string& zone) { Set(zone); }
    ~InTimeZone() { Set(before); }
    InTimeZone(const InTimeZone&) = delete;

private:
    static std::optional<std::string> Now() {
        const char* zone = getenv("TZ");
        return zone ? std::optional<std::string>(zone) : std::nullopt;
    }
    static void Set(const std::optional<std::string>& zone) {
        zone ? setenv("TZ", zone->c_str(), 1) : unsetenv("TZ");
        tzset();
    }
    const std::optional<std::string> before = Now();
};
