#pragma once
#include <optional>
#include <string>
#include <vector>

// The player's data folder, with saves, downloads and developer switches, and functions to read its files. To write them, use
// AtomicWrite. (Files that ship with the game: Resources.h.)
namespace Files {

const std::string& DataFolder();        // by default the system's folder for this user's data; no slash at its end
void SetDataFolder(std::string folder); // call it before anything is read; creates a missing folder

std::optional<std::string> Read(const std::string& path); // nullopt if there is no file; throws IoError if it can't be read
std::string ReadOrFail(const std::string& path);          // also throws IoError if there is no such file
std::vector<std::string> List(const std::string& folder); // names of the files in the folder, sorted
bool Delete(const std::string& path);                     // false if there was no such file

}
