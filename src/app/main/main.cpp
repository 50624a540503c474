#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <memory>
#include <span>
#include "app/BeginInRoom.h"
#include "app/Features.h"
#include "app/Game.h"
#include "app/LevelUnderWay.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/GlobalRandom.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Window.h"
#include "engine/files/Content.h"
#include "engine/files/Files.h"
#include "engine/overlay/Gui.h"
#include "engine/scene/World.h"
#include "engine/sound/Mixer.h"
#include "engine/ui/Pointer.h"
#include "foundation/GameSettings.h"
#include "player/state/Constants.h"
#include "ui/nls/NLS.h"
#include "ui/nls/TextId.h"

struct Option {
    std::string_view name, argument, help; // an argument in brackets may be omitted
};
// ./run reads this table, too, so each option needs a line of its own.
static constexpr Option options[] = {
    {"--developer", "", "enables the developer tools for this run"},
    {"--editor", "[LEVEL]", "starts in the level editor, with an empty level if none is named"},
    {"--room", "NUMBER", "the start screen's button opens this room, with the developer tools"},
    {"--scene", "NAME", "opens only this scene, such as Expedition; loads no player and saves nothing"},
    {"--data", "FOLDER", "stores saves and settings there instead of in the player's own folder"},
    {"--store", "STORE", "sells from this store: none, scripted, or a file like content/store.json"},
    {"--server", "URL", "uses this server for everything that content/settings.json names no server for"},
    {"--help", "", "prints this list"},
};

// The options that the player has chosen, with their arguments.
struct ChosenOptions {
    std::map<std::string_view, const char*> arguments;
    // Returns "" for an option without an argument, and null for one that wasn't chosen.
    const char* operator[](std::string_view name) const {
        const auto there = arguments.find(name);
        return there == arguments.end() ? nullptr : there->second;
    }
};

struct UsageError : ArgumentError {
    using ArgumentError::ArgumentError;
};

static std::unique_ptr<Game> game; // in a browser, the game outlives main()

// Called at every end of the program. The game must be destroyed before the parts of the engine that it uses.
static void CleanUp() {
    Content::Forget();
    World::Clear();
    game.reset();
    Window::Close();
}

static int Fail(const std::exception& error) {
    EngineLog::Write(LogLevel::error, "Start", error.what());
    std::string sentence = "Cloverbay can't start";
    try {
        NLS::SetLang(LangUtils::GetSystemLanguage());
        sentence = TextId::start_fails.GetText();
    } catch (const std::exception&) {}                                // the texts may be missing, too; then the sentence stays in English
    Window::ShowError("Cloverbay", sentence + "\n\n" + error.what()); // as a title, the sentence might be cut off
    CleanUp();
    return 1;
}

static void ShowIcon() {
    if (const Sprite* clover = Sprite::Find("load-clover")) Window::ShowIcon(clover->Read());
}

static Lang LanguageOfSave(const Platform& platform) {
    try {
        return DeserializePlayer(platform, PlayerSave::ReadText(Files::DataFolder() + "/" + Constants::PlayerProgressFileName))->lang;
    } catch (const std::exception&) { // there is no save, or the other window hasn't written the save yet
        return LangUtils::GetSystemLanguage();
    }
}

// Opens a window that only shows a message. Called if another window of the player uses the save, or if the save's folder can't
// be created.
static int OnlySay(const std::exception& error, const std::string& titleId, const std::string& textId) {
    EngineLog::Write(LogLevel::error, "Start", error.what());
    Window::Open({"Cloverbay", 960, 540});
    ShowIcon();
    if (!Window::HasDisplay()) return 1;
    static const auto platform = PlatformImpl::DefaultInit();
    NLS::SetLang(LanguageOfSave(platform));
    UiManager::Init();
    AppLoadingScreen::GetOrCreateAndShow(platform, AppLoadingScreen::Style::AppLoading);
    static bool isRead = false;
    auto goesOn = [popup = Ref(&MessagePopup::ShowNow(titleId, textId, "universal.okBtn", [] { isRead = true; }))] {
        const bool isOpen = Engine::RunIteration() && !isRead;
        const bool isAnswered = std::ranges::any_of(std::array{"Escape", "Return", "Keypad Enter"}, Pointer::WasKeyPressed);
        if (isOpen && isAnswered && !popup->IsFinishingOrFinished()) popup->button->Press();
        return isOpen;
    };
    return Engine::Run(goesOn, [] {
        CleanUp();
        return 1;
    });
}

static int End() {
    const std::exception_ptr error = game ? game->startError : nullptr;
    // Pauses the sound first: after a win, SaveWinIfReached runs the final fireworks without any waiting, and all their sounds
    // would be heard at the same time.
    Mixer::SetPaused(true);
    if (!error) LevelUnderWay::SaveWinIfReached();
    // Called only after the win is stored, because a sound server that hangs would block this call forever.
    Mixer::Close();
    CleanUp();
    if (error) std::rethrow_exception(error);
    return 0;
}

