#include <cstdint>
#include "engine/Errors.h"
#include "foundation/encoding/Deflate.h"
#include "foundation/encoding/EncryptHelper.h"
#include "foundation/encoding/SecureBundle.h"

// Returns a damaged bundle. Most damage to a packed directory is found before its entries are read. So if the input begins with
// "d", the rest is an unpacked directory, which is packed here: this also tests damaged entries.
static std::string BundleOf(std::string_view input) {
    if (!input.starts_with('d')) return std::string(input);
    const std::string directory = EncryptHelper::Encrypt(Deflate::Seal(input.substr(1)));
    std::string bundle{static_cast<char>(directory.size()), static_cast<char>(directory.size() >> 8)};
    return bundle + directory + EncryptHelper::Encrypt(Deflate::Seal("content"));
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string bundle = BundleOf({reinterpret_cast<const char*>(data), size});
    try {
        for (auto& file : SecureBundleLib::ReadDirectory(bundle)) SecureBundleLib::ReadFile(bundle, file, 1 << 20);
    } catch (const Error&) {}
    return 0;
}
