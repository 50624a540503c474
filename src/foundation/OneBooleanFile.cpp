#include "foundation/OneBooleanFile.h"
#include <filesystem>
#include "foundation/FileUtils.h"

OneBooleanFile::OneBooleanFile(std::string path) : fullPath(std::move(path)), value0(std::filesystem::exists(fullPath)) {}

void OneBooleanFile::SetValue(bool value) {
    if (value == value0) return;
    if (value) FileUtils::WriteAllBytes(fullPath, "");
    else std::filesystem::remove(fullPath);
    value0 = value;
}
