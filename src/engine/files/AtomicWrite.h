#pragma once
#include <string>
#include <string_view>

// Replaces a file atomically: at every moment its path holds either the whole old or the whole new content, even if the program
// crashes or the disk is full. Writes to PATH.tmp first, then renames it. Creates missing folders. Throws IoError; the old file is then
// unchanged, and PATH.tmp is deleted.
//
// Only files are replaced. A device or a pipe is written to, and so is the file that a symbolic link leads to: a file in place of /dev/null
// or /dev/stdout would harm every other program.
//
// With Flush::toDisk the call takes a few milliseconds, and once it has returned, the new content survives even a power cut. Use
// Flush::later for data that may be lost in a power cut: the file can then be empty, but nothing worse happens.
enum class Flush { toDisk, later };
enum class Readers { everybody, owner }; // who may read the file, from the moment it is created
void AtomicWrite(const std::string& path, std::string_view content, Flush flush = Flush::toDisk, Readers readers = Readers::everybody);
