#include "player/state/FolderLock.h"
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

FolderLock::FolderLock(const std::string& folder) {
    std::error_code ignored; // not reported here: saving will fail, too, and report the error
    std::filesystem::create_directories(folder, ignored);
    file = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0) return;
    // Other errors mean that the folder doesn't support locks, like some network folders. The game then runs without a lock.
    if (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(file);
        throw FolderInUseError(fmt::format("{} is in use by another program", folder));
    }
}

FolderLock::~FolderLock() {
    if (file >= 0) close(file);
}
