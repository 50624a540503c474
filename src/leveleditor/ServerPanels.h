#pragma once
#include "leveleditor/LevelServerCtl.h"
#include "leveleditor/LevelPanels.h"

class ServerLoginPanel : public LEPanel {
public:
    void Ask(LevelServerCtl& newCtl, LevelServerCtl::Action afterLogin);

private:
    void Fill() override;
    Task<> OnLogin();
    LevelServerCtl* ctl = nullptr;
    LevelServerCtl::Action actionAfterLogin;
    Ref<TextInput> loginInput, passwordInput;
    Ref<Label> errorText;
    Ref<UniversalButton> loginBtn;
};

struct ServerAuthInfoPanel : LEPanel {                  // who is logged in
    void Fill() override;
};

// All levels that the server has, by their pictures. It covers the board, too.
class ServerOpenLevelPanel : public LEPanel {
public:
    Ref<Dropdown> stageStaffDropdown, bundleEventDropdown;
    Ref<UniversalButton> showAllToggle, onlyLastVersionsToggle;
    Ref<TextInput> filter;
    Ref<Label> loadingText;
    FIELDS_ON(LEPanel, stageStaffDropdown, bundleEventDropdown, showAllToggle, onlyLastVersionsToggle, filter, loadingText)

    void InitAndShow(LevelServerCtl& newCtl);
    void OnUpdate() override;                           // pictures come for what is seen

    // Kept for this run.
    static inline int lastOpenedLevel = 0;
    static inline bool showAllValue = false, onlyLastVersionsValue = true;
    static constexpr size_t levelsLimit = 100;
    static LevelQueryReq LastQuery();                   // `back` and `forward` walk through its answer
    static LevelsDictionary ByNumber(const std::vector<LevelDto>& levels);
    static const LevelsDictionary& Shown() { return shown; }
    static void Show(const std::vector<LevelDto>& levels) { shown = ByNumber(levels); }

private:
    struct Item {
        std::string text;
        std::optional<int> stage, staff, group;
    };
    struct Card {
        LevelDto level;
        Ref<Image> picture;
        bool isAsked = false;
    };
    void Fill() override;                               // the cards, from the last answer
    Task<> LoadLevels();
    Task<> Query(int number);
    Task<> ShowPicture(LevelDto level, Ref<Image> picture);
    static inline std::optional<int> stage, staff, bundle;
    static inline LevelsDictionary shown;

    LevelServerCtl* ctl = nullptr;
    std::vector<Item> stageStaffs, levelGroups;
    std::optional<std::vector<LevelDto>> selectedLevels;
    std::vector<Card> cards;
    int queries = 0;                                    // only the newest one counts
    bool isBound = false;
    int picturesUnderWay = 0;                           // few, so that a level that is opened needn't wait for them
};
