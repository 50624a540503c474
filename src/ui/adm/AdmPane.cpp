#include "ui/adm/AdmPane.h"
#include "engine/Clock.h"
#include "engine/overlay/Gui.h"
#include "ui/App.h"
#include "ui/services/Developers.h"

AdmPane::AdmPane(const App& app, UITaskRef parent, Vec2 fullSize, const GUIScale& guiScale)
    : isAdm(app.Get<AdmModule>().IsAdm()),
      fullSize(fullSize),
      guiScale(guiScale),
      parent(std::move(parent)),
      hasParent(this->parent) {}

bool AdmPane::IsShowAnyGui() const { return isAdm && (!hasParent || (parent && parent->State() == UITaskState::running)); }

bool AdmPane::StartGui() {
    CountFrame();
    if (IsShowAnyGui()) return ShowFirstButtons();
    if (admBg) admBg->SetActive(false);
    return false;
}
void AdmPane::CountFrame() {
    timeDeltaSum += Clock::RealFrameTime();
    timeDeltaIterations += 1;
    if (timeDeltaSum < 1) return;
    lastFps = fmt::format("{:.1f}", timeDeltaIterations / timeDeltaSum);
    timeDeltaSum = timeDeltaIterations = 0;
}

bool AdmPane::ShowFirstButtons() {
    guiScale.SetMatrix();
    if (!admBg) {
        auto* popup = dynamic_cast<Component*>(parent.get()); // a child of the popup is shown and hidden with it
        admBg = Templates::Create<AdmBg>(popup ? Templates::Under(*popup->transform) : Templates::Instantiate()).Init(parent);
    }
    admBg->SetActive(true);
    admBg->SetSize(isExpanded ? fullSize : collapsedSize, guiScale);
    const bool wasExpanded = isExpanded;
    if (wasExpanded) RenderFirstButtons();
    else RenderExpandAdm();
    return wasExpanded;
}
void AdmPane::RenderExpandAdm() {
    if (Gui::Button("Expand Adm | fps: " + lastFps, {.width = 200})) Expand(true);
}
void AdmPane::RenderFirstButtons() {
    {
        Gui::Row row;
        if (Gui::Button("Close", {.width = 50})) Close();
        if (Gui::Button("Collapse | " + lastFps, {.width = 150})) Expand(false);
    }
    Gui::Space(5);
}

void AdmPane::Expand(bool expand) {
    isExpanded = expand;
    if (admBg) admBg->SetSize(expand ? fullSize : collapsedSize, guiScale);
}
void AdmPane::Close() {
    isAdm = false;
    if (admBg) admBg->SetActive(false);
}
