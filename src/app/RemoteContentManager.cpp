#include "app/RemoteContentManager.h"
#include "engine/Files.h"
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"

RemoteContentManager::Mode RemoteContentManager::ReadMode() const { return Files::Read(modePath) == "dev" ? Mode::dev : Mode::prod; }

void RemoteContentManager::AdmSetMode(Mode newMode) {
    if (newMode == Mode::dev) FileUtils::WriteAllText(modePath, "dev");
    else Files::Delete(modePath);
    mode = newMode;
}
const std::string& RemoteContentManager::BaseAddress() const {
    const GameSettings& settings = GameSettings::Get();
    return mode == Mode::dev ? settings.remoteContentDevUrl : settings.remoteContentUrl;
}
