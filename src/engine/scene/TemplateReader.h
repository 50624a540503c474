#pragma once
#include <string>
#include <vector>
#include "engine/JsonValue.h"
#include "engine/scene/SceneObject.h"

// Makes objects from a template's file. docs/template.md tells what may stand in one.
class TemplateReader {
public:
    // Fragments that the file uses are found through this; null for an unknown path.
    using FindFragment = std::function<const JsonValue*(const std::string& path)>;
    explicit TemplateReader(FindFragment find) : findFragment(std::move(find)) {}

    // An object that belongs to no scene, with all below it. Throws one error with everything that is wrong.
    SceneObject& Read(const std::string& path, const JsonValue& file);

    // "image" is short for the field "sprite" of an Image; without a field, for the component itself ("button": true).
    static void AddShortForm(std::string key, std::string component, std::string field = "");
    // Sees everything that was read, before it is copied: what all labels of the game have in common is added here.
    static void SetAfterRead(std::function<void(SceneObject&)> hook);

private:
    struct Used {                                       // a component and what the file says of it
        Component* component;
        JsonValue fields;
    };
    JsonValue Resolve(const JsonValue& node);           // with the fragment that it uses worked in
    SceneObject& Build(const JsonValue& node, const std::string& defaultName, Transform* parent);
    void Place(SceneObject& object, const JsonValue& node);
    void AddComponents(SceneObject& object, const JsonValue& node);
    void Fault(const JsonValue& at, const std::string& what);
    template<class Call> void Attempt(Call&& call);

    FindFragment findFragment;
    struct Use {
        std::string path, place;                        // which fragment, and where the file says so
    };
    std::vector<Use> using_;                            // those that the object being built stands in, outermost first
    std::vector<Used> used;
    std::vector<std::string> faults;
};
