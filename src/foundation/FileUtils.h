#pragma once
#include <exception>
#include <string>
#include <string_view>
#include <system_error>

// Files that matter: saves, user ids, queues. Every write leaves the whole old or the whole new file, whatever happens
// (engine/AtomicWrite.h).
namespace FileUtils {

// Throw what went wrong; for a full disk "DiskIsFull popup shown". The old file then stays.
void WriteAllBytes(const std::string& path, std::string_view content);
void WriteAllText(const std::string& path, std::string_view content);

// What can't be read isn't lost: it stays beside the new file, as PATH.unreadable, PATH.unreadable-2 … Answers that name.
std::string SetAside(const std::string& path, std::error_code& error);
std::string SetAside(const std::string& path);         // the same; answers for the log where it is now, or why it could not be kept
std::string FreeName(const std::string& path, std::string_view ending);         // PATH.ENDING, or the next one with a number

bool IsDiskFullError(const std::exception_ptr& error);

}
