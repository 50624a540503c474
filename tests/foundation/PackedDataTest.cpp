#include <doctest/doctest.h>
#include "engine/json/JsonRecord.h"
#include "foundation/encoding/Deflate.h"
#include "foundation/encoding/EncryptHelper.h"
#include "foundation/encoding/SecureBundle.h"
#include "foundation/encoding/SignedData.h"

struct Note {
    std::string text;
    int stars = 0;
    FIELDS(text, stars)
};

TEST_CASE("Scrambled data can be read again, and data of an unknown kind is rejected") {
    CHECK(Crypto1::EncryptOrDecrypt("abcd", "AB") == std::string("a\0c&", 4).replace(0, 4, {'a' ^ 'A', 'b' ^ 'B', 'c' ^ 'A', 'd' ^ 'B'}));
    CHECK(EncryptHelper::Encrypt("") == "\x01");
    for (size_t size : {0, 1, 34, 35, 36, 70, 1000}) {
        std::string plain;
        for (size_t i = 0; i < size; ++i) plain += static_cast<char>(i * 31);
        const std::string once = EncryptHelper::Encrypt(plain), twice = EncryptHelper::Encrypt(once);
        CHECK(EncryptHelper::DecryptOrFail(once) == plain);
        // Encrypting twice doesn't restore the plain text, but needs two decryptions.
        CHECK(EncryptHelper::DecryptOrFail(EncryptHelper::DecryptOrFail(twice)) == plain);
    }
    CHECK_THROWS_WITH(EncryptHelper::DecryptOrFail("\x02x"), "Unknown ctype: 2");
    CHECK_THROWS_WITH(EncryptHelper::DecryptOrFail("\xFF"), "Unknown ctype: 255");
    CHECK_THROWS_WITH(EncryptHelper::DecryptOrFail(""), "Unknown ctype: -1");

    CHECK(EncryptHelper::DecryptJson("") == "");
    CHECK(EncryptHelper::Deserialize<Note>(R"({"stars":3})").stars == 3);
    CHECK(EncryptHelper::Deserialize<Note>(EncryptHelper::Serialize(Note{"a", 4})).stars == 4);
}

TEST_CASE("Packed data is rejected if it is longer than allowed or cut short") {
    const std::string plain(100'000, 'x'), packed = Deflate::Compress(plain);
    CHECK(Deflate::Inflate(packed, plain.size()) == plain);
    CHECK(Deflate::Compress("") == std::string("\x03\0", 2));
    CHECK_THROWS_AS(Deflate::Inflate(packed, plain.size() - 1), IoError);
    CHECK_THROWS_AS(Deflate::Inflate(packed.substr(0, packed.size() - 1)), IoError);
    CHECK_THROWS_AS(Deflate::Inflate("\xFF\xFF"), IoError);
    CHECK(Deflate::Open(Deflate::Seal(plain)) == plain);
}

TEST_CASE("A bundle returns its files and rejects damaged data") {
    const std::string longName(200, 'n');
    const std::string bundle = SecureBundleLib::MakeBundle({{"a.csv", "first"}, {"a.csv", "second"}, {"empty", ""}, {longName, "x"}});
    auto read = [&](std::string_view from, std::string_view name) { return SecureBundleLib::ReadFile(from, name, "Bundle"); };
    CHECK(read(bundle, "a.csv") == "first");
    CHECK(read(bundle, "empty") == "");
    CHECK(read(bundle, longName) == "x");
    CHECK_THROWS_WITH_AS(read(bundle, "A.csv"), "File A.csv not found in Bundle", InvalidOperationError);
    CHECK_THROWS_AS(read(SecureBundleLib::MakeBundle({}), "a.csv"), InvalidOperationError);
    CHECK_THROWS_WITH(read(std::string_view("\0\0", 2), "a.csv"), "Unknown ctype: -1");
    CHECK_THROWS_WITH_AS(SecureBundleLib::ReadFromBundle("NoBundle", "a"), "Cannot read bundle NoBundle", InvalidOperationError);

    for (size_t size = 0; size < bundle.size(); ++size) CHECK_THROWS_AS(read(bundle.substr(0, size), longName), Error);
    using SecureBundleLib::FileMeta;
    for (const FileMeta& outside : {FileMeta{"", -1, 5}, FileMeta{"", 0, -5}, FileMeta{"", 1 << 30, 5}, FileMeta{"", 5, INT32_MAX}})
        CHECK_THROWS_AS(SecureBundleLib::ReadFile(bundle, outside, Deflate::maxInflatedSize), IoError);
}

TEST_CASE("Signed data is accepted only if it is unchanged") {
    struct {
        const char* text;
        uint32_t seed, hash;
    } hashes[] = {{"", 0, 0},
                  {"", 1, 0x514E28B7},
                  {"a", 0x9747B28C, 0x7FA09EA6},
                  {"aa", 0x9747B28C, 0x5D211726},
                  {"aaa", 0x9747B28C, 0x283E0130},
                  {"aaaa", 0x9747B28C, 0x5A97808A},
                  {"Hello, world!", 0x9747B28C, 0x24884CBA}};
    for (auto& [text, seed, hash] : hashes) CHECK(ProgressSignature::Hash1(text, seed) == hash);
    CHECK(ProgressSignature::Hash2(0x80000000, 1) == "800000007fff8000"); // the sign bit fills the shifted bits
    CHECK(ProgressSignature::Sign("").size() == 17);

    using Signed = SignedDataDto<Note>;
    const Signed dto(Note{"hi", 2});
    CHECK(dto.v == R"({"text":"hi","stars":2})");
    CHECK(Signed::FromString(dto.v).s == dto.s);
    CHECK(SignedDataUtils::GetIfDefinedAndValid<Note>(dto)->stars == 2);

    Signed changed = dto, unsignedOne = dto, loud = dto, empty = Signed::FromString("");
    changed.v[2] = 'T';
    unsignedOne.s.clear();
    for (char& c : loud.s) c = static_cast<char>(std::toupper(c));
    for (const Signed& bad : {changed, unsignedOne, loud, empty}) CHECK_FALSE(SignedDataUtils::GetIfDefinedAndValid<Note>(bad));
    CHECK_FALSE(SignedDataUtils::GetIfDefinedAndValid<Note>(std::nullopt));
    CHECK_THROWS_AS(SignedDataUtils::GetIfDefinedAndValid<Note>(Signed::FromString("[]")), JsonError);
}
