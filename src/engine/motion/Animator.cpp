#include "engine/motion/Animator.h"
#include <algorithm>
#include <cstring>
#include <sstream>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/draw/Image.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "engine/motion/Ease.h"
#include "engine/scene/ComponentFields.h"

struct AnimationFile {
    struct Key {
        float time = 0;
        JsonValue value;
        Ease ease = Ease::Linear;
    };
    struct Track {
        std::string object, field;
        std::vector<Key> keys;
    };
    struct Transition {
        std::vector<std::string> conditions;
        std::string to;
    };
    struct Call {
        float time = 0;
        std::string operation;
    };
    struct State {
        std::string name, then, exitTrigger, finishTrigger;
        float length = 0;
        bool loop = false;
        std::vector<Track> tracks;
        std::vector<Call> calls;
        std::vector<Transition> transitions;
    };
    std::string name;
    std::vector<State> states;
    std::vector<Transition> anywhere;
    size_t start = 0;
    std::map<std::string, std::map<std::string, JsonValue>> skins;

    int Find(std::string_view state) const {
        for (size_t i = 0; i < states.size(); ++i)
            if (states[i].name == state) return static_cast<int>(i);
        return -1;
    }
    static std::shared_ptr<const AnimationFile> Load(const std::string& name);
};

static std::vector<AnimationFile::Transition> ReadTransitions(const JsonValue& json) {
    std::vector<AnimationFile::Transition> transitions;
    if (json.IsNull()) return transitions;
    for (auto& [conditions, to] : json.Members()) {
        auto& transition = transitions.emplace_back();
        transition.to = to.Text();
        std::istringstream words(conditions);
        for (std::string word; words >> word;) {
            bool isNumber = word.find_first_not_of("0123456789-") == std::string::npos;
            if (isNumber && !transition.conditions.empty()) transition.conditions.back() += " " + word;
            else transition.conditions.push_back(word);
        }
    }
    return transitions;
}

static AnimationFile::State ReadState(const std::string& name, const JsonValue& json) {
    AnimationFile::State state;
    state.name = name;
    auto read = [&](const char* key, auto& value) {
        if (const JsonValue* there = json.Find(key)) ReadJson(*there, value);
    };
    for (auto& [key, value] : json.Members())
        if (constexpr std::string_view known[] = {"clip", "calls", "to", "then", "length", "loop", "exitTrigger", "finishTrigger"};
            std::ranges::find(known, key) == std::end(known))
            FailJson(value, fmt::format("a state has no field \"{}\"", key));
    if (const JsonValue* clip = json.Find("clip"))
        for (auto& [object, fields] : clip->Members())
            for (auto& [field, keys] : fields.Members()) {
                auto& track = state.tracks.emplace_back(AnimationFile::Track{object, field, {}});
                for (auto& key : keys.Items()) {
                    if (key.Items().size() < 2) FailJson(key, "a key is [seconds, value] or [seconds, value, ease]");
                    auto& read = track.keys.emplace_back(AnimationFile::Key{static_cast<float>(key.Items()[0].Number()), key.Items()[1]});
                    if (key.Items().size() > 2) ReadJson(key.Items()[2], read.ease);
                    state.length = std::max(state.length, read.time);
                }
                if (track.keys.empty()) FailJson(keys, "a field needs at least one key");
            }
    if (const JsonValue* calls = json.Find("calls"))
        for (auto& call : calls->Items()) {
            state.calls.push_back({static_cast<float>(call.Items().at(0).Number()), call.Items().at(1).Text()});
            state.length = std::max(state.length, state.calls.back().time);
        }
    read("length", state.length);
    read("loop", state.loop);
    read("then", state.then);
    read("exitTrigger", state.exitTrigger);
    read("finishTrigger", state.finishTrigger);
    state.transitions = ReadTransitions(json["to"]);
    return state;
}

