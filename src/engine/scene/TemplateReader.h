#pragma once
#include <string>
#include <vector>
#include "engine/json/JsonValue.h"
#include "engine/scene/SceneObject.h"

// Creates objects from template files. docs/template.md describes the format.
class TemplateReader {
public:
    // Finds the fragments that a file uses; returns null for an unknown path.
    using FindFragment = std::function<const JsonValue*(const std::string& path)>;
    explicit TemplateReader(FindFragment find) : findFragment(std::move(find)) {}

    // Returns the tree of objects, which belongs to no scene. Throws a single error that lists everything that is wrong.
    SceneObject& Read(const std::string& path, const JsonValue& file);

    // Adds a short form for a field: "image" is short for "sprite" of an Image. Without a field, it is short for the component itself
    // ("button": true).
    static void AddShortForm(std::string key, std::string component, std::string field = "");
    // The hook is called with every template and scene after it is read. The game uses it to add what all its labels have in common.
    static void SetAfterRead(std::function<void(SceneObject&)> hook);

private:
    struct Used { // a component and its fields in the file
        Component* component;
        JsonValue fields;
    };
    JsonValue Resolve(const JsonValue& node); // returns the node merged with the fragment that it uses
    SceneObject& Build(const JsonValue& node, const std::string& defaultName, Transform* parent);
    void Place(SceneObject& object, const JsonValue& node);
    void AddComponents(SceneObject& object, const JsonValue& node);
    class Binder;
    void ReadFields(Component& component, const JsonValue& fields);
    void Fault(const JsonValue& at, const std::string& what);
    template<class Call> void Attempt(Call&& call);

    FindFragment findFragment;
    struct Use {
        std::string path, place; // the fragment, and where the file uses it
    };
    std::vector<Use> using_; // the fragments that contain the object being built, outermost first
    std::vector<Used> used;
    std::vector<std::string> faults;
};
