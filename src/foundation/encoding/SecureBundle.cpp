#include "foundation/encoding/SecureBundle.h"
#include <limits>
#include <optional>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "engine/files/Resources.h"
#include "foundation/encoding/Deflate.h"
#include "foundation/encoding/EncryptHelper.h"

namespace SecureBundleLib {

static std::string StorePiece(std::string_view plain) { return EncryptHelper::Encrypt(Deflate::Seal(plain)); }
static std::string ReadPiece(std::string_view stored, size_t limit) {
    return Deflate::Inflate(EncryptHelper::DecryptOrFail(EncryptHelper::DecryptOrFail(stored)), limit);
}

static std::string_view Slice(std::string_view bytes, uint64_t from, uint64_t count) {
    if (from > bytes.size() || count > bytes.size() - from) throw IoError("The bundle is damaged: it ends too early");
    return bytes.substr(from, count);
}

static uint32_t LittleEndian(std::string_view bytes) {
    uint32_t value = 0;
    for (size_t i = bytes.size(); i-- > 0;) value = value << 8 | static_cast<unsigned char>(bytes[i]);
    return value;
}
static void AppendLittleEndian(std::string& out, uint32_t value, int bytes) {
    for (; bytes > 0; --bytes, value >>= 8) out += static_cast<char>(value);
}

static constexpr size_t maxDirectory = 1 << 20; // bytes when unpacked; far more than any bundle of ours needs

static size_t DirectorySize(std::string_view bundle) { return LittleEndian(Slice(bundle, 0, 2)); }

// Reads the entries one by one, so that a search can stop at its file and ignore the rest.
class Directory {
public:
    explicit Directory(std::string_view bundle) : plain(ReadPiece(Slice(bundle, 2, DirectorySize(bundle)), maxDirectory)) { left = Int(); }

    std::optional<FileMeta> Next() {
        if (left < 1) return std::nullopt;
        --left;
        FileMeta file;
        file.name = Take(NameLength());
        file.offset = Int();
        file.length = Int();
        return file;
    }

private:
    std::string_view Take(uint64_t count) {
        auto taken = Slice(plain, at, count);
        at += count;
        return taken;
    }
    int32_t Int() { return static_cast<int32_t>(LittleEndian(Take(4))); }
    uint64_t NameLength() { // 7 bits in each byte, the lowest first
        uint64_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto byte = static_cast<unsigned char>(Take(1)[0]);
            length |= static_cast<uint64_t>(byte & 0x7F) << shift;
            if (byte < 0x80) return length;
        }
        throw IoError("The bundle is damaged: the length of a file name is invalid");
    }

    std::string plain;
    size_t at = 0;
    int32_t left = 0;
};

std::vector<FileMeta> ReadDirectory(std::string_view bundle) {
    std::vector<FileMeta> files;
    Directory directory(bundle);
    while (auto file = directory.Next()) files.push_back(std::move(*file));
    return files;
}

std::string ReadFile(std::string_view bundle, const FileMeta& file, size_t limit) {
    if (file.offset < 0 || file.length < 0) throw IoError("The bundle is damaged: \"" + file.name + "\" has a negative offset or length");
    return ReadPiece(Slice(bundle, 2 + DirectorySize(bundle) + static_cast<uint64_t>(file.offset), static_cast<uint64_t>(file.length)),
                     limit);
}

std::string ReadFile(std::string_view bundle, std::string_view fileName, std::string_view bundleName) {
    Directory directory(bundle);
    while (auto file = directory.Next())
        if (file->name == fileName) return ReadFile(bundle, *file, Deflate::maxInflatedSize);
    throw InvalidOperationError(fmt::format("File {} not found in {}", fileName, bundleName));
}

std::string ReadFromBundle(std::string_view resourcePath, std::string_view fileName) {
    const std::optional<std::string> bundle = Resources::LoadText(std::string(resourcePath) + ".bytes");
    if (!bundle) throw InvalidOperationError(fmt::format("Cannot read bundle {}", resourcePath));
    return ReadFile(*bundle, fileName, resourcePath);
}

std::string MakeBundle(const std::vector<File>& files) {
    std::string directory, data;
    AppendLittleEndian(directory, static_cast<uint32_t>(files.size()), 4);
    for (auto& [name, content] : files) {
        const std::string stored = StorePiece(content);
        if (data.size() + stored.size() > std::numeric_limits<int32_t>::max()) throw IoError("Too much data for one bundle");
        size_t length = name.size();
        for (; length >= 0x80; length >>= 7) directory += static_cast<char>(length | 0x80);
        directory += static_cast<char>(length);
        directory += name;
        AppendLittleEndian(directory, static_cast<uint32_t>(data.size()), 4);
        AppendLittleEndian(directory, static_cast<uint32_t>(stored.size()), 4);
        data += stored;
    }
    const std::string stored = StorePiece(directory);
    if (directory.size() > maxDirectory || stored.size() > std::numeric_limits<uint16_t>::max())
        throw IoError("Too many files for one bundle");
    std::string bundle;
    AppendLittleEndian(bundle, static_cast<uint32_t>(stored.size()), 2);
    return bundle + stored + data;
}

}

std::string SecureBundle::ReadBytes(std::string_view fileName) { return SecureBundleLib::ReadFromBundle("Bundle", fileName); }
std::string SecureBundle::ReadString(std::string_view fileName) { return ReadBytes(fileName); }
