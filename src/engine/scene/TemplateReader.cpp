#include "engine/scene/TemplateReader.h"
#include <map>
#include <set>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneLayers.h"

namespace {

struct ShortForm {
    std::string component, field;
};
std::map<std::string, ShortForm, std::less<>>& ShortForms() {
    static std::map<std::string, ShortForm, std::less<>> forms;
    return forms;
}

// Keys of the object itself. Any other key that begins with a small letter is a parameter or a short form (see AddShortForm).
const std::set<std::string, std::less<>> ownKeys = {"name",  "tag",  "layer", "active", "at",       "z",    "size",      "anchor",
                                                    "pivot", "fill", "scale", "angle",  "children", "slot", "parameters"};

struct Anchor {
    std::string_view name;
    Vec2 min, max;
};
constexpr Anchor anchors[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"left", {0, 0.5f}, {0, 0.5f}}, {"right", {1, 0.5f}, {1, 0.5f}}, {"top", {0.5f, 1}, {0.5f, 1}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},       {"topLeft", {0, 1}, {0, 1}},    {"topRight", {1, 1}, {1, 1}},    {"bottomLeft", {0, 0}, {0, 0}},
    {"bottomRight", {1, 0}, {1, 0}},        {"topEdge", {0, 1}, {1, 1}},    {"bottomEdge", {0, 0}, {1, 0}},  {"leftEdge", {0, 0}, {0, 1}},
    {"rightEdge", {1, 0}, {1, 1}},          {"all", {0, 0}, {1, 1}}};

bool IsComponentName(std::string_view key) { return !key.empty() && key[0] >= 'A' && key[0] <= 'Z'; }

// Replaces each text such as "$title" with the value that `given` has for this parameter.
void Substitute(JsonValue& node, const JsonValue& given) {
    if (node.IsText() && node.Text().starts_with('$')) {
        if (const JsonValue* value = given.Find(node.Text().substr(1))) node = *value;
    } else if (node.IsArray()) {
        for (auto& item : node.Items()) Substitute(item, given);
    } else if (node.IsObject()) {
        for (auto& [name, value] : node.Members()) Substitute(value, given);
        std::erase_if(node.Members(), [](auto& member) { return member.second.IsNull(); }); // null: a parameter without a value
    }
}

JsonValue WithParameters(const JsonValue& fragment, const JsonValue& given) {
    JsonValue plain = fragment;
    plain.Remove("parameters");
    Substitute(plain, given);
    return plain;
}

JsonValue* FindSlot(JsonValue& node) {
    if (node.Find("slot")) return &node;
    if (JsonValue* children = node.Find("children"))
        for (auto& child : children->Items())
            if (JsonValue* slot = FindSlot(child)) return slot;
    return nullptr;
}

void AppendChildren(JsonValue& node, const JsonValue& more) {
    JsonValue& children = node["children"];
    if (children.IsNull()) children = JsonValue::Array();
    for (auto& child : more.Items()) children.Items().push_back(child);
}

}

void TemplateReader::AddShortForm(std::string key, std::string component, std::string field) {
    ShortForms()[std::move(key)] = {std::move(component), std::move(field)};
}

static std::function<void(SceneObject&)> afterRead;
void TemplateReader::SetAfterRead(std::function<void(SceneObject&)> hook) { afterRead = std::move(hook); }

void TemplateReader::Fault(const JsonValue& at, const std::string& what) { faults.push_back(at.Place() + what); }

// Records a fault and continues, so that the message lists the faults of all objects.
template<class Call> void TemplateReader::Attempt(Call&& call) {
    const size_t depth = using_.size();
    try {
        call();
    } catch (const JsonError& error) {
        faults.push_back(error.what());
        using_.resize(depth);
    }
}

SceneObject& TemplateReader::Read(const std::string& path, const JsonValue& file) {
    const std::string name = path.substr(path.rfind('/') + 1);
    const JsonValue* parameters = file.Find("parameters"); // default values, for a fragment that is loaded on its own
    SceneObject* made = nullptr;
    Attempt([&] { made = &Build(parameters ? WithParameters(file, *parameters) : file, name, nullptr); });
    // Fields are read last, because they can refer to any object. If a field loads another template, a new reader builds that
    // one, so `used` doesn't change in this loop.
    for (auto& [component, fields] : used) Attempt([&] { ReadFields(*component, fields); });
    if (!faults.empty()) {
        if (made) made->Destroy();
        throw InvalidOperationError(fmt::format("Template \"{}\" has {} fault{}:\n  {}", path, faults.size(), faults.size() == 1 ? "" : "s",
                                                fmt::join(faults, "\n  ")));
    }
    if (afterRead) afterRead(*made);
    return *made;
}

