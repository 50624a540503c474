#include "commands/core/MigrateCommand.h"
#include "tests/commands/TestGame.h"

// Simple commands, for testing the classes that run commands.
struct GiveCoins {
    static constexpr CommandName name{"Tests.GiveCoins"};
    int count = 0;
    std::function<void()> inside{};
    ARGS(count)
    bool Validate(const CommandContext&) const { return count >= 0; }
    void Execute(CommandContext&, Player& player) const {
        player.items.AddAmount(ItemId::coin, count);
        if (inside) inside();
    }
};
struct Nothing {
    static constexpr CommandName name{"Tests.Nothing"};
    ARGS()
    void Execute(CommandContext&, Player&) const {}
};
struct OldCoins {
    static constexpr OldCommandName name{"Tests.OldCoins"};
    RequirementList requirements;
    ARGS()
    RequirementList GetPreconditionFuncs(const CommandContext&) const { return requirements; }
    void Execute(CommandContext&, Player& player) const { player.items.AddAmount(ItemId::coin, 1); }
};

TEST_CASE("A refused command leaves no trace") {
    TestGame test;
    test.Pass(5);
    std::string before = test.Json();
    CHECK_FALSE(test.commands.CheckAndExecute(GiveCoins{-1}));
    CHECK_THROWS_WITH_AS(test.commands.ExecuteOrFail(GiveCoins{-1}), "Command Tests.GiveCoins validation failed", InvalidOperationError);
    CHECK(test.Json() == before);
    CHECK(test.infos.empty());
    CHECK_FALSE(std::filesystem::exists(test.folder.path / "PlayerProgress"));
}

TEST_CASE("Play time is counted from the start of the game, whatever happens to the clocks") {
    TestGame test;
    test.Pass(4.2f);
    test.commands.ExecuteOrFail(Nothing{});
    CHECK(test.player().timeInGame == 4);
    test.SetNow(DateTime::FromUnixSeconds(test.startSeconds + 1'000'000)); // the server's first reply can set the clock
    test.Pass(7);
    test.commands.ExecuteOrFail(Nothing{});
    CHECK(test.player().timeInGame == 11);
    CHECK(test.Journal().empty());
    test.Pass(2);
    CHECK(test.commandsOld.Execute(OldCoins{})); // `commandsOld` counts the same play time
    CHECK(test.player().timeInGame == 13);
}

TEST_CASE("Each change is in exactly one journal entry, even after an error or inside another command") {
    TestGame test;
    JsonValue state = test.Tree();
    test.commands.ExecuteOrFail(GiveCoins{1});
    CHECK_THROWS(test.commands.ExecuteOrFail(GiveCoins{10, [] { throw InvalidOperationError("broken"); }}));
    test.playerProxy.AssignCohort(3, 1);
    test.commands.ExecuteOrFail(GiveCoins{100, [&] { test.commands.ExecuteOrFail(GiveCoins{1000}); }});
    test.playerProxy.AssignCohort(3, 2);
    test.changes.Save();
    std::vector<std::string> commands;
    for (const PlayerPatch& patch : test.Journal()) {
        commands.push_back(patch.Read().cmd);
        JsonPatch::Apply(state, JsonValue::Parse(patch.Read().diff.text));
    }
    CHECK(commands == std::vector<std::string>{"GiveCoins", "GiveCoins", "Save"});
    CHECK(JsonPatch::Differences(state, test.Tree()).empty());
    CHECK(test.player().items.GetCoins() == 1111);
}

TEST_CASE("A journal entry has an id, a time and the id of the entry before it") {
    TestGame test;
    Device::SetUtcTicks(DateTime::FromUnixMillis(1'700'000'000'123).Ticks());
    for (int i = 0; i < 3; ++i) test.commands.ExecuteOrFail(GiveCoins{5});
    PlayerPatchDto third = test.Journal()[2].Read();
    CHECK(third.id == 111411200000003);
    CHECK(third.parent == 111411200000002);
    CHECK(third.ts == 1'700'000'000'123);
    CHECK(third.cmdArgs == "count: 5");
    CHECK(third.platform == "android");
    CHECK(third.cv == GameSettings::Get().version.ToString());
    CHECK(third.diff.text == R"([{"op":"replace","path":"/items/0/count","value":15}])");
    CHECK_FALSE(third.snapshot);
}

TEST_CASE("A long journal drops its oldest entries, and its snapshots stay small") {
    TestGame test;
    for (int i = 0; i < 1000; ++i) {
        test.playerProxy.AssignCohort(1, i + 1);
        test.changes.Save();
    }
    CHECK(test.player().patchInfo.skippedPatchesCount == 0);
    CHECK_FALSE(test.Journal().back().SnapshotSize());
    int64_t firstSent = test.Journal()[0].Id();
    int64_t lastSent = test.Journal().back().Id();
    for (int i = 0; i < 150; ++i) test.commands.ExecuteOrFail(GiveCoins{1});
    CHECK(test.Journal().size() == 1000);
    CHECK(test.player().patchInfo.skippedPatchesCount == 150);
    size_t all = 0;
    for (const PlayerPatch& patch : test.Journal()) all += patch.SnapshotSize();
    CHECK(all > PlayerPatchManager::snapshotLimit / 2);
    CHECK(all <= PlayerPatchManager::snapshotLimit);
    CHECK(JsonPatch::Differences(JsonValue::Parse(*test.Journal().back().Read().snapshot), test.Tree()).empty());

    // The server confirms the first thousand entries. The 150 entries that were made after them stay in the journal.
    test.changes.AfterSuccessfulSync(lastSent, 0);
    CHECK(test.Journal().size() == 150);
    test.changes.AfterSuccessfulSync(firstSent, 150); // this entry was dropped long ago
    CHECK(test.Journal().size() == 150);
    test.commands.ExecuteOrFail(GiveCoins{1});
    CHECK(test.player().patchInfo.skippedPatchesCount == 0);
    CHECK_FALSE(test.Journal().back().SnapshotSize());
}

