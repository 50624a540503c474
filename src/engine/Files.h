#pragma once
#include <optional>
#include <string>
#include <vector>

// The player's own folder, for saves, downloads and switches, and what stands in it. (What ships with the game: Resources.h.)
// Files are written with AtomicWrite.
namespace Files {

const std::string& DataFolder();                        // the user's own, unless another was set; without a slash at its end
void SetDataFolder(std::string folder);                 // before anything is read; made if it is missing

std::optional<std::string> Read(const std::string& path);           // empty: no such file. Throws IoError if it can't be read
std::string ReadOrFail(const std::string& path);                    // a missing file is an error, too
std::vector<std::string> List(const std::string& folder);           // names of the files in it, sorted
bool Delete(const std::string& path);                               // false: there was none

}