std::shared_ptr<const AnimationFile> AnimationFile::Load(const std::string& name) {
    // A file stays loaded as long as an Animator uses it.
    static std::map<std::string, std::weak_ptr<const AnimationFile>> loaded;
    if (auto there = loaded[name].lock()) return there;
    const std::string path = "animations/" + name + ".json";
    auto text = Resources::LoadText(path);
    if (!text) throw InvalidOperationError("There is no animation " + path);
    JsonValue json = JsonValue::Parse(*text, path, JsonValue::Dialect::relaxed);

    auto file = std::make_shared<AnimationFile>();
    file->name = name;
    for (auto& [stateName, state] : json["states"].Members()) file->states.push_back(ReadState(stateName, state));
    if (file->states.empty()) FailJson(json, "there are no states");
    file->anywhere = ReadTransitions(json["anywhere"]);
    if (const JsonValue* skins = json.Find("skins")) ReadJson(*skins, file->skins);

    auto check = [&](const std::string& state) {
        if (file->Find(state) < 0) FailJson(json, fmt::format("there is no state \"{}\"", state));
    };
    for (auto& transition : file->anywhere) check(transition.to);
    for (auto& state : file->states) {
        for (auto& transition : state.transitions) check(transition.to);
        if (!state.then.empty()) check(state.then);
    }
    if (const JsonValue* start = json.Find("start")) {
        check(start->Text());
        file->start = static_cast<size_t>(file->Find(start->Text()));
    }
    loaded[name] = file;
    return file;
}

struct Animator::Part {
    const AnimationFile::Track* track;
    Ref<SceneObject> object; // the object to show and hide, if the field is "active"
    Ref<Component> component;
    FieldAccess access{};
    using Numbers = std::array<float, 4>;
    std::vector<Numbers> values; // the value of each key, if the values are interpolated
    int width = 0;               // how many numbers one value has
    size_t shown = ~size_t{0};   // index of the key whose value was set last

    template<class T> void Read(int count) {
        width = count;
        for (auto& key : track->keys) {
            T value{};
            ReadJson(key.value, value);
            std::memcpy(values.emplace_back().data(), &value, sizeof value);
        }
    }
    void ReadValues() {
        using Kind = FieldAccess::Kind;
        switch (access.kind) {
        case Kind::integer:
        case Kind::number: Read<float>(1); break;
        case Kind::vec2: Read<Vec2>(2); break;
        case Kind::vec3: Read<Vec3>(3); break;
        case Kind::color: Read<Color>(4); break;
        default: break; // values of other kinds aren't interpolated
        }
    }
    void Write(const Numbers& value) {
        if (access.kind == FieldAccess::Kind::integer) *static_cast<int*>(access.address) = static_cast<int>(std::lround(value[0]));
        else std::memcpy(access.address, value.data(), static_cast<size_t>(width) * sizeof(float));
    }
    void Show(float time) {
        auto& keys = track->keys;
        size_t next = 0;
        while (next < keys.size() && keys[next].time <= time) ++next;
        const size_t last = next == 0 ? 0 : next - 1;
        const bool flows = width > 0 && next > 0 && next < keys.size();
        if (!flows && std::exchange(shown, last) == last) return;
        if (object) return object->SetActive(keys[last].value.Bool());
        if (!component) return;
        if (flows) {
            shown = ~size_t{0};
            const float t = Eased(keys[next].ease, (time - keys[last].time) / (keys[next].time - keys[last].time));
            Numbers value{};
            for (size_t i = 0; i < value.size(); ++i) value[i] = Lerp(values[last][i], values[next][i], t);
            Write(value);
        } else if (width > 0) {
            Write(values[last]);
        } else {
            access.set(keys[last].value);
        }
        component->OnFieldsChanged();
    }
};

Animator::Animator() = default;
Animator::~Animator() = default;

static SceneObject* FindObject(Animator& animator, const std::string& path) {
    return path == "." ? animator.object : animator.object->Find(path);
}

