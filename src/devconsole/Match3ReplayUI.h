#pragma once
#include "ui/screens/UiBase.h"
#include "ui/widgets/UniversalButton.h"

class Match3ReplayUI;

// A row in the list of replays.
class Match3ReplaySlot : public UiBase {
public:
    Ref<UniversalButton> _play, _delete;
    FIELDS(_play, _delete)
    void Initialize(Match3ReplayUI& list, const std::string& replayId);
};

// Lists the replays in their folder. They can be deleted here, but not played.
class Match3ReplayUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Match3ReplayUI"};
    Ref<UniversalButton> _clearAll, _saveCurrent, _closeBtn;
    Ref<Match3ReplaySlot> _slotTemplate;
    FIELDS(_clearAll, _saveCurrent, _closeBtn, _slotTemplate)

    static std::string ReplayPath();
    void Initialize();

private:
    void PopulateList();
    void Reset();
    void ClearAll();
};
