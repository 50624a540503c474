#pragma once
#include <string>
#include <string_view>

// Raw deflate streams, without any header, for the data bundle and the level packs.
namespace Deflate {

constexpr size_t maxInflatedSize = 64 << 20;

std::string Compress(std::string_view plain);           // the same text gives the same bytes
// Throws IoError for a damaged stream, and for one that holds more than the limit.
std::string Inflate(std::string_view packed, size_t limit = maxInflatedSize);

// How a level pack is stored: packed, then scrambled once.
std::string Seal(std::string_view plain);
std::string Open(std::string_view sealed);

}
