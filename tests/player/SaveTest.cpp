#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>
#include "engine/SplitMix.h"
#include "foundation/encoding/EncryptHelper.h"
#include "player/state/PlayerSave.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/WithSettings.h"
#include "tests/player/TestPlayer.h"

namespace fs = std::filesystem;
using Lines = TestPlayer::Lines;

// A data folder of its own for each test.
struct SaveFolder : TempFolder {
    const WithSettings settings{[](GameSettings& settings) { settings.version = {2, 0, 0}; }};
    std::string Save() const { return path / "PlayerProgress"; }
    void Write(const std::string& bytes) { std::ofstream(Save(), std::ios::binary) << bytes; }
    std::string Read(const std::string& name = "PlayerProgress") {
        std::ifstream file(path / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
};

TEST_CASE("A player is still there after a restart") {
    SaveFolder folder;
    TestPlayer test;
    test.player.items.AddAmount(ItemId::coin, 77);
    Lines synced;
    {
        PlayerSave save(folder.path, test);
        CHECK(!save.LoadLocalPlayerIfExists(test.platform));
        save.syncPlayerProgress = [&](const PlayerDto& dto, bool force) { synced.push_back(dto.userId + (force ? "!" : "")); };
        save.SavePlayerProgress(test.player, false, false);
        save.SavePlayerProgress(test.player, true, true);
        CHECK(synced == Lines{"u1!"});
    }
    CHECK(folder.Read()[0] == 1);
    CHECK(folder.Read() != Containing("coin"));
    auto loaded = PlayerSave(folder.path, test).LoadLocalPlayerIfExists(test.platform);
    CHECK(loaded->text == test.Json());
    CHECK(loaded->player->items.GetCoins() == 77);
}

TEST_CASE("A plain save can be read, and the next one is scrambled") {
    SaveFolder folder;
    TestPlayer test;
    folder.Write(R"({"userId":"plain"})");
    PlayerSave save(folder.path, test);
    auto loaded = save.LoadLocalPlayerIfExists(test.platform);
    CHECK(loaded->player->userId == "plain");
    save.SavePlayerProgress(*loaded->player, true, false);
    CHECK(folder.Read()[0] == 1);
}

TEST_CASE("A save that can't be read is renamed and never overwritten") {
    SaveFolder folder;
    TestPlayer test;
    std::string whole = EncryptHelper::Encrypt(test.Json());
    PlayerSave save(folder.path, test);
    std::string broken[] = {"",    "\7foreign", whole.substr(0, whole.size() / 2), R"({"userId":)", R"({"versionCurrent":"new"})",
                            "[1]", "{}"};
    for (const std::string& bytes : broken) {
        test.events.clear();
        folder.Write(bytes);
        CHECK(!save.LoadLocalPlayerIfExists(test.platform));
        CHECK(test.events == Lines{"unreadable"});
        CHECK(!fs::exists(folder.Save()));
    }
    CHECK(folder.Read("PlayerProgress.unreadable") == broken[0]);
    CHECK(folder.Read("PlayerProgress.unreadable-2") == broken[1]);
    CHECK(folder.Read("PlayerProgress.unreadable-6") == broken[5]);
}

TEST_CASE("One flipped bit in the save file costs the player the last step at most") {
    SaveFolder folder;
    TestPlayer test;
    const std::string previous = folder.Save() + ".previous";
    {
        PlayerSave save(folder.path, test);
        for (int coins : {70, 7, 1}) {
            test.player.items.AddAmount(ItemId::coin, coins);
            save.SavePlayerProgress(test.player, true, false);
        }
    }
    test.events.clear();
    const std::string newest = folder.Read(), before = folder.Read("PlayerProgress.previous");
    SplitMix random(4);
    for (int i = 0; i < 300; ++i) {
        std::string damaged = newest;
        damaged[static_cast<size_t>(random.NextInt(0, static_cast<int>(newest.size())))] ^= static_cast<char>(1 << random.NextInt(0, 8));
        folder.Write(damaged);
        std::ofstream(previous, std::ios::binary) << before;
        auto loaded = PlayerSave(folder.path, test).LoadLocalPlayerIfExists(test.platform);
        REQUIRE(loaded);
        CHECK(loaded->player->items.GetCoins() >= 77);
        fs::remove(folder.Save() + ".unreadable");
    }
    CHECK(test.events.empty());
}

TEST_CASE("A broken journal doesn't affect the rest of the save") {
    // A save without a checksum, as written by old versions, and one with a checksum.
    for (const std::string& sum : {std::string(), R"(,"sum":")" + std::string(32, '0') + '"'}) {
        SaveFolder folder;
        TestPlayer test;
        folder.Write(EncryptHelper::Encrypt(
            R"({"userId":"u1","patchInfo":{"patches":[{"id":1,"cmd":"x","di"ff":[]}]},"language":"en","items":[{"id":"coin","count":7}])" +
            sum + "}"));
        auto loaded = PlayerSave(folder.path, test).LoadLocalPlayerIfExists(test.platform);
        REQUIRE(loaded);
        CHECK(loaded->player->items.GetCoins() == 7);
        // Because a journal entry counts as skipped, the game will send the whole state to the server.
        CHECK(loaded->player->patchInfo.skippedPatchesCount == 1);
        CHECK(test.events.empty());
    }
}

