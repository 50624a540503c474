// Packs and unpacks files that the game reads in scrambled form: the data bundle, the packs of live events, and single files.
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>
#include "engine/Errors.h"
#include "engine/files/AtomicWrite.h"
#include "foundation/encoding/Deflate.h"
#include "foundation/encoding/SecureBundle.h"
#include "tools/Help.h"

static constexpr const char* usage =
    "pack bundle FOLDER BUNDLE    packs all files of a folder\n"
    "pack event FOLDER PACK       packs the templates and pictures of a live event\n"
    "pack list BUNDLE             lists names and sizes of the files in a bundle or an event's pack\n"
    "pack cat BUNDLE FILE         prints one of these files\n"
    "pack seal FILE PACK          packs a single file, as the levels are stored\n"
    "pack open PACK               prints the file that was packed by seal\n";

static std::string Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    if (file && file.peek() != EOF) content << file.rdbuf();
    if (!file && !file.eof()) throw IoError(path + ": " + std::strerror(errno), errno);
    return std::move(content).str();
}

static void Print(std::string_view text) {
    if (std::fwrite(text.data(), 1, text.size(), stdout) != text.size() || std::fflush(stdout) != 0)
        throw IoError(std::string("standard output: ") + std::strerror(errno), errno);
}

static void Bundle(const std::string& folder, const std::string& bundlePath, std::string_view head = "") {
    std::vector<SecureBundleLib::File> files;
    for (auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.is_regular_file()) files.emplace_back(entry.path().filename().string(), Read(entry.path().string()));
    std::ranges::sort(files); // directory_iterator has no fixed order
    const std::string bundle = std::string(head) + SecureBundleLib::MakeBundle(files);
    AtomicWrite(bundlePath, bundle);
    Print(fmt::format("{}: {} files, {} bytes\n", bundlePath, files.size(), bundle.size()));
}

// Reads a data bundle, or the pack of a live event.
static std::string ReadBundle(const std::string& path) {
    std::string bundle = Read(path);
    if (bundle.starts_with(SecureBundleLib::eventPackHead)) bundle.erase(0, SecureBundleLib::eventPackHead.size());
    return bundle;
}

static void List(const std::string& bundlePath) {
    const std::string bundle = ReadBundle(bundlePath);
    // Limits the unpacked size of all files together: a small bundle could have many entries that refer to the same data.
    size_t left = Deflate::maxInflatedSize;
    std::string lines;
    for (auto& file : SecureBundleLib::ReadDirectory(bundle)) {
        const size_t size = SecureBundleLib::ReadFile(bundle, file, left).size();
        left -= size;
        lines += fmt::format("{} {}\n", file.name, size);
    }
    Print(lines);
}

static void Seal(const std::string& plainPath, const std::string& packPath) {
    const std::string plain = Read(plainPath), sealed = Deflate::Seal(plain);
    AtomicWrite(packPath, sealed);
    Print(fmt::format("{}: {} bytes from {}\n", packPath, sealed.size(), plain.size()));
}

int main(int count, char** words) {
    if (PrintedHelp(count, words, usage)) return 0;
    const std::vector<std::string> args(words + 1, words + count);
    auto is = [&](const char* command, size_t parameters) { return args.size() == parameters + 1 && args[0] == command; };
    try {
        if (is("bundle", 2)) Bundle(args[1], args[2]);
        else if (is("event", 2)) Bundle(args[1], args[2], SecureBundleLib::eventPackHead);
        else if (is("list", 1)) List(args[1]);
        else if (is("cat", 2)) Print(SecureBundleLib::ReadFile(ReadBundle(args[1]), args[2], args[1]));
        else if (is("seal", 2)) Seal(args[1], args[2]);
        else if (is("open", 1)) Print(Deflate::Open(Read(args[1])));
        else throw ArgumentError(std::string("wrong arguments. Usage:\n") + usage);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "pack: %s\n", error.what());
        return 1;
    }
}
