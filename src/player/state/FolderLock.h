#pragma once
#include <string>
#include "engine/Errors.h"

struct FolderInUseError : InvalidOperationError {       // another program uses the folder
    using InvalidOperationError::InvalidOperationError;
};

// Allows only one program per data folder: two that save into the same one would undo each other's progress. The lock ends with
// the process, however it ends. If the lock file can't be created, nothing can be saved either, so there is no lock then.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);    // throws a FolderInUseError
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int file = -1;
};
