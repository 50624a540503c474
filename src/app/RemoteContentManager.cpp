#include "app/RemoteContentManager.h"
#include <filesystem>
#include <sstream>
#include "engine/AtomicWrite.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"
#include "foundation/Md5.h"

namespace fs = std::filesystem;

static const Log logger = Log::create<RemoteContentManager>();

static std::string AddressOf(RemoteContentManager::Mode mode) {
    const GameSettings& settings = GameSettings::Get();
    const std::string& address = mode == RemoteContentManager::Mode::dev ? settings.remoteContentDevUrl : settings.remoteContentUrl;
    if (address.empty() || IsSafeAddress(address)) return address;
    logger.error("Content can't come from " + address + ": that is no https address");
    return "";
}

RemoteContentManager::RemoteContentManager(const std::string& dataFolder)
    : modePath(dataFolder + "/content-source"),
      mode(ReadMode()),
      server(AddressOf(mode)),
      folder(dataFolder + "/RemoteContent/" + Md5(server)),
      http("RemoteContentManager", 1, dataFolder) {
    if (server.empty()) return;
    std::error_code none;
    for (auto& other : fs::directory_iterator(fs::path(folder).parent_path(), none))           // of another server, or an older program's
        if (other.path() != folder) fs::remove_all(other.path(), none);
    auto folders = Resources::SetFolders({});
    folders.insert(folders.begin(), folder);
    Resources::SetFolders(std::move(folders));
    Content::SetSource([this](std::string address, bool isHere, LoadState& state) { return Bring(std::move(address), isHere, state); });
}
RemoteContentManager::~RemoteContentManager() {
    StopAll();
    if (server.empty()) return;
    Content::SetSource(nullptr);
    auto folders = Resources::SetFolders({});
    std::erase(folders, folder);
    Resources::SetFolders(std::move(folders));
}

RemoteContentManager::Mode RemoteContentManager::ReadMode() const { return Files::Read(modePath) == "dev" ? Mode::dev : Mode::prod; }

void RemoteContentManager::AdmSetMode(Mode newMode) {
    if (newMode == Mode::dev) FileUtils::WriteAllText(modePath, "dev");
    else Files::Delete(modePath);
    mode = newMode;
}

// As md5sum writes it. Without one, what is here goes on.
Task<> RemoteContentManager::ReadList() {
    readAt = Clock::RealTime();
    std::map<std::string, std::string> files;
    try {
        std::istringstream lines(co_await http.Get(server + "/files.md5", false, patience));
        for (std::string line; std::getline(lines, line);) {
            if (line.size() < 35 || line.find_first_not_of("0123456789abcdef") != 32 || line.find("..") != std::string::npos)
                throw InvalidOperationError("files.md5 has a line that is none of md5sum's: " + line.substr(0, 100));
            files[line.substr(34)] = line.substr(0, 32);
        }
        if (files.empty()) throw InvalidOperationError("files.md5 is empty");
    } catch (const Error&) {
        logger.warn("No news of content:", std::current_exception());
        readAt += 9 * listLasts;                        // nobody waits for a silent server each minute
        co_return;
    }
    list = std::move(files);
    Forget([this](auto& file) { return !list.contains(file); });
}

void RemoteContentManager::Forget(const std::function<bool(const std::string& file)>& isGone) {
    std::error_code none;
    std::vector<std::string> gone;
    for (auto& entry : fs::recursive_directory_iterator(folder, none)) {
        std::string file = entry.path().lexically_relative(folder).generic_string();
        if (entry.is_regular_file() && isGone(file)) gone.push_back(std::move(file));
    }
    for (auto& file : gone) {
        Files::Delete(folder + "/" + file);
        Resources::ReadAnew(file);
    }
}

// Its scene, its template, and all files below its name.
static bool IsOf(const std::string& address, const std::string& file) {
    return file == "scenes/" + address + ".json" || file == "templates/" + address + ".json" || file == address ||
           file.starts_with(address + "/");
}

// All of an address or nothing: a new scene may need a new picture.
Task<> RemoteContentManager::Bring(std::string address, bool isHere, LoadState& state) {
    const bool isOld = reading && reading->IsDone() && (Clock::RealTime() > readAt + listLasts || (list.empty() && !isHere));
    if (!reading || isOld) reading = Start(ReadList());
    co_await *reading;
    struct File {
        std::string name, md5, bytes;
    };
    std::vector<File> files;
    for (auto& [name, md5] : list)
        if (IsOf(address, name) && Md5(Resources::LoadText(name).value_or("")) != md5) files.push_back({name, md5, ""});
    try {
        for (File& file : files) {
            file.bytes = co_await http.Get(server + "/" + file.name, false, isHere ? patience : 0);
            if (Md5(file.bytes) != file.md5) throw IoError(file.name + " isn't what the list says");
            state.progress += (0.9f - state.progress) / static_cast<float>(files.size());
        }
        for (const File& file : files) {
            AtomicWrite(folder + "/" + file.name, file.bytes, Flush::later);
            Resources::ReadAnew(file.name);
        }
    } catch (const Error&) {
        if (!isHere) throw IoError(address + " did not arrive: " + MessageOf(std::current_exception()));
        logger.warn(address + " stays as it was:", std::current_exception());
        for (const File& file : files) list.erase(file.name);       // until the next list
    }
    // It may be made for another program, or a power cut has emptied a file. What ships can be read.
    try {
        Resources::LoadTemplate(address);
        Resources::LoadScene(address);
    } catch (const Error&) {
        Forget([&](auto& file) { return IsOf(address, file); });
        std::erase_if(list, [&](auto& entry) { return IsOf(address, entry.first); });
        if (!Resources::Has(address)) throw;
        logger.error(address + " is used as it ships:", std::current_exception());
    }
}
