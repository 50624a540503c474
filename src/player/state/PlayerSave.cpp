#include "player/state/PlayerSave.h"
#include <filesystem>
#include <fstream>
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/encoding/EncryptHelper.h"
#include "foundation/encoding/Md5.h"
#include "player/state/Constants.h"

static const Log saveLog = Log::create("PlayerSave");

void PlayerProgressMigrationZq::Migrate(PlayerDto& dto) {
    const Version levelsFromOne{1, 3};
    const Version& application = GameSettings::Get().version;
    Version saved = dto.versionCurrent ? Version::Parse(*dto.versionCurrent) : application;
    if (saved >= levelsFromOne || application < levelsFromOne) return;
    Log::create("PlayerProgressMigrationZq").info("Migrating to level1");
    if (dto.levels)
        for (ZqLevelDto& level : *dto.levels) ++level.id;
    for (BuildingDto& building : dto.buildings)
        if (building.levelId) ++*building.levelId;
    dto.versionCurrent = levelsFromOne.ToString(); // otherwise the next load would shift the levels again
}

// Clamps all numbers, because a number close to the limit of its type would overflow at the next addition. No real game reaches such
// numbers.
template<class T> static void ClampNumbers(T& value) {
    if constexpr (std::same_as<T, int>) {
        value = std::clamp(value, -PlayerDto::greatestCount, PlayerDto::greatestCount);
    } else if constexpr (std::same_as<T, int64_t>) {
        value = std::clamp(value, -PlayerDto::greatestTime, PlayerDto::greatestTime);
    } else if constexpr (HasFields<T>) {
        T::EachField(value, [](FieldKey key, auto& member) {
            if (key.name != "purchaseId" && key.name != "groupId") // these are ids, so any number is valid
                ClampNumbers(member);
        });
    } else if constexpr (requires { value.has_value(); }) {
        if (value) ClampNumbers(*value);
    } else if constexpr (requires { typename T::mapped_type; }) {
        for (auto& [key, item] : value) ClampNumbers(item);
    } else if constexpr (requires { value.emplace_back(); }) {
        for (auto& item : value)
            if constexpr (!std::same_as<decltype(item), int&>) // lists of int are never added up; most contain ids
                ClampNumbers(item);
    }
}

PlayerDto DeserializeToDto(const std::string& text) {
    PlayerDto dto = JsonHelper::Deserialize<PlayerDto>(text);
    ClampNumbers(dto);
    PlayerProgressMigrationZq::Migrate(dto);
    return dto;
}

std::unique_ptr<Player> DeserializePlayer(const Platform& platform, const std::string& text) {
    return std::make_unique<Player>(platform, DeserializeToDto(text));
}

// ---- the file. The state is followed by a checksum, because JSON with a flipped bit may still be readable but describe another
// state. Saves of older versions have no checksum.

static constexpr std::string_view beforeSum = ",\"sum\":\"", behindSum = "\"}";

static std::string FileOf(const PlayerDto& dto) {
    std::string json = JsonHelper::SerializeToString(dto);
    json.pop_back();
    const std::string sum = Md5(json);
    return EncryptHelper::Encrypt(json.append(beforeSum).append(sum).append(behindSum));
}

static std::string WithoutSum(std::string json, bool checksSum) {
    const size_t length = beforeSum.size() + 32 + behindSum.size(), end = json.size() - std::min(length, json.size());
    if (json.compare(end, beforeSum.size(), beforeSum) != 0) return json;
    const std::string sum = json.substr(end + beforeSum.size(), 32);
    json.resize(end);
    if (checksSum && Md5(json) != sum) throw Error("Its checksum is wrong");
    return json + '}';
}

// Removes the journal, which may be most of the file and which only the game server needs. The result says instead that one entry was
// skipped, so that the server receives the whole state.
static std::string WithoutJournal(std::string json) {
    const size_t start = json.find("\"patchInfo\":"), end = json.find("\"language\":", start);
    return end == json.npos ? json : json.replace(start, end - start, "\"patchInfo\":{\"skippedPatchesCount\":1},");
}

static std::string ReadJson(const std::string& path, bool checksSum) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    if (!file) throw IoError(fmt::format("Cannot read {}: {}", path, std::strerror(errno)), errno);
    return WithoutSum(EncryptHelper::DecryptJson(bytes), checksSum);
}

std::string PlayerSave::ReadText(const std::string& path) { return ReadJson(path, true); }

PlayerSave::PlayerSave(std::string dataFolder, PlayerListener& playerListener)
    : folder(std::move(dataFolder)),
      path(folder + "/" + Constants::PlayerProgressFileName),
      previous(path + ".previous"),
      lock(folder),
      playerListener(playerListener) {
    UsesZeroPlayer();
}

bool PlayerSave::UsesZeroPlayer() const { return useZeroPlayer = useZeroPlayer || std::filesystem::exists(folder + "/use-zero-player"); }

