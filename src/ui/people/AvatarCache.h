#pragma once
#include <deque>
#include <map>
#include "engine/draw/Image.h"
#include "foundation/HttpRoutine.h"
#include "player/gamedata/AvatarPic.h"

// Puts faces into pictures. Each screen with a table has one, with room for so many downloaded pictures; when it is full the
// oldest goes first.
class AvatarCache : public Owner {
public:
    explicit AvatarCache(size_t downloadCacheSize);
    ~AvatarCache() override { StopAll(); }
    std::string Describe() const override { return "AvatarCache"; }

    // While a picture is on its way one object is hidden and another shown. Only the newest request for an image counts. A
    // picture that doesn't come is replaced by a built-in face, always the same.
    void LoadAvatarTo(Image& image, const AvatarPic& avatar, SceneObject* hideWhileLoad = nullptr, SceneObject* showWhileLoad = nullptr);

private:
    Task<> Load(Ref<Image> image, AvatarPicUrl avatar, Ref<SceneObject> hidden, Ref<SceneObject> shown, int ticket);
    const std::string* GetFromCache(const std::string& url) const;
    void SaveToCache(const std::string& url, std::string bytes);

    size_t downloadCacheSize;
    std::map<std::string, std::string> cache;           // by address
    std::deque<std::string> cacheKeys;                  // as they came
    std::map<const Image*, int> wanted;                 // the newest request
    int lastTicket = 0;
    HttpRoutine http;
};