TEST_CASE("An entry that repeats an id after a quick restart isn't confused with the one that was received") {
    TestGame test;
    test.commands.ExecuteOrFail(GiveCoins{1});
    test.Load(DeserializePlayer(test.platform, test.Json()));
    test.commands.ExecuteOrFail(GiveCoins{1});
    REQUIRE(test.Journal()[0].Id() == test.Journal()[1].Id());
    test.changes.AfterSuccessfulSync(test.Journal()[0].Id(), 0);
    CHECK(test.Journal().size() == 1);
}

TEST_CASE("Commands of both kinds share one save") {
    TestGame test;
    int saves = 0;
    test.save.syncPlayerProgress = [&](const PlayerDto&, bool) { ++saves; };
    CHECK_THROWS(test.changes.InOneSave([&] {
        test.commands.ExecuteOrFail(GiveCoins{1});
        CHECK(test.commandsOld.Execute(OldCoins{}));
        CHECK(saves == 0);
        test.commands.ExecuteOrFail(GiveCoins{-1});
    }));
    CHECK(saves == 1);
    CHECK(test.Journal().size() == 2);
    CHECK(test.commandsOld.Execute(OldCoins{}));
    CHECK(saves == 2);
}

TEST_CASE("A refused command logs all failed checks, up to the first one that stops it") {
    TestGame test;
    int asked = 0;
    auto answer = [&](RequirementCheckResult result) { return [&asked, result] { return ++asked, result; }; };
    OldCoins command{{
        RequirementCheckFunc::WithContinue(answer(RequirementCheckResult::NotEnoughItems)),
        RequirementCheckFunc::WithContinue(answer(RequirementCheckResult::Ok)),
        RequirementCheckFunc::WithStop(answer(RequirementCheckResult::LimitReached)),
        RequirementCheckFunc::WithStop(answer(RequirementCheckResult::Already)),
    }};
    CHECK_FALSE(test.commandsOld.TryExecute(command));
    CHECK(test.warnings.empty());
    asked = 0;
    CHECK_FALSE(test.commandsOld.Execute(command));
    CHECK(asked == 3);
    CHECK(test.warnings == TestGame::Lines{"Tried to Execute command with failed preconditions: Tests.OldCoins\n"
                                           "     - NotEnoughItems\n     - Ok\n     - LimitReached"});
    CHECK(test.player().items.GetCoins() == 0);
}

TEST_CASE("A failed save only causes a message, and is repeated") {
    TestGame test;
    test.commands.ExecuteOrFail(GiveCoins{1});
    std::filesystem::path file = test.folder.path / "PlayerProgress";
    std::filesystem::remove(file);
    std::filesystem::create_directories(file / "in the way");
    test.TakeLog();
    test.commands.ExecuteOrFail(GiveCoins{1});
    test.commands.ExecuteOrFail(GiveCoins{1});
    CHECK(test.TakeLog() == TestGame::Lines{"coin 1->2", "noAccess", "coin 2->3"});
    test.Pass(5.1f); // the second try fails, too
    std::filesystem::remove_all(file);
    test.Pass(4.7f);
    CHECK_FALSE(std::filesystem::exists(file));
    test.Pass(0.4f);
    CHECK(DeserializePlayer(test.platform, PlayerSave::ReadText(file))->items.GetCoins() == 3);
}

TEST_CASE("A player from an old version gets another week for the first room") {
    struct {
        RoomDecorState state;
        Version from;
        bool restarts;
        TestGame::Lines told;
    } cases[] = {
        {RoomDecorState::endedTimeout, {1, 22, 137}, true, {"room 1 again"}},
        {RoomDecorState::active, {1, 22, 137}, true, {}},
        {RoomDecorState::endedComplete, {1, 22, 137}, false, {}},
        {RoomDecorState::endedTimeout, {1, 22, 138}, false, {}},
    };
    struct RoomReports : TestGame {
        using TestGame::TestGame;
        void OnDecorRoomActivation(int id) override { told.push_back(fmt::format("room {} again", id)); }
    };
    for (const auto& row : cases) {
        CAPTURE(row.state);
        CAPTURE(row.from);
        RoomReports test(fmt::format(R"({{"userId":"u1","versionCurrent":"1.22.137","roomDecors":{{"rooms":[{{"id":1,"state":{}}}]}}}})",
                                     static_cast<int>(row.state)));
        test.commands.ExecuteOrFail(MigrateCommand{row.from, Version{2, 0, 0}});
        const PlayerRoomDecor& room = test.player().roomDecors.GetByIdOrFail(1);
        CHECK((room.activated == DateTime::FromUnixSeconds(test.startSeconds)) == row.restarts);
        CHECK(room.state == (row.restarts ? RoomDecorState::active : row.state));
        CHECK(test.player().curClientVer == Version{2, 0, 0});
        CHECK(test.told == row.told);
        CHECK(test.Journal()[0].Read().cmdArgs == EndingWith("curVer: 2.0.0"));
    }
}