std::optional<PlayerSave::Loaded> PlayerSave::LoadLocalPlayerIfExists(const Platform& platform) {
    if (UsesZeroPlayer()) return std::nullopt;
    std::map<std::string, std::string> broken; // file name → why the file can't be loaded
    std::optional<Loaded> loaded = LoadNewest(platform, broken);
    for (const auto& [file, reason] : broken) SetAside(file, reason);
    if (!loaded && !broken.empty()) {
        saveLog.error("No save can be read, so the game can't continue with the progress on this device");
        playerListener.OnSaveError(SaveError::unreadable, broken.begin()->second);
    }
    if (loaded && broken.empty() && loaded->player->curClientVer > GameSettings::Get().version &&
        JsonHelper::SerializeToString(loaded->player->ToDto()) != loaded->text) {
        KeepNewer(fmt::format("The save contains data that only the newer version {} can read", loaded->player->curClientVer.ToString()));
    }
    return loaded;
}

// Loads an undamaged save file; if there is none, whatever can still be read from a damaged one.
std::optional<PlayerSave::Loaded> PlayerSave::LoadNewest(const Platform& platform, std::map<std::string, std::string>& broken) const {
    for (const bool isWhole : {true, false}) {
        for (const std::string& file : {path, previous}) {
            if (!std::filesystem::exists(file)) continue;
            try {
                std::string text = isWhole ? ReadText(file) : WithoutJournal(ReadJson(file, false));
                if (!text.contains("\"userId\"") && !text.contains("\"items\"")) // any JSON object can be read, and becomes a new player
                    throw Error("It contains no player");
                auto player = DeserializePlayer(platform, text);
                if (file == previous || !isWhole)
                    saveLog.warn(fmt::format("The game continues with {}{}", file, isWhole ? "" : ", without its journal"));
                return Loaded{std::move(text), std::move(player)};
            } catch (const std::exception& error) {
                broken.emplace(file, error.what());
            }
        }
    }
    return std::nullopt;
}

// Gives a save file a second name, so that the old save still exists when a newer one is written under the first name.
static std::error_code HardLink(const std::string& file, const std::string& name) {
    std::error_code error;
    std::filesystem::create_hard_link(file, name, error);
    if (error) std::filesystem::copy_file(file, name, error); // not every file system supports hard links
    return error;
}

void PlayerSave::KeepNewer(const std::string& reason) const {
    const std::string kept = FileUtils::FreeName(path, "newer");
    if (const std::error_code error = HardLink(path, kept))
        saveLog.error(fmt::format("{}. The save can't be copied: {}", reason, error.message()));
    else saveLog.warn(fmt::format("{}. The save is kept as {}", reason, kept));
}

void PlayerSave::SaveBackup(const std::string& name, const Player& other, const std::string& reason) const {
    const std::string kept = FileUtils::FreeName(path, name);
    try {
        FileUtils::WriteAllBytes(kept, FileOf(other.ToDto()));
        saveLog.warn(fmt::format("{}. The other progress is kept as {}", reason, kept));
    } catch (const Error& error) {
        saveLog.error(fmt::format("{}. The other progress can't be saved: {}", reason, error.what()));
    }
}

void PlayerSave::SetAside(const std::string& file, const std::string& reason) {
    std::error_code error;
    const std::string aside = FileUtils::SetAside(file, error);
    if (error) throw IoError(fmt::format("The save can't be read ({}) and can't be renamed: {}", reason, error.message()), error.value());
    saveLog.error(fmt::format("The save can't be read: {}. It is kept as {}", reason, aside));
}

void PlayerSave::SavePlayerProgress(const Player& player, bool syncToServer, bool forceSync) {
    if (UsesZeroPlayer()) return;
    PlayerDto dto = player.ToDto();
    if (syncToServer && syncPlayerProgress) syncPlayerProgress(dto, forceSync);
    Write(dto);
}

bool PlayerSave::Replace(const Player& player) {
    PlayerDto dto = player.ToDto();
    if (UsesZeroPlayer() || !Write(dto)) return false;
    if (syncPlayerProgress) syncPlayerProgress(dto, true);
    return true;
}

bool PlayerSave::Write(const PlayerDto& dto) {
    const std::string bytes = FileOf(dto);
    if (std::filesystem::is_regular_file(path)) { // keeps the old save, so that one of the two is always intact
        std::error_code ignored;
        std::filesystem::remove(previous, ignored);
        HardLink(path, previous);
    }
    try {
        FileUtils::WriteAllBytes(path, bytes);
        failing = false;
    } catch (const IoError& error) {
        OnFailure(SaveError::noAccess, error.what());
    } catch (const Error& error) { // WriteAllBytes throws a plain Error if the disk is full
        OnFailure(SaveError::diskFull, error.what());
    }
    return !failing;
}

void PlayerSave::OnFailure(SaveError kind, const std::string& reason) {
    saveLog.error(fmt::format("The player can't be saved: {}", reason));
    if (!failing) playerListener.OnSaveError(kind, reason);
    failing = true;
}
