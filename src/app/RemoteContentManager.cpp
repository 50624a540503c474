#include "app/RemoteContentManager.h"
#include <algorithm>
#include <filesystem>
#include <ranges>
#include <sstream>
#include "engine/Clock.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"
#include "foundation/encoding/Md5.h"

namespace fs = std::filesystem;

static const Log logger = Log::create<RemoteContentManager>();

static std::string AddressOf(RemoteContentManager::Mode mode) {
    const GameSettings& settings = GameSettings::Get();
    const std::string& address = mode == RemoteContentManager::Mode::dev ? settings.remoteContentDevUrl : settings.remoteContentUrl;
    return OnlySafeAddress(address, "Content from a server", logger);
}

RemoteContentManager::RemoteContentManager(const std::string& dataFolder)
    : modePath(dataFolder + "/content-source"),
      mode(ReadMode()),
      server(AddressOf(mode)),
      folder(dataFolder + "/RemoteContent/" + Md5(server)),
      http("RemoteContentManager", 1, dataFolder) {
    std::error_code none;
    // Removes the content of other servers and of older versions.
    for (auto& other : fs::directory_iterator(fs::path(folder).parent_path(), none))
        if (other.path() != folder) fs::remove_all(other.path(), none);
    if (server.empty()) return;
    auto folders = Resources::SetFolders({});
    folders.insert(folders.begin(), folder);
    Resources::SetFolders(std::move(folders));
    Content::SetSource([this](std::string address, bool isHere, LoadState& state) { return Fetch(std::move(address), isHere, state); });
}
RemoteContentManager::~RemoteContentManager() {
    StopAll();
    if (server.empty()) return;
    InstallUpdates(); // so that the next start finds the updates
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

// Reads the server's list of files, in the format of md5sum. If that fails, the game continues with the content that it has.
Task<> RemoteContentManager::ReadList() {
    readAt = Clock::RealTime();
    std::map<std::string, std::string> files;
    try {
        std::istringstream lines(co_await http.Get(server + "/files.md5", false, patience));
        for (std::string line; std::getline(lines, line);) {
            if (line.size() < 35 || line.find_first_not_of("0123456789abcdef") != 32 || line.find("..") != std::string::npos)
                throw InvalidOperationError("files.md5 has a line that isn't in the format of md5sum: " + line.substr(0, 100));
            files[line.substr(34)] = line.substr(0, 32);
        }
        if (files.empty()) throw InvalidOperationError("files.md5 is empty");
    } catch (const Error&) {
        logger.warn("The content server's list of files can't be loaded:", std::current_exception());
        co_return;
    }
    list = std::move(files);
    isListNew = true;
}

// Whether a file belongs to an address: its scene, its template, the file itself, or a file in the folder of that name.
static bool IsOf(const std::string& address, const std::string& file) {
    return file == "scenes/" + address + ".json" || file == "templates/" + address + ".json" || file == address ||
           file.starts_with(address + "/");
}

static bool IsHere(const std::pair<const std::string, std::string>& listed) {
    return Md5(Resources::LoadText(listed.first).value_or("")) == listed.second;
}

static std::string UrlOf(const std::string& file) {
    std::string url;
    for (const auto& part : fs::path(file)) url += "/" + EscapeForUrl(part.string());
    return url;
}

// Downloads all new files of an address or none, because a new scene may need a new picture.
Task<> RemoteContentManager::Download(std::string address, bool isHere, LoadState& state) {
    auto isOfIt = [&](auto& entry) { return IsOf(address, entry.first); };
    const bool isListOld = Clock::RealTime() > readAt + listLasts || (!isHere && std::ranges::none_of(list, isOfIt));
    if (!reading || (reading->IsDone() && isListOld)) reading = Start(ReadList());
    co_await *reading;
    std::vector<File> files;
    for (auto& listed : list | std::views::filter(isOfIt))
        if (!IsHere(listed)) files.push_back({listed.first, listed.second, ""});
    for (File& file : files) {
        file.bytes = co_await http.Get(server + UrlOf(file.name), false, filePatience);
        if (Md5(file.bytes) != file.md5) throw IoError(file.name + " doesn't have the checksum that files.md5 lists");
        state.progress += (0.9f - state.progress) / static_cast<float>(files.size());
    }
    if (!files.empty()) arrived[address] = std::move(files);
}
Task<> RemoteContentManager::LookForNewer(std::string address) {
    LoadState unseen;
    try {
        co_await Download(address, true, unseen);
    } catch (const CancelledError&) {
        throw;
    } catch (const Error&) {
        logger.warn(address + " can't be updated:", std::current_exception());
    }
    coming.erase(address);
}

// Stores files in the order of their names. So pictures are there before the scenes and templates that show them, even after a crash.
void RemoteContentManager::InstallUpdates() {
    const bool isAnythingNew = std::exchange(isListNew, false) || !arrived.empty();
    for (auto& [address, files] : std::exchange(arrived, {})) {
        try {
            for (const File& file : files) AtomicWrite(folder + "/" + file.name, file.bytes, Flush::later);
        } catch (const IoError&) {
            logger.warn(address + " can't be stored:", std::current_exception());
        }
        // The scene and the template must be read again even if only a picture is new.
        for (const std::string kind : {"scenes/", "templates/"}) Resources::Reload(kind + address + ".json");
    }
    if (isAnythingNew) Forget([this](auto& file) { return !IsWanted(file); });
}
// Whether a downloaded file is still needed: the server has it, or an older scene or template uses it until the newer one arrives.
bool RemoteContentManager::IsWanted(const std::string& file) const {
    if (list.contains(file)) return true;
    for (fs::path address = fs::path(file).parent_path(); !address.empty(); address = address.parent_path())
        for (const std::string kind : {"scenes/", "templates/"})
            if (const auto newer = list.find(kind + address.string() + ".json"); newer != list.end() && !IsHere(*newer)) return true;
    return false;
}
void RemoteContentManager::Forget(const std::function<bool(const std::string& file)>& isGone) {
    std::error_code none; // errors are ignored: a file that can't be removed stays
    std::vector<std::string> gone;
    for (auto& entry : fs::recursive_directory_iterator(folder, none)) {
        std::string file = entry.path().lexically_relative(folder).generic_string();
        if (entry.is_regular_file() && isGone(file)) gone.push_back(std::move(file));
    }
    for (auto& file : gone) {
        fs::remove(folder + "/" + file, none);
        Resources::Reload(file);
    }
}

// A downloaded file may be made for another version, lack a picture, or be empty after a power cut. Then it is removed, and the
// content that ships with the game is used. Returns false if the game ships without this content.
bool RemoteContentManager::CanBeRead(const std::string& address) {
    auto isDownloaded = [&](const std::string& file) { return Resources::FindFile(file).value_or("").starts_with(folder); };
    try {
        const Sprite::PackagedFiles whole; // while this object exists, a missing picture is an error
        if (isDownloaded("templates/" + address + ".json")) Resources::LoadTemplate(address);
        if (isDownloaded("scenes/" + address + ".json")) Resources::LoadScene(address);
        return true;
    } catch (const Error&) {
        logger.error(address + " can't be read:", std::current_exception());
        Forget([&](auto& file) { return IsOf(address, file); });
        std::erase_if(list, [&](auto& entry) { return IsOf(address, entry.first); });
        return Resources::Has(address);
    }
}

// Content that is already on this device is used immediately. A newer version is downloaded in the background and shown the next
// time.
Task<> RemoteContentManager::Fetch(std::string address, bool isHere, LoadState& state) {
    InstallUpdates();
    if (isHere && CanBeRead(address)) {
        if (coming.insert(address).second) Start(LookForNewer(address));
        co_return;
    }
    try {
        co_await Download(address, false, state);
    } catch (const Error&) {
        reading.reset(); // the server may have changed since, so the next try reads the list again
        throw IoError(address + " did not arrive: " + MessageOf(std::current_exception()));
    }
    InstallUpdates();
    if (!CanBeRead(address)) throw InvalidOperationError(address + " can't be read");
}
