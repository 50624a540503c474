#include "engine/Device.h"
#include <cstdlib>
#include <filesystem>
#include <sstream>
#include <unistd.h>
#include "engine/WebRequest.h"

// SDL_OpenURL reports success even if there is no browser.
bool Device::HasBrowser() {
#ifdef __linux__
    std::istringstream folders(std::getenv("PATH") ? std::getenv("PATH") : "");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (access((folder + "/xdg-open").c_str(), X_OK) == 0) return true;
    return false;
#else
    return true;
#endif
}
std::string Device::AddressOfOwnPage(const std::string& file) {
    std::string address = "file://";
    for (const auto& part : std::filesystem::absolute(file).relative_path()) address += "/" + EscapeForUrl(part.string());
    return address;
}
std::optional<std::string> Device::LaunchData() { return std::nullopt; }
void Device::NotifyPage(const std::string&, const std::string&) {}
void Device::AskPage(const std::string&, std::function<void(const std::string&)>) {}
