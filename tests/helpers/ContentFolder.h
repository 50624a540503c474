#pragma once
#include <filesystem>
#include <fstream>
#include "engine/files/Resources.h"
#include "tests/helpers/TempFolder.h"

// Content files that a test writes itself. They take precedence over the game's own and are deleted at the end.
//
//     ContentFolder content("templates/Box.json", R"({"size": [100, 100]})");
struct ContentFolder {
    ContentFolder() {
        former = Resources::SetFolders({});
        std::vector<std::string> all = former;
        all.insert(all.begin(), folder.Text());
        Resources::SetFolders(all);
    }
    ContentFolder(const std::string& file, const std::string& text) : ContentFolder() { Write(file, text); }
    ~ContentFolder() { Resources::SetFolders(former); }
    ContentFolder(const ContentFolder&) = delete;

    void Write(const std::string& file, const std::string& text) {
        std::filesystem::create_directories((folder.path / file).parent_path());
        std::ofstream(folder.path / file, std::ios::binary) << text;
        Resources::ForgetTemplates();
    }

private:
    const TempFolder folder;
    std::vector<std::string> former;
};
