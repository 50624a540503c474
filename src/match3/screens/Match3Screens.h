#pragma once
#include "match3/screens/BoardView.h"
#include "match3/screens/LevelQuestions.h"
#include "match3/screens/Match3Background.h"
#include "match3/screens/Match3Strips.h"

// All screens of a level, as the level itself asks for them. One for the whole game; a level opens and closes it.
class Match3Screens : public BoardScreens {
public:
    explicit Match3Screens(App& app) : app(app) {}
    std::function<void(GameCore& core)> startTutorial;          // set by the tutorial, which this folder doesn't know
    std::function<std::vector<Reward>()> wonRewards = [] { return std::vector<Reward>(); };    // of the level just won; they are stored

    void Retire();                                           // the level is left: what is seen stands still until the curtain covers it
    void Open(GameCore& newCore) override;
    void Close() override { Retire(); }
    void ShowStrip() override;
    void OfferTrick(TrickId id) override;
    void OfferMoves(DefeatReason reason) override;
    void OfferRetry(int buildingId) override;
    void OfferLevelOfTheDayRetry() override;
    void AskToExit(std::function<void()> onContinue) override;
    void CloseExitQuestion() override;
    void ShowLevelsComplete(std::function<void()> onClose) override;
    void ShowWin() override;
    void ShowTrickHint(TrickId id) override;
    void HideTrickHint() override;
    void ShadeBackground() override;
    void UnShadeBackground(std::function<void()> onEnd) override;
    void StartTutorial(int levelNumber) override;
    void Tell(const UIEvent& event) override { UIEventManager::OnEvent(event); }
    BoardPointer Pointer() const override;
    bool IsUnderUi(Point cell) const override;
    char DeveloperKey() const override;
    float TimeScale() const override;
    void SetTimeScale(float scale) override;

private:
    App& app;
    std::function<void()> WhileOpen(std::function<void()> answer) const;      // the level itself waits for it, and may be gone by then
    GameCore* core = nullptr;
    int opened = 0;                                     // levels
    bool isTest = false;                                // a designer plays it
    Ref<BoardView> board;
    Ref<Match3Background> background;
    Ref<Match3MainUI> mainUi;
    Ref<Match3_StripUI> strip;
    Ref<Match3TrickUsageHintUI> trickHint;
    Ref<ExitLevel> exitQuestion;
};
