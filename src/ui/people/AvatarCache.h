#pragma once
#include <deque>
#include <map>
#include "engine/draw/Image.h"
#include "foundation/http/HttpRoutine.h"
#include "player/gamedata/AvatarPic.h"

// Loads avatars into images. Each screen that shows avatars has its own cache for `downloadCacheSize` downloaded pictures. When
// the cache is full, the oldest picture is removed.
class AvatarCache : public Owner {
public:
    explicit AvatarCache(size_t downloadCacheSize);
    ~AvatarCache() override { StopAll(); }
    std::string Describe() const override { return "AvatarCache"; }

    // During a download hideWhileLoad is hidden and showWhileLoad is shown. Only the latest request for an image counts. If a picture
    // can't be loaded, a built-in face replaces it, always the same one for the same address.
    void LoadAvatarTo(Image& image, const AvatarPic& avatar, SceneObject* hideWhileLoad = nullptr, SceneObject* showWhileLoad = nullptr);

private:
    Task<> Load(Ref<Image> image, AvatarPicUrl avatar, Ref<SceneObject> hidden, Ref<SceneObject> shown, int ticket);
    const std::string* GetFromCache(const std::string& url) const;
    void SaveToCache(const std::string& url, std::string bytes);

    size_t downloadCacheSize;
    std::map<std::string, std::string> cache; // downloaded picture files, by address
    std::deque<std::string> cacheKeys;        // oldest first
    std::map<const Image*, int> wanted;       // the latest request for each image
    int lastTicket = 0;
    HttpRoutine http;
};
