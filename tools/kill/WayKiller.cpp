#include "tools/kill/WayKiller.h"
#include "commands/core/PlayerDiff.h"
#include "commands/core/PlayerPatchManager.h"
#include "engine/json/JsonRecord.h"
#include "engine/json/JsonValue.h"

namespace fs = std::filesystem;

std::string WayKiller::LookInto(const Way& way, const std::string& folder, int64_t utcTicks) {
    UseSettings(way);
    GameSession session(folder, utcTicks);
    ScriptedPlayer player(session);
    if (way.plan.comeBack) {
        way.plan.comeBack(player);
    } else {
        player.ToMap();
        player.Frames(2);
    }
    if (session.errors > 0) throw Error("errors were logged at the next start");
    return way.plan.look ? way.plan.look(player)
                         : JsonHelper::SerializeToString(PlayerPatchManager::GetPlayerForPatchDto(player.game->playerProxy.Get()));
}

// Starts the game in a new process, as after a real crash, and returns the player's state.
std::string WayKiller::StartAgain() const {
    constexpr int64_t aMinute = 60 * Device::ticksPerSecond;
    const std::string program = fs::read_symlink("/proc/self/exe");
    FILE* said = popen(fmt::format("'{}' look {} '{}' {}", program, way.name, folder, Device::UtcTicks() + aMinute).c_str(), "r");
    std::string text;
    char buffer[65536];
    for (size_t count; (count = std::fread(buffer, 1, sizeof buffer, said)) > 0;) text.append(buffer, count);
    if (pclose(said) != 0) throw Error("the game doesn't start again");
    return text;
}

void WayKiller::Play(WayRun& run) const { way.plan.playForKills ? way.plan.playForKills(run.player) : void(way.plan.play(run.player)); }

bool WayKiller::HasSteps() {
    const Killer::Copy all = killer.Run(
        [&] {
            WayRun run(way, folder);
            bool isWithin = false;
            run.player.onStep = [&](const std::string&, const std::function<void()>& act) {
                const bool isPart = std::exchange(isWithin, true);
                act();
                isWithin = isPart;
                if (!isPart) fmt::print("step\n");
            };
            Play(run);
        },
        {.writes = INT_MAX});
    for (size_t at = 0; (at = all.said.find("step\n", at)) != std::string::npos; ++at) ++steps;
    fs::remove_all(folder);
    return steps > 0;
}

bool WayKiller::Kill(int times) {
    WayRun run(way, folder);
    int number = 0;
    bool isWithin = false; // true while a step runs; steps inside that step aren't counted
    run.player.onStep = [&](const std::string& step, const std::function<void()>& act) {
        if (std::exchange(isWithin, true)) return act();
        const int share = times * (number + 1) / steps - times * number / steps;
        ++number;
        if (share > 0) KillWithin(step, act, share);
        act();
        isWithin = false;
    };
    Play(run);
    std::puts(countsMore ? killer.Summary().c_str() : fmt::format("{} kills, {} lost", killer.kills, killer.lost).c_str());
    return killer.lost + killer.repeated == 0;
}

// Returns whether some number in `found` is higher than both before and after the complete step. Ignores times (seconds since
// 1970).
static bool HasMore(const JsonValue& found, const JsonValue& before, const JsonValue& after) {
    if (found.IsNumber())
        return found.Number() < 1e9 && before.IsNumber() && after.IsNumber() && found.Number() > std::max(before.Number(), after.Number());
    if (found.IsObject())
        return std::ranges::any_of(found.Members(),
                                   [&](auto& member) { return HasMore(member.second, before[member.first], after[member.first]); });
    if (!found.IsArray() || !before.IsArray() || !after.IsArray()) return false;
    const size_t common = std::min({found.Items().size(), before.Items().size(), after.Items().size()});
    for (size_t i = 0; i < common; ++i)
        if (HasMore(found.Items()[i], before.Items()[i], after.Items()[i])) return true;
    return found.Items().size() > std::max(before.Items().size(), after.Items().size());
}

void WayKiller::KillWithin(const std::string& step, const std::function<void()>& act, int times) {
    const std::string kept = folder + "-before";
    auto restore = [&] {
        fs::remove_all(folder);
        fs::copy(kept, folder, fs::copy_options::recursive);
    };
    auto differences = [&](const std::string& from, const std::string& to) {
        return way.plan.look ? to : DiffPlayers(DeserializeToDto(from), DeserializeToDto(to));
    };
    // This process has locked a file in the folder. The lock stays with the renamed folder, so the processes started below can
    // lock the copy.
    fs::rename(folder, kept);
    restore();
    const std::string before = StartAgain();
    restore();
    const Killer::Copy whole = killer.Run(act, {.writes = INT_MAX});
    const std::string after = StartAgain();
    if (before == after) throw Error("\"" + step + "\" doesn't change the player's state, so a kill there would test nothing");
    fmt::print("{}: {}\n", step, differences(before, after));
    countsMore = before.starts_with('{');

    Killer::Life life;
    life.prepare = restore;
    life.play = act;
    life.dies = [&](SplitMix& random) { // every second kill happens while a file is being written
        return killer.kills % 2 && whole.writes > 0 ? Killer::Moment{random.NextInt(1, whole.writes), random.NextInt(0, 3'000)}
                                                    : Killer::Moment{0, random.NextInt(0, whole.microseconds)};
    };
    life.startAgain = [&] { return StartAgain(); };
    life.allows = [&](const Killer::Copy& copy) { return copy.isOver ? std::vector{after} : std::vector{before, after}; };
    life.wasGivenTwice = [&](const std::string& found) {
        return countsMore && found.starts_with('{') && HasMore(JsonValue::Parse(found), JsonValue::Parse(before), JsonValue::Parse(after));
    };
    life.describe = [&](const std::string& found) {
        return fmt::format("{} was saved in part. Difference to the complete step: {}", step,
                           found.starts_with('{') ? differences(found, after) : found);
    };
    killer.Kill(times, life);
    fs::remove_all(folder);
    fs::rename(kept, folder);
}
