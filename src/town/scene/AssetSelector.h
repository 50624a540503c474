#pragma once
#include "engine/draw/Image.h"
#include "ui/helpers/RequiredContent.h"

// These components show one of several variants of scenery, by number: a house that is locked, broken or restored. A variant is loaded
// when it is requested, possibly from a server, and the previous one stays visible until it is ready. The caller passes the loader, and
// so decides what happens if loading fails:
//
//     selector->LoadTemplate(1, Addrs::Loader(*this), [this](auto&) { … });

struct AssetSelectorIndex {
    int index = -1, count = 0; // −1: no variant
    bool IsValidIndex() const { return -1 <= index && index < count; }
};

// A function that calls `start` to load a variant, and then `onSucceed`. If loading fails, it may call `start` again.
template<class T>
using RemoteContentLoader = std::function<void(std::function<Loading<T>()> start, std::function<void(const Loading<T>&)> onSucceed)>;

// A RemoteContentLoader that tries only once, and logs a failure.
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
    using Handle = Loading<Ref<SceneObject>>; // its result is the object created from the template
    using OnComplete = std::function<void(const std::optional<Handle>&)>;

    std::vector<std::string> templates;    // addresses of the variants' templates
    Optional<SceneObject> targetContainer; // the parent of the variant that is shown
    FIELDS(templates, targetContainer)

    int CurrentTemplateIdx() const { return currentTemplateIdx; } // index of the last request, which may still be loading
    void LoadTemplate(int idx, const RemoteContentLoader<Ref<SceneObject>>& remoteContentLoader, OnComplete onComplete = {});
    void ClearTemplate() { LoadTemplate(-1, {}); }
    void ReleaseTemplateHandle();
    void ClearTargetContainer();
    void OnDestroyed() override { ReleaseTemplateHandle(); }

private:
    int currentTemplateIdx = -1;
    int requests = 0; // number of requests so far; only the variant of the last one is shown
    std::optional<Handle> usingObjectHandle;
};

class AssetSelectorSprite : public Component {
public:
    using Handle = Loading<SpriteRef>;
    std::vector<std::string> sprites; // addresses of the variants' pictures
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
