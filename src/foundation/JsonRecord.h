#pragma once
#include <typeinfo>
#include "engine/JsonRead.h"
#include "engine/NumberText.h"
#include "foundation/Decimal.h"
#include "foundation/Json.h"

// The code behind foundation/Json.h. It compiles slowly: include it only in the .cpp that generates a record's code:
//
//     JSON_RECORD(PlayerDto)                   // also generates the code for all records inside it
//
// A type with its own JSON format has two functions next to it:
//     JsonValue WriteJson(const Type&);
//     void ReadJson(const JsonValue&, Type&);
#define JSON_RECORD(...)                                                              \
    template std::string WriteJsonText<__VA_ARGS__>(const __VA_ARGS__&, JsonProfile); \
    template void ReadJsonText<__VA_ARGS__>(std::string_view, __VA_ARGS__&);          \
    template JsonValue WriteJsonTree<__VA_ARGS__>(const __VA_ARGS__&, JsonProfile);

template<class T> concept HasOwnJson = requires(const T& t) { WriteJson(t); };

// ---- writing: the same code writes a text or a tree

class JsonTextSink {
public:
    void Null() { out += "null"; }
    void Bool(bool value) { out += value ? "true" : "false"; }
    template<class T> void Integer(T value) {
        char digits[24];
        out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    }
    template<class T> void Number(T value) { JsonText::AppendNumber(out, value); }
    void Number(const Decimal& value) {
        out += value.ToString();
        if (value.IsWhole()) out += ".0";
    }
    void Text(std::string_view text) { JsonText::AppendText(out, text); }
    void Tree(const JsonValue& value) { out += value.ToText(); }
    void Raw(const JsonRaw& value) { out += value.text.empty() ? "null" : value.text; }

    void BeginObject() { out += '{'; }
    void Key(const FieldKey& key) { out += key.json; }
    void Key(std::string_view name) { JsonText::AppendText(out, name), out += ':'; }
    void EndObject() { End('}'); }
    void BeginArray() { out += '['; }
    void EndArray() { End(']'); }
    void EndItem() { out += ','; }          // after every member and element; the closing bracket replaces the last comma

    std::string out;

private:
    void End(char bracket) {
        if (out.back() == ',') out.back() = bracket;
        else out += bracket;
    }
};

class JsonTreeSink {
public:
    void Null() { Put(JsonValue()); }
    void Bool(bool value) { Put(JsonValue(value)); }
    template<class T> void Integer(T value) { Put(JsonValue(value)); }
    template<class T> void Number(T value) { Put(std::isfinite(value) ? JsonValue(value) : JsonValue()); }
    void Number(const Decimal& value) { Put(JsonValue(value.ToDouble())); }
    void Text(std::string_view text) { Put(JsonValue(text)); }
    void Tree(const JsonValue& value) { Put(value); }
    void Raw(const JsonRaw& value) { Put(value.text.empty() ? JsonValue() : JsonValue::Parse(value.text)); }

    void BeginObject() { open.push_back(&Put(JsonValue::Object())); }
    void Key(const FieldKey& key) { name = key.name; }
    void Key(std::string_view key) { name = key; }
    void EndObject() { open.pop_back(); }
    void BeginArray() { open.push_back(&Put(JsonValue::Array())); }
    void EndArray() { open.pop_back(); }
    void EndItem() {}

    JsonValue root;

private:
    JsonValue& Put(JsonValue value) {
        if (open.empty()) return root = std::move(value);
        JsonValue& parent = *open.back();       // only the innermost one grows, so the pointers to the others stay valid
        return parent.IsArray() ? parent.Items().emplace_back(std::move(value))
                                : parent.Members().emplace_back(std::move(name), std::move(value)).second;
    }
    std::vector<JsonValue*> open;
    std::string name;
};

