#include "engine/files/Files.h"
#include <SDL.h>
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include "engine/Errors.h"

static std::string dataFolder;

const std::string& Files::DataFolder() {
    if (dataFolder.empty()) {
        char* own = SDL_GetPrefPath("", "Cloverbay");
        if (!own) throw IoError(std::string("No folder for the player's data: ") + SDL_GetError());
        std::string folder = own;
        SDL_free(own);
        SetDataFolder(std::move(folder));
    }
    return dataFolder;
}

void Files::SetDataFolder(std::string folder) {
    while (folder.size() > 1 && folder.ends_with('/')) folder.pop_back();
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (error) throw IoError(folder + ": " + error.message(), error.value());
    dataFolder = std::move(folder);
}

std::optional<std::string> Files::Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        if (errno == ENOENT) return std::nullopt;
        throw IoError(path + ": " + std::strerror(errno), errno);
    }
    std::string content;
    char buffer[1 << 16];
    while (file.read(buffer, sizeof buffer) || file.gcount()) content.append(buffer, static_cast<size_t>(file.gcount()));
    if (file.bad()) throw IoError(path + ": " + std::strerror(errno), errno);
    return content;
}

std::string Files::ReadOrFail(const std::string& path) {
    auto text = Read(path);
    if (!text) throw IoError(path + ": can't be read, there is no such file");
    return std::move(*text);
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (auto& entry : std::filesystem::directory_iterator(folder, error))
        if (entry.is_regular_file(error)) names.push_back(entry.path().filename().string());
    std::ranges::sort(names);
    return names;
}

bool Files::Delete(const std::string& path) {
    std::error_code error;
    const bool wasThere = std::filesystem::remove(path, error);
    if (error) throw IoError(path + ": " + error.message(), error.value());
    return wasThere;
}
