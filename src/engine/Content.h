#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include "engine/Listeners.h"
#include "engine/Task.h"
#include "engine/draw/Sprite.h"

class SceneObject;

// Content by address, as if it came from far away: it arrives in a later frame, or never.
//
//     auto town = Content::LoadScene("Town");
//     co_await town.Done();
//     if (town.Status() == LoadStatus::failed) …
//
// The files lie in the content folders, beside those that Resources.h reads at once. No address leads out of them.
enum class LoadStatus { none, succeeded, failed };

struct LoadState {
    LoadStatus status = LoadStatus::none;
    bool isBroken = false;
    float progress = 0;
    Listeners<> onComplete;
    CompletionSource<> done;
    void Finish(LoadStatus result);
};

// Something on its way, whatever it is. Copies share it.
class AnyLoading {
public:
    LoadStatus Status() const { return state->status; }
    bool IsDone() const { return state->status != LoadStatus::none; }
    bool IsBroken() const { return state->isBroken; }           // it has failed because it can't be read: another try is no use
    float Progress() const { return state->progress; }          // 0 to 1
    Pending<> Done() const { return state->done.Get(); }        // also when it fails
    void OnComplete(const Referable* owner, std::function<void()> call) const;     // once; at once if it is done
    void OnComplete(std::function<void()> call) const;

protected:
    explicit AnyLoading(std::shared_ptr<LoadState> state) : state(std::move(state)) {}
    std::shared_ptr<LoadState> state;
};

template<class T> class Loading : public AnyLoading {
public:
    struct Value : LoadState {
        T result{};
    };
    explicit Loading(std::shared_ptr<Value> value) : AnyLoading(value) {}
    const T& Result() const { return static_cast<Value&>(*state).result; }         // empty unless it has succeeded
    void Release() { static_cast<Value&>(*state).result = T{}; }                   // for all copies of this
};

struct FontFace {
    std::string name;
    friend bool operator==(const FontFace&, const FontFace&) = default;
};

namespace Content {

Loading<Ref<SceneObject>> LoadTemplate(std::string address);    // to be copied
Loading<SpriteRef> LoadSprite(std::string address);             // a look, or a picture file
Loading<FontFace> LoadFont(std::string address);

// Takes the place of everything that is not kept across scenes, over several frames. scenes/NAME.json holds the topmost
// objects as "children", and under "pages" the atlas groups that are to be ready by then.
Loading<std::string> LoadScene(std::string address);
bool HasScene(std::string_view address);
Loading<std::string> Fetch(std::vector<std::string> addresses); // all that these scenes and templates need, so that they open at once
const std::string& CurrentScene();                              // as it was asked for; empty at the start

// What goes wrong inside is told here, besides the status; logged unless somebody else listens.
void SetErrorHandler(std::function<void(const std::string& message)> handler);

// Brings what doesn't ship with the game, or is newer, into a content folder. It is asked before each load, and throws an IoError when
// something that isn't here doesn't arrive.
using Source = std::function<Task<>(std::string address, bool isHere, LoadState& state)>;
void SetSource(Source source);

// Tests decide how long each address takes and whether it arrives.
struct Answer {
    float seconds = 0;
    bool fails = false;
};
void SetScript(std::function<Answer(const std::string& address)> script);
void Forget();                                                  // everything under way, the source, the script and the handler

}
