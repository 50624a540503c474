#include "engine/files/Resources.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include "engine/json/JsonRead.h"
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

// Templates and scenes are the same kind of file, in two folders.
struct ObjectFile {
    std::string path; // without ".json"; capital letters as in the name of the file
    std::string file, nameInMessages;
    std::optional<JsonValue> content;
    Ref<SceneObject> made;
};
struct ObjectFolder {
    const char* name;
    std::optional<std::map<std::string, ObjectFile>> files; // by lower-case path; nullopt if not read yet
    std::map<std::string, ObjectFile>& Files();
    ObjectFile* Find(std::string_view path);
};
static ObjectFolder templates{"templates", {}}, scenes{"scenes", {}};

static std::string ReadFile(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw IoError("Can't read " + file, errno);
    std::string text(fs::file_size(file), '\0'); // read in one go, for speed: the first frame needs the font and atlas.json
    if (!stream.read(text.data(), static_cast<std::streamsize>(text.size()))) throw IoError("Can't read " + file, errno);
    return text;
}

std::map<std::string, ObjectFile>& ObjectFolder::Files() {
    if (files) return *files;
    files.emplace();
    for (auto& folder : folders) {
        fs::path root = fs::path(folder) / name;
        std::error_code none;
        for (auto& entry : fs::recursive_directory_iterator(root, none)) {
            if (entry.path().extension() != ".json") continue;
            std::string path = entry.path().lexically_relative(root).replace_extension().generic_string();
            auto [there, isNew] =
                files->try_emplace(Lower(path), ObjectFile{path, entry.path().string(), fmt::format("{}/{}.json", name, path), {}, {}});
            if (!isNew && there->second.path != path && there->second.file.starts_with(root.string()))
                throw InvalidOperationError(fmt::format("Two {} differ only in letter case: {} and {}", name, path, there->second.path));
        }
    }
    return *files;
}
ObjectFile* ObjectFolder::Find(std::string_view path) {
    auto found = Files().find(Lower(path));
    return found == Files().end() ? nullptr : &found->second;
}

static const JsonValue& ContentOf(ObjectFile& entry) {
    if (!entry.content) entry.content = JsonValue::Parse(ReadFile(entry.file), entry.nameInMessages, JsonValue::Dialect::relaxed);
    return *entry.content;
}

static SceneObject* Make(ObjectFile* entry, const JsonValue& content) {
    if (!entry->made) {
        TemplateReader reader([](const std::string& fragment) -> const JsonValue* {
            ObjectFile* there = templates.Find(fragment);
            return there ? &ContentOf(*there) : nullptr;
        });
        entry->made = &reader.Read(entry->path, content);
    }
    return entry->made.get();
}

SceneObject* Resources::LoadTemplate(std::string_view path) {
    ObjectFile* entry = templates.Find(path);
    return entry ? Make(entry, ContentOf(*entry)) : nullptr;
}

std::vector<std::string> Resources::TemplatePaths() {
    std::vector<std::string> paths;
    for (auto& [lower, entry] : templates.Files()) paths.push_back(entry.path);
    return paths;
}

SceneObject* Resources::LoadScene(std::string_view path) {
    ObjectFile* entry = scenes.Find(path);
    if (!entry) return nullptr;
    if (entry->made) return entry->made.get();
    JsonValue objects = ContentOf(*entry);
    objects.Remove("pages");
    return Make(entry, objects);
}
std::vector<std::string> Resources::ScenePages(std::string_view path) {
    std::vector<std::string> pages;
    ObjectFile* entry = scenes.Find(path);
    if (entry)
        if (const JsonValue* wanted = ContentOf(*entry).Find("pages")) ReadJson(*wanted, pages);
    return pages;
}
bool Resources::HasScene(std::string_view path) { return scenes.Find(path) != nullptr; }
bool Resources::Has(std::string_view path) { return templates.Find(path) || scenes.Find(path) || FindFile(path); }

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

std::vector<std::string> Resources::SetFolders(std::vector<std::string> list) {
    ForgetTemplates();
    return std::exchange(folders, std::move(list));
}
void Resources::ForgetTemplates() {
    for (ObjectFolder* folder : {&templates, &scenes}) {
        if (folder->files)
            for (auto& [lower, entry] : *folder->files)
                if (entry.made) entry.made->Destroy();
        folder->files.reset();
    }
}
void Resources::Reload(std::string_view file) {
    for (ObjectFolder* folder : {&templates, &scenes}) {
        const std::string_view name = folder->name, ending = ".json";
        if (!folder->files || !file.starts_with(name) || !file.ends_with(ending)) continue;
        const std::string path(file.substr(name.size() + 1, file.size() - name.size() - 1 - ending.size()));
        if (const auto old = folder->files->extract(Lower(path)); old && old.mapped().made) old.mapped().made->Destroy();
        if (const auto there = FindFile(file)) folder->files->emplace(Lower(path), ObjectFile{path, *there, std::string(file), {}, {}});
    }
}
