#include "player/state/FolderLock.h"
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>
#include "engine/Errors.h"

FolderLock::FolderLock(const std::string& folder) {
    std::filesystem::create_directories(folder);
    std::string path = folder + "/lock";
    file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0) {
        throw IoError(fmt::format("Cannot open {}: {}", path, std::strerror(errno)), errno);
    }
    if (flock(file, LOCK_EX | LOCK_NB) != 0) {
        close(file);
        throw InvalidOperationError(fmt::format("{} is in use by another program", folder));
    }
}

FolderLock::~FolderLock() {
    close(file);
}
