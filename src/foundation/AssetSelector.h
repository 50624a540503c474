#pragma once
#include "engine/draw/Image.h"
#include "foundation/ResourcesHelper.h"

// Show one of several pieces of scenery, by number: a house locked, broken or restored. Each comes from far away when it is
// asked for, and what was shown before stays until the next one is there. Who asks brings the loader, and so decides what a
// failure means:
//
//     selector->LoadTemplate(1, Addrs::Loader(*this), [this](auto&) { … });

struct AssetSelectorIndex {
    int index = -1, count = 0;                  // −1: none
    bool IsValidIndex() const { return -1 <= index && index < count; }
};

// Starts the load, as often as it likes, and tells when it has succeeded.
template<class T>
using RemoteContentLoader = std::function<void(std::function<Loading<T>()> start, std::function<void(const Loading<T>&)> onSucceed)>;

// Tries once; a failure is only logged.
namespace InternalRemoteContentsLoader {
template<class T> void MustLoad(const std::function<Loading<T>()>& handleFn, std::function<void(const Loading<T>&)> onCompleteSucceed) {
    const Loading<T> handle = handleFn();
    handle.OnComplete([handle, onCompleteSucceed = std::move(onCompleteSucceed)] {
        if (handle.Status() == LoadStatus::succeeded) onCompleteSucceed(handle);
        else EngineLog::Write(LogLevel::error, "AssetSelector", "Failed to load asset");
    });
}
}

class AssetSelectorTemplate : public Component {
public:
    using Handle = Loading<Ref<SceneObject>>;   // its result is the copy that is shown
    using OnComplete = std::function<void(const std::optional<Handle>&)>;

    std::vector<std::string> templates;         // their addresses
    Optional<SceneObject> targetContainer;      // what is shown stands in there
    FIELDS(templates, targetContainer)

    int CurrentTemplateIdx() const { return currentTemplateIdx; }       // the one asked for last, maybe still on its way
    void LoadTemplate(int idx, const RemoteContentLoader<Ref<SceneObject>>& remoteContentLoader, OnComplete onComplete = {});
    void ClearTemplate() { LoadTemplate(-1, {}); }
    void ReleaseTemplateHandle();
    void ClearTargetContainer();
    void OnDestroyed() override { ReleaseTemplateHandle(); }

private:
    int currentTemplateIdx = -1;
    int requests = 0;                           // only the last one is shown
    std::optional<Handle> usingObjectHandle;
};

class AssetSelectorSprite : public Component {
public:
    using Handle = Loading<SpriteRef>;
    std::vector<std::string> sprites;           // their addresses
    Optional<Image> targetImage;
    FIELDS(sprites, targetImage)

    void LoadSprite(int idx, const RemoteContentLoader<SpriteRef>& remoteContentLoader, std::function<void(const Handle&)> onComplete = {});
    void ClearSprite() { LoadSprite(-1, {}); }
    void ReleaseSpriteHandle();
    void OnDestroyed() override { ReleaseSpriteHandle(); }

private:
    int requests = 0;
    std::optional<Handle> usingSpriteHandle;
};
