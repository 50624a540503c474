#pragma once
#include <any>
#include <functional>
#include <memory>
#include <typeindex>
#include <vector>
#include "engine/scene/SceneObject.h"

// Services that are created on first use, one for each type, and kept until Game::Start runs again.
//
//     auto client = Singletons::GetOrCreate<HttpClient>([] { return std::make_shared<HttpClient>(); });
class Singletons {
public:
    template<class T> using Factory = std::function<std::shared_ptr<T>()>;
    template<class T> using Destructor = std::function<void(T&)>;

    template<class T> static std::shared_ptr<T> GetOrCreate(const Factory<T>& factory, Destructor<T> destructor = {}) {
        if (Entry* entry = Find(typeid(T))) return std::static_pointer_cast<T>(entry->instance);
        std::shared_ptr<T> made = factory();
        std::function<void()> end;
        if (destructor)
            end = [made, destructor] {
                if (made) destructor(*made);
            };
        Entries().push_back({typeid(T), made, std::move(end)});
        return made;
    }
    template<class T> static bool TryGet(std::shared_ptr<T>& result) {
        Entry* entry = Find(typeid(T));
        result = entry ? std::static_pointer_cast<T>(entry->instance) : nullptr;
        return entry != nullptr;
    }
    template<class T> static bool Remove() { return Remove(typeid(T)); }
    static void Reset(); // destroys all services, in the order in which they were created

private:
    struct Entry {
        std::type_index type;
        std::shared_ptr<void> instance;
        std::function<void()> destructor;
    };
    static std::vector<Entry>& Entries();
    static Entry* Find(std::type_index type);
    static bool Remove(std::type_index type);
};

// A component that exists only once, on a scene object of its own:
//
//     struct TouchWatcher : SingletonComponent<TouchWatcher> { … };
//     TouchWatcher::Instance().Count();
template<class T> class SingletonComponent : public Component {
public:
    static T& Instance() {
        if (!instance) instance = SceneObject::New(std::string(TypeName<T>())).template Add<T>();
        return *instance;
    }
    static void Destroy() {
        if (instance) SceneObject::Destroy(*instance); // destroys only the component, not its object
        instance = nullptr;
    }

private:
    static inline Ref<T> instance;
};
