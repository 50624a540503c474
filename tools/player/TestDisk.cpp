#include "tools/player/TestDisk.h"
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>
#include <fmt/format.h>

namespace fs = std::filesystem;

// FOLDER-disk contains what would survive a power cut. "content" has each flushed file, by its inode number. "names" has the
// files' names at the last flush of the folder.
static std::string watched;
static bool isFull = false;

static std::string Kept(const std::string& folder) { return folder + "-disk"; }
// Whether the simulated faults affect a file. They never affect the game's lock file and the test's clock.
static bool IsOurs(const fs::path& file) { return file.filename() != "lock" && file.stem() != "DayClock"; }

static std::string ContentName(const std::string& folder, const std::string& file) {
    struct stat about{};
    stat(file.c_str(), &about);
    return fmt::format("{}/content/{}", Kept(folder), about.st_ino);
}

static void KeepContent(const std::string& file) { link(file.c_str(), ContentName(watched, file).c_str()); }

// Called at a flush of the folder: stores the present names of its files. Replaces the previous list of names atomically, because
// this process may be killed at any moment.
static void KeepNames() {
    static int lists = 0;
    const std::string list = fmt::format("list-{}-{}", getpid(), ++lists), folder = Kept(watched);
    fs::create_directory(folder + "/" + list);
    for (const auto& file : fs::directory_iterator(watched)) {
        const std::string copy = fmt::format("{}/{}/{}", folder, list, file.path().filename().string());
        if (IsOurs(file) && link(ContentName(watched, file.path()).c_str(), copy.c_str()) != 0)
            std::ofstream empty(copy); // the name exists, but its content was never flushed
    }
    fs::create_directory_symlink(list, folder + "/next");
    fs::rename(folder + "/next", folder + "/names");
}

void TestDisk::Watch(const std::string& folder) {
    fs::create_directories(folder);
    fs::remove_all(Kept(folder));
    fs::create_directories(Kept(folder) + "/content");
    watched = fs::canonical(folder);
    for (const auto& file : fs::directory_iterator(watched)) KeepContent(file.path());
    KeepNames();
}

void TestDisk::SetFull(bool full) { isFull = full; }

void TestDisk::CutPower(const std::string& folder, SplitMix& random) {
    const std::string names = Kept(folder) + "/names";
    if (!fs::exists(names)) return; // the process was killed before it could call Watch()
    // If true, all files keep their names, as if the disk had written them before the folder's flush. If false, only the names
    // from the last flush survive.
    const bool keepsNames = random.NextInt(0, 2) == 0;
    for (const auto& file : std::vector(fs::directory_iterator(folder), {}))
        if (IsOurs(file) && keepsNames && !fs::exists(ContentName(folder, file.path()))) fs::resize_file(file, 0);
        else if (IsOurs(file) && !keepsNames) fs::remove(file);
    if (!keepsNames)
        for (const auto& file : fs::directory_iterator(names)) fs::copy_file(file, fs::path(folder) / file.path().filename());
}

// ---- replacements for functions of the system

static std::string PathOf(int file) {
    char path[4096];
    const ssize_t size = readlink(fmt::format("/proc/self/fd/{}", file).c_str(), path, sizeof path);
    return std::string(path, size > 0 ? static_cast<size_t>(size) : 0);
}

extern "C" int fsync(int file) {
    if (watched.empty()) return static_cast<int>(syscall(SYS_fsync, file));
    const std::string path = PathOf(file);
    if (path == watched) KeepNames();
    else if (path.starts_with(watched + "/")) KeepContent(path);
    return 0;
}

extern "C" ssize_t write(int file, const void* data, size_t size) {
    if (isFull) {
        const std::string path = PathOf(file);
        if (path.starts_with(watched + "/") && IsOurs(path)) {
            errno = ENOSPC;
            return -1;
        }
    }
    return syscall(SYS_write, file, data, size);
}