std::vector<Animator::Part>& Animator::PartsOf(size_t number) {
    auto [found, isNew] = parts.try_emplace(number);
    if (!isNew) return found->second;
    for (auto& track : file->states[number].tracks) {
        SceneObject* target = FindObject(*this, track.object);
        auto missing = [&](const std::string& what) {
            EngineLog::Write(LogLevel::error, "Animator",
                             fmt::format("{}: the animation {} changes {}, but {}", Describe(), file->name, track.object, what));
        };
        if (!target) {
            missing("there is no such object");
            continue;
        }
        Part part{&track, nullptr, nullptr};
        if (track.field == "active") {
            part.object = target;
            found->second.push_back(std::move(part));
            continue;
        }
        size_t dot = track.field.find('.');
        std::string_view field = std::string_view(track.field).substr(dot == std::string::npos ? 0 : dot + 1);
        for (auto& component : target->Components()) {
            if (dot == std::string::npos ? component.get() != target->transform : component->Type().name != track.field.substr(0, dot))
                continue;
            component->Type().eachField(*component, [&](const FieldAccess& access) {
                if (access.name == field && access.set) {
                    part.access = access;
                    part.component = component.get();
                }
            });
        }
        if (!part.component) {
            missing("it has no field " + track.field);
            continue;
        }
        try {
            part.ReadValues();
            found->second.push_back(std::move(part));
        } catch (...) { // the error's message contains the place in the file
            EngineLog::Error(Describe(), std::current_exception());
        }
    }
    return found->second;
}

// ---- the frame

static std::vector<Animator*>& Playing() {
    static std::vector<Animator*> all;
    return all;
}

void Animator::UpdateAll(float seconds, bool onlyNew) {
    auto& all = Playing();
    for (size_t i = 0, end = all.size(); i < end; ++i) {
        Ref<Animator> animator = all[i];
        if (!animator || (onlyNew && animator->state >= 0)) continue;
        try {
            animator->Advance((animator->keepsPace ? Clock::PacedFrameTime() : seconds) * animator->speed);
        } catch (...) {
            EngineLog::Error(animator ? animator->Describe() : "Animator", std::current_exception());
        }
    }
    std::erase(all, nullptr);
}

void Animator::OnEnabled() {
    Playing().push_back(this);
    state = -1;
    parameters.clear();
    if (!skin.empty()) SetSkin(skin);
}
void Animator::OnDisabled() { std::ranges::replace(Playing(), this, static_cast<Animator*>(nullptr)); }

const AnimationFile& Animator::File() {
    if (!file || loadedFrom != animation) {
        parts.clear();
        state = -1;
        file = AnimationFile::Load(animation);
        loadedFrom = animation;
    }
    return *file;
}

void Animator::Enter(const std::string& name) {
    if (state >= 0) {
        std::string left = file->states[state].exitTrigger;
        if (!left.empty()) onReport.InvokeAll("Animator", left);
    }
    state = File().Find(name);
    if (state < 0) throw ArgumentError(fmt::format("{}: the animation {} has no state \"{}\"", Describe(), animation, name));
    time = 0;
    finished = false;
    for (auto& part : PartsOf(static_cast<size_t>(state))) part.shown = ~size_t{0};
}

void Animator::Play(const std::string& name) {
    File();
    Enter(name);
    Apply(-1, 0);
}

bool Animator::FollowConditions(bool isOver) {
    auto holds = [&](const std::string& condition) {
        bool wanted = condition[0] != '!';
        size_t blank = condition.find(' ');
        auto found = parameters.find(condition.substr(!wanted, blank == std::string::npos ? blank : blank - !wanted));
        int value = found == parameters.end() ? 0 : found->second;
        return blank == std::string::npos ? (value != 0) == wanted : value == std::stoi(condition.substr(blank + 1));
    };
    auto follow = [&](const std::vector<AnimationFile::Transition>& transitions) {
        for (auto& transition : transitions) {
            if (!std::ranges::all_of(transition.conditions, holds)) continue;
            for (auto& condition : transition.conditions) // resets triggers, because each causes only one transition
                if (auto found = parameters.find(condition); found != parameters.end() && found->second == trigger) found->second = 0;
            Enter(transition.to);
            return true;
        }
        return false;
    };
    const auto& now = file->states[state];
    if (follow(now.transitions) || follow(file->anywhere)) return true;
    if (!isOver || now.then.empty()) return false;
    Enter(now.then);
    return true;
}

