#include "events/core/EventPacks.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/scene/TemplateReader.h"
#include "foundation/encoding/Deflate.h"
#include "foundation/encoding/SecureBundle.h"
#include "foundation/time/ServerTime.h"
#include "player/gamedata/LiveEvents.h"
#include "ui/screens/Templates.h"

static const Log logger = Log::create<EventPacks>();

// ---- one pack

EventPack::EventPack(std::string_view file) : EventPack() { // delegates, so that ~EventPack also runs if the code below throws
    const std::string_view bundle = file.substr(BundleCache::signature.size());
    std::map<std::string, JsonValue, std::less<>> own, ofTheGame;
    Sprite::PackagedFiles pictures;
    size_t left = Deflate::maxInflatedSize; // bytes left, for files and pictures together
    for (auto& entry : SecureBundleLib::ReadDirectory(bundle)) {
        const std::string content = SecureBundleLib::ReadFile(bundle, entry, left);
        left -= content.size();
        if (entry.name.ends_with(".json")) {
            own[entry.name.substr(0, entry.name.size() - 5)] = JsonValue::Parse(content, entry.name, JsonValue::Dialect::relaxed);
            continue;
        }
        const Pixels picture = DecodePicture(content);
        if (picture.IsEmpty()) throw ArgumentError(entry.name + " is neither a template nor a picture");
        if (picture.bytes.size() > left) throw ArgumentError("its pictures are too large");
        left -= picture.bytes.size();
        pictures.files[entry.name] = Sprite::FromPixels(picture, entry.name);
    }
    const auto find = [&](const std::string& fragment) -> const JsonValue* {
        if (auto there = own.find(fragment); there != own.end()) return &there->second;
        const std::string path = "templates/" + fragment + ".json";
        if (!ofTheGame.contains(fragment))
            if (const auto text = Resources::LoadText(path))
                ofTheGame[fragment] = JsonValue::Parse(*text, path, JsonValue::Dialect::relaxed);
        const auto there = ofTheGame.find(fragment);
        return there == ofTheGame.end() ? nullptr : &there->second;
    };
    for (auto& [name, content] : own) templates[name] = &TemplateReader(find).Read(name, content);
}
EventPack::~EventPack() {
    for (auto& [name, made] : templates)
        if (made) made->Destroy();
}
SceneObject* EventPack::FindTemplate(const BundleEventMeta& event, std::string_view name) {
    if (!event.pack) return nullptr;
    const auto there = event.pack->templates.find(name);
    return there == event.pack->templates.end() ? nullptr : there->second.get();
}
SceneObject& EventPack::TemplateOf(const BundleEventMeta& event, std::string_view name) {
    SceneObject* own = FindTemplate(event, name);
    return own ? *own : Templates::Load(name);
}

// ---- all packs

EventPacks::EventPacks(const std::string& cacheDir) : http("EventPacks", 1, Files::DataFolder()), cache(cacheDir) {}

void EventPacks::ForgetOthers(const std::vector<BundleEventMeta>& events) {
    if (!cache.CacheLoaded()) cache.LoadAndValidateCache();
    std::vector<std::string> urls;
    for (auto& event : events)
        if (!event.assetBundleUrl.empty()) urls.push_back(event.assetBundleUrl);
    cache.ClearAllUrlsExcept(urls);
}
void EventPacks::GiveTo(std::vector<BundleEventMeta>& events, const Player& player) {
    for (BundleEventMeta& event : events) {
        if (event.IsPackThere() || !LiveEvents::IsActive(event, player, ServerTime::GetUtcNow())) continue;
        if (packs.try_emplace(event.assetBundleUrl).second) Start(Load(event.assetBundleUrl));
        event.pack = packs.at(event.assetBundleUrl);
    }
}
bool EventPacks::IsLoading(const std::string& url) const {
    const auto there = packs.find(url);
    return there != packs.end() && !there->second;
}

// Retries until it succeeds, because a broken pack may be repaired on the server.
Task<> EventPacks::Load(std::string url) {
    for (float pause = 30;; pause *= 2) { // seconds
        try {
            if (!cache.Contains(url)) {
                if (!IsSafeAddress(url)) throw ArgumentError("its address must begin with https, or be on this machine");
                const std::string file = co_await http.Get(url, false, 600); // 10 minutes, for slow connections; nothing waits for it
                AtomicWrite(cache.TempFileName(), file);
                if (!cache.AddAssetBundleFromTemp(CacheItemType::bundle, url)) throw ArgumentError("the file is not an event pack");
            }
            packs[url] = std::make_shared<EventPack>(cache.GetBytesOrNull(url).value_or(""));
            co_return;
        } catch (const CancelledError&) {
            throw;
        } catch (const std::exception& error) {
            logger.warn(fmt::format("The event pack {} can't be loaded yet, and is requested again later: {}", url, error.what()));
            cache.ClearUrl(url);
        }
        co_await Seconds(pause);
    }
}
