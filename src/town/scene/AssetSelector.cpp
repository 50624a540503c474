#include "town/scene/AssetSelector.h"

static void Warn(const char* what) { EngineLog::Write(LogLevel::warning, "", what); }

static const std::string& AddressAt(const std::vector<std::string>& addresses, int idx) {
    if (AssetSelectorIndex{idx, static_cast<int>(addresses.size())}.IsValidIndex()) return addresses[static_cast<size_t>(idx)];
    throw OutOfRangeError(fmt::format("There is no variant {}, only {} variants", idx, addresses.size()));
}

static Task<> ShowWithPictures(std::shared_ptr<AssetSelectorTemplate::Handle::Value> made) {
    while (made->result && !AreSpritesLoaded(*made->result)) co_await NextFrame();
    if (made->result) made->result->SetActive(true);
    made->Finish(made->result ? LoadStatus::succeeded : LoadStatus::failed);
}
// Loads a template and copies it into the container. Until all its pictures are loaded, the copy is hidden and the previous one stays.
static AssetSelectorTemplate::Handle Instantiate(const std::string& address, const Ref<SceneObject>& container) {
    const auto original = Content::LoadTemplate(address);
    auto made = std::make_shared<AssetSelectorTemplate::Handle::Value>();
    original.OnComplete([original, made, container] {
        made->isBroken = original.IsBroken();
        if (!original.Result() || !container) return made->Finish(original.Status());
        made->result = original.Result()->Copy(container->transform);
        if (AreSpritesLoaded(*made->result)) return made->Finish(original.Status());
        made->result->SetActive(false);
        container->transform->Start(ShowWithPictures(made));
    });
    return AssetSelectorTemplate::Handle(made);
}

void AssetSelectorTemplate::LoadTemplate(int idx, const RemoteContentLoader<Ref<SceneObject>>& remoteContentLoader, OnComplete onComplete) {
    if (templates.empty()) return Warn("AssetSelectorTemplate: templates is null");
    if (!targetContainer) return Warn("AssetSelectorTemplate: targetContainer is null");
    if (idx == currentTemplateIdx) {
        if (onComplete) onComplete(usingObjectHandle);
        return;
    }
    if (idx == -1) {
        currentTemplateIdx = idx;
        ++requests;
        ReleaseTemplateHandle();
        ClearTargetContainer();
        if (onComplete) onComplete(std::nullopt);
        return;
    }
    const std::string address = AddressAt(templates, idx);
    currentTemplateIdx = idx;
    remoteContentLoader([address, container = targetContainer] { return Instantiate(address, container); },
                        [self = Ref(this), request = ++requests, onComplete = std::move(onComplete)](const Handle& handle) {
                            if (!self) return;
                            if (request == self->requests) {
                                self->ReleaseTemplateHandle();
                                self->usingObjectHandle = handle;
                            } else if (handle.Result()) { // another variant has been requested since then
                                handle.Result()->Destroy();
                            }
                            if (onComplete) onComplete(self->usingObjectHandle);
                        });
}

// Objects are destroyed at the end of the frame. Until then the old variant is hidden, so that it isn't drawn together with the
// new one.
static void Remove(SceneObject& object) {
    object.SetActive(false);
    object.Destroy();
}
void AssetSelectorTemplate::ReleaseTemplateHandle() {
    if (!usingObjectHandle) return;
    if (usingObjectHandle->Result()) Remove(*usingObjectHandle->Result());
    usingObjectHandle.reset();
}
void AssetSelectorTemplate::ClearTargetContainer() {
    const auto children = targetContainer->transform->Children();
    for (Transform* child : children) Remove(*child->object);
}

void AssetSelectorSprite::LoadSprite(int idx, const RemoteContentLoader<SpriteRef>& remoteContentLoader,
                                     std::function<void(const Handle&)> onComplete) {
    if (sprites.empty()) return Warn("AssetSelectorSprite: sprites is null");
    if (!targetImage) return Warn("AssetSelectorSprite: targetImage is null");
    if (idx == -1) {
        ++requests;
        targetImage->sprite = {};
        return;
    }
    remoteContentLoader([address = AddressAt(sprites, idx)] { return Content::LoadSprite(address); },
                        [self = Ref(this), request = ++requests, onComplete = std::move(onComplete)](const Handle& handle) {
                            if (!self) return;
                            if (request == self->requests) {
                                self->ReleaseSpriteHandle();
                                self->targetImage->sprite = handle.Result();
                                self->usingSpriteHandle = handle;
                            }
                            if (onComplete) onComplete(handle);
                        });
}
void AssetSelectorSprite::ReleaseSpriteHandle() {
    if (usingSpriteHandle) usingSpriteHandle->Release();
    usingSpriteHandle.reset();
}
