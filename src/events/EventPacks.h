#pragma once
#include <map>
#include "engine/Owner.h"
#include "events/BundleCache.h"
#include "foundation/HttpRoutine.h"

class Player;
class SceneObject;
struct BundleEventMeta;

// What one event brings along: templates, and the pictures that they name ("leaf.png"). `./run pack event` makes one of a folder.
struct EventPack {
    explicit EventPack(std::string_view file);          // throws when something in it can't be read
    ~EventPack();
    EventPack(const EventPack&) = delete;

    // To be copied: the event's own, else none, or the game's.
    static SceneObject* FindTemplate(const BundleEventMeta& event, std::string_view name);
    static SceneObject& TemplateOf(const BundleEventMeta& event, std::string_view name);

private:
    EventPack() = default;
    std::map<std::string, Ref<SceneObject>, std::less<>> templates;
};

// Fetches the packs of the events that run. Each is kept on this machine for as long as an event names it. An event isn't shown
// before its pack is there.
class EventPacks : public Owner {
public:
    explicit EventPacks(const std::string& cacheDir);
    ~EventPacks() override { StopAll(); }
    std::string Describe() const override { return "EventPacks"; }

    void ForgetOthers(const std::vector<BundleEventMeta>& events);         // files that none of them names
    void GiveTo(std::vector<BundleEventMeta>& events, const Player& player);           // again and again
    bool IsLoading(const std::string& url) const;
    bool IsCached(const std::string& url) const { return cache.Contains(url); }

private:
    Task<> Load(std::string url);
    HttpRoutine http;
    BundleCache cache;
    std::map<std::string, std::shared_ptr<const EventPack>> packs;         // by address; null: on its way
};
