#pragma once
#include "ui/adm/AdmBg.h"

struct App;

// Developers' controls over a popup, in its upper left corner: first one button with the frame rate, and all of them once that
// is pressed.
//
//     AdmPane admPane;                                 // a member of the popup; in its Init:
//     admPane = AdmPane(app, this, {210, 450});
//     void OnGui() override {
//         if (!admPane.StartGui()) return;
//         Gui::Row row; …
//     }
class AdmPane {
public:
    AdmPane() = default;                                // never seen
    AdmPane(const App& app, UITaskRef parent, Vec2 fullSize, const GUIScale& guiScale = GUIScale::Default);

    bool StartGui();                                    // false: draw nothing more in this pass
    bool IsShowAnyGui() const;
    void Expand(bool expand);
    void Close();                                       // until the popup makes a new one
    bool isAdm = false, isExpanded = false;

private:
    bool ShowFirstButtons();
    void RenderExpandAdm();
    void RenderFirstButtons();
    void CountFrame();
    static constexpr Vec2 collapsedSize{200, 21};
    Vec2 fullSize;
    GUIScale guiScale = GUIScale::Default;
    UITaskRef parent;
    bool hasParent = false;                             // it may be gone meanwhile
    Ref<AdmBg> admBg;
    float timeDeltaSum = 0, timeDeltaIterations = 0;
    std::string lastFps;
};
