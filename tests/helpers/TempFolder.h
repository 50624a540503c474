#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder that no other program uses or has used. It is deleted together with this object.
struct TempFolder {
    TempFolder() = default;
    ~TempFolder() { std::filesystem::remove_all(path); }
    TempFolder(const TempFolder&) = delete;
    std::string Text() const { return path.string(); }
    std::string operator/(const std::string& name) const { return (path / name).string(); }

    const std::filesystem::path path = [] {
        std::string name = (std::filesystem::temp_directory_path() / "cloverbay-XXXXXX").string();
        if (!mkdtemp(name.data()))
            throw std::filesystem::filesystem_error("Can't create a temporary folder", name,
                                                    std::error_code(errno, std::generic_category()));
        return name;
    }();
};
