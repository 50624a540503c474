#include "foundation/GameSettings.h"
#include <optional>
#include "engine/WebRequest.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "foundation/Log.h"

static std::optional<GameSettings> settings;

static GameSettings Load() {
    const std::optional<std::string> text = Resources::LoadText("settings.json");
    if (!text) throw IoError("settings.json is missing among the game's content");
    const JsonValue json = JsonValue::Parse(*text, "settings.json");
    GameSettings loaded;
    ReadJson(json, loaded);
    if (const JsonValue* version = json.Find("version")) loaded.version = Version::Parse(version->Text());
    return loaded;
}

const GameSettings& GameSettings::Get() {
    if (!settings) settings = Load();
    return *settings;
}
void GameSettings::UseStore(const std::string& store) {
    GameSettings changed = Get();
    changed.store = store;
    Set(std::move(changed));
}
void GameSettings::UseServer(const std::string& address) {
    GameSettings changed = Get();
    for (std::string* server : {&changed.gameServer, &changed.eventsUrl, &changed.reportsServer, &changed.reportsDevServer,
                                &changed.offersServer, &changed.profilesServer, &changed.avatarsServer, &changed.levelServer})
        if (server->empty()) *server = address;
    // The key of the test server.
    if (changed.offersKey.empty()) changed.offersKey = "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f";
    Set(std::move(changed));
}
void GameSettings::Set(GameSettings other) { settings = std::move(other); }

std::string OnlySafeAddress(const std::string& address, const std::string& whose, const Log& log) {
    if (address.empty() || IsSafeAddress(address)) return address;
    log.error(whose + " needs an https address, not " + address);
    return "";
}
