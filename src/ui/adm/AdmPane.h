#pragma once
#include "ui/adm/AdmBg.h"

struct App;

// Developer controls on top of a popup, in its upper left corner. At first only a button with the frame rate is visible. A press
// on this button shows all controls.
//
//     AdmPane admPane;                                 // a member of the popup
//     admPane = AdmPane(app, this, {210, 450});        // in the popup's Init
//     void OnGui() override {
//         if (!admPane.StartGui()) return;
//         Gui::Row row; …
//     }
class AdmPane {
public:
    AdmPane() = default; // never shows anything
    AdmPane(const App& app, UITaskRef parent, Vec2 fullSize, const GUIScale& guiScale = GUIScale::Default);

    bool StartGui(); // returns false if no controls may be drawn in this pass
    bool IsShowAnyGui() const;
    void Expand(bool expand);
    void Close(); // closes the controls; only a new AdmPane can show controls again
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
    bool hasParent = false; // created with a parent, which may no longer exist
    Ref<AdmBg> admBg;
    float timeDeltaSum = 0, timeDeltaIterations = 0;
    std::string lastFps;
};
