#include <cstdint>
#include "Record.h"
#include "foundation/encoding/EncryptHelper.h"

// Reads a damaged save: scrambled JSON, which becomes a record. Input that isn't a scrambled blob is scrambled first, so that the
// damage reaches the JSON.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view input(reinterpret_cast<const char*>(data), size);
    try {
        CheckRoundTrip(EncryptHelper::Deserialize<Record>(input.starts_with('\x01') ? std::string(input) : EncryptHelper::Encrypt(input)));
    } catch (const Error&) {}
    return 0;
}
