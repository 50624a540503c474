#include "engine/files/Content.h"
#include <fmt/format.h>
#include "engine/Clock.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/PagePixels.h"
#include "engine/draw/Screen.h"
#include "engine/files/Resources.h"
#include "engine/scene/World.h"

void LoadState::Finish(LoadStatus result) {
    status = result;
    progress = 1;
    onComplete.InvokeAll("Content");
    onComplete.Clear();
    done.Set();
}

void AnyLoading::OnComplete(const Referable* owner, std::function<void()> call) const {
    if (IsDone()) call();
    else state->onComplete.Add(owner, std::move(call));
}
void AnyLoading::OnComplete(std::function<void()> call) const {
    if (IsDone()) call();
    else state->onComplete.Add(std::move(call));
}

namespace Content {

static Source source;
static std::function<Answer(const std::string&)> script;
static std::function<void(const std::string&)> errorHandler;
static std::string currentScene;

static Owner& Loader() {
    static Owner loader;
    return loader;
}

static void ReportError(const std::string& message) {
    if (errorHandler) errorHandler(message);
    else EngineLog::Write(LogLevel::error, "Content", message);
}

// Simulates the delay of a remote server: at least one frame, or as long as a test's script says. Then awaits the real source, if any.
static Task<> Travel(std::string address, LoadState& state) {
    Answer answer = script ? script(address) : Answer{};
    const double begun = Clock::Time();
    do {
        co_await NextFrame();
        state.progress = answer.seconds > 0 ? std::min(0.9f, static_cast<float>(Clock::Time() - begun) / answer.seconds) : 0.5f;
    } while (Clock::Time() < begun + answer.seconds - 1e-6);
    if (answer.fails) throw IoError(address + " did not arrive");
    if (source) co_await source(address, Resources::Has(address) || Sprite::Find(address), state);
}

template<class T>
static Task<> Run(std::shared_ptr<typename Loading<T>::Value> value, std::string address,
                  std::function<Task<T>(std::string, LoadState&)> read) {
    try {
        co_await Travel(address, *value);
        value->result = co_await read(address, *value);
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception& error) {
        value->isBroken = !dynamic_cast<const IoError*>(&error);
        ReportError(error.what());
    }
    value->Finish(value->result == T{} ? LoadStatus::failed : LoadStatus::succeeded);
}

template<class T> static Loading<T> Begin(std::string address, std::function<Task<T>(std::string, LoadState&)> read) {
    auto value = std::make_shared<typename Loading<T>::Value>();
    Loader().Start(Run<T>(value, std::move(address), std::move(read)));
    return Loading<T>(value);
}

[[noreturn]] static void Missing(const std::string& kind, const std::string& address) {
    throw IoError(fmt::format("There is no {} at \"{}\"", kind, address));
}

static Task<Ref<SceneObject>> ReadTemplate(std::string address, LoadState&) {
    SceneObject* found = Resources::LoadTemplate(address);
    if (!found) Missing("template", address);
    co_return Ref<SceneObject>(found);
}
Loading<Ref<SceneObject>> LoadTemplate(std::string address) { return Begin<Ref<SceneObject>>(std::move(address), ReadTemplate); }

static Task<SpriteRef> ReadSprite(std::string address, LoadState&) {
    SpriteRef sprite = Sprite::FromFile(address);
    if (!sprite) sprite = Sprite::Find(address);
    if (!sprite) Missing("picture", address);
    co_return sprite;
}
Loading<SpriteRef> LoadSprite(std::string address) { return Begin<SpriteRef>(std::move(address), ReadSprite); }

static Task<FontFace> ReadFont(std::string address, LoadState&) {
    if (!Resources::FindFile("font.ttf")) Missing("font", address);
    co_return FontFace{address}; // the game has only one typeface, so the address doesn't matter
}
Loading<FontFace> LoadFont(std::string address) { return Begin<FontFace>(std::move(address), ReadFont); }

static constexpr float patience = 8; // seconds without a connection after which a load fails

static Task<std::string> ReadScene(std::string address, LoadState& state) {
    const std::vector<std::string> groups = Resources::ScenePages(address);
    const double begun = Clock::RealTime();                            // if the device is already offline, `patience` counts from here
    for (auto& group : groups) Atlas::Fetch(group, Screen::IsDense()); // starts all downloads in parallel
    // Loading an atlas page takes longer than anything else, so each page gets a frame of its own.
    for (auto& group : groups) {
        while (Atlas::LoadNextPage(group, Screen::IsDense())) {
            state.progress += (0.95f - state.progress) / 4;
            co_await NextFrame();
            const bool isLate = PagePixels::SecondsOffline() > patience && Clock::RealTime() > begun + patience;
            if (isLate && Atlas::Fetch(group, Screen::IsDense()) < 1) // at 1, all is downloaded
                throw IoError(address + " did not arrive");
        }
    }
    if (!Resources::LoadScene(address)) Missing("scene", address);
    co_await NextFrame();
    SceneObject* original = Resources::LoadScene(address); // already built by the call above, unless the file has changed
    if (!original) Missing("scene", address);
    World::DestroyScene();
    World::DestroyMarked(); // otherwise the new scene could find objects of the old scene
    currentScene = address;
    World::AddCopiesOfChildren(*original);
    original->Destroy();
    co_return address;
}
Loading<std::string> LoadScene(std::string address) { return Begin<std::string>(std::move(address), ReadScene); }
static Task<std::string> FetchAll(std::vector<std::string> addresses, LoadState& state) {
    for (size_t i = 1; i < addresses.size(); ++i) co_await Travel(addresses[i], state);
    std::vector<std::string> groups;
    for (auto& address : addresses) std::ranges::copy(Resources::ScenePages(address), std::back_inserter(groups));
    auto fetched = [&] {
        float sum = 0;
        for (auto& group : groups) sum += Atlas::Fetch(group, Screen::IsDense());
        return groups.empty() ? 1 : sum / static_cast<float>(groups.size());
    };
    while ((state.progress = fetched()) < 1) co_await NextFrame();
    for (auto& address : addresses)
        if (!Resources::HasScene(address) && !Resources::LoadTemplate(address)) Missing("scene or template", address);
    co_return addresses[0];
}
Loading<std::string> Fetch(std::vector<std::string> addresses) {
    const std::string first = addresses.at(0);
    return Begin<std::string>(first,
                              [addresses = std::move(addresses)](std::string, LoadState& state) { return FetchAll(addresses, state); });
}
bool HasScene(std::string_view address) { return Resources::HasScene(address); }
const std::string& CurrentScene() { return currentScene; }

void SetErrorHandler(std::function<void(const std::string&)> handler) { errorHandler = std::move(handler); }
void SetSource(Source next) { source = std::move(next); }
void SetScript(std::function<Answer(const std::string&)> next) { script = std::move(next); }
void Forget() {
    Loader().StopAll();
    source = nullptr;
    script = nullptr;
    errorHandler = nullptr;
    currentScene.clear();
}

}
