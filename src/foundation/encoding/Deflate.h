#pragma once
#include <string>
#include <string_view>

// Raw deflate streams, without any header, for the data bundle and the level packs.
namespace Deflate {

constexpr size_t maxInflatedSize = 64 << 20;

std::string Compress(std::string_view plain); // the same text always results in the same bytes
// Throws IoError if the stream is damaged, or contains more than `limit` bytes.
std::string Inflate(std::string_view packed, size_t limit = maxInflatedSize);

// Seal compresses and scrambles a text, for example a level pack. Open restores the text.
std::string Seal(std::string_view plain);
std::string Open(std::string_view sealed);

}
