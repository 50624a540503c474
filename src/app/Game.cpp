#include "app/Game.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "engine/Files.h"
#include "engine/Resources.h"
#include "engine/scene/World.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/Resources.h"
#include "foundation/Singletons.h"
#include "tutorial/TutorialMatch3.h"
#include "ui/events/UIEvents.h"
#include "ui/nls/NLS.h"

static const Log logger = Log::create<Game>();

Game::Game()
    : save(Files::DataFolder(), *this), http(Files::DataFolder()), sync(platform, Files::DataFolder(), save, http),
      boardPlayer(context, [this] { return adm.IsAdm(); }),
      boardCommands(context, commands, commandsOld, {
          .winRewards = [this](const GameStatistics&) { return screens.WonMaterials(); },
          .leaveToTown = [this](const GameStatistics&) { GoToTown(GameCore::Instance().Statistics); }}) {
    app.model = &model;
    app.game = &context;
    app.changes = &changes;
    app.commands = &commands;
    app.commandsOld = &commandsOld;
    app.levels = this;
    app.flow = this;
    screens.startTutorial = [this](GameCore& core) {
        const CampaignLevel* level = FindLevel(core.LevelStructure.LevelId);
        if (level && !level->lesson.empty()) Templates::Create<TutorialMatch3>().Initialize(app, core, level->lesson, level->lessonTexts);
    };
}
Game::~Game() { fsm.Stop(); }

void Game::Start() {
    Singletons::Reset();
    Addrs::SetConnectionErrorPopup([](std::function<void()> onRetry) {
        MessagePopup::ShowNow("connection.error.title", "connection.error.text", "connection.error.retry_btn", std::move(onRetry));
    });
    UiManager::Init();
    SceneObject& loop = SceneObject::New("GameLoop");
    loop.KeepAcrossScenes();
    loop.Add<GameLoop>().game = this;
    AppLoadingScreen::GetOrCreateAndShow();
    fsm.Go<PlayerLoadingState>(*this);
}

// ---- what is told from below

void Game::OnSaveTrouble(SaveTrouble trouble, const std::string& reason) {
    logger.error(fmt::format("Save: {}", reason));
    const std::string name = "saveNotice." + EnumName(trouble);
    const bool hasTitle = trouble == SaveTrouble::unreadable;
    MessagePopup::ShowNow(hasTitle ? name + ".title" : "saveNotice.title", name, "universal.okBtn");
}
void Game::SetLang(Lang lang) {
    NLS::SetLang(lang);
    UIEventManager::OnEvent(UIEventChangeLang());
}
const CampaignLevel* Game::FindLevel(int levelNum) {
    auto [found, isNew] = levels.try_emplace(levelNum);
    auto& level = found->second;
    if (!isNew) return level.get();
    const std::string file = fmt::format("levels/campaign/{}.level", levelNum);
    try {
        if (auto text = Resources::LoadText(file)) level = std::make_shared<CampaignLevel>(LevelText::Parse(*text, file));
    } catch (const std::exception& error) {             // as if there were none: the map stays open
        logger.error(error.what());
    }
    return level.get();
}
std::shared_ptr<const LevelStructure> Game::GetLevelStructure(int levelNum) {
    const CampaignLevel* level = FindLevel(levelNum);
    return level ? std::shared_ptr<const LevelStructure>(levels[levelNum], &level->record) : nullptr;
}

// ---- ways through the game

void Game::PlayLevel(StartLevel start) { fsm.Go<ToMatch3LoaderState>(*this, std::move(start)); }
void Game::GoToTown(std::shared_ptr<const GameStatistics> lastLevel) { fsm.Go<ToTownLoaderState>(*this, std::move(lastLevel)); }

std::unique_ptr<GameCore> Game::MakeLevel(const StartLevel& start) {
    const BoardWorld world{.player = &boardPlayer, .commands = &boardCommands, .screens = &screens, .sounds = &boardSounds, .views = World::FindFirst<BoardView>()};
    return std::make_unique<GameCore>(world, start);
}

