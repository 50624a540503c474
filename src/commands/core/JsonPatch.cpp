#include "commands/core/JsonPatch.h"
#include <algorithm>
#include <charconv>
#include <fmt/format.h>

std::string JsonPatch::Escape(std::string_view name) {
    std::string step;
    for (char c : name)
        if (c == '~' || c == '/') step += c == '~' ? "~0" : "~1";
        else step += c;
    return step;
}

using Path = std::vector<std::string>;

static Path ParsePath(const JsonValue& operation, const char* member) {
    const JsonValue* value = operation.Find(member);
    if (!value || !value->IsText() || (!value->Text().empty() && value->Text()[0] != '/'))
        throw JsonError(fmt::format("\"{}\" isn't a path", member));
    Path path;
    const std::string& text = value->Text();
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '/') {
            path.emplace_back();
        } else if (text[i] == '~') {
            if (++i == text.size() || (text[i] != '0' && text[i] != '1'))
                throw JsonError("\"~\" must be followed by 0 or 1 in the path " + text);
            path.back() += text[i] == '0' ? '~' : '/';
        } else {
            path.back() += text[i];
        }
    }
    return path;
}

// An index equal to `size`, or "-", is only valid for adding an element at the end.
static size_t ParseIndex(const std::string& step, size_t size, bool adding) {
    if (step == "-" && adding) return size;
    size_t index = 0;
    auto [end, error] = std::from_chars(step.data(), step.data() + step.size(), index);
    bool isNumber = error == std::errc() && end == step.data() + step.size() && (step.size() == 1 || step[0] != '0');
    if (!isNumber || index >= size + adding) throw JsonError(fmt::format("no element \"{}\" in a list of {} elements", step, size));
    return index;
}

static JsonValue& Step(JsonValue& json, const std::string& step) {
    if (json.IsArray()) return json.Items()[ParseIndex(step, json.Items().size(), false)];
    if (JsonValue* member = json.Find(step)) return *member;
    throw JsonError(fmt::format("no member \"{}\"", step));
}

static JsonValue& Walk(JsonValue& json, const Path& path, size_t steps) {
    JsonValue* at = &json;
    for (size_t i = 0; i < steps; ++i) at = &Step(*at, path[i]);
    return *at;
}

static void Add(JsonValue& json, const Path& path, JsonValue value) {
    if (path.empty()) {
        json = std::move(value);
        return;
    }
    JsonValue& parent = Walk(json, path, path.size() - 1);
    if (parent.IsArray()) {
        auto& items = parent.Items();
        items.insert(items.begin() + (ptrdiff_t)ParseIndex(path.back(), items.size(), true), std::move(value));
    } else {
        parent.Members(); // throws if `parent` isn't an object
        parent[path.back()] = std::move(value);
    }
}

static JsonValue Remove(JsonValue& json, const Path& path) {
    if (path.empty()) return std::exchange(json, JsonValue());
    JsonValue& parent = Walk(json, path, path.size() - 1);
    JsonValue removed = std::move(Step(parent, path.back()));
    if (parent.IsArray()) parent.Items().erase(parent.Items().begin() + (ptrdiff_t)ParseIndex(path.back(), parent.Items().size(), false));
    else parent.Remove(path.back());
    return removed;
}

static void ApplyOne(JsonValue& json, const JsonValue& operation) {
    const JsonValue* op = operation.Find("op");
    std::string name = op && op->IsText() ? op->Text() : "";
    Path path = ParsePath(operation, "path");
    if (name == "remove") {
        Remove(json, path);
        return;
    }
    if (name == "move" || name == "copy") {
        Path from = ParsePath(operation, "from");
        if (name == "copy") {
            Add(json, path, JsonValue(Walk(json, from, from.size())));
        } else if (path != from) {
            if (from.size() < path.size() && std::equal(from.begin(), from.end(), path.begin()))
                throw JsonError("a value can't be moved into itself");
            JsonValue moved = Remove(json, from);
            Add(json, path, std::move(moved));
        } else {
            Walk(json, path, path.size()); // throws if the path doesn't exist
        }
        return;
    }
    const JsonValue* value = operation.Find("value");
    if (!value) throw JsonError("the operation has no value");
    if (name == "add") {
        Add(json, path, *value);
    } else if (name == "replace") {
        Walk(json, path, path.size()) = *value;
    } else if (name == "test") {
        if (Walk(json, path, path.size()) != *value) throw JsonError("the value is a different one");
    } else {
        throw JsonError(fmt::format("unknown operation \"{}\"", name));
    }
}

void JsonPatch::Apply(JsonValue& json, const JsonValue& operations) {
    JsonValue changed = json;
    for (const JsonValue& operation : operations.Items()) {
        try {
            ApplyOne(changed, operation);
        } catch (const JsonError& error) {
            throw JsonError(fmt::format("{}: {}", operation.ToText(), error.what()));
        }
    }
    json = std::move(changed);
}

static void Compare(const JsonValue& a, const JsonValue& b, const std::string& path, std::vector<std::string>& found) {
    if (a.IsObject() && b.IsObject()) {
        for (const auto& [name, value] : a.Members()) {
            const JsonValue* other = b.Find(name);
            Compare(value, other ? *other : JsonValue(), path + "/" + JsonPatch::Escape(name), found);
        }
        for (const auto& [name, value] : b.Members())
            if (!a.Find(name)) Compare(JsonValue(), value, path + "/" + JsonPatch::Escape(name), found);
    } else if (a.IsArray() && b.IsArray() && a.Items().size() == b.Items().size()) {
        for (size_t i = 0; i < a.Items().size(); ++i) Compare(a.Items()[i], b.Items()[i], path + "/" + std::to_string(i), found);
    } else if (!(a == b)) {
        found.push_back(path);
    }
}

std::vector<std::string> JsonPatch::Differences(const JsonValue& a, const JsonValue& b) {
    std::vector<std::string> found;
    Compare(a, b, "", found);
    return found;
}
