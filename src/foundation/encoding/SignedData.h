#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include "engine/Fields.h"
#include "engine/json/Json.h"

// Checksums for texts that the game and its server exchange. They show whether a text arrived intact, but don't prove who sent it.
namespace ProgressSignature {

uint32_t Hash1(std::string_view bytes, uint32_t seed);
std::string Hash2(uint32_t hash1, uint32_t multiplier);
std::string Sign(std::string_view data); // "1" and 16 hexadecimal digits

}

// A value as JSON text (v) with its checksum (s).
template<class T> struct SignedDataDto {
    std::string v, s;
    FIELDS(v, s)

    SignedDataDto() = default;
    explicit SignedDataDto(const T& data) : v(JsonHelper::SerializeToString(data)), s(ProgressSignature::Sign(v)) {}
    static SignedDataDto FromString(std::string serializedJson) { // for data that is already JSON text
        SignedDataDto dto;
        dto.s = ProgressSignature::Sign(serializedJson);
        dto.v = std::move(serializedJson);
        return dto;
    }
    bool IsValid() const { return !v.empty() && !s.empty() && ProgressSignature::Sign(v) == s; }
};

namespace SignedDataUtils {

// Returns the value; nullopt if there is no data or its checksum is wrong.
template<class T> std::optional<T> GetIfDefinedAndValid(const std::optional<SignedDataDto<T>>& dto) {
    return dto && dto->IsValid() ? std::optional(JsonHelper::Deserialize<T>(dto->v)) : std::nullopt;
}

}
