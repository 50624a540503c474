#pragma once
#include "engine/Fields.h"
#include "engine/json/Json.h"

// Reads a server's reply into a record. The reply may come from something else, such as a proxy or a maintenance page. So it is
// rejected if it contains none of the record's members, unless it is an empty object. A record can define its own check instead:
//
//     struct SaveResp {
//         int64_t time = 0;
//         FIELDS(time)
//         bool IsAnswer() const { return time > 0; }
//     };
//
// Throws JsonError if the text can't be read or the reply is rejected.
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
    throw JsonError("This isn't a reply of the server, which would contain:" + names);
}
