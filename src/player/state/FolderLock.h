#pragma once
#include <string>
#include "engine/Errors.h"

struct FolderInUseError : InvalidOperationError {       // by another program
    using InvalidOperationError::InvalidOperationError;
};

// One program a data folder: two that save into the same one would undo each other's progress. The lock ends with the
// process, however it ends. Where nothing can be written nothing can be undone either: then there is none.
class FolderLock {
public:
    explicit FolderLock(const std::string& folder);    // throws a FolderInUseError
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;

private:
    int file = -1;
};
