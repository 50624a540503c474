#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sstream>
#include <sys/ptrace.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>
#include <doctest/doctest.h>
#include "engine/EngineLog.h"
#include "engine/Errors.h"
#include "engine/SplitMix.h"
#include "engine/files/AtomicWrite.h"
#include "foundation/FileUtils.h"
#include "foundation/OneBooleanFile.h"
#include "tests/helpers/TempFolder.h"

namespace fs = std::filesystem;

static std::string Content(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    if (file.peek() != EOF) content << file.rdbuf();
    return content.str();
}

TEST_CASE("A write replaces the whole file and leaves no other file behind") {
    TempFolder folder;
    const std::string path = folder / "new/folders/save";
    for (const std::string& content : {std::string("first, and long"), std::string("2nd\0", 4), std::string()}) {
        FileUtils::WriteAllBytes(path, content);
        CHECK(fs::exists(path));
        CHECK(Content(path) == content);
        CHECK_FALSE(fs::exists(path + ".tmp"));
    }
}

TEST_CASE("A device, a pipe or a symbolic link is written to, not replaced by a file") {
    TempFolder folder;
    const std::string pipe = folder / "pipe", toPipe = folder / "to pipe", file = folder / "file", toFile = folder / "to file";
    REQUIRE(mkfifo(pipe.c_str(), 0600) == 0);
    fs::create_symlink("pipe", toPipe);
    const int reader = open(pipe.c_str(), O_RDWR | O_NONBLOCK);
    for (const std::string& path : {pipe, toPipe}) {
        AtomicWrite(path, "new");
        char content[4] = {};
        CHECK(read(reader, content, 3) == 3);
        CHECK(std::string(content) == "new");
    }
    close(reader);

    fs::create_symlink("/dev/full", folder / "full");
    CHECK_THROWS_WITH(AtomicWrite(folder / "full", "new"), ((folder / "full") + ": No space left on device").c_str());

    AtomicWrite(file, "old");
    fs::create_symlink("file", toFile);
    AtomicWrite(toFile, "new");
    CHECK(fs::is_symlink(toFile));
    CHECK(Content(file) == "new");
}

TEST_CASE("A failed write keeps the old file") {
    TempFolder folder;
    const std::string path = folder / "save";
    FileUtils::WriteAllBytes(path, "old");
    EngineLog::SetPrinting(false);

    fs::create_symlink("/dev/full", path + ".tmp"); // simulates a disk without any space left
    CHECK_THROWS_WITH(FileUtils::WriteAllBytes(path, "new"), "DiskIsFull popup shown");
    CHECK(EngineLog::Last().back().ToString() == "FileUtils: IOError IoError: " + path + ": No space left on device");
    CHECK(Content(path) == "old");
    CHECK_FALSE(fs::is_symlink(path + ".tmp"));

    fs::create_directories(folder / "busy/inner");
    CHECK_THROWS_AS(FileUtils::WriteAllBytes(folder / "busy", "new"), IoError);
    CHECK_FALSE(fs::exists(folder / "busy.tmp"));
    CHECK_THROWS_AS(FileUtils::WriteAllBytes(path + "/below a file", "new"), IoError);
    EngineLog::SetPrinting(true);

    CHECK(FileUtils::IsDiskFullError(std::make_exception_ptr(IoError("x", EDQUOT))));
    CHECK_FALSE(FileUtils::IsDiskFullError(std::make_exception_ptr(IoError("Disk full", ENOENT))));
    CHECK_FALSE(FileUtils::IsDiskFullError(nullptr));
}

TEST_CASE("The log says where a broken file is kept, but only if it could be moved there") {
    TempFolder folder;
    std::ofstream(folder / "clicks") << "{";
    CHECK(FileUtils::SetAside(folder / "clicks") == "It is kept as " + (folder / "clicks.unreadable"));
    CHECK(FileUtils::SetAside(folder / "clicks") == StartingWith("It can't be set aside: "));
}

TEST_CASE("A switch is stored as an empty file") {
    TempFolder folder;
    const std::string path = folder / "use-zero-player";
    OneBooleanFile flag(path);
    CHECK_FALSE(flag.Value());
    flag.SetValue(true);
    CHECK(OneBooleanFile(path).Value());

    fs::remove(path); // as if by another program; `flag` doesn't notice it
    CHECK(flag.Value());
    flag.SetValue(true);
    CHECK_FALSE(fs::exists(path));
    flag.SetValue(false); // a missing file is no error
    CHECK_FALSE(flag.Value());
}

