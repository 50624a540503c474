#pragma once
#include <optional>
#include <string>

// Stores secrets such as login tokens, each in a file of its own that no other user of this machine can ever read.
namespace Secrets {
std::optional<std::string> Read(const std::string& name);
void Write(const std::string& name, const std::string& secret); // an empty secret deletes the file
}
