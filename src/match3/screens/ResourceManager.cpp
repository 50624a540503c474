#include "match3/screens/ResourceManager.h"
#include "engine/Resources.h"
#include "foundation/Log.h"
#include "match3/screens/Match3Utils.h"

static const Log logger = Log::create<ResourceManager>();

static SceneObject& LoadTemplate(const std::string& path) {
    if (path.empty()) throw ArgumentError("An empty template path");
    SceneObject* original = Resources::LoadTemplate(path);
    if (!original) throw InvalidOperationError("There is no template " + path);
    return *original;
}

// ---- one effect

Particles& ReusableFx::Burst(const char* name, Particles::Part part, float z) {
    SceneObject* there = object->Find(name);
    if (!there) {
        there = &SceneObject::New(name, transform);
        there->transform->SetLocalPosition({0, 0, z});
        auto& added = there->Add<Particles>();
        added.playOnEnable = false;
        added.part = part;
    }
    return there->Need<Particles>();
}

void ReusableFx::Play(const std::string& piece) { Play(effect, piece); }
void ReusableFx::Play(const std::string& playedEffect, const std::string& piece) {
    float longest = 0;
    if (!playedEffect.empty())
        for (auto* burst : {&Burst("under", Particles::Part::under, Match3Utils::Depth::under - Match3Utils::Depth::effect),
                            &Burst("over", Particles::Part::over, 0)}) {
            burst->effect = playedEffect;
            burst->piece = piece;
            burst->Play();
            longest = std::max(longest, burst->Duration());
        }
    if (duration >= 0) ReturnToCacheWithDelay(duration > 0 ? duration : longest);
}

void ReusableFx::ReturnToCache() {
    if (!isLent) {
        logger.warn(object->name + " was handed back twice");
        return;
    }
    cache->ReturnInstanceToCache(*this);
}
void ReusableFx::ReturnToCacheWithDelay(float seconds) {
    Invoke(seconds, [this, own = loan] {
        if (isLent && own == loan) ReturnToCache();
    });
}

// ---- a pool

CacheOfReusableObjects::CacheOfReusableObjects(SceneObject& original, Transform& root, int count) : original(original), root(root) { FillCache(count); }

void CacheOfReusableObjects::FillCache(int count) {
    for (int i = 0; i < count; ++i) {
        SceneObject& copy = original.Copy(&root);
        auto* instance = copy.Get<ReusableFx>();
        if (!instance) throw InvalidOperationError("Try use caching for not reusable object: " + copy.name);
        copy.SetActive(false);
        instance->cache = this;
        idle.push_back(instance);
        ++made;
    }
}
ReusableFx& CacheOfReusableObjects::GetInstanceFromCache() {
    if (idle.empty()) FillCache(2);
    ReusableFx& instance = *idle.front();
    idle.pop_front();
    instance.isLent = true;
    ++instance.loan;
    instance.transform->SetParent(root.Parent());
    instance.object->SetActive(true);
    return instance;
}
void CacheOfReusableObjects::ReturnInstanceToCache(ReusableFx& instance) {
    instance.isLent = false;
    instance.object->SetActive(false);
    instance.transform->SetParent(&root);
    instance.transform->SetLocalPosition({});
    instance.transform->SetLocalAngle(0);
    idle.push_back(&instance);
}

// ---- all of a level

ResourceManager::ResourceManager(Transform& board) : root(SceneObject::New("ReusableCache", &board).transform) {
    root->object->SetActive(false);
    // As many as the busiest cascade takes: two big bombs on a full board.
    static constexpr std::pair<const char*, int> prepared[] = {
        {"PREF_FX_Burst", 60}, {"PREF_FX_SelectedChip", 1}, {"PREF_FX_TrickHandHint", 1}, {"PREF_FX_Hint", 1}, {"PREF_FX_ActivatePlane", 5},
        {"PREF_FX_PlaneEnd", 5}, {"PREF_FX_PlaneFly", 5}, {"PREF_FX_ExplodeLine", 6}, {"PREF_FX_ExplodeBomb", 5}, {"PREF_FX_ExplodeBigBomb", 5},
        {"PREF_FX_ExplodeBombVsBomb", 1}, {"PREF_FX_ExplodeBigBombVsBomb", 1}, {"PREF_FX_ExplodeBigBombVsBigBomb", 1},
        {"Rainbow/DoubleRainbowFx", 1}, {"Rainbow/RainbowDestroyFx", 2}, {"Rainbow/RainbowBeam", 30}, {"Rainbow/RainbowDestroyTarget", 30}};
    for (auto& [name, count] : prepared) AddToReusableCache(std::string("Prefabs/Match3Fx/") + name, count);
}

void ResourceManager::AddToReusableCache(const std::string& path, int count) {
    reusableCaches.try_emplace(path, LoadTemplate(path), *root, count);
}
ReusableFx& ResourceManager::GetInstanceFromCache(const std::string& path) {
    auto found = reusableCaches.find(path);
    if (found == reusableCaches.end()) {
        logger.warn("No cache for: <" + path + ">");
        AddToReusableCache(path, 2);
        found = reusableCaches.find(path);
    }
    return found->second.GetInstanceFromCache();
}
SceneObject& ResourceManager::InstantiateTemplate(const std::string& path, Transform* parent) { return LoadTemplate(path).Copy(parent); }

int ResourceManager::Made() const {
    int made = 0;
    for (auto& [path, cache] : reusableCaches) made += cache.Made();
    return made;
}
