#include "player/state/PlayerSave.h"
#include <filesystem>
#include <fstream>
#include "foundation/EncryptHelper.h"
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"

static const Log saveLog = Log::create("PlayerSave");

void PlayerProgressMigrationZq::Migrate(PlayerDto& dto) {
    const Version levelsFromOne{1, 3};
    const Version& application = GameSettings::Get().version;
    Version saved = dto.versionCurrent ? Version::Parse(*dto.versionCurrent) : application;
    if (saved >= levelsFromOne || application < levelsFromOne) {
        return;
    }
    Log::create("PlayerProgressMigrationZq").info("Migrating to level1");
    if (dto.levels) {
        for (ZqLevelDto& level : *dto.levels) {
            ++level.id;
        }
    }
    for (BuildingDto& building : dto.buildings) {
        if (building.levelId) {
            ++*building.levelId;
        }
    }
    dto.versionCurrent = levelsFromOne.ToString();     // or the next read would shift the levels once more
}

// With numbers near the ends of their type the next sum would overflow. Whoever sent them, no game has reached them.
template<class T> static void HoldNumbers(T& value) {
    if constexpr (std::same_as<T, int>) {
        value = std::clamp(value, -PlayerDto::greatestCount, PlayerDto::greatestCount);
    } else if constexpr (std::same_as<T, int64_t>) {
        value = std::clamp(value, -PlayerDto::greatestTime, PlayerDto::greatestTime);
    } else if constexpr (HasFields<T>) {
        T::EachField(value, [](FieldKey key, auto& member) {
            if (key.name != "purchaseId" && key.name != "groupId") {           // any number will do for a name
                HoldNumbers(member);
            }
        });
    } else if constexpr (requires { value.has_value(); *value; }) {
        if (value) {
            HoldNumbers(*value);
        }
    } else if constexpr (requires { typename T::mapped_type; value.begin(); }) {
        for (auto& [key, item] : value) {
            HoldNumbers(item);
        }
    } else if constexpr (requires { value.emplace_back(); }) {
        for (auto& item : value) {
            if constexpr (!std::same_as<decltype(item), int&>) {   // a list of ids: nobody adds to them
                HoldNumbers(item);
            }
        }
    }
}

PlayerDto DeserializeToDto(const std::string& text) {
    PlayerDto dto = JsonHelper::Deserialize<PlayerDto>(text);
    HoldNumbers(dto);
    PlayerProgressMigrationZq::Migrate(dto);
    return dto;
}

std::unique_ptr<Player> DeserializePlayer(const Platform& platform, const std::string& text) {
    return std::make_unique<Player>(platform, DeserializeToDto(text));
}

PlayerSave::PlayerSave(std::string dataFolder, Notices& notices)
    : folder(std::move(dataFolder)), path(folder + "/" + Constants::PlayerProgressFileName), lock(folder), notices(notices) {
    UsesZeroPlayer();
}

bool PlayerSave::UsesZeroPlayer() const {
    return useZeroPlayer = useZeroPlayer || std::filesystem::exists(folder + "/use-zero-player");
}

std::string PlayerSave::ReadText(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    if (!file) {
        throw IoError(fmt::format("Cannot read {}: {}", path, std::strerror(errno)), errno);
    }
    return EncryptHelper::DecryptJson(bytes);
}

std::optional<PlayerSave::Loaded> PlayerSave::LoadLocalPlayerIfExists(const Platform& platform) {
    if (UsesZeroPlayer() || !std::filesystem::exists(path)) {
        return std::nullopt;
    }
    try {
        std::string text = ReadText(path);
        auto player = DeserializePlayer(platform, text);
        if (player->curClientVer > GameSettings::Get().version && JsonHelper::SerializeToString(player->ToDto()) != text) {
            KeepAs("newer", fmt::format("Version {} has saved more than this one understands", player->curClientVer.ToString()));
        }
        return Loaded{std::move(text), std::move(player)};
    } catch (const std::exception& error) {
        SetAside(error.what());
        return std::nullopt;
    }
}

void PlayerSave::KeepAs(const std::string& name, const std::string& reason) {
    const std::string kept = FileUtils::FreeName(path, name);
    std::error_code error;
    std::filesystem::create_hard_link(path, kept, error);          // a new save takes the old name and leaves this one
    if (error) {
        std::filesystem::copy_file(path, kept, error);             // not every disk knows two names for a file
    }
    if (error) {
        saveLog.error(fmt::format("{}. The save can't be kept: {}", reason, error.message()));
    } else {
        saveLog.warn(fmt::format("{}. The save is kept as {}", reason, kept));
    }
}

void PlayerSave::SetAside(const std::string& reason) {
    std::error_code error;
    const std::string aside = FileUtils::SetAside(path, error);
    if (error) {
        throw IoError(
            fmt::format("The save can't be read ({}) and can't be set aside: {}", reason, error.message()), error.value());
    }
    saveLog.error(fmt::format("The save can't be read: {}. It is kept as {}", reason, aside));
    notices.OnSaveTrouble(SaveTrouble::unreadable, reason);
}

void PlayerSave::SavePlayerProgress(const Player& player, bool syncToServer, bool forceSync) {
    if (UsesZeroPlayer()) {
        return;
    }
    PlayerDto dto = player.ToDto();
    if (syncToServer && syncPlayerProgress) {
        syncPlayerProgress(dto, forceSync);
    }
    Write(dto);
}

bool PlayerSave::Replace(const Player& player) {
    PlayerDto dto = player.ToDto();
    if (UsesZeroPlayer() || !Write(dto)) {
        return false;
    }
    if (syncPlayerProgress) {
        syncPlayerProgress(dto, true);
    }
    return true;
}

bool PlayerSave::Write(const PlayerDto& dto) {
    try {
        FileUtils::WriteAllBytes(path, EncryptHelper::Encrypt(JsonHelper::SerializeToString(dto)));
        failing = false;
    } catch (const IoError& error) {
        OnFailure(SaveTrouble::noAccess, error.what());
    } catch (const Error& error) {                     // the safe write's own word for a full disk
        OnFailure(SaveTrouble::diskFull, error.what());
    }
    return !failing;
}

void PlayerSave::OnFailure(SaveTrouble trouble, const std::string& reason) {
    saveLog.error(fmt::format("The player is not saved: {}", reason));
    if (!failing) {
        notices.OnSaveTrouble(trouble, reason);
    }
    failing = true;
}
