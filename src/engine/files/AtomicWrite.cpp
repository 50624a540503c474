#include "engine/files/AtomicWrite.h"
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>
#include "engine/Errors.h"

// Returns 0, or the errno of the first error.
static int WriteAll(int file, std::string_view content, Flush flush) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return errno;
        if (written > 0) content.remove_prefix(static_cast<size_t>(written));
    }
    if (flush == Flush::later) return 0;
    return fsync(file) == 0 ? 0 : errno; // otherwise a power cut could leave the renamed file without its content
}
// Opens the file, writes to it and closes it. Returns 0 or the error's number. `flags` and `mode` are those of open().
static int WriteTo(const std::string& path, int flags, mode_t mode, std::string_view content, Flush flush) {
    const int file = open(path.c_str(), O_WRONLY | O_CLOEXEC | flags, mode);
    if (file < 0) return errno;
    const int code = WriteAll(file, content, flush);
    return close(file) != 0 && code == 0 ? errno : code;
}
// Flushes the folder, too: otherwise a power cut could bring the old file back. Errors are ignored: the new file is already in place.
static void FlushFolder(const std::string& folder) {
    const int file = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file);
    close(file);
}

void AtomicWrite(const std::string& path, std::string_view content, Flush flush, Readers readers) {
    std::error_code ignored; // whatever fails here lets the writing fail, too, which reports the reason
    if (std::filesystem::is_other(path, ignored)) {
        if (const int code = WriteTo(path, 0, 0, content, Flush::later)) throw IoError(path + ": " + std::strerror(code), code);
        return;
    }
    if (std::filesystem::is_symlink(path, ignored)) {
        const std::filesystem::path target = std::filesystem::canonical(path, ignored);
        if (!ignored) return AtomicWrite(target.string(), content, flush, readers);
    }
    const std::string temporary = path + ".tmp", folder = std::filesystem::path(path).parent_path().string();
    std::filesystem::create_directories(folder, ignored);

    if (readers == Readers::owner) unlink(temporary.c_str()); // O_CREAT doesn't change who may read an old .tmp file
    int code = WriteTo(temporary, O_CREAT | O_TRUNC, readers == Readers::owner ? 0600 : 0666, content, flush);
    if (code == 0 && std::rename(temporary.c_str(), path.c_str()) != 0) code = errno;
    if (code != 0) unlink(temporary.c_str());
    if (code != 0) throw IoError(path + ": " + std::strerror(code), code);
    if (flush == Flush::toDisk) FlushFolder(folder);
}
