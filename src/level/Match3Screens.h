#pragma once
#include "level/LevelQuestions.h"
#include "level/Match3Strips.h"
#include "level/view/BoardView.h"
#include "level/view/Match3Background.h"

// Shows all screens of a level when the board asks for them. There is one object for the whole game; each level opens and closes it.
class Match3Screens : public BoardScreens {
public:
    explicit Match3Screens(App& app) : app(app) {}
    std::function<void(GameCore& core)> startTutorial; // set by the tutorial, which this folder can't include
    // Returns the rewards of the level just won, which are saved already.
    std::function<std::vector<Reward>()> wonRewards = [] { return std::vector<Reward>(); };

    // Call it when the player leaves the level: its screens accept no more input, and close when the curtain covers them.
    void Freeze();
    void Open(GameCore& newCore) override;
    void Close() override { Freeze(); }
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
    void SendEvent(const UIEvent& event) override { UIEventManager::OnEvent(event); }
    BoardPointer Pointer() const override;
    bool IsUnderUi(Point cell) const override;
    char DeveloperKey() const override;
    float TimeScale() const override;
    void SetTimeScale(float scale) override;

private:
    App& app;
    std::function<void()> WhileOpen(std::function<void()> callback) const; // calls `callback` only if the same level is still open
    GameCore* core = nullptr;
    int opened = 0;      // number of levels opened so far
    bool isTest = false; // a designer tests the level
    Ref<BoardView> board;
    Ref<Match3Background> background;
    Ref<Match3MainUI> mainUi;
    Ref<Match3_StripUI> strip;
    Ref<Match3TrickUsageHintUI> trickHint;
    Ref<ExitLevel> exitQuestion;
};
