#pragma once
#include <map>
#include "engine/Owner.h"
#include "events/core/BundleCache.h"
#include "foundation/http/HttpRoutine.h"

class Player;
class SceneObject;
struct BundleEventMeta;

// The content that comes with one event: templates, and the pictures that they use ("leaf.png"). Made by `./run pack event` from a folder.
struct EventPack {
    explicit EventPack(std::string_view file); // throws if something in it can't be read
    ~EventPack();
    EventPack(const EventPack&) = delete;

    // Both return a template for copying: the event's own, if it has one. Otherwise FindTemplate returns null, and TemplateOf
    // returns the game's template.
    static SceneObject* FindTemplate(const BundleEventMeta& event, std::string_view name);
    static SceneObject& TemplateOf(const BundleEventMeta& event, std::string_view name);

private:
    EventPack() = default;
    std::map<std::string, Ref<SceneObject>, std::less<>> templates;
};

// Downloads the packs of running events. A pack stays on this machine as long as an event refers to it. An event isn't shown before its
// pack has loaded.
class EventPacks : public Owner {
public:
    explicit EventPacks(const std::string& cacheDir);
    ~EventPacks() override { StopAll(); }
    std::string Describe() const override { return "EventPacks"; }

    void ForgetOthers(const std::vector<BundleEventMeta>& events); // deletes the files that none of these events refers to
    // Sets `pack` of active events, and starts to download missing packs. Call it repeatedly, because packs finish loading later.
    void GiveTo(std::vector<BundleEventMeta>& events, const Player& player);
    bool IsLoading(const std::string& url) const;
    bool IsCached(const std::string& url) const { return cache.Contains(url); }

private:
    Task<> Load(std::string url);
    HttpRoutine http;
    BundleCache cache;
    std::map<std::string, std::shared_ptr<const EventPack>> packs; // the packs by their addresses; null: still loading
};
