#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include "engine/Fields.h"
#include "foundation/Json.h"

// Texts that travel between the game and its server with a check value, which shows that a text arrived whole. It proves
// nothing about who sent it.
namespace ProgressSignature {

uint32_t Hash1(std::string_view bytes, uint32_t seed);
std::string Hash2(uint32_t hash1, uint32_t multiplier);
std::string Sign(std::string_view data);                // "1" and 16 hexadecimal digits

}

// A value as JSON text, signed.
template<class T> struct SignedDataDto {
    std::string v, s;
    FIELDS(v, s)

    SignedDataDto() = default;
    explicit SignedDataDto(const T& data) : v(JsonHelper::SerializeToString(data)), s(ProgressSignature::Sign(v)) {}
    static SignedDataDto FromString(std::string serializedJson) {       // for what is JSON text already
        SignedDataDto dto;
        dto.s = ProgressSignature::Sign(serializedJson);
        dto.v = std::move(serializedJson);
        return dto;
    }
    bool IsValid() const { return !v.empty() && !s.empty() && ProgressSignature::Sign(v) == s; }
};

namespace SignedDataUtils {

// Nothing for a text that was changed on its way.
template<class T> std::optional<T> GetIfDefinedAndValid(const std::optional<SignedDataDto<T>>& dto) {
    return dto && dto->IsValid() ? std::optional(JsonHelper::Deserialize<T>(dto->v)) : std::nullopt;
}

}