// Sets a component's fields to their values in the file, and finds the objects for its references.
class TemplateReader::Binder : public FieldBinder {
public:
    Binder(TemplateReader& reader, SceneObject& top, const JsonValue* fields, const JsonValue& place, std::string owner)
        : reader(reader),
          top(top),
          fields(fields),
          place(place),
          owner(std::move(owner)) {}

    const JsonValue* Value(std::string_view field) override {
        const JsonValue* given = fields ? fields->Find(field) : nullptr;
        if (given) known.push_back(field);
        return given;
    }

    // Returns the object whose path is in the file. Without a path, returns the nearest object with the field's own name.
    SceneObject* FindOne(std::string_view field, std::string_view type, bool mayMiss, const Accepts& accepts) override {
        if (const JsonValue* path = Value(field)) {
            if (path->IsNull()) return nullptr;
            SceneObject* object = ByPath(path->Text());
            if (object && accepts(*object)) return object;
            Missing(field, type, fmt::format("; \"{}\" is {}", path->Text(), object ? "there, but isn't one" : "missing"));
            return nullptr;
        }
        const std::vector<SceneObject*> found = Nearest(top, field, accepts);
        if (found.size() == 1) return found[0];
        if (found.size() > 1) Missing(field, type, fmt::format("; both {} and {} match", found[0]->Path(), found[1]->Path()));
        else if (!mayMiss) Missing(field, type);
        return nullptr;
    }
    // Returns the objects whose paths are in the file. Without paths, returns all objects with the field's own name, in tree order.
    std::vector<SceneObject*> FindAll(std::string_view field, std::string_view type, bool mayMiss, const Accepts& accepts) override {
        std::vector<SceneObject*> found;
        if (const JsonValue* paths = Value(field)) {
            for (auto& path : paths->Items()) {
                SceneObject* object = ByPath(path.Text());
                if (object && accepts(*object)) found.push_back(object);
                else Missing(field, type, fmt::format("; \"{}\" is missing, or isn't one", path.Text()));
            }
            return found;
        }
        AddAll(top, field, accepts, found);
        if (found.empty() && !mayMiss) Missing(field, type);
        return found;
    }
    // References of a nested record are looked for below the object with the record's name, if there is one.
    std::unique_ptr<FieldBinder> Inside(std::string_view record) override {
        const std::vector<SceneObject*> found = Nearest(top, record, AnyObject);
        return std::make_unique<Binder>(reader, found.empty() ? top : *found[0], Value(record), place, owner + "." + std::string(record));
    }

    bool Knows(std::string_view field) const { return std::ranges::find(known, field) != known.end(); }

private:
    static bool AnyObject(SceneObject&) { return true; }

    SceneObject* ByPath(const std::string& path) {
        if (path == ".") return &top;
        if (path.starts_with('/')) return Resources::LoadTemplate(path.substr(1));
        std::string_view rest = path;
        SceneObject* from = &top;
        while (rest.starts_with("../") && from->transform->Parent()) {
            from = from->transform->Parent()->object;
            rest.remove_prefix(3);
        }
        if (rest == "..") return from->transform->Parent() ? from->transform->Parent()->object : nullptr;
        if (SceneObject* found = from->Find(rest)) return found;
        const std::vector<SceneObject*> nearest = Nearest(*from, rest, AnyObject);
        return nearest.empty() ? nullptr : nearest[0];
    }

    // Searches the tree level by level, and returns all matching objects of the first level that has any.
    static std::vector<SceneObject*> Nearest(SceneObject& above, std::string_view name, const Accepts& accepts) {
        std::vector<SceneObject*> found, level = {&above};
        while (found.empty() && !level.empty()) {
            std::vector<SceneObject*> next;
            for (SceneObject* object : level)
                for (Transform* child : object->transform->Children()) next.push_back(child->object);
            for (SceneObject* object : next)
                if (object->name == name && accepts(*object)) found.push_back(object);
            level = std::move(next);
        }
        return found;
    }
    static void AddAll(SceneObject& above, std::string_view name, const Accepts& accepts, std::vector<SceneObject*>& found) {
        for (Transform* child : above.transform->Children()) {
            if (child->object->name == name && accepts(*child->object)) found.push_back(child->object);
            AddAll(*child->object, name, accepts, found);
        }
    }