static const std::string oldContent(200'000, 'o'), newContent(300'000, 'n');

// ---- a power cut

// Replaces the system's function, to record what is flushed to the disk.
static std::function<void(bool isFolder)> onFlush;
extern "C" int fsync(int file) {
    struct stat about{};
    fstat(file, &about);
    if (onFlush) onFlush(S_ISDIR(about.st_mode));
    return static_cast<int>(syscall(SYS_fsync, file));
}

TEST_CASE("Before it returns, a write flushes the new content and then the file's name, or neither with Flush::later") {
    TempFolder folder;
    const std::string path = folder / "save";
    std::string flushed;
    for (auto [flush, expected] : {std::pair(Flush::toDisk, "content, then its name"), {Flush::later, ""}}) {
        AtomicWrite(path, oldContent);
        flushed.clear();
        onFlush = [&](bool isFolder) {
            if (!isFolder && Content(path) == oldContent && Content(path + ".tmp") == newContent) flushed += "content, ";
            if (isFolder && Content(path) == newContent) flushed += "then its name";
        };
        AtomicWrite(path, newContent, flush);
        onFlush = {};
        CHECK(flushed == expected);
        CHECK(Content(path) == newContent);
    }
}

// ---- a process that is killed while it writes

static bool IsWhole(const std::string& path) {
    const std::string content = Content(path);
    return content == oldContent || content == newContent;
}

// Kills the writing process after `step` steps: each start and each end of a system call is one. Returns false if it has finished
// before.
static bool KillAtStep(const std::string& path, int step) {
    const pid_t writer = fork();
    if (writer == 0) {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) _exit(1);
        raise(SIGSTOP);
        AtomicWrite(path, newContent);
        _exit(0);
    }
    int status = 0;
    waitpid(writer, &status, 0);
    if (WIFEXITED(status)) return false; // this machine doesn't allow a process to be traced
    for (; step > 0; --step) {
        ptrace(PTRACE_SYSCALL, writer, nullptr, nullptr);
        waitpid(writer, &status, 0);
        if (WIFEXITED(status)) return false;
    }
    kill(writer, SIGKILL);
    waitpid(writer, &status, 0);
    return true;
}

TEST_CASE("A process killed before or after any step of a write loses nothing") {
    TempFolder folder;
    const std::string path = folder / "save";
    int step = 0;
    bool wasOld = false, wasNew = false;
    for (;; ++step) {
        AtomicWrite(path, oldContent);
        if (!KillAtStep(path, step)) break;
        CAPTURE(step);
        CHECK(IsWhole(path));
        (Content(path) == oldContent ? wasOld : wasNew) = true;
    }
    if (step == 0) {
        MESSAGE("not run: this machine doesn't allow processes to be traced");
        return;
    }
    CHECK(step > 8); // open, write, fsync, close and rename take two steps each
    CHECK(wasOld);
    CHECK(wasNew);
}

// KILLS=10000 build/tests/test-foundation -tc="*random moment*" for a long run.
TEST_CASE("A process killed at a random moment of a write loses nothing") {
    TempFolder folder;
    const std::string path = folder / "save";
    AtomicWrite(path, oldContent);
    const int kills = std::getenv("KILLS") ? std::atoi(std::getenv("KILLS")) : 200;
    SplitMix random(7);
    int lost = 0;
    for (int i = 0; i < kills; ++i) {
        const pid_t writer = fork();
        if (writer == 0)
            [&]() noexcept {
                for (;;) {
                    AtomicWrite(path, newContent);
                    AtomicWrite(path, oldContent);
                }
            }();
        const auto end = std::chrono::steady_clock::now() + std::chrono::microseconds(random.NextInt(0, 3000));
        while (std::chrono::steady_clock::now() < end) {}
        kill(writer, SIGKILL);
        int status;
        waitpid(writer, &status, 0);
        if (!IsWhole(path)) ++lost;
    }
    CHECK(lost == 0);
    if (std::getenv("KILLS")) std::printf("%d kills, %d lost\n", kills, lost);
}
