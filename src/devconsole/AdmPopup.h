#pragma once
#include "devconsole/AdmTab.h"
#include "ui/adm/GUIScale.h"
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

struct AdmPopupState {
    int tabIdx = 0;
    FIELDS(tabIdx)
};

// The developer console: five tabs with everything that can be tried and changed in a running game. It opens on the tab that was open when
// "[x]" or the tab "Main" last closed it, even after a restart.
class AdmPopup : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AdmPopup"};
    Ref<Btn> closeBtn;
    FIELDS(closeBtn)

    AdmPopup& Init(App& newApp, UITaskManager& taskManager);
    Listeners<> updateTown, updateTownFull; // raised to update the town behind the console, in part or completely

    void OnGui() override;
    void CloseAdm();          // called by the console's own buttons
    void UpdateTownAndHide(); // called by tabs whose changes affect the town and live events

    static std::string StateFilePath();

private:
    void ReadState();
    void SaveState() const;

    App* app = nullptr;
    std::vector<std::unique_ptr<AdmTab>> tabs;
    std::vector<std::string> tabNames;
    static inline AdmPopupState st; // read when the console opens; saved by CloseAdm and UpdateTownAndHide
    static inline std::array<Vec2, 5> scrollPos;
};