TEST_CASE("A failed save leaves the old one intact, and the player is told once") {
    SaveFolder folder;
    TestPlayer test;
    PlayerSave save(folder.path, test);
    save.SavePlayerProgress(test.player, true, false);
    std::string old = folder.Read();

    fs::create_symlink("/dev/full", folder.Save() + ".tmp"); // a full disk
    test.player.piggyBank.coins = 5;
    bool synced = false;
    save.syncPlayerProgress = [&](const PlayerDto&, bool) { synced = true; };
    save.SavePlayerProgress(test.player, true, false);
    CHECK(synced);
    CHECK(save.NeedsAnotherTry());
    CHECK(folder.Read() == old);
    fs::remove(folder.Save() + ".tmp");
    fs::create_symlink("/dev/full", folder.Save() + ".tmp");
    save.SavePlayerProgress(test.player, true, false);
    CHECK(test.events == Lines{"diskFull"});

    fs::remove(folder.Save() + ".tmp");
    save.SavePlayerProgress(test.player, true, false);
    CHECK(!save.NeedsAnotherTry());
    CHECK(PlayerSave::ReadText(folder.Save()) == test.Json());
}

TEST_CASE("A save with unknown data from a newer version is copied once before it is overwritten") {
    SaveFolder folder;
    TestPlayer test;
    const std::string newer = R"({"userId":"u1","versionCurrent":"3.0.0","garden":{"roses":7}})";
    folder.Write(newer);
    for (int start = 0; start < 3; ++start) {
        PlayerSave save(folder.path, test);
        auto loaded = save.LoadLocalPlayerIfExists(test.platform);
        save.SavePlayerProgress(*loaded->player, true, false);
    }
    CHECK(folder.Read("PlayerProgress.newer") == newer);
    CHECK(!fs::exists(folder.path / "PlayerProgress.newer-2"));
    CHECK(PlayerSave::ReadText(folder.Save()) != Containing("roses"));
}

TEST_CASE("A save in a folder without write access can still be played, and the player is told that nothing is saved") {
    SaveFolder folder;
    TestPlayer test;
    folder.Write(R"({"userId":"kept"})");
    fs::permissions(folder.path, static_cast<fs::perms>(0555));
    const pid_t player = fork();
    if (player == 0) {
        if (geteuid() == 0 && seteuid(65534) != 0) _exit(9); // root may write anywhere
        try {
            PlayerSave save(folder.path, test);
            auto loaded = save.LoadLocalPlayerIfExists(test.platform);
            if (!loaded || loaded->player->userId != "kept") _exit(1);
            save.SavePlayerProgress(*loaded->player, true, false);
            _exit(test.events == Lines{"noAccess"} ? 0 : 2);
        } catch (...) {
            _exit(3);
        }
    }
    int status = 0;
    waitpid(player, &status, 0);
    fs::permissions(folder.path, fs::perms::owner_all);
    CHECK(WEXITSTATUS(status) == 0);
}

TEST_CASE("Impossible amounts are limited when a save is read, ids are not") {
    const PlayerDto dto = DeserializeToDto(
        R"({"piggyBank":{"coins":2147483647},"inAppProducts":{"delayed":[{"purchaseId":2147483647,"productId":"a"}]},"rateUs":{"delayedTimes":2147483647}})");
    CHECK(dto.piggyBank.coins == PlayerDto::greatestCount);
    CHECK(dto.inAppProducts->delayed[0].purchaseId == 2147483647);
    CHECK(PlayerRateUs(*dto.rateUs).delayedTimes == PlayerRateUs::neverAskAgain);
}

TEST_CASE("The levels in very old saves are renumbered by one, only once") {
    SaveFolder folder;
    const char* saved =
        R"({{"versionCurrent":"{}","levels":[{{"id":4}}],"buildings":[{{"id":0,"stateId":2,"levelId":4}},{{"id":1,"stateId":1}}]}})";
    struct {
        const char* version;
        int level;
        const char* after;
    } cases[] = {{"1.2.9", 5, "1.3"}, {"1.3", 4, "1.3"}, {"1.3.0", 4, "1.3.0"}, {"1.22.137", 4, "1.22.137"}};
    for (const auto& old : cases) {
        PlayerDto dto = DeserializeToDto(fmt::format(fmt::runtime(saved), old.version));
        CHECK(dto.levels->front().id == old.level);
        CHECK(dto.buildings[0].levelId == old.level);
        CHECK(!dto.buildings[1].levelId);
        CHECK(dto.versionCurrent == old.after);
        CHECK(DeserializeToDto(JsonHelper::SerializeToString(dto)).levels->front().id == old.level);
    }
}

TEST_CASE("Developers can start from scratch each time without changing the save") {
    SaveFolder folder;
    TestPlayer test;
    folder.Write(R"({"userId":"kept"})");
    std::ofstream(folder.path / "use-zero-player");
    PlayerSave save(folder.path, test);
    CHECK(!save.LoadLocalPlayerIfExists(test.platform));
    save.SavePlayerProgress(test.player, true, false);
    CHECK(folder.Read() == R"({"userId":"kept"})");
}

TEST_CASE("A second program can't use the same folder until the first one has ended") {
    SaveFolder folder;
    TestPlayer test;
    int ready[2];
    REQUIRE(pipe(ready) == 0);
    pid_t other = fork();
    if (other == 0) {
        FolderLock lock(folder.path);
        [[maybe_unused]] auto written = write(ready[1], "x", 1);
        pause();
    }
    char byte;
    REQUIRE(read(ready[0], &byte, 1) == 1);
    CHECK_THROWS_AS(PlayerSave(folder.path, test), InvalidOperationError);
    kill(other, SIGKILL);
    waitpid(other, nullptr, 0);
    CHECK_NOTHROW(PlayerSave(folder.path, test));
}
