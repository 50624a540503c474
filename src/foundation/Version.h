#pragma once
#include <compare>
#include <string>
#include <string_view>
#include "engine/Fields.h"

// A version of the game, "2.14.1": two to four numbers. A part that was not given is −1, so that 2.14 comes before 2.14.0.
struct Version {
    int major = 0, minor = 0, build = -1, revision = -1;

    static Version Parse(std::string_view text); // throws ArgumentError if it isn't a version
    std::string ToString() const;
    friend auto operator<=>(const Version&, const Version&) = default;

    FIELDS(("_Major", major), ("_Minor", minor), ("_Build", build), ("_Revision", revision))
};
