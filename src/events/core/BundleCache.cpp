#include "events/core/BundleCache.h"
#include <filesystem>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Log.h"
#include "foundation/Requirements.h"
#include "foundation/http/HttpRoutine.h"

static const Log logger = Log::create<BundleCache>();

struct CacheItemDto {
    std::string file;
    int type = 0;
    std::string url;
    FIELDS(file, type, url)
};
struct CacheJsonDto {
    std::vector<CacheItemDto> items;
    FIELDS(items)
};
JSON_RECORD(CacheJsonDto)

// Returns false for names that have another meaning in this folder, or that lead out of the folder.
static bool IsFileName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." && name != "cache.json" && name != "events.json" && name != "temp" &&
           name.find_first_of("/\\") == std::string::npos;
}

void BundleCache::LoadAndValidateCache() {
    Requirements::FalseOrFail(std::exchange(cacheLoaded, true), "Cache already loaded");
    try {
        const auto text = Files::Read(PathOf("cache.json"));
        if (!text) return;
        for (auto& item : JsonHelper::Deserialize<CacheJsonDto>(*text).items) {
            const auto type = static_cast<CacheItemType>(item.type);
            if (!IsFileName(item.file) || !std::filesystem::exists(PathOf(item.file))) continue;
            if (ValidateFileByHeader(type, PathOf(item.file))) cache[item.url] = {item.file, type};
            else Files::Delete(PathOf(item.file));
        }
    } catch (const std::exception& error) { // files listed before the broken entry stay in the cache
        logger.warn(std::string("Error reading cache: ") + error.what());
    }
}
bool BundleCache::ValidateFileByHeader(CacheItemType type, const std::string& path) const {
    if (type != CacheItemType::bundle) return true;
    const std::string head = Files::ReadOrFail(path).substr(0, signature.size());
    if (head == signature) return true;
    logger.warn((head.size() < signature.size() ? "Empty file " : "File is not a bundle ") + path);
    return false;
}

std::optional<std::string> BundleCache::GetBytesOrNull(const std::string& url) const {
    const auto there = cache.find(url);
    return there == cache.end() ? std::nullopt : Files::Read(PathOf(there->second.file));
}

// Returns the last part of the address, followed by a number if another file already has that name.
std::string BundleCache::GetNextFileForCache(const std::string& url) const {
    std::string base = url.substr(0, url.find('?'));
    for (char slash : {'/', '\\'})
        if (base.ends_with(slash)) base.pop_back();
    base = base.substr(base.find_last_of("/\\") + 1);
    if (base.empty()) base = "unnamed";
    for (int number = 1;; ++number) {
        const std::string name = number == 1 ? base : base + std::to_string(number);
        if (IsFileName(name) && std::ranges::none_of(cache, [&](auto& entry) { return entry.second.file == name; })) return name;
    }
}
bool BundleCache::AddAssetBundleFromTemp(CacheItemType type, const std::string& url) {
    Requirements::Require(std::filesystem::exists(TempFileName()), "No temp file found");
    ClearUrl(url);
    if (!ValidateFileByHeader(type, TempFileName())) {
        Files::Delete(TempFileName());
        return false;
    }
    const std::string name = GetNextFileForCache(url);
    logger.info("Moving " + TempFileName() + " -> " + PathOf(name));
    std::filesystem::rename(TempFileName(), PathOf(name));
    cache[url] = {name, type};
    WriteCacheJson();
    return true;
}
void BundleCache::AddWithoutValidation(CacheItemType type, const std::string& url, std::string_view bytes) {
    ClearUrl(url);
    const std::string name = GetNextFileForCache(url);
    AtomicWrite(PathOf(name), bytes);
    cache[url] = {name, type};
    WriteCacheJson();
}

bool BundleCache::ClearUrl(const std::string& url) {
    const auto there = cache.find(url);
    if (there == cache.end()) return false;
    Files::Delete(PathOf(there->second.file));
    cache.erase(there);
    return true;
}
void BundleCache::ClearAllUrlsExcept(const std::vector<std::string>& urls) {
    for (auto& [url, file] : std::map(cache))
        if (!::Contains(urls, url)) ClearUrl(url);
    WriteCacheJson();
}
void BundleCache::WriteCacheJson() const {
    CacheJsonDto index;
    for (auto& [url, cached] : cache) index.items.push_back({cached.file, static_cast<int>(cached.type), url});
    HttpErrors::Save(PathOf("cache.json"), JsonHelper::SerializeToString(index));
}
