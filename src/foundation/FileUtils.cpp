#include "foundation/FileUtils.h"
#include <cerrno>
#include "engine/AtomicWrite.h"
#include "engine/Errors.h"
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

bool FileUtils::IsDiskFullError(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
    } catch (const IoError& e) {
        return e.code == ENOSPC || e.code == EDQUOT;
    } catch (...) {
    }
    return false;
}
