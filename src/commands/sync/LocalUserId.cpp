#include "commands/sync/LocalUserId.h"
#include <filesystem>
#include <fstream>
#include <random>
#include "engine/Device.h"
#include "engine/json/JsonRecord.h"
#include "foundation/FileUtils.h"
#include "foundation/Log.h"
#include "foundation/encoding/EncryptHelper.h"
#include "foundation/encoding/Md5.h"
#include "player/state/Constants.h"

struct LocalUserIdDto {
    std::string userId;
    FIELDS(userId)
};
JSON_RECORD(LocalUserIdDto)

static std::string ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// Returns an id for this data folder on this machine. It is computed from /etc/machine-id, so that it is the same at each start
// even if it can't be stored. Without that file, the id is random.
static std::string MakeDeviceId(const std::string& dataFolder) {
    std::string machine = ReadFile("/etc/machine-id");
    if (machine.empty()) {
        std::random_device random;
        for (int i = 0; i < 4; ++i) machine += fmt::format("{:08x}", random());
    }
    std::error_code ignored;
    return Md5(fmt::format("{} {}", machine, std::filesystem::weakly_canonical(dataFolder, ignored).string()));
}

// If the system provides no id, one is made and stored beside the save.
static std::string GetDeviceId(const std::string& dataFolder) {
    std::string id = Device::UniqueId();
    std::string path = dataFolder + "/DeviceId";
    if (id.empty()) id = ReadFile(path);
    if (id.empty()) {
        id = MakeDeviceId(dataFolder);
        try {
            FileUtils::WriteAllText(path, id);
        } catch (const std::exception& error) {
            Log::create("LocalUserId").warn(fmt::format("The device's id can't be stored: {}", error.what()));
        }
    }
    return id;
}

static const char* GetPrefix(const Platform& platform) {
    if (platform.isAndroid || platform.isIos) return "mob-";
    if (platform.isWsa) return "wsa-";
    if (platform.isStandalone) return "desk-";
    return platform.isWebgl ? "web-" : "other-";
}

LocalUserIdProperty::LocalUserIdProperty(const Platform& platform, std::string dataFolder)
    : path(dataFolder + "/" + Constants::LocalUserIdFileName),
      defaultPlayerId(GetPrefix(platform) + GetDeviceId(dataFolder)) {}

std::string LocalUserIdProperty::ReadOrDefault() const {
    try {
        std::string userId = EncryptHelper::Deserialize<LocalUserIdDto>(ReadFile(path)).userId;
        return userId.empty() ? defaultPlayerId : userId;
    } catch (const std::exception&) {
        return defaultPlayerId;
    }
}

void LocalUserIdProperty::Write(const std::string& userId) const {
    FileUtils::WriteAllBytes(path, EncryptHelper::Serialize(LocalUserIdDto{userId}));
}