// When the display disappears, for example at a logout, the display's library calls exit() in the middle of a frame. It is too
// late to clean up then.
static void LeaveAtOnce() {
    if (game) std::_Exit(1);
}

// For developers: opens a single scene without the rest of the game.
static void OpenScene(const std::string& name) {
    if (!Content::HasScene(name)) throw ArgumentError("There is no scene \"" + name + "\"");
    NLS::SetLang(LangUtils::GetSystemLanguage());
    Gui::SetDeveloper([] { return true; });
    Content::LoadScene(name);
}

// A web page has no command line that its players could correct, so there the game starts without the wrong option.
static void Refuse(const std::string& fault) {
    if (!Device::LaunchData()) throw UsageError(fault);
    EngineLog::Write(LogLevel::warning, "Start", fault);
}

static ChosenOptions ReadOptions(std::span<char*> words) {
    ChosenOptions chosen;
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string_view word = words[i] == std::string_view("-h") ? "--help" : words[i];
        const auto* option = std::ranges::find(options, word, &Option::name);
        if (option == std::end(options)) {
            Refuse(fmt::format("There is no option {}", word));
            continue;
        }
        const bool hasArgument = !option->argument.empty() && i + 1 < words.size() && !std::string_view(words[i + 1]).starts_with("--");
        if (hasArgument || option->argument.empty() || option->argument.starts_with('['))
            chosen.arguments[option->name] = hasArgument ? words[++i] : "";
        else Refuse(fmt::format("{} needs an argument: {}", option->name, option->argument));
    }
    return chosen;
}

static int PrintHelp() {
    std::puts("cloverbay [OPTION…]");
    for (const Option& option : options) std::puts(fmt::format("  {:<11} {:<8} {}", option.name, option.argument, option.help).c_str());
    return 0;
}

static void Apply(const ChosenOptions& chosen) {
    if (chosen["--developer"] || chosen["--scene"] || chosen["--room"]) AdmModuleImpl::BeginDeveloperRun();
    if (const char* level = chosen["--editor"]) AdmModuleImpl::BeginEditorRun(std::atoi(level));
    if (const char* store = chosen["--store"]) GameSettings::UseStore(store);
    if (const char* address = chosen["--server"]) GameSettings::UseServer(address);
}

static bool OpenWindow() {
    Window::OpenForPlayer("Cloverbay");
    ShowIcon();
    // Without a display, nothing would be visible. Developers and tests can set SDL_VIDEODRIVER to start the game nevertheless.
    if (Window::HasDisplay() || std::getenv("SDL_VIDEODRIVER")) return true;
    std::fputs("The display can't be opened. ./run --web serves the game as a web page.\n", stderr);
    return false;
}

static void OpenSound() {
    Mixer::Open();
    // Pauses the sound first: after a win, SaveWinIfReached runs the final fireworks without any waiting, and all their sounds
    // would be heard at the same time.
    Window::OnPauseChanged().Add(Mixer::SetPaused);
    Window::OnPauseChanged().Add([](bool isPaused) {
        if (isPaused) LevelUnderWay::SaveWinIfReached(); // a hidden page may be closed, or ended by the phone, without notice
    });
}

static int Start(const ChosenOptions& chosen) {
    try {
        Engine::Start();
        SeedGlobalRandom(static_cast<uint32_t>(Device::UtcTicks())); // different random numbers at each start
        Features::AddComponents();
        try {
            if (const char* folder = chosen["--data"]) Files::SetDataFolder(folder);
            Files::DataFolder();
        } catch (const IoError& error) { // the folder can't be created
            return OnlySay(error, "noFolder.title", "noFolder.text");
        }
        Apply(chosen);
        const char* scene = AdmModule::isDeveloperRun ? chosen["--scene"] : nullptr;
        const char* room = AdmModule::isDeveloperRun ? chosen["--room"] : nullptr;
        if (!scene) game = std::make_unique<Game>();
        if (game && room) BeginInRoom(*game, std::atoi(room));
        if (!OpenWindow()) {
            CleanUp();
            return 1;
        }
        OpenSound();
        scene ? OpenScene(scene) : game->Start();
        std::atexit(LeaveAtOnce);
        return Engine::Run([] { return Engine::RunIteration() && !(game && game->startError); }, End);
    } catch (const FolderInUseError& error) {
        return OnlySay(error, "alreadyOpen.title", "alreadyOpen.text");
    }
}

int main(int count, char** words) {
    try {
        const ChosenOptions chosen = ReadOptions({words + 1, words + count});
        return chosen["--help"] ? PrintHelp() : Start(chosen);
    } catch (const UsageError& error) {
        std::fputs(fmt::format("{}. cloverbay --help lists all options.\n", error.what()).c_str(), stderr);
        return 2;
    } catch (const std::exception& error) {
        return Fail(error);
    }
}
