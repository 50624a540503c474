#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include "app/BeginInRoom.h"
#include "app/Features.h"
#include "app/Game.h"
#include "app/LevelUnderWay.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "engine/Content.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Files.h"
#include "engine/GlobalRandom.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Window.h"
#include "engine/overlay/Gui.h"
#include "engine/scene/World.h"
#include "engine/sound/Mixer.h"
#include "engine/ui/Pointer.h"
#include "foundation/GameSettings.h"
#include "player/state/Constants.h"
#include "ui/nls/NLS.h"
#include "ui/nls/TextId.h"

// cloverbay [--data DIR] [--developer] [--editor [LEVEL]] [--scene NAME] [--room NUMBER] [--store none|scripted|FILE] [--server URL]
// --data       stores saves and settings there instead of in the player's own folder
// --store      uses that store for purchases, see content/store.json
// --server     one address for all servers that the settings don't name, such as that of ./run gameserver
// --developer  enables the developer tools for this run
// --editor     starts in the level editor
// --scene      opens only that scene, such as Expedition: no player is loaded, and nothing is saved
// --room       "play" opens that room; this, too, is only for developers
static std::unique_ptr<Game> game;          // in a browser it outlives main()

// Runs however the program ends. The game must be destroyed before the parts of the engine that it uses.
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
    } catch (const std::exception&) {}                  // the texts may be missing, too: the English sentence stays
    Window::ShowError("Cloverbay", sentence + "\n\n" + error.what());        // the sentence isn't the title: a small box would cut it off
    CleanUp();
    return 1;
}

static void ShowIcon() {
    if (const Sprite* clover = Sprite::Find("load-clover")) Window::ShowIcon(clover->Read());
}

static Lang LanguageOfSave(const Platform& platform) {
    try {
        return DeserializePlayer(platform, PlayerSave::ReadText(Files::DataFolder() + "/" + Constants::PlayerProgressFileName))->lang;
    } catch (const std::exception&) {                   // there is no save, or the other window hasn't written it yet
        return LangUtils::GetSystemLanguage();
    }
}

// Opens a window that only shows a message: another window of the player uses the save, or there is no folder for it.
static int OnlySay(const std::exception& error, const std::string& titleId, const std::string& textId) {
    EngineLog::Write(LogLevel::error, "Start", error.what());
    Window::Open({"Cloverbay", 960, 540});
    ShowIcon();
    if (!Window::HasDisplay()) return 1;
    static const auto platform = PlatformImpl::DefaultInit();
    NLS::SetLang(LanguageOfSave(platform));
    UiManager::Init();
    AppLoadingScreen::GetOrCreateAndShow(platform, AppLoadingScreen::Style::AppLoading);
    AppLoadingScreen::HideLoadingProgress();
    AppLoadingScreen::FadeLogo(false);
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
    Mixer::SetPaused(true);                             // the game ends without sound
    if (!error) LevelUnderWay::SaveWinIfReached();
    Mixer::Close();                                     // after the win is stored: a hanging sound server would block this forever
    CleanUp();
    if (error) std::rethrow_exception(error);
    return 0;
}

// When the display disappears, as at a logout, its library calls exit() in the middle of a frame. It is too late to clean up then.
static void LeaveAtOnce() {
    if (game) std::_Exit(1);
}

// For developers: a scene by itself, without the game around it.
static void OpenScene(const std::string& name) {
    if (!Content::HasScene(name)) throw ArgumentError("There is no scene \"" + name + "\"");
    NLS::SetLang(LangUtils::GetSystemLanguage());
    Gui::SetDeveloper([] { return true; });
    Content::LoadScene(name);
}

static int Start(int count, char** words) {
    try {
        Engine::Start();
        SeedGlobalRandom(static_cast<uint32_t>(Device::UtcTicks()));        // different random numbers at each start
        Features::AddComponents();
        try {
            for (int i = 1; i + 1 < count; ++i)
                if (std::strcmp(words[i], "--data") == 0) Files::SetDataFolder(words[i + 1]);
            Files::DataFolder();
        } catch (const IoError& error) {                // the folder can't be created
            return OnlySay(error, "noFolder.title", "noFolder.text");
        }
        for (int i = 1; i < count; ++i)
            if (std::strcmp(words[i], "--developer") == 0) AdmModuleImpl::BeginDeveloperRun();
        for (int i = 1; i < count; ++i)
            if (std::strcmp(words[i], "--editor") == 0) AdmModuleImpl::BeginEditorRun(i + 1 < count ? std::atoi(words[i + 1]) : 0);
        for (int i = 1; i + 1 < count; ++i)
            if (std::strcmp(words[i], "--store") == 0) GameSettings::UseStore(words[i + 1]);
            else if (std::strcmp(words[i], "--server") == 0) GameSettings::UseServer(words[i + 1]);
        const char *scene = nullptr, *room = nullptr;
        for (int i = 1; i + 1 < count; ++i) {
            const bool isScene = std::strcmp(words[i], "--scene") == 0;
            if (!isScene && std::strcmp(words[i], "--room") != 0) continue;
            AdmModuleImpl::BeginDeveloperRun();
            if (AdmModule::isDeveloperRun) (isScene ? scene : room) = words[i + 1];
        }
        if (!scene) game = std::make_unique<Game>();
        if (game && room) BeginInRoom(*game, std::atoi(room));
        Window::OpenForPlayer("Cloverbay");
        ShowIcon();
        if (!Window::HasDisplay() && !std::getenv("SDL_VIDEODRIVER")) {     // without a display, the library would draw invisibly
            std::fputs("The display can't be opened. ./run --web serves the game as a web page.\n", stderr);
            CleanUp();
            return 1;
        }
        Mixer::Open();
        Window::OnPauseChanged().Add(Mixer::SetPaused);     // added first, so that SaveWinIfReached's fireworks aren't heard all together
        Window::OnPauseChanged().Add([](bool isPaused) {
            if (isPaused) LevelUnderWay::SaveWinIfReached();    // a hidden page may be closed, or ended by the phone, without notice
        });
        scene ? OpenScene(scene) : game->Start();
        std::atexit(LeaveAtOnce);
        return Engine::Run([] { return Engine::RunIteration() && !(game && game->startError); }, End);
    } catch (const FolderInUseError& error) {
        return OnlySay(error, "alreadyOpen.title", "alreadyOpen.text");
    }
}

int main(int count, char** words) {
    try {
        return Start(count, words);
    } catch (const std::exception& error) {
        return Fail(error);
    }
}
