#pragma once
#include "engine/draw/Canvas.h"
#include "ui/events/UIEventManager.h"
#include "ui/screens/Templates.h"

struct App;

// Something on a canvas that is shown and hidden.
class UIElement : public Component {
public:
    virtual void Show();
    void Hide();
    void ShowIfNeed();
    void HideIfNeed();
    bool IsShowed() const { return object->IsActive(); }

    void OnDestroyed() override { OnDoDestroy(); }

protected:
    virtual void OnDoDestroy() {}
    virtual void OnHide() {}
    virtual void OnShow() {}
};

// A screen that isn't a popup and isn't queued, such as the curtain or the bars beside the board. UiManager creates it and keeps track
// of it. It stays when scenes change, until it is closed.
class UiBase : public UIEventReceiver<UIElement> {
public:
    App* app = nullptr;
    Listeners<> onFinish; // raised when the screen was closed

    void SetApp(App& newApp) { app = &newApp; }
    void SetCamera(Camera& camera);
    void SetInteractable(bool interactable);
    Canvas& GetCanvas() const { return object->Need<Canvas>(); }
    bool IsDestroyed() const { return isDestroyed; }
    virtual void CloseUI();

    void OnCreated() override;

protected:
    void OnDoDestroy() override;

private:
    bool isDestroyed = false;
};

class UiManager {
public:
    static void Init();                                                      // call it once, at the start
    static const std::vector<Ref<UiBase>>& OpenedUIs() { return openedUIs; } // in the order of their creation
    static Camera* GetCamera() { return camera.get(); }

    template<class T> static T& CreateUi(App& app) {
        if constexpr (HasTemplate<T>) return CreateUi<T>(app, T::useTemplate.path);
        else return CreateUi<T>(app, fmt::format("Prefabs/Ui/PREF_UI_{}", TypeName<T>()));
    }
    template<class T> static T& CreateUi(App& app, std::string_view path) { return CreateUi<T>(app, Templates::Load(path)); }
    template<class T> static T& CreateUi(App& app, SceneObject& original) {
        T& ui = original.Copy().Need<T>();
        Initialize(app, ui);
        return ui;
    }
    template<class T> static T* GetUI() {
        for (auto& ui : openedUIs)
            if (T* found = dynamic_cast<T*>(ui.get())) return found;
        return nullptr;
    }
    template<class T> static T& GetOrCreateUi(App& app) {
        T* there = GetUI<T>();
        return there ? *there : CreateUi<T>(app);
    }
    template<class T> static T& GetOrCreateUi(App& app, SceneObject& original) {
        T* there = GetUI<T>();
        return there ? *there : CreateUi<T>(app, original);
    }
    static UiBase* GetLastOpenedUI(); // ignores hidden screens
    static void RemoveFromListOpenedUIs(const UiBase& ui);
    static bool IsInputBlockedByUi();

private:
    static void Initialize(App& app, UiBase& ui);
    static inline std::vector<Ref<UiBase>> openedUIs;
    static inline Ref<Camera> camera;
};
