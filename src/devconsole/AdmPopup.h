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

// The developers' console: five tabs with everything that can be tried and changed in a running game. Which one was open is
// remembered, also across starts.
class AdmPopup : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"AdmPopup"};
    Ref<Btn> closeBtn;
    FIELDS(closeBtn)

    AdmPopup& Init(App& newApp, UITaskManager& taskManager);
    Listeners<> updateTown, updateTownFull;             // the town behind it is out of date; all of it

    void OnGui() override;
    void CloseAdm();                                    // by its own buttons
    void UpdateTownAndHide();                           // for tabs that have changed more than they show

    static std::string StateFilePath();

private:
    void ReadState();
    void SaveState() const;

    App* app = nullptr;
    std::vector<std::unique_ptr<AdmTab>> tabs;
    std::vector<std::string> tabNames;
    static inline AdmPopupState st;                     // for all consoles of this run, and the next
    static inline std::array<Vec2, 5> scrollPos;
};
