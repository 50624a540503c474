#pragma once
#include <exception>
#include <string>
#include <string_view>
#include <system_error>

// Writes important files: saves, user ids, queues. Every write leaves either the whole old or the whole new file, whatever happens
// (engine/files/AtomicWrite.h).
namespace FileUtils {

// Throw IoError, or if the disk is full an Error with the text "DiskIsFull popup shown" (no popup is shown). The old file is then
// unchanged.
void WriteAllBytes(const std::string& path, std::string_view content);
void WriteAllText(const std::string& path, std::string_view content);

// Renames a file that can't be read to PATH.unreadable, PATH.unreadable-2 …, so that it isn't lost. Returns the new name.
std::string SetAside(const std::string& path, std::error_code& error);
std::string SetAside(const std::string& path); // the same, but returns a sentence for the log: the new name, or the error
std::string FreeName(const std::string& path, std::string_view ending); // PATH.ENDING, or if that exists PATH.ENDING-2 …

bool IsDiskFullError(const std::exception_ptr& error);

}