void Animator::Advance(float seconds) {
    File();
    const auto all = file; // a callback may replace `file`
    float from = time;
    if (state < 0) {
        Enter(all->states[all->start].name);
        from = -1;
        seconds = 0;
    }
    if (FollowConditions(false)) {
        from = -1;
        seconds = 0;
    }
    Ref<Animator> self = this;
    // The rest of a frame's time is used for the next state. At most ten states a frame, because states without length may form a
    // cycle.
    for (int rounds = 0; rounds < 10 && file == all; ++rounds) {
        const auto& now = all->states[state];
        const int playing = state;
        time += seconds;
        if (now.loop && now.length > 0 && time >= now.length) {
            Apply(from, now.length);
            from = -1;
            time = std::fmod(time, now.length);
        }
        Apply(from, time);
        if (!self || !IsActiveAndEnabled() || state != playing || file != all) return;
        if (now.loop || time < now.length) return;
        if (!std::exchange(finished, true) && !now.finishTrigger.empty()) onReport.InvokeAll("Animator", now.finishTrigger);
        if (!self || state != playing || file != all) return;
        seconds = time - now.length;
        if (!FollowConditions(true)) return;
        from = -1;
    }
}

void Animator::Apply(float from, float to) {
    const int playing = state;
    const auto all = file;
    const auto& now = all->states[state];
    for (auto& part : PartsOf(static_cast<size_t>(state))) part.Show(to);
    Ref<Animator> self = this;
    for (auto& call : now.calls) {
        if (call.time <= from || call.time > to) continue;
        Call(call.operation);
        if (!self || state != playing || file != all) return;
    }
}

void Animator::Call(const std::string& operation) {
    for (Transform* t = transform; t; t = t->Parent())
        for (auto& component : t->object->Components())
            if (auto* handler = dynamic_cast<AnimationCallHandler*>(component.get())) return handler->OnAnimationCall(operation);
    EngineLog::Write(LogLevel::error, "Animator", fmt::format("{}: no component here or above handles the call {}", Describe(), operation));
}

// ---- set by the game

void Animator::Set(const std::string& name, int value) { parameters[name] = value; }
void Animator::SetTrigger(const std::string& name) {
    if (!Has(name))
        EngineLog::Write(LogLevel::warning, "Animator", fmt::format("{}: the animation {} has no trigger {}", Describe(), animation, name));
    parameters[name] = trigger;
}
bool Animator::Has(const std::string& parameter) const {
    const AnimationFile& all = const_cast<Animator*>(this)->File();
    auto asks = [&](const std::vector<AnimationFile::Transition>& transitions) {
        for (auto& transition : transitions)
            for (auto& condition : transition.conditions)
                if (condition == parameter || condition == "!" + parameter || condition.starts_with(parameter + " ")) return true;
        return false;
    };
    return asks(all.anywhere) || std::ranges::any_of(all.states, [&](auto& state) { return asks(state.transitions); });
}
const std::string& Animator::State() const {
    static const std::string none;
    return state < 0 ? none : file->states[state].name;
}
void Animator::SetSkin(const std::string& name) {
    skin = name;
    auto found = File().skins.find(name);
    if (found == file->skins.end())
        throw ArgumentError(fmt::format("{}: the animation {} has no skin \"{}\"", Describe(), animation, name));
    for (auto& [path, look] : found->second) {
        SceneObject* part = FindObject(*this, path);
        if (!part) throw InvalidOperationError(fmt::format("{}: the skin \"{}\" changes {}, which is missing", Describe(), name, path));
        if (Vec2 place; !look.IsText()) ReadJson(look, place), part->GetRectTransform().SetAnchoredPosition(place);
        else if (auto* image = part->Get<Image>()) image->sprite = SpriteRef(Sprite::Find(look.Text()));
        else part->Need<SpriteRenderer>().sprite = SpriteRef(Sprite::Find(look.Text()));
    }
}
