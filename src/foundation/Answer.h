#pragma once
#include "engine/Fields.h"
#include "foundation/Json.h"

// What a server answers, as a record. Something else may speak at its address, a page for maintenance or a proxy: of the members
// of its JSON none is the record's. What every good answer has, the record can tell itself; then that alone counts:
//
//     struct SaveResp {
//         int64_t time = 0;
//         FIELDS(time)
//         bool IsAnswer() const { return time > 0; }
//     };
//
// What can't be read, or is no answer, is a JsonError.
template<HasFields T> T ReadAnswer(std::string_view text) {
    T answer{};
    ReadJsonText(text, answer);
    bool isAnswer = false;
    if constexpr (requires { answer.IsAnswer(); }) {
        isAnswer = answer.IsAnswer();
    } else {
        const JsonValue json = JsonValue::Parse(text);
        isAnswer = json.IsObject() && json.Members().empty();
        T::EachField(answer, [&](FieldKey key, auto&) { isAnswer = isAnswer || json.Find(key.name); });
    }
    if (isAnswer) return answer;
    std::string names;
    T::EachField(answer, [&](FieldKey key, auto&) { names.append(" ").append(key.name); });
    throw JsonError("This is no answer of the server. That would have:" + names);
}
