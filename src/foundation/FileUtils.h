#pragma once
#include <exception>
#include <string>
#include <string_view>

// Files that matter: saves, user ids, queues. Every write leaves the whole old or the whole new file, whatever happens
// (engine/AtomicWrite.h).
namespace FileUtils {

// Throw what went wrong; for a full disk "DiskIsFull popup shown". The old file then stays.
void WriteAllBytes(const std::string& path, std::string_view content);
void WriteAllText(const std::string& path, std::string_view content);

bool IsDiskFullError(const std::exception_ptr& error);

}
