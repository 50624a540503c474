#pragma once
#include <optional>
#include <string>

// What only this user may read on this machine, such as the token of a login: a file of its own that was never open to others.
namespace Secrets {
std::optional<std::string> Read(const std::string& name);
void Write(const std::string& name, const std::string& secret);     // empty: there is none any more
}
