#include "level/view/ResourceManager.h"
#include "engine/files/Resources.h"
#include "engine/sound/Mixer.h"
#include "foundation/Log.h"
#include "level/view/Match3Utils.h"
#include "match3/board/BoardConstants.h"
#include "match3/board/BoardContext.h"

static const Log logger = Log::create<ResourceManager>();

static SceneObject& LoadTemplate(const std::string& path) {
    if (path.empty()) throw ArgumentError("An empty template path");
    SceneObject* original = Resources::LoadTemplate(path);
    if (!original) throw InvalidOperationError("There is no template " + path);
    return *original;
}

// ---- one effect

void ReusableFx::Prepare(CacheOfReusableObjects& itsCache) {
    cache = &itsCache;
    if (effect.empty() && duration < 0) return; // an effect without particles only shows what its template contains
    for (auto [burst, part, z] : {std::tuple(&under, Particles::Part::under, Match3Utils::Depth::under - Match3Utils::Depth::effect),
                                  std::tuple(&over, Particles::Part::over, 0.0f)}) {
        SceneObject& there = SceneObject::New(EnumName(part), transform);
        there.transform->SetLocalPosition({0, 0, z});
        *burst = there.Add<Particles>();
        (*burst)->playOnEnable = false;
        (*burst)->part = part;
        (*burst)->Duration(); // reads the effect's numbers now, not in the middle of a level
    }
}

void ReusableFx::Play(const std::string& otherPiece) { Play(effect, otherPiece.empty() ? piece : otherPiece); }
void ReusableFx::Play(const std::string& playedEffect, const std::string& piece) {
    float longest = 0;
    if (!playedEffect.empty())
        for (auto& burst : {under, over}) {
            burst->effect = playedEffect;
            burst->piece = piece;
            burst->Play();
            longest = std::max(longest, burst->Duration());
        }
    if (duration >= 0) ReturnToCacheWithDelay(duration > 0 ? duration : longest);
}

void ReusableFx::ReturnToCache() {
    if (!isLent) {
        logger.warn(object->name + " was returned to its cache twice");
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

CacheOfReusableObjects::CacheOfReusableObjects(const std::string& path, Transform& root, int count) : path(path), root(root) {
    FillCache(count);
}

void CacheOfReusableObjects::FillCache(int count) {
    SceneObject& original = LoadTemplate(path);
    for (int i = 0; i < count; ++i) {
        SceneObject& copy = original.Copy(&root);
        auto* instance = copy.Get<ReusableFx>();
        if (!instance) throw InvalidOperationError("Try use caching for not reusable object: " + copy.name);
        copy.SetActive(false);
        instance->Prepare(*this);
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

// ---- all effects of a level

ResourceManager::ResourceManager(Transform& board) : root(SceneObject::New("ReusableCache", &board).transform) {
    root->object->SetActive(false);
    // How many copies the busiest moves need: a whole board that breaks at the same time; a rainbow that turns each piece of a colour
    // into a bonus.
    constexpr int wholeBoard = 110, oneColor = 30;
    static constexpr std::pair<const char*, int> prepared[] = {
        {"PREF_FX_Burst", wholeBoard},          {"PREF_FX_SelectedChip", 1},
        {"PREF_FX_TrickHandHint", 1},           {"PREF_FX_Hint", 1},
        {"PREF_FX_ActivatePlane", oneColor},    {"PREF_FX_PlaneStart", oneColor},
        {"PREF_FX_PlaneEnd", oneColor},         {"PREF_FX_PlaneFly", oneColor},
        {"PREF_FX_PlaneFlyFuze", oneColor},     {"PREF_FX_ExplodeLine", oneColor},
        {"PREF_FX_ExplodeBomb", oneColor},      {"PREF_FX_ExplodeBigBomb", oneColor},
        {"PREF_FX_ExplodeBombVsBomb", 1},       {"PREF_FX_ExplodeBigBombVsBomb", 1},
        {"PREF_FX_ExplodeBigBombVsBigBomb", 1}, {"PREF_M2TO_doubleIcons", 10},
        {"Rainbow/DoubleRainbowFx", 1},         {"Rainbow/RainbowDestroyFx", 2},
        {"Rainbow/RainbowBeam", oneColor},      {"Rainbow/RainbowDestroyTarget", oneColor}};
    for (auto& [name, count] : prepared) AddToReusableCache(std::string("Prefabs/Match3Fx/") + name, count);
    for (ChipColor color : EnumValues<ChipColor>())
        if (color != ChipColor::NONE) AddToReusableCache(Match3Prefs::RemoveChipFx(color), oneColor);
    AddToReusableCache("Prefabs/Match3Fx/PREF_FX_RemoveSpiderWeb", 10);
    // Loads in advance the pieces that can fall in or be made by a match, and all sounds.
    for (const char* piece : {"COLOR", "LINE_H", "LINE_V", "BOMB", "BIG_BOMB", "LIGHTNING", "PLANE"})
        LoadTemplate(fmt::format("Prefabs/Match3Elements/PREF_Chip_{}", piece));
    for (BoardSound sound : EnumValues<BoardSound>())
        if (sound != BoardSound::none) AudioClip::Find(EnumName(sound));
}

void ResourceManager::AddToReusableCache(const std::string& path, int count) { reusableCaches.try_emplace(path, path, *root, count); }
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
