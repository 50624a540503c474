#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>
#include "engine/scene/SceneObject.h"

// All scene objects, and the hooks that run on them in each frame.
class World {
public:
    static std::vector<Transform*>& Roots(); // objects without a parent, in drawing order; no templates
    static int ObjectCount();                // templates and objects being destroyed included

    // ---- searching, in tree order
    static SceneObject* Find(std::string_view path, bool hiddenToo = false); // "Town" or "Town/Popups"
    template<class T> static T* FindFirst(bool hiddenToo = false) {
        for (Transform* root : Roots())
            if (T* found = root->object->GetInChildren<T>(hiddenToo)) return found;
        return nullptr;
    }
    template<class T> static std::vector<T*> FindAll(bool hiddenToo = false) {
        std::vector<T*> all;
        for (Transform* root : Roots()) {
            auto below = root->object->GetAllInChildren<T>(hiddenToo);
            all.insert(all.end(), below.begin(), below.end());
        }
        return all;
    }
    template<class T> static T* FindInTemplates() { // searches only loaded templates, not the scene
        for (auto& object : Objects())
            if (object->isTemplate && !object->dying)
                if (T* found = object->template Get<T>()) return found;
        return nullptr;
    }

    // ---- phases of the frame, called by Engine::Frame in this order
    static void RunFixedUpdate();
    static void RunStarted();
    static void RunUpdate();
    static void RunLateUpdate();
    static void RunGui(const std::function<void(Component&)>& draw); // `draw` calls OnGui; see overlay/Gui.h
    // Deletes everything that Destroy was called for. First runs the hooks "disabled" and "destroyed". Afterwards, every Ref to
    // it is null.
    static void DestroyMarked();

    static void AddCopiesOfChildren(const SceneObject& original); // adds a scene: the copies become roots, activated together
    static void DestroyScene();                                   // destroys everything that is not kept across scenes
    static void Clear();                                          // destroys everything, templates too: for tests and at exit

private:
    friend class SceneObject;
    friend class Component;
    friend class Transform;
    friend struct CopyScope;
    static std::vector<std::unique_ptr<SceneObject>>& Objects();
    template<class Wants, class Call> static void Round(Wants&& wants, Call&& call);
    // Runs the hooks "created", then "enabled", on everything that is active now.
    static void Activate(const std::vector<SceneObject*>& tops);
    static void Deactivate(SceneObject& top);
    static void TurnOn(Component& component);
    static void TurnOff(Component& component);
    static void LeaveRounds(Component& component);
    static void Free(SceneObject& object);
};
