#include "foundation/FileUtils.h"
#include <cerrno>
#include <filesystem>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "engine/files/AtomicWrite.h"
#include "foundation/Log.h"

static const Log fileLog = Log::create("FileUtils");

void FileUtils::WriteAllBytes(const std::string& path, std::string_view content) {
    try {
        AtomicWrite(path, content);
    } catch (const IoError&) {
        const std::exception_ptr error = std::current_exception();
        fileLog.info("IOError", error);
        if (IsDiskFullError(error)) throw Error("DiskIsFull popup shown");
        throw;
    }
}
void FileUtils::WriteAllText(const std::string& path, std::string_view content) { WriteAllBytes(path, content); }

std::string FileUtils::FreeName(const std::string& path, std::string_view ending) {
    std::string free = fmt::format("{}.{}", path, ending);
    for (int number = 2; std::filesystem::exists(free); ++number) free = fmt::format("{}.{}-{}", path, ending, number);
    return free;
}
std::string FileUtils::SetAside(const std::string& path, std::error_code& error) {
    const std::string aside = FreeName(path, "unreadable");
    std::filesystem::rename(path, aside, error);
    return aside;
}
std::string FileUtils::SetAside(const std::string& path) {
    std::error_code error;
    const std::string aside = SetAside(path, error);
    return error ? fmt::format("It can't be set aside: {}", error.message()) : fmt::format("It is kept as {}", aside);
}

bool FileUtils::IsDiskFullError(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const IoError& e) {
        return e.code == ENOSPC || e.code == EDQUOT;
    } catch (...) {}
    return false;
}
