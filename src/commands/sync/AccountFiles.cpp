#include "commands/sync/AccountFiles.h"
#include <array>
#include <filesystem>
#include <ranges>
#include "foundation/Log.h"
#include "foundation/encoding/Md5.h"
#include "player/state/Constants.h"

static const Log filesLog = Log::create("AccountFiles");

// The save is the last file to be moved away, and the first to be moved back. So if the game is killed in between, the player
// still finds the save in one of the two places.
static const std::array<std::string, 5> belongings = {
    AccountFiles::personalOffers, AccountFiles::offerClicks, Constants::ServerAnswersFileName,
    std::string(Constants::PlayerProgressFileName) + ".previous", Constants::PlayerProgressFileName};

// The account's name comes from a server, and not every name is valid for a folder.
static std::string FolderOf(const std::string& dataFolder, const std::string& account) { return dataFolder + "/accounts/" + Md5(account); }

static void Move(const std::string& name, const std::string& from, const std::string& to) {
    const std::string file = from + "/" + name;
    if (!std::filesystem::exists(file)) return;
    std::error_code error;
    std::filesystem::create_directories(to, error);
    std::filesystem::rename(file, to + "/" + name, error);
    if (error) filesLog.error(fmt::format("{} can't be moved to {}: {}", file, to, error.message()));
}

void AccountFiles::PutAway(const std::string& dataFolder, const std::string& account) {
    for (const std::string& name : belongings) Move(name, dataFolder, FolderOf(dataFolder, account));
}
void AccountFiles::TakeBack(const std::string& dataFolder, const std::string& account) {
    for (const std::string& name : belongings | std::views::reverse) Move(name, FolderOf(dataFolder, account), dataFolder);
}
