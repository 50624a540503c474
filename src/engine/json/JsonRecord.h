#pragma once
#include <typeinfo>
#include "engine/Decimal.h"
#include "engine/json/Json.h"
#include "engine/json/JsonRead.h"
#include "engine/json/JsonText.h"
#include "engine/json/JsonTextSource.h"

// The code behind engine/json/Json.h. It compiles slowly: include it only in the .cpp that generates a record's code:
//
//     JSON_RECORD(PlayerDto)                   // also generates the code for all records inside it
//
// A type with its own JSON format has two functions next to it:
//     JsonValue WriteOwnJson(const Type&);
//     void ReadOwnJson(const JsonValue&, Type&);
#define JSON_RECORD(...)                                                              \
    template std::string WriteJsonText<__VA_ARGS__>(const __VA_ARGS__&, JsonProfile); \
    template void ReadJsonText<__VA_ARGS__>(std::string_view, __VA_ARGS__&);          \
    template JsonValue WriteJsonTree<__VA_ARGS__>(const __VA_ARGS__&, JsonProfile);

// ---- writing: the same code writes a text or a tree

class JsonTextSink {
public:
    void Null() { out += "null"; }
    void Bool(bool value) { out += value ? "true" : "false"; }
    template<class T> void Integer(T value) { JsonText::AppendInteger(out, value); }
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
    void EndItem() { out += ','; } // after every member and element; the closing bracket replaces the last comma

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
        JsonValue& parent = *open.back(); // only the innermost value grows, so the pointers to the outer ones stay valid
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
        else if constexpr (requires { WriteOwnJson(value); }) sink.Tree(WriteOwnJson(value));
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

template<class T> void ReadJsonText(std::string_view text, T& value) {
    JsonReader reader{JsonTextSource(text)};
    reader.Value(value);
    reader.source.End();
}
