#include "engine/scene/ComponentFields.h"
#include "level/view/Match3Utils.h"
#include "leveleditor/LEVisualFactory.h"
#include "leveleditor/LevelEditorUI.h"
#include "match3/board/GameCore.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Flow.h"

struct LevelEditorService : AdmLevelEditor {
    explicit LevelEditorService(App& app) : app(app) {}
    bool IsAvailable() const override { return Content::HasScene(Constants::LevelEditorSceneName); }

    void Open(App&, std::shared_ptr<const LevelStructure> level, std::shared_ptr<const GameStatistics> statistics) override {
        Begin();
        if (GameCore::IsMatch3() && GameCore::Instance().IsNoMovesDefeat()) core->SetTrouble("The game ended: no move was left.");
        try {
            core->OnPlayed(std::move(level), std::exchange(playedStage, {}), std::move(statistics));
        } catch (const std::exception& error) { // the level that was open stays open
            core->SetTrouble(std::string("That level can't be drawn.\n") + error.what());
        }
        app.flow->OpenLevelEditor();
    }
    void Enter(App&) override {
        Begin();
        core->TakeResult();
        UiManager::GetOrCreateUi<LevelEditorUI>(app).Initialize(*core, ctl);
    }
    void Update() override {
        LEPointer pointer{.cell = Match3Utils::GetGridPosByMousePos(),
                          .left = Pointer::IsDown(0),
                          .right = Pointer::IsDown(1),
                          .wheel = Pointer::Wheel().y,
                          .isBlocked = UiManager::IsInputBlockedByUi()};
        core->Update(pointer);
    }
    void Leave() override {
        if (auto* ui = UiManager::GetUI<LevelEditorUI>()) ui->CloseUI();
    }
    void OnNotPlayed(const std::string& why) override {
        Begin();
        core->SetTrouble("The game can't show that level.\n" + why);
    }
    LevelsDictionary Levels() override { return ServerOpenLevelPanel::Shown(); }
    // Continues a test play with another level, unless the designer has left that test play before the server replies.
    void PlayLevel(App&, const LevelDto& level) override {
        tasks.Start([](LevelEditorService* editor, LevelDto level, std::shared_ptr<const LevelStructure> from) -> Task<> {
            std::shared_ptr<const LevelStructure> record;
            try {
                auto& service = LevelServerService::Instance();
                const LevelDataResp answer = co_await service.GetLevelData(level.id, level.hash);
                record = std::make_shared<const LevelStructure>(LevelStructure::FromLevelServer(
                    answer.level.data, answer.level.id, answer.level.bundleEvent, from->GroupName.value_or(""), answer.level.levelNum,
                    answer.level.version, answer.level.minClientVersion));
            } catch (const CancelledError&) {
                throw;
            } catch (const std::exception& error) {
                EngineLog::Write(LogLevel::warning, "LevelEditor", error.what());
            }
            if (!record || !GameCore::IsMatch3() || GameCore::Instance().Started().level != from) co_return;
            editor->playedStage = Stage::NameOf(level.stage);
            editor->app.flow->PlayLevel(StartLevel(record, 0, Match3GameReason::LevelEditor));
        }(this, level, GameCore::Instance().Started().level));
    }

private:
    void Begin() {
        if (core) return;
        core = std::make_unique<LECore>(app);
        core->Start();
    }
    App& app;
    std::unique_ptr<LECore> core;
    LevelServerCtl ctl;
    std::string playedStage; // name of the Stage of the level that PlayLevel opened
    Owner tasks;
};

Feature LevelEditorFeature() {
    return {.addComponents = ComponentTypes::Add<LevelEditorUI, LEVisualFactory, LECamera, TaskListPanel, ChipTypeSpawnBalancePanel,
                                                 ChipModifierSpawnBalancePanel, SurprizeChipSpawnBallancePanel, LevelMainParamsPanel,
                                                 OpenPanel, MessagePanel, ServerAuthInfoPanel, ServerLoginPanel, ServerOpenLevelPanel>,
            .registerServices = [](App& app) { app.Register<AdmLevelEditor>(std::make_shared<LevelEditorService>(app)); }};
}