    void Missing(std::string_view field, std::string_view type, const std::string& why = "") {
        const JsonValue* value = Value(field);
        const char* article = std::string_view("AEIOU").contains(type[0]) ? "an" : "a";
        reader.Fault(value ? *value : place, fmt::format("{} needs {} {} called \"{}\"{}", owner, article, type, field, why));
    }

    TemplateReader& reader;
    SceneObject& top;                    // references are searched below this object
    const JsonValue* fields;             // the fields in the file; null if the file leaves out this record
    const JsonValue& place;              // the component in the file; error messages contain its place
    const std::string owner;             // the component's name, for messages
    std::vector<std::string_view> known; // fields in the file that the component really has
};

void TemplateReader::ReadFields(Component& component, const JsonValue& fields) {
    const std::string type(component.Type().name);
    Binder binder(*this, *component.object, &fields, fields, type);
    component.Type().read(component, binder);
    for (auto& [field, value] : fields.Members())
        if (field != "enabled" && !binder.Knows(field)) Fault(value, fmt::format("{} has no field \"{}\"", type, field));
    component.OnFieldsChanged();
}

// Overwrites a fragment's keys with those of the node that uses it. In a component, this changes only the fields that the
// node sets. Children are added to the fragment's slot, or to its root if there is none.
static void LayOver(JsonValue& fragment, const JsonValue& own) {
    for (auto& [key, value] : own.Members()) {
        if (key == "children") {
            JsonValue* slot = FindSlot(fragment);
            AppendChildren(slot ? *slot : fragment, value);
        } else if (JsonValue* there = fragment.Find(key); there && there->IsObject() && value.IsObject()) {
            for (auto& [field, fieldValue] : value.Members()) (*there)[field] = fieldValue;
        } else {
            fragment[key] = value;
        }
    }
}

// If the node uses a fragment, returns the fragment's root with the node's values for its parameters. The node's other keys
// overwrite keys of the root. If the root uses another fragment, that one is resolved in the same way.
JsonValue TemplateReader::Resolve(const JsonValue& node) {
    const JsonValue* use = node.Find("use");
    if (!use) return node;
    const Use now{use->Text(), use->Place()};
    auto before = std::ranges::find(using_, now.place, &Use::place);
    if (before != using_.end()) {
        std::string chain;
        for (auto it = before; it != using_.end(); ++it) chain += it->path + " > ";
        FailJson(*use, fmt::format("{} uses itself: {}{}", now.path, chain, now.path));
    }
    const JsonValue* fragment = findFragment(now.path);
    if (!fragment) FailJson(*use, fmt::format("there is no template \"{}\" to use", now.path));
    using_.push_back(now);

    JsonValue given = fragment->Find("parameters") ? *fragment->Find("parameters") : JsonValue::Object();
    JsonValue own = JsonValue::Object();
    for (auto& [key, value] : node.Members()) {
        if (key == "use") continue;
        if (JsonValue* parameter = given.Find(key)) *parameter = value;
        else own[key] = value;
    }
    JsonValue result = WithParameters(*fragment, given);
    LayOver(result, own);
    result = Resolve(result);
    result.line = node.line;
    result.column = node.column;
    result.file = node.file;
    return result;
}

SceneObject& TemplateReader::Build(const JsonValue& source, const std::string& defaultName, Transform* parent) {
    const size_t depth = using_.size();
    JsonValue node = Resolve(source);
    auto has = [&](const char* key) { return node.Find(key) != nullptr; };
    bool isRect = has("size") || has("anchor") || has("pivot") || has("fill") || dynamic_cast<RectTransform*>(parent);
    const JsonValue* name = node.Find("name");
    SceneObject& object = SceneObject::New(name ? name->Text() : defaultName,
                                           isRect ? DescribeComponent<RectTransform>() : DescribeComponent<Transform>(), parent, true);
    auto read = [&](const char* key, auto& value) {
        if (const JsonValue* there = node.Find(key)) ReadJson(*there, value);
    };
    if (parent) object.layer = parent->object->layer;
    Attempt([&] {
        read("tag", object.tag);
        read("active", object.active);
        if (const JsonValue* layer = node.Find("layer")) object.layer = Layers::Number(layer->Text());
        Place(object, node);
        AddComponents(object, node);
        if (const JsonValue* children = node.Find("children")) {
            int number = 0;
            for (auto& child : children->Items()) Attempt([&] { Build(child, fmt::format("{}", number++), object.transform); });
        }
    });
    using_.resize(depth);
    return object;
}

