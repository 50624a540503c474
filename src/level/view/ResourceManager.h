#pragma once
#include <deque>
#include <map>
#include "engine/motion/Particles.h"
#include "engine/scene/SceneObject.h"

class CacheOfReusableObjects;

// A short effect over the board that is used again and again: a burst of sprites, and whatever else its template contains. It
// returns itself to the cache when it has played, unless its duration is −1.
//
//     {"ReusableFx": {"effect": "bomb"}}
class ReusableFx : public Component {
public:
    void Play(const std::string& otherPiece = "");
    void Play(const std::string& otherEffect, const std::string& piece);
    void ReturnToCache(); // a second call is ignored, with a warning
    void ReturnToCacheWithDelay(float seconds);

    std::string effect; // from content/art/motion/motion.json; may be empty
    std::string piece;  // name of the piece whose colour the effect has, such as "star"
    float duration = 0; // seconds; 0: as long as the burst lasts, −1: until it is returned
    FIELDS(effect, piece, duration)

private:
    friend class CacheOfReusableObjects;
    void Prepare(CacheOfReusableObjects& itsCache);
    // The particles that are drawn under and over the piece; null if the effect has no particles.
    Ref<Particles> under, over;
    CacheOfReusableObjects* cache = nullptr;
    int loan = 0; // counts the uses; a delayed return applies only to the use that started it
    bool isLent = false;
};

// The copies of one template that aren't in use.
class CacheOfReusableObjects {
public:
    CacheOfReusableObjects(const std::string& path, Transform& root, int count);
    ReusableFx& GetInstanceFromCache(); // creates two more if none is idle
    void ReturnInstanceToCache(ReusableFx& instance);
    int Made() const { return made; }

private:
    void FillCache(int count);
    const std::string path; // the template itself may be unloaded while a level runs
    Transform& root;
    std::deque<ReusableFx*> idle;
    int made = 0;
};

// The effects of one level, created before the first move.
class ResourceManager {
public:
    explicit ResourceManager(Transform& board);
    void AddToReusableCache(const std::string& path, int count);
    ReusableFx& GetInstanceFromCache(const std::string& path); // creates an effect that wasn't prepared, with a warning
    SceneObject& InstantiateTemplate(const std::string& path, Transform* parent);
    int Made() const; // number of effects, idle or in use

private:
    Transform* root; // hidden parent of the idle effects
    std::map<std::string, CacheOfReusableObjects, std::less<>> reusableCaches;
};
