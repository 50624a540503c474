#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>
#include "foundation/SecureBundle.h"

enum class CacheItemType { bundle = 1, image };

// Files that live events have downloaded, by the address that they came from. "cache.json" in their folder remembers which is
// which.
class BundleCache {
public:
    static constexpr std::string_view signature = SecureBundleLib::eventPackHead;          // a bundle begins with it

    explicit BundleCache(std::string cacheDir) : cacheDir(std::move(cacheDir)) {}
    void LoadAndValidateCache();                        // once; files that aren't what they should be are deleted
    bool CacheLoaded() const { return cacheLoaded; }

    bool Contains(const std::string& url) const { return cache.contains(url); }
    std::optional<std::string> GetBytesOrNull(const std::string& url) const;
    std::string TempFileName() const { return cacheDir + "/temp"; }            // what is being downloaded
    bool AddAssetBundleFromTemp(CacheItemType type, const std::string& url);   // false: it is no bundle, and gone
    void AddWithoutValidation(CacheItemType type, const std::string& url, std::string_view bytes);

    bool ClearUrl(const std::string& url);              // false: there was none
    void ClearAllUrlsExcept(const std::vector<std::string>& urls);

private:
    struct CachedFile {
        std::string file;
        CacheItemType type{};
    };
    bool ValidateFileByHeader(CacheItemType type, const std::string& path) const;
    std::string GetNextFileForCache(const std::string& url) const;
    void WriteCacheJson() const;
    std::string PathOf(const std::string& file) const { return cacheDir + "/" + file; }

    const std::string cacheDir;
    bool cacheLoaded = false;
    std::map<std::string, CachedFile> cache;
};