void TemplateReader::Place(SceneObject& object, const JsonValue& node) {
    auto read = [&](const char* key, auto value, auto&& use) {
        if (const JsonValue* there = node.Find(key)) {
            ReadJson(*there, value);
            use(value);
        }
    };
    Transform& transform = *object.transform;
    read("scale", Vec3::One(), [&](Vec3 v) { transform.SetLocalScale(v); });
    read("angle", 0.0f, [&](float v) { transform.SetLocalAngle(v); });
    if (auto* rect = dynamic_cast<RectTransform*>(&transform)) {
        if (const JsonValue* anchor = node.Find("anchor")) {
            if (anchor->IsText()) {
                auto known = std::ranges::find(anchors, anchor->Text(), &Anchor::name);
                if (known == std::end(anchors)) Fault(*anchor, fmt::format("\"{}\" isn't an anchor", anchor->Text()));
                else rect->SetAnchors(known->min, known->max);
            } else {
                Vec2 point;
                ReadJson(*anchor, point);
                rect->SetAnchors(point, point);
            }
        }
        read("pivot", Vec2{0.5f, 0.5f}, [&](Vec2 v) { rect->SetPivot(v); });
        read("size", Vec2{}, [&](Vec2 v) { rect->SetSizeDelta(v); });
        read("at", Vec2{}, [&](Vec2 v) { rect->SetAnchoredPosition(v); });
        // Fills its parent, inset by one number for all edges, or by [left, top, right, bottom].
        if (const JsonValue* fill = node.Find("fill")) {
            std::vector<float> inset(4);
            if (fill->IsArray()) ReadJson(*fill, inset);
            else inset.assign(4, static_cast<float>(fill->Number()));
            if (inset.size() != 4) Fault(*fill, "a number or [left, top, right, bottom] was expected");
            else {
                rect->SetAnchors({0, 0}, {1, 1});
                rect->SetSizeDelta({-inset[0] - inset[2], -inset[1] - inset[3]});
                Vec2 pivot = rect->Pivot();
                rect->SetAnchoredPosition({inset[0] * (1 - pivot.x) - inset[2] * pivot.x, inset[3] * (1 - pivot.y) - inset[1] * pivot.y});
            }
        }
    } else {
        read("at", Vec3{}, [&](Vec3 v) { transform.SetLocalPosition(v); });
    }
    read("z", 0.0f, [&](float z) { transform.SetLocalPosition({Vec2(transform.LocalPosition()), z}); });
}

void TemplateReader::AddComponents(SceneObject& object, const JsonValue& node) {
    // Replaces short forms with their components first. Components are added in the order in which the node first mentions them.
    JsonValue components = JsonValue::Object();
    auto fieldsOf = [&](const std::string& component, const JsonValue& from) -> JsonValue& {
        JsonValue& fields = components[component];
        if (!fields.IsObject()) {
            fields = JsonValue::Object();
            fields.line = from.line;
            fields.column = from.column;
            fields.file = from.file;
        }
        return fields;
    };
    for (auto& [key, value] : node.Members()) {
        if (IsComponentName(key)) {
            JsonValue& fields = fieldsOf(key, value);
            if (value.IsObject())
                for (auto& [field, fieldValue] : value.Members()) fields[field] = fieldValue;
        } else if (auto form = ShortForms().find(key); form != ShortForms().end()) {
            auto& [component, field] = form->second;
            if (field.empty() && value.IsBool() && !value.Bool()) continue;
            JsonValue& fields = fieldsOf(component, value);
            if (!field.empty()) fields[field] = value;
        } else if (!ownKeys.contains(key)) {
            Fault(value, fmt::format("unknown key \"{}\"", key));
        }
    }
    for (auto& [name, fields] : components.Members()) {
        const ComponentType* type = ComponentTypes::Find(name);
        if (!type) {
            Fault(fields, fmt::format("there is no component type \"{}\"", name));
            continue;
        }
        Component& component = object.Add(*type);
        if (const JsonValue* enabled = fields.Find("enabled")) component.SetEnabled(enabled->Bool());
        used.push_back({&component, fields});
    }
}
