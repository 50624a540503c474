#pragma once
#include "leveleditor/LevelPanels.h"
#include "leveleditor/LevelServerCtl.h"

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

struct ServerAuthInfoPanel : LEPanel { // shows who is logged in
    void Fill() override;
};

// The level browser shows the levels on the server, with their pictures. While it is open, it covers the board.
class ServerOpenLevelPanel : public LEPanel {
public:
    Ref<Dropdown> stageStaffDropdown, bundleEventDropdown;
    Ref<UniversalButton> showAllToggle, onlyLastVersionsToggle;
    Ref<TextInput> filter;
    Ref<Label> loadingText;
    FIELDS_ON(LEPanel, stageStaffDropdown, bundleEventDropdown, showAllToggle, onlyLastVersionsToggle, filter, loadingText)

    void InitAndShow(LevelServerCtl& newCtl);
    void OnUpdate() override; // loads the pictures of the visible cards

    // Kept until the program ends.
    static inline int lastOpenedLevel = 0;
    static inline bool showAllValue = false, onlyLastVersionsValue = true;
    static constexpr size_t levelsLimit = 100;
    static LevelQueryReq LastQuery(); // the latest search; the buttons "back" and "forward" repeat it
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
    void Fill() override; // shows a card for each level in the last reply
    Task<> LoadLevels();
    Task<> Query(int number);
    Task<> ShowPicture(LevelDto level, Ref<Image> picture);
    static inline std::optional<int> stage, staff, bundle;
    static inline LevelsDictionary shown;

    LevelServerCtl* ctl = nullptr;
    std::vector<Item> stageStaffs, levelGroups;
    std::optional<std::vector<LevelDto>> selectedLevels;
    std::vector<Card> cards;
    int queries = 0; // number of the newest query; replies to older ones are ignored
    bool isBound = false;
    int picturesUnderWay = 0; // at most 3, so that opening a level needn't wait for them
};
