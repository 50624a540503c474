#include "commands/core/PlayerDiff.h"
#include "commands/core/JsonPatch.h"
#include "engine/json/JsonRecord.h"

class RecordDiff {
public:
    template<class T> void Compare(const T& before, const T& after) {
        if constexpr (HasFields<T>) {
            T::EachField(after, [&](const FieldKey& key, const auto& member) {
                auto at = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&after);
                auto& same = *reinterpret_cast<decltype(&member)>(reinterpret_cast<const char*>(&before) + at);
                Below(key.name, [&] { Compare(same, member); });
            });
        } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, JsonValue>) {
            CompareWhole(before, after);
        } else if constexpr (JsonOptional<T>) {
            if (before && after) Compare(*before, *after);
            else if (before || after) Note("replace", &after);
        } else if constexpr (JsonMap<T>) {
            CompareMaps(before, after);
        } else if constexpr (requires { before.size(); }) {
            CompareLists(before, after);
        } else {
            CompareWhole(before, after);
        }
    }

    std::string operations;

private:
    template<class T> void CompareWhole(const T& before, const T& after) {
        if (!(before == after)) Note("replace", &after);
    }

    template<class T> void CompareLists(const T& before, const T& after) {
        for (size_t i = 0; i < std::min(before.size(), after.size()); ++i) Below(i, [&] { Compare(before[i], after[i]); });
        for (size_t i = before.size(); i > after.size(); --i) Below(i - 1, [&] { Note<T>("remove", nullptr); });
        for (size_t i = before.size(); i < after.size(); ++i) Below(i, [&] { Note("add", &after[i]); });
    }

    template<class T> void CompareMaps(const T& before, const T& after) {
        for (const auto& [key, value] : before)
            if (!after.Contains(key)) Below(JsonPatch::Escape(JsonText::FromKey(key)), [&] { Note<T>("remove", nullptr); });
        for (const auto& [key, value] : after) {
            Below(JsonPatch::Escape(JsonText::FromKey(key)), [&] {
                if (const auto* there = before.Find(key)) Compare(*there, value);
                else Note("add", &value);
            });
        }
    }

    // One step of the path to the value that is being compared. The path becomes a text only when a difference is found, because
    // nearly all comparisons find none.
    struct Step {
        const Step* above;
        std::string_view name;
        size_t index;
    };
    template<class Walk> void Below(std::string_view name, Walk&& walk) { Descend({place, name, 0}, walk); }
    template<class Walk> void Below(size_t index, Walk&& walk) { Descend({place, {}, index}, walk); }
    template<class Walk> void Descend(const Step& step, Walk&& walk) {
        place = &step;
        walk();
        place = step.above;
    }
    static std::string PathTo(const Step* step) {
        return step ? PathTo(step->above) + "/" + (step->name.empty() ? std::to_string(step->index) : std::string(step->name)) : "";
    }

    template<class T> void Note(std::string_view operation, const T* value) {
        operations += fmt::format(R"({}{{"op":"{}","path":)", operations.empty() ? "" : ",", operation);
        JsonText::AppendText(operations, PathTo(place));
        if (value) {
            JsonWriter<JsonTextSink> writer(JsonProfile::withNulls);
            writer.Value(*value);
            operations += ",\"value\":" + writer.sink.out;
        }
        operations += '}';
    }

    const Step* place = nullptr;
};

std::string DiffPlayers(const PlayerDto& before, const PlayerDto& after) {
    RecordDiff diff;
    diff.Compare(before, after);
    return diff.operations.empty() ? "" : "[" + diff.operations + "]";
}
