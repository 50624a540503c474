#include "foundation/encoding/Deflate.h"
#include <limits>
#include <memory>
#include <new>
#include <zlib.h>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "foundation/encoding/EncryptHelper.h"

namespace Deflate {

static constexpr int rawWindow = -15; // a negative size means "no header"

static void Feed(z_stream& stream, std::string_view input) {
    if (input.size() > std::numeric_limits<uInt>::max()) throw IoError("Too much data to pack or unpack at once");
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
    stream.avail_in = static_cast<uInt>(input.size());
}

std::string Compress(std::string_view plain) {
    z_stream stream{};
    Feed(stream, plain);
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, rawWindow, 9, Z_DEFAULT_STRATEGY) != Z_OK) throw std::bad_alloc();
    std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, deflateEnd);
    std::string packed(deflateBound(&stream, static_cast<uLong>(plain.size())), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    return packed;
}

std::string Inflate(std::string_view packed, size_t limit) {
    z_stream stream{};
    Feed(stream, packed);
    if (inflateInit2(&stream, rawWindow) != Z_OK) throw std::bad_alloc();
    std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    std::string plain;
    char part[64 << 10];
    int result = Z_OK;
    while (result == Z_OK && plain.size() <= limit) {
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof part;
        result = inflate(&stream, Z_NO_FLUSH);
        plain.append(part, sizeof part - stream.avail_out);
    }
    if (plain.size() > limit) throw IoError(fmt::format("Packed data contains more than {} MB", limit >> 20));
    if (result != Z_STREAM_END) throw IoError("Packed data is damaged");
    return plain;
}

std::string Seal(std::string_view plain) { return EncryptHelper::Encrypt(Compress(plain)); }
std::string Open(std::string_view sealed) { return Inflate(EncryptHelper::DecryptOrFail(sealed)); }

}
