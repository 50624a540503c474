#pragma once
#include <filesystem>
#include <fstream>
#include <unistd.h>
#include "engine/Resources.h"

// Content that a test writes itself; it stands before the game's own and is gone at the end.
//
//     ContentFolder content("templates/Box.json", R"({"size": [100, 100]})");
struct ContentFolder {
    ContentFolder() {
        static int number = 0;
        folder = std::filesystem::temp_directory_path() / ("cloverbay-content-" + std::to_string(getpid()) + "-" + std::to_string(++number));
        former = Resources::SetFolders({});
        std::vector<std::string> all = former;
        all.insert(all.begin(), folder.string());
        Resources::SetFolders(all);
    }
    ContentFolder(const std::string& file, const std::string& text) : ContentFolder() { Write(file, text); }
    ~ContentFolder() {
        Resources::SetFolders(former);
        std::filesystem::remove_all(folder);
    }
    ContentFolder(const ContentFolder&) = delete;

    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file, std::ios::binary) << text;
        Resources::ForgetTemplates();
    }

private:
    std::filesystem::path folder;
    std::vector<std::string> former;
};