template<class Sink> class JsonWriter {
public:
    explicit JsonWriter(JsonProfile profile) : profile(profile) {}

    template<class T> void Value(const T& value) {
        if constexpr (std::is_same_v<T, JsonValue>) sink.Tree(value);
        else if constexpr (std::is_same_v<T, JsonRaw>) sink.Raw(value);
        else if constexpr (std::is_same_v<T, Decimal>) sink.Number(value);
        else if constexpr (HasOwnJson<T>) sink.Tree(WriteJson(value));
        else if constexpr (JsonOptional<T>) Pointed(value);
        else if constexpr (std::is_same_v<T, bool>) sink.Bool(value);
        else if constexpr (std::is_enum_v<T>) sink.Integer(static_cast<std::underlying_type_t<T>>(value));
        else if constexpr (std::is_integral_v<T>) sink.Integer(value);
        else if constexpr (std::is_floating_point_v<T>) sink.Number(value);
        else if constexpr (HasFields<T>) Record(value, "");
        else if constexpr (std::is_convertible_v<const T&, std::string_view>) sink.Text(value);
        else if constexpr (JsonMap<T>) Map(value);
        else List(value);
    }

    Sink sink;

private:
    template<class T> void Record(const T& value, std::string_view type) {
        sink.BeginObject();
        if (!type.empty()) {
            sink.Key("$type");
            sink.Text(type);
            sink.EndItem();
        }
        T::EachField(value, [this]<class M>(const FieldKey& key, const M& member) {
            if constexpr (JsonOptional<M>)
                if (!member && profile != JsonProfile::withNulls) return;
            sink.Key(key);
            Value(member);
            sink.EndItem();
        });
        sink.EndObject();
    }
    template<class T> void Pointed(const T& pointer) {
        if (!pointer) return sink.Null();
        using Target = std::remove_cvref_t<decltype(*pointer)>;
        bool written = false;
        if constexpr (HasJsonTypes<Target>) {
            EachJsonType(static_cast<const Target*>(nullptr), [&]<class D>(D*, const char* name) {
                if (written || typeid(*pointer) != typeid(D)) return;
                Record(static_cast<const D&>(*pointer), profile == JsonProfile::shared ? name : "");
                written = true;
            });
        }
        if (!written) Value(*pointer);
    }
    template<class T> void Map(const T& map) {
        if constexpr (requires { T::isPairList; }) {
            sink.BeginArray();
            for (auto& [key, value] : map) {
                sink.BeginObject();
                sink.Key("Key");
                Value(key);
                sink.EndItem();
                sink.Key("Value");
                Value(value);
                sink.EndItem();
                sink.EndObject();
                sink.EndItem();
            }
            sink.EndArray();
        } else {
            sink.BeginObject();
            for (auto& [key, value] : map) {
                sink.Key(JsonText::FromKey(key));
                Value(value);
                sink.EndItem();
            }
            sink.EndObject();
        }
    }
    template<class T> void List(const T& list) {
        sink.BeginArray();
        for (const auto& item : list) {
            Value(static_cast<const typename T::value_type&>(item));
            sink.EndItem();
        }
        sink.EndArray();
    }

    JsonProfile profile;
};

template<class T> std::string WriteJsonText(const T& value, JsonProfile profile) {
    JsonWriter<JsonTextSink> writer(profile);
    writer.Value(value);
    return std::move(writer.sink.out);
}
template<class T> JsonValue WriteJsonTree(const T& value, JsonProfile profile) {
    JsonWriter<JsonTreeSink> writer(profile);
    writer.Value(value);
    return std::move(writer.sink.root);
}

// ---- reading

// The part of the reader that doesn't depend on the record's type. On errors, it throws only the reason, as const char*.
class JsonScanner {
public:
    explicit JsonScanner(std::string_view text);
    [[noreturn]] void Fail(const std::string& reason) const;       // throws a JsonError with line and column

    void Space() {
        while (at < end && (*at == ' ' || *at == '\n' || *at == '\t' || *at == '\r')) ++at;
    }
    bool Take(char c) {
        Space();
        if (at == end || *at != c) return false;
        ++at;
        return true;
    }
    void Need(char c, const char* reason) {
        if (!Take(c)) throw reason;
    }
    bool TakeWord(std::string_view word);
    bool Bool();
    std::string_view Text(std::string& store) {                     // reads a text in quotes
        Need('"', "a text was expected");
        return JsonText::ReadText(at, end, store);
    }
    std::string_view Name(std::string& store) {                     // reads the name of a member and the colon after it
        Need('"', "a name in quotes was expected");
        std::string_view name = JsonText::ReadText(at, end, store);
        Need(':', "a colon was expected");
        return name;
    }
    std::string_view Number() {
        bool whole;
        return JsonText::ReadNumberText(at, end, whole);
    }
    std::string_view Skip();                                        // skips any value and returns its text
    void End();                                                     // throws if anything follows

    struct Depth {                                                  // counts the open brackets around a value
        explicit Depth(int& depth) : depth(depth) {
            if (++depth > 200) throw "nested too deeply";
        }
        ~Depth() { --depth; }
        int& depth;
    };

    const char *at, *end;
    int depth = 0;

private:
    const char* start;
};

// An entry of a PairMap.
template<class K, class V> struct JsonPair {
    K key{};
    V value{};
    FIELDS(("Key", key), ("Value", value))
};

class JsonReader : public JsonScanner {
public:
    using JsonScanner::JsonScanner;

