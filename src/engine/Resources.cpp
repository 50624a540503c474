#include "engine/Resources.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include "engine/JsonValue.h"
#include "engine/scene/TemplateReader.h"

namespace fs = std::filesystem;

static std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}

static std::vector<std::string> SplitFolders(std::string_view list) {
    std::vector<std::string> folders;
    while (!list.empty()) {
        size_t colon = list.find(':');
        folders.emplace_back(list.substr(0, colon));
        list.remove_prefix(colon == std::string_view::npos ? list.size() : colon + 1);
    }
    return folders;
}

static std::vector<std::string> folders = SplitFolders(CONTENT_DIRS);

struct TemplateFile {
    std::string path;                           // as it is written, without its ending
    std::string file;
    std::optional<JsonValue> content;
    Ref<SceneObject> made;
};
// By path in small letters.
static std::optional<std::map<std::string, TemplateFile>> templates;

static std::string ReadFile(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw IoError("Can't read " + file, errno);
    std::ostringstream text;
    text << stream.rdbuf();
    return std::move(text).str();
}

static std::map<std::string, TemplateFile>& TemplateFiles() {
    if (templates) return *templates;
    templates.emplace();
    for (auto& folder : folders) {
        fs::path root = fs::path(folder) / "templates";
        std::error_code none;
        for (auto& entry : fs::recursive_directory_iterator(root, none)) {
            if (entry.path().extension() != ".json") continue;
            std::string path = entry.path().lexically_relative(root).replace_extension().generic_string();
            auto [there, isNew] = templates->try_emplace(Lower(path), TemplateFile{path, entry.path().string(), {}, {}});
            if (!isNew && there->second.path != path && there->second.file.starts_with(root.string()))
                throw InvalidOperationError("Two templates differ only in letter case: " + path + " and " + there->second.path);
        }
    }
    return *templates;
}

static const JsonValue* ContentOf(TemplateFile& entry) {
    if (!entry.content) entry.content = JsonValue::Parse(ReadFile(entry.file), "templates/" + entry.path + ".json", JsonValue::Dialect::ours);
    return &*entry.content;
}

SceneObject* Resources::LoadTemplate(std::string_view path) {
    auto& files = TemplateFiles();
    auto found = files.find(Lower(path));
    if (found == files.end()) return nullptr;
    TemplateFile& entry = found->second;
    if (!entry.made) {
        TemplateReader reader([](const std::string& fragment) -> const JsonValue* {
            auto there = TemplateFiles().find(Lower(fragment));
            return there == TemplateFiles().end() ? nullptr : ContentOf(there->second);
        });
        entry.made = &reader.Read(entry.path, *ContentOf(entry));
    }
    return entry.made.get();
}

std::vector<std::string> Resources::TemplatePaths() {
    std::vector<std::string> paths;
    for (auto& [lower, entry] : TemplateFiles()) paths.push_back(entry.path);
    return paths;
}

std::optional<std::string> Resources::FindFile(std::string_view file) {
    fs::path inside = fs::path(file).lexically_normal();
    if (inside.is_absolute() || inside.begin() == inside.end() || *inside.begin() == "..") return std::nullopt;
    for (auto& folder : folders) {
        fs::path full = fs::path(folder) / inside;
        std::error_code none;
        if (fs::is_regular_file(full, none)) return full.string();
    }
    return std::nullopt;
}
std::optional<std::string> Resources::LoadText(std::string_view file) {
    auto full = FindFile(file);
    return full ? std::optional(ReadFile(*full)) : std::nullopt;
}
std::vector<std::string> Resources::ListFiles(std::string_view folder) {
    std::vector<std::string> files;
    for (auto& root : folders) {
        fs::path below = fs::path(root) / folder;
        std::error_code none;
        for (auto& entry : fs::recursive_directory_iterator(below, none))
            if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(below).generic_string());
    }
    std::ranges::sort(files);
    files.erase(std::ranges::unique(files).begin(), files.end());
    return files;
}

void Resources::SetFolders(std::vector<std::string> list) {
    folders = std::move(list);
    ForgetTemplates();
}
void Resources::ForgetTemplates() {
    if (templates)
        for (auto& [lower, entry] : *templates)
            if (entry.made) entry.made->Destroy();
    templates.reset();
}
