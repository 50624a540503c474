#pragma once
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <poll.h>
#include <string>
#include <sys/inotify.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "engine/SplitMix.h"

// Kills copies of this process (SIGKILL) while they play. After each kill it starts the game from the files that are left, and counts how
// often something was lost.
//
//     Killer killer(folder);
//     killer.Kill(1000, {.play = …, .startAgain = …, .allows = …});
//     puts(killer.Summary().c_str());
//
// A copy begins in the current state of this process, so nothing has to be loaded or played first.
class Killer {
public:
    explicit Killer(std::filesystem::path folder) : folder(std::move(folder)) {}

    // When to kill a copy: `microseconds` after it has written `writes` times into its folder, or after its start if `writes` is 0.
    struct Moment {
        int writes = 0, microseconds = 0;
    };
    struct Copy {
        std::string said; // everything that the copy printed
        int writes = 0, microseconds = 0;
        bool isOver = false; // the copy had finished playing before it was killed
    };
    struct Life {
        std::function<void()> prepare = [] {};                       // called before each copy is made
        std::function<void()> play;                                  // runs in the copy
        std::function<Moment(SplitMix&)> dies;                       // returns when to kill the next copy
        std::function<std::string()> startAgain;                     // starts the game after the kill, and returns the player's state
        std::function<std::vector<std::string>(const Copy&)> allows; // returns the states that are correct after this copy
        // Returns whether a wrong state contains something twice. If not, something was lost.
        std::function<bool(const std::string& found)> wasGivenTwice = [](auto&) { return false; };
        std::function<std::string(const std::string& found)> describe = [](auto&) {
            return "the save has neither the state from before the step nor the one after it";
        };
    };

    void Kill(int times, const Life& life) {
        for (int i = 0; i < times; ++i) {
            life.prepare();
            const Copy copy = Run(life.play, life.dies(random));
            const std::vector<std::string> allowed = life.allows(copy);
            std::string found;
            try {
                found = life.startAgain();
            } catch (const std::exception& error) {
                found = error.what();
            }
            ++kills;
            undecided += allowed.size() > 1;
            if (std::ranges::find(allowed, found) != allowed.end()) continue;
            ++(life.wasGivenTwice(found) ? repeated : lost);
            fmt::print("kill {}: {}\n", kills, life.describe(found));
        }
    }

    // Runs a copy and kills it at `moment`, or as soon as it has finished playing.
    Copy Run(const std::function<void()>& play, Moment moment) const {
        using Time = std::chrono::steady_clock;
        std::filesystem::create_directories(folder);
        const int watch = inotify_init1(IN_CLOEXEC | IN_NONBLOCK);
        int ends[2];
        if (watch < 0 || inotify_add_watch(watch, folder.c_str(), IN_CREATE | IN_MODIFY | IN_MOVED_TO) < 0 || pipe2(ends, O_CLOEXEC) != 0)
            throw IoError("A copy can't be watched", errno);
        std::fflush(stdout); // otherwise the copy would print buffered text again
        const Time::time_point begin = Time::now();
        const pid_t child = fork();
        if (child == 0) PlayToTheEnd(play, ends[1]);
        close(ends[1]);
        Copy copy;
        while (copy.writes < moment.writes && !copy.isOver && Hear(ends[0], watch, copy)) {}
        copy.microseconds = static_cast<int>(std::chrono::duration_cast<std::chrono::microseconds>(Time::now() - begin).count());
        if (!copy.isOver) usleep(static_cast<useconds_t>(moment.microseconds));
        kill(child, SIGKILL);
        while (Hear(ends[0], watch, copy)) {}
        close(ends[0]);
        close(watch);
        int status = 0;
        waitpid(child, &status, 0);
        if (!WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL)
            throw Error("The copy ended before it was killed. It printed: " + copy.said);
        return copy;
    }

    int kills = 0, lost = 0, repeated = 0;
    int undecided = 0; // kills after which more than one state was correct
    std::string Summary() const { return fmt::format("{} kills, {} lost, {} repeated", kills, lost, repeated); }

private:
    static constexpr std::string_view over = "\nover\n";

    [[noreturn]] static void PlayToTheEnd(const std::function<void()>& play, int out) {
        dup2(out, STDOUT_FILENO);
        try {
            play();
        } catch (const std::exception& error) {
            fmt::print("{}\n", error.what());
            std::fflush(stdout);
            _exit(1);
        }
        fmt::print("{}", over);
        std::fflush(stdout);
        for (;;) pause();
    }
    // Waits until the copy prints something or changes a file. Returns false once it has ended.
    static bool Hear(int speech, int watch, Copy& copy) {
        pollfd waits[] = {{speech, POLLIN, 0}, {watch, POLLIN, 0}};
        poll(waits, 2, -1);
        alignas(inotify_event) char buffer[65536];
        if (waits[1].revents)
            for (ssize_t at = 0, size = read(watch, buffer, sizeof buffer); at < size; ++copy.writes)
                at += static_cast<ssize_t>(sizeof(inotify_event) + reinterpret_cast<inotify_event*>(buffer + at)->len);
        if (!waits[0].revents) return true;
        const ssize_t size = read(speech, buffer, sizeof buffer);
        if (size > 0) copy.said.append(buffer, static_cast<size_t>(size));
        copy.isOver = copy.said.ends_with(over);
        return size > 0;
    }

    const std::filesystem::path folder;
    SplitMix random{static_cast<uint32_t>(getpid())};
};
