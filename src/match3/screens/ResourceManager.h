#pragma once
#include <deque>
#include <map>
#include "engine/motion/Particles.h"
#include "engine/scene/SceneObject.h"

class CacheOfReusableObjects;

// Something short-lived over the board that is played again and again: a burst of sprites, and whatever else its template
// shows. It hands itself back when it has played, unless it is told to stay.
//
//     {"ReusableFx": {"effect": "bomb"}}
class ReusableFx : public Component {
public:
    void Play(const std::string& piece = "");           // whose colour it takes
    void Play(const std::string& otherEffect, const std::string& piece);
    void ReturnToCache();                               // a second time is ignored, with a warning
    void ReturnToCacheWithDelay(float seconds);

    std::string effect;                                 // of content/art/motion/motion.json; may be empty
    float duration = 0;                                 // seconds; 0: as long as the burst lasts, −1: until it is handed back
    FIELDS(effect, duration)

private:
    friend class CacheOfReusableObjects;
    void Prepare(CacheOfReusableObjects& itsCache);
    Ref<Particles> under, over;                         // of the thing that bursts; none when it only shows pictures
    CacheOfReusableObjects* cache = nullptr;
    int loan = 0;                                       // counts; a delayed return holds only for its own
    bool isLent = false;
};

// The idle copies of one template.
class CacheOfReusableObjects {
public:
    CacheOfReusableObjects(const std::string& path, Transform& root, int count);
    ReusableFx& GetInstanceFromCache();                 // makes two more when none is idle
    void ReturnInstanceToCache(ReusableFx& instance);
    int Made() const { return made; }

private:
    void FillCache(int count);
    const std::string path;                             // the template itself may be forgotten while a level runs
    Transform& root;
    std::deque<ReusableFx*> idle;
    int made = 0;
};

// The effects of one level, ready before the first move.
class ResourceManager {
public:
    explicit ResourceManager(Transform& board);
    void AddToReusableCache(const std::string& path, int count);
    ReusableFx& GetInstanceFromCache(const std::string& path);      // warns about what nobody prepared, and makes it
    SceneObject& InstantiateTemplate(const std::string& path, Transform* parent);
    int Made() const;                                   // effects there are, idle or lent

private:
    Transform* root;                                    // hidden; the idle ones stand here
    std::map<std::string, CacheOfReusableObjects, std::less<>> reusableCaches;
};
