#pragma once
#include <string>
#include "engine/Errors.h"

struct FolderInUseError : InvalidOperationError { // another program uses the folder
    using InvalidOperationError::InvalidOperationError;
};

// Allows only one program per data folder, because two programs that save into the same folder would overwrite each other's progress.
// The lock ends with the process, even after a crash. If the lock file can't be created, the game runs without a lock: then it can't
// save either.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder); // throws a FolderInUseError
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int file = -1;
};