    template<class T> void Value(T& value) {
        Space();
        if constexpr (std::is_same_v<T, JsonValue>) value = JsonValue::Parse(Skip());
        else if constexpr (std::is_same_v<T, JsonRaw>) Raw(value);
        else if constexpr (JsonOptional<T>) Optional(value);
        else if (at < end && *at == 'n' && TakeWord("null")) return;
        else if constexpr (std::is_same_v<T, Decimal>) {
            if (!Decimal::TryParse(Number(), value)) throw "a number is out of range";
        } else if constexpr (HasOwnJson<T>) Own(value);
        else if constexpr (std::is_same_v<T, bool>) value = Bool();
        else if constexpr (std::is_enum_v<T>) Enum(value);
        else if constexpr (std::is_integral_v<T>) Whole(value);
        else if constexpr (std::is_floating_point_v<T>) {
            if (!NumberText::Read(Number(), value)) throw "a number is out of range";
        } else if constexpr (HasFields<T>) Record(value);
        else if constexpr (std::is_same_v<T, std::string>) Assign(value);
        else if constexpr (JsonMap<T>) Map(value);
        else List(value);
    }

private:
    void Raw(JsonRaw& value) {
        value.text = Skip();
        if (!JsonText::IsUtf8(value.text)) value.text = JsonValue::Parse(value.text).ToText();
    }
    template<class T> void Own(T& value) {
        const char* from = at;
        JsonValue tree = JsonValue::Parse(Skip());
        tree.line = 0;                              // its lines count from here; Fail reports the place in the whole text
        try {
            ReadJson(tree, value);
        } catch (const JsonError& error) {
            at = from;
            Fail(error.what());
        }
    }
    void Assign(std::string& value) {
        std::string_view text = Text(value);        // a text with escapes is already stored in `value`
        if (text.data() != value.data()) value.assign(text);
    }
    template<class T> void Whole(T& value) {
        auto [next, error] = std::from_chars(at, end, value);
        const char* digits = at + (at < end && *at == '-');
        if (error == std::errc() && (*digits != '0' || next == digits + 1) && (next == end || (*next != '.' && (*next | 32) != 'e'))) {
            at = next;
            return;
        }
        if (at < end && *at == '"') throw "a number was expected, not a text";
        int64_t integer;
        double number;
        value = JsonText::ReadNumber(at, end, integer, number) ? JsonText::ToWhole<T>(integer) : JsonText::ToWhole<T>(number);
    }
    template<class T> void Enum(T& value) {
        if (at < end && *at == '"') {
            std::string store;
            value = JsonText::ToEnum<T>(Text(store));
            return;
        }
        std::underlying_type_t<T> number{};
        Whole(number);
        value = static_cast<T>(number);
    }
    template<class T> void Optional(T& value) {
        if (TakeWord("null")) value.reset();
        else if constexpr (requires { value.emplace(); }) Value(value.emplace());
        else value = MakeJsonType<T>(TypeAhead(), [&](auto& made) { Value(made); });
    }
    std::string TypeAhead() {                       // the "$type" at the start of an object; doesn't move `at`
        const char* from = at;
        std::string store, type;
        if (Take('{') && Take('"') && JsonText::ReadText(at, end, store) == "$type" && Take(':')) type = Text(store);
        at = from;
        return type;
    }
    template<class T> void Record(T& value) {
        Depth inner(depth);
        Need('{', "an object was expected");
        if (Take('}')) return;
        std::string store;
        std::string_view name = Name(store);
        bool more = true;
        while (more) {
            bool known = false;                     // one pass reads all members that are in the order of the list
            T::EachField(value, [&]<class M>(const FieldKey& key, M& member) {
                if (!more || key.name != name) return;
                Value(member);
                known = true;
                if ((more = Take(','))) name = Name(store);
            });
            if (known) continue;
            Skip();
            if ((more = Take(','))) name = Name(store);
        }
        Need('}', "a comma or } was expected");
    }
    template<class T> void Map(T& value) {
        Depth inner(depth);
        JsonEntries<T> entries;
        if constexpr (requires { T::isPairList; }) {
            if (!Take('[')) throw "Expected array when deserializing Dictionary.";
            if (!Take(']')) {
                do {
                    Space();
                    if (at == end || *at != '{') {
                        Skip();
                        continue;
                    }
                    JsonPair<typename T::key_type, typename T::mapped_type> pair;
                    Record(pair);
                    entries.emplace_back(std::move(pair.key), std::move(pair.value));
                } while (Take(','));
                Need(']', "a comma or ] was expected");
            }
        } else {
            Need('{', "an object was expected");
            if (!Take('}')) {
                std::string store;
                do {
                    auto& entry = entries.emplace_back();
                    entry.first = JsonText::ToKey<typename T::key_type>(Name(store));
                    Value(entry.second);
                } while (Take(','));
                Need('}', "a comma or } was expected");
            }
        }
        SetJsonEntries(value, std::move(entries));
    }
    template<class T> void List(T& list) {
        Depth inner(depth);
        Need('[', "a list was expected");
        if constexpr (requires { std::tuple_size<T>::value; }) {            // std::array
            for (size_t i = 0; i < list.size(); ++i) {
                if (i > 0) Need(',', "more values were expected");
                Value(list[i]);
            }
            return Need(']', "fewer values were expected");
        } else {
            Items(list);
        }
    }
    template<class T> void Items(T& list) {
        list.clear();
        if (Take(']')) return;
        do {
            if constexpr (std::is_same_v<T, std::vector<bool>>) {
                bool item = false;
                Value(item);
                list.push_back(item);
            } else {
                Value(list.emplace_back());
            }
        } while (Take(','));
        Need(']', "a comma or ] was expected");
    }
};

template<class T> void ReadJsonText(std::string_view text, T& value) {
    JsonReader reader(text);
    try {
        reader.Value(value);
        reader.End();
    } catch (const char* reason) {
        reader.Fail(reason);
    }
}
