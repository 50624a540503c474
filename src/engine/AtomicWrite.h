#pragma once
#include <string>
#include <string_view>

// Writes a whole file so that its path holds the whole old or the whole new content at every moment, even when the program
// dies or the disk is full: into PATH.tmp first, which then takes the place of the old file in one step. Makes missing
// folders. Throws IoError; the old file then stays, and no .tmp.
//
// What has returned survives a power cut, too. That takes some milliseconds; what may be lost then (an empty file is possible,
// nothing worse) needn't wait for the disk.
enum class Flush { toDisk, later };
enum class Readers { everybody, owner };                // who may read the file, from its first byte on
void AtomicWrite(const std::string& path, std::string_view content, Flush flush = Flush::toDisk, Readers readers = Readers::everybody);
