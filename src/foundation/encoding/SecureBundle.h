#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The game's tables, packed into one resource by the program `pack`.
//
//     std::string csv = SecureBundle::ReadString("boosters.csv");
//
// Layout: the size of the directory (16 bits, little-endian), the directory, then the files at the offsets that it lists.
// The directory and each file are stored in the same way: compressed as raw deflate, then scrambled twice.
namespace SecureBundle {

std::string ReadString(std::string_view fileName); // UTF-8
std::string ReadBytes(std::string_view fileName);

}

namespace SecureBundleLib {

struct FileMeta {
    std::string name;
    int32_t offset = 0, length = 0; // place of the stored file, counted from the end of the directory, and its size
};

std::string ReadFromBundle(std::string_view resourcePath, std::string_view fileName);

// Do the same for a bundle in memory. bundleName is used in error messages.
std::string ReadFile(std::string_view bundle, std::string_view fileName, std::string_view bundleName);
std::vector<FileMeta> ReadDirectory(std::string_view bundle);
std::string ReadFile(std::string_view bundle, const FileMeta& file, size_t limit); // limit: maximum size when unpacked, in bytes

inline constexpr std::string_view eventPackHead = "Clovers"; // precedes the bundle of a live event

using File = std::pair<std::string, std::string>;       // name, content
std::string MakeBundle(const std::vector<File>& files); // throws when the directory gets too big

}
