#include <fcntl.h>
#include <set>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/user.h>
#include <sys/wait.h>
#include "tests/commands/TestGame.h"

// Simulates a disk that fails at one step of a save: the process that saves is traced, and one of its system calls returns an error.

#ifdef __x86_64__

static const std::set<unsigned long long> fileCalls = {SYS_open,  SYS_openat, SYS_write,    SYS_fsync,    SYS_fdatasync,
                                                       SYS_close, SYS_rename, SYS_renameat, SYS_renameat2};

// Returns the child's exit code, or none if it ended before the call that should fail.
static std::optional<int> RunWithFault(int faultyCall, int error, const std::function<int()>& run) {
    pid_t child = fork();
    if (child == 0) {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(99);
        raise(SIGSTOP);
        _exit(run());
    }
    int status = 0;
    int calls = 0;
    bool inside = false; // between the start and the end of a call
    bool failNow = false;
    waitpid(child, &status, 0);
    while (!WIFEXITED(status)) {
        ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        waitpid(child, &status, 0);
        if (!WIFSTOPPED(status)) continue;
        user_regs_struct registers{};
        ptrace(PTRACE_GETREGS, child, nullptr, &registers);
        inside = !inside;
        if (inside && fileCalls.contains(registers.orig_rax) && calls++ == faultyCall) {
            failNow = true;
            registers.orig_rax = (unsigned long long)-1; // makes the call do nothing
            ptrace(PTRACE_SETREGS, child, nullptr, &registers);
        } else if (!inside && std::exchange(failNow, false)) {
            registers.rax = (unsigned long long)-error;
            ptrace(PTRACE_SETREGS, child, nullptr, &registers);
        }
    }
    return calls > faultyCall ? std::optional(WEXITSTATUS(status)) : std::nullopt;
}

TEST_CASE("Whichever step of a save fails, the old save stays intact and the player is told why") {
    struct Listener : PlayerListener {
        void OnEvent(const UIEvent&) override {}
        void OnSaveError(SaveError kind, const std::string&) override { told = 1 + static_cast<int>(kind); }
        int told = 0;
    } listener;
    TestGame test;
    TempFolder folder;
    PlayerSave save(folder.Text(), listener);
    std::string path = folder.Text() + "/PlayerProgress";
    Player old(test.platform, "old");
    Player next(test.platform, "next");
    int steps = 0;
    for (auto [error, kind] : {std::pair(ENOSPC, SaveError::diskFull), std::pair(EIO, SaveError::noAccess)}) {
        for (int call = 0;; ++call) {
            CAPTURE(call);
            save.SavePlayerProgress(old, false, false);
            auto told = RunWithFault(call, error, [&] {
                save.SavePlayerProgress(next, false, false);
                return listener.told;
            });
            if (!told) break;
            if (*told == 99) {
                MESSAGE("not run: this machine doesn't allow tracing a process");
                return;
            }
            const std::string found = DeserializePlayer(test.platform, PlayerSave::ReadText(path))->userId;
            if (found == "next") { // the new save was already in place: only flushing the folder failed
                CHECK(*told == 0);
                continue;
            }
            ++steps;
            CHECK(*told == 1 + static_cast<int>(kind));
            CHECK(found == "old");
        }
        CHECK(DeserializePlayer(test.platform, PlayerSave::ReadText(path))->userId == "next");
    }
    CHECK(steps >= 10); // open, write, flush, close, rename: each twice
}

#endif
