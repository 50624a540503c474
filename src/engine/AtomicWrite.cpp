#include "engine/AtomicWrite.h"
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <unistd.h>
#include "engine/Errors.h"

// Answers errno, 0 when all went well; so does everything below.
static int WriteAll(int file, std::string_view content, Flush flush) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return errno;
        if (written > 0) content.remove_prefix(static_cast<size_t>(written));
    }
    if (flush == Flush::later) return 0;
    return fsync(file) == 0 ? 0 : errno;                // without it a power cut could leave the new name without its content
}
// Without this flush a power cut brings the old file back. The new one is in place by now: an error here changes nothing.
static void FlushFolder(const std::string& folder) {
    const int file = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file);
    close(file);
}

void AtomicWrite(const std::string& path, std::string_view content, Flush flush, Readers readers) {
    const std::string temporary = path + ".tmp", folder = std::filesystem::path(path).parent_path().string();
    std::error_code ignored;                            // opening the file tells what went wrong
    std::filesystem::create_directories(folder, ignored);

    if (readers == Readers::owner) unlink(temporary.c_str());           // a .tmp left over from before may be readable by others
    int code = 0;
    if (int file = open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, readers == Readers::owner ? 0600 : 0666); file < 0) {
        code = errno;
    } else {
        code = WriteAll(file, content, flush);
        if (close(file) != 0 && code == 0) code = errno;
        if (code == 0 && std::rename(temporary.c_str(), path.c_str()) != 0) code = errno;
        if (code != 0) unlink(temporary.c_str());
    }
    if (code != 0) throw IoError(path + ": " + std::strerror(code), code);
    if (flush == Flush::toDisk) FlushFolder(folder);
}
