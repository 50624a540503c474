#include "events/core/BundleCache.h"
#include "engine/files/AtomicWrite.h"
#include "tests/events/EventsWorld.h"

TEST_CASE("Downloaded files are found again by their address, but only undamaged ones") {
    EventsWorld world;
    const std::string folder = world.player.folder.Text() + "/cache";
    BundleCache cache(folder);
    cache.LoadAndValidateCache();
    CHECK_THROWS_WITH(cache.LoadAndValidateCache(), "Cache already loaded");
    CHECK_THROWS_WITH(cache.AddAssetBundleFromTemp(CacheItemType::bundle, "https://a/x"), "No temp file found");

    AtomicWrite(cache.TempFileName(), "Clovers and more");
    CHECK(cache.AddAssetBundleFromTemp(CacheItemType::bundle, "https://a/spring?v=2"));
    AtomicWrite(cache.TempFileName(), "<html>not found</html>");
    CHECK_FALSE(cache.AddAssetBundleFromTemp(CacheItemType::bundle, "https://a/summer"));
    cache.AddWithoutValidation(CacheItemType::image, "https://b/spring/", "picture");
    for (const char* url : {"https://c/cache.json", "https://c/temp", "https://c/..", "https://c/events.json", "https://c/"})
        cache.AddWithoutValidation(CacheItemType::image, url, url);
    CHECK(Files::Read(folder + "/spring2") == "picture");

    BundleCache again(folder);
    again.LoadAndValidateCache();
    CHECK(again.GetBytesOrNull("https://a/spring?v=2") == "Clovers and more");
    CHECK(again.GetBytesOrNull("https://c/..") == "https://c/..");
    CHECK_FALSE(again.Contains("https://a/summer"));

    AtomicWrite(folder + "/spring", "Clo"); // as if a power failure had cut the file short
    BundleCache third(folder);
    third.LoadAndValidateCache();
    CHECK_FALSE(third.Contains("https://a/spring?v=2"));
    CHECK(third.Contains("https://b/spring/"));
    third.ClearAllUrlsExcept({});
    CHECK(Files::List(folder) == std::vector<std::string>{"cache.json"});
}
