#pragma once
#include "leveldrawing/LEGrid.h"
#include "leveleditor/LEPanel.h"
#include "match3/board/LevelStructure.h"

class TaskListPanel : public LEPanel { // edits the goals
public:
    void Fill() override;
    void OnUpdate() override; // updates the amounts when the drawing changes

private:
    void AddGoal(size_t number);
    std::vector<Ref<Label>> amounts;
    std::optional<LEGrid> counted;
};
class LevelServerCtl;

class SpawnBalancePanel : public LEPanel { // edits which pieces fall in, and how often
protected:
    template<class List> void Rows(List list, bool hasModes);
};
struct ChipTypeSpawnBalancePanel : SpawnBalancePanel {
    void Fill() override;
};
struct ChipModifierSpawnBalancePanel : SpawnBalancePanel {
    void Fill() override;
};
struct SurprizeChipSpawnBallancePanel : SpawnBalancePanel {
    void Fill() override;
};
struct LevelMainParamsPanel : LEPanel {
    LevelServerCtl* ctl = nullptr;
    void Fill() override;
    void OnUpdate() override; // shows the id that a draft gets when the server stores it

private:
    void FillGroups(SceneObject& row);
    Task<> LoadGroups(Ref<SceneObject> row); // loads the level groups after the panel has opened
    Ref<Label> levelId;
};
struct OpenPanel : LEPanel { // opens copies of levels that were saved on this machine
    std::function<void(const std::string& file)> onOpen;
    void Fill() override;
};

class MessagePanel : public LEPanel {
public:
    std::function<void(LEPanel&)> showPanelFn;
    void ShowProgress(const std::string& text) { Say(text, {0.5f, 0.5f, 0.5f, 1}, {}); }
    void ShowError(const std::string& text) { Say(text, {0.707f, 0.184f, 0.066f, 1}, {"Close", {}}); }
    void ShowFinish(const std::string& text) { Say(text, {0, 0.4f, 0, 1}, {"Close", {}}); }
    void Ask(const std::string& text, const std::string& answer, std::function<void()> onYes) {
        Say(text, {0.1f, 0.13f, 0.2f, 1}, {answer, std::move(onYes)});
    }
    const std::string& Said() const { return text; }

private:
    struct Answer {
        std::string caption;
        std::function<void()> onClick;
    };
    void Say(const std::string& newText, const Color& newColor, Answer newAnswer);
    void Fill() override;
    std::string text;
    Color color;
    Answer answer;
};
