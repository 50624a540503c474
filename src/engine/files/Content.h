#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include "engine/Listeners.h"
#include "engine/Task.h"
#include "engine/draw/Sprite.h"

class SceneObject;

// Loads content by its address asynchronously, as if from a remote server: it arrives in a later frame, or the load fails.
//
//     auto town = Content::LoadScene("Town");
//     co_await town.Done();
//     if (town.Status() == LoadStatus::failed) …
//
// The files are in the content folders, like those that Resources.h loads synchronously. An address can't point outside them.
enum class LoadStatus { none, succeeded, failed };

struct LoadState {
    LoadStatus status = LoadStatus::none;
    bool isBroken = false;
    float progress = 0;
    Listeners<> onComplete;
    CompletionSource<> done;
    void Finish(LoadStatus result);
};

// A load that is in progress or finished, whatever its type. Copies refer to the same load.
class AnyLoading {
public:
    LoadStatus Status() const { return state->status; }
    bool IsDone() const { return state->status != LoadStatus::none; }
    bool IsBroken() const { return state->isBroken; }    // failed because the content can't be read; retrying won't help
    float Progress() const { return state->progress; }   // 0 to 1
    Pending<> Done() const { return state->done.Get(); } // also completes when the load fails
    void OnComplete(const Referable* owner, std::function<void()> call) const; // called once; immediately if the load is done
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
    const T& Result() const { return static_cast<Value&>(*state).result; } // empty unless the load has succeeded
    void Release() { static_cast<Value&>(*state).result = T{}; }           // drops the result, for all copies of this Loading
};

struct FontFace {
    std::string name;
    friend bool operator==(const FontFace&, const FontFace&) = default;
};

namespace Content {

Loading<Ref<SceneObject>> LoadTemplate(std::string address); // the original, which callers copy
Loading<SpriteRef> LoadSprite(std::string address);          // a sprite of the atlas, or an image file
Loading<FontFace> LoadFont(std::string address);

// Loads a scene over several frames, then replaces everything that isn't kept across scenes. scenes/NAME.json lists the scene's
// top-level objects under "children", and under "pages" the atlas groups to load before it is shown.
Loading<std::string> LoadScene(std::string address);
bool HasScene(std::string_view address);
// Downloads everything that these scenes and templates need, so that they open without waiting.
Loading<std::string> Fetch(std::vector<std::string> addresses);
const std::string& CurrentScene(); // the address passed to LoadScene; empty at the start

// The handler receives the error message of each failed load. Without a handler, the messages are logged.
void SetErrorHandler(std::function<void(const std::string& message)> handler);

// A function that is called before each load, to download the content into a content folder. If the content is on this machine
// already (`isHere`), the function only looks for a newer version. Otherwise it throws an IoError if the download fails.
using Source = std::function<Task<>(std::string address, bool isHere, LoadState& state)>;
void SetSource(Source source);

// Lets tests decide how long each address takes to load and whether the load fails.
struct Answer {
    float seconds = 0;
    bool fails = false;
};
void SetScript(std::function<Answer(const std::string& address)> script);
void Forget(); // cancels all loads, removes the source, the script and the handler

}
