#include <cstdint>
#include "Record.h"
#include "foundation/encoding/SignedData.h"

// A damaged server reply: a signed text that is itself JSON. Input that doesn't begin like a signed text is signed here.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string_view input(reinterpret_cast<const char*>(data), size);
    using Signed = SignedDataDto<Record>;
    try {
        const Signed dto = input.starts_with("{\"v\"") ? JsonHelper::Deserialize<Signed>(input) : Signed::FromString(std::string(input));
        if (auto record = SignedDataUtils::GetIfDefinedAndValid<Record>(dto)) CheckRoundTrip(*record);
    } catch (const Error&) {}
    return 0;
}
