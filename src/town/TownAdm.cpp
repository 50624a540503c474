#include "engine/Clock.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "engine/overlay/Gui.h"
#include "town/TownMain.h"

// Developer overlay over the map: shows the frame rate, and hides parts of the map to find out which of them are slow.

void TownMain::OnGui() {
    if (!isAdm || !isUiShown) return;
    guiScale.SetMatrix();
    if (Gui::Button(fmt::format("fps: {:.0f}", 1 / std::max(Clock::SmoothFrameTime(), 0.001f)), {.width = 100})) {
        isAdmExpanded = !isAdmExpanded;
        if (!admBg) admBg = Templates::Create<AdmBg>(Templates::Under(*transform)).Init().SetSize(350, 350, guiScale);
        admBg->SetActive(isAdmExpanded);
    }
    if (!isAdmExpanded) return;
    Gui::Space(70);
    townManager->RenderAdmGui();
}

static void ToggleShown(SceneObject* part, const char* name) {
    constexpr Gui::Size width{.width = 100};
    if (!part) return Gui::Label("", width);
    bool isShown = part->IsActive();
    if (Gui::Toggle(isShown, name, width)) part->SetActive(isShown);
}
static std::optional<bool> OffOrOn(const char* off) {
    Gui::Row row;
    if (Gui::Button(off, {.width = 100})) return false;
    if (Gui::Button("on", {.width = 50})) return true;
    return {};
}

void TownManager::RenderAdmGui() {
    ToggleShown(sunlight.get(), "Sunlight");
    for (size_t i = 0; i < regions.size(); ++i) {
        Gui::Row row;
        Gui::Space(5);
        Gui::Label(fmt::format("region {}:", i), {.width = 60});
        ToggleShown(regions[i]->decorCity.get(), "decorCity");
        ToggleShown(regions[i]->decorNature.get(), "decorNature");
        ToggleShown(regions[i]->lamps.get(), "lamps");
    }
    if (auto on = OffOrOn("Animators off"))
        for (auto* animator : World::FindAll<Animator>(true)) animator->SetEnabled(*on);
    if (auto on = OffOrOn("Particles off"))
        for (auto* system : World::FindAll<Particles>()) *on ? system->Play() : system->Stop();
}
