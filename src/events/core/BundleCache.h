#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>
#include "foundation/encoding/SecureBundle.h"

enum class CacheItemType { bundle = 1, image };

// Files that live events have downloaded, found by their addresses. "cache.json" in the same folder lists addresses and files.
class BundleCache {
public:
    static constexpr std::string_view signature = SecureBundleLib::eventPackHead; // the first bytes of every bundle

    explicit BundleCache(std::string cacheDir) : cacheDir(std::move(cacheDir)) {}
    void LoadAndValidateCache(); // call once; deletes files with the wrong content
    bool CacheLoaded() const { return cacheLoaded; }

    bool Contains(const std::string& url) const { return cache.contains(url); }
    std::optional<std::string> GetBytesOrNull(const std::string& url) const;
    std::string TempFileName() const { return cacheDir + "/temp"; }          // the file being downloaded
    bool AddAssetBundleFromTemp(CacheItemType type, const std::string& url); // false: the file wasn't a bundle; it has been deleted
    void AddWithoutValidation(CacheItemType type, const std::string& url, std::string_view bytes);

    bool ClearUrl(const std::string& url); // false: it wasn't in the cache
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
