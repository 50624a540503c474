#pragma once
#include <array>
#include <fmt/format.h>
#include "engine/files/Resources.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "ui/helpers/RequiredContent.h"

// The path of a type's template in the resources. Derived types inherit it.
//
//     static constexpr UseTemplate useTemplate{"BankPopup"};
struct UseTemplate {
    std::string_view path;
    std::array<std::string_view, 4> optionalPaths{}; // paths of the template's variants, to be passed to Templates::Create
};
template<class T> concept HasTemplate = requires { T::useTemplate.path; };

// The order in which canvases are drawn: higher ones cover lower ones.
namespace CanvasSortOrder {
inline constexpr int screen = 0, popup = 10, tooltip = 100, systemErrorPopup = 120, viewFlying = 150, shellMessage = 160;
}

// Creates copies of templates. As a component, it is a screen's list of named templates; it can include further lists.
//
//     auto& popup = Templates::Create<BankPopup>();
class Templates : public Component {
public:
    using Instantiate = std::function<SceneObject&(SceneObject& original)>; // if empty: makes a copy without a parent

    template<class T> static T& Create(const Instantiate& instantiate = {}) {
        if constexpr (HasTemplate<T>) return Create<T>(T::useTemplate.path, instantiate);
        else throw Error(fmt::format("No UseTemplate attribute for type {}", TypeName<T>()));
    }
    template<class T> static T& Create(std::string_view path, const Instantiate& instantiate = {}) {
        return Create<T>(Load(path), instantiate);
    }
    template<class T> static T& Create(SceneObject& original, const Instantiate& instantiate = {}) {
        original.Need<T>();
        return (instantiate ? instantiate(original) : original.Copy()).template Need<T>();
    }
    template<class T> static T& CreateFromNullScene(const Instantiate& instantiate = {}) {
        T* loaded = World::FindInTemplates<T>();
        if (!loaded) throw Error(fmt::format("No template with a {} is loaded", TypeName<T>()));
        return Create<T>(*loaded->object, instantiate);
    }
    static Instantiate Under(Transform& parent) {
        return [&parent](SceneObject& original) -> SceneObject& { return original.Copy(&parent); };
    }
    static SceneObject& Load(std::string_view path); // throws if there is no such template

    // Copies a template of this list. The template has the name of the type, without a "Pref" at its end.
    template<class T> T& CreateEmbedded(const Instantiate& instantiate = {}) {
        std::string_view name = TypeName<T>();
        if (name.ends_with("Pref")) name.remove_suffix(4);
        return CreateEmbedded<T>(name, instantiate);
    }
    template<class T> T& CreateEmbedded(std::string_view name, const Instantiate& instantiate = {}) {
        return Create<T>(GetTemplateOrFail(name), instantiate);
    }
    SceneObject* GetTemplate(std::string_view name);
    SceneObject& GetTemplateOrFail(std::string_view name);

    std::vector<Ref<SceneObject>> templates;
    std::vector<Ref<Templates>> subLists;
    FIELDS(templates, subLists)

private:
    using Map = std::map<std::string, Ref<SceneObject>, std::less<>>;
    // All templates of this list and its subLists, by name. If several have the same name, the list's own template is used. If
    // the list has none of that name, the first subList's template is used.
    const Map& AllTemplatesMap();
    std::optional<Map> allTemplatesMap;
};

// Like Templates::Create, but the template may have to be downloaded. If that fails, the player is asked to try again until it succeeds.
namespace TemplatesAddr {
template<class T> void Create(Owner& owner, const std::string& address, std::function<void(T&)> onFinish) {
    Addrs::MustLoad(
        owner, [address] { return Content::LoadTemplate(address); },
        [onFinish = std::move(onFinish)](auto& loaded) { onFinish(Templates::Create<T>(*loaded.Result())); });
}
}

// Opens a screen. If that throws, logs the error and returns false, so that the caller continues without the screen: a broken screen must
// not lock the player in.
bool TryToOpen(const std::function<void()>& open);

class ScrollView;
namespace ScrollUtils {
void ScrollToChild(ScrollView& scrollView, const RectTransform* target);
}
