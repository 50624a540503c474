#include "devconsole/AdmPopup.h"
#include <filesystem>
#include "devconsole/AdmEventsTab.h"
#include "devconsole/AdmIntegrationsTab.h"
#include "devconsole/AdmMainTab.h"
#include "devconsole/AdmPopupsTab.h"
#include "devconsole/AdmTutorialTab.h"
#include "engine/draw/Screen.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/Log.h"

JSON_RECORD(AdmPopupState)
static const Log logger = Log::create<AdmPopup>();

AdmPopup& AdmPopup::Init(App& newApp, UITaskManager& taskManager) {
    app = &newApp;
    const HideAdm hide = [this] { HideAndClose(); };
    tabs.push_back(std::make_unique<AdmMainTab>(newApp, [this] { UpdateTownAndHide(); }));
    auto tutorial = std::make_unique<AdmTutorialTab>(newApp, hide);
    tutorial->updateTownFull.Add(this, [this] { updateTownFull(); });
    tabs.push_back(std::move(tutorial));
    tabs.push_back(std::make_unique<AdmEventsTab>(newApp, hide));
    tabs.push_back(std::make_unique<AdmPopupsTab>(newApp, hide, taskManager));
    tabs.push_back(std::make_unique<AdmIntegrationsTab>(newApp, hide, taskManager));
    for (auto& tab : tabs) tabNames.push_back(tab->GetName());
    closeBtn->onClick.Add(this, [this] { CloseAdm(); });
    ReadState();
    Initialized();
    return *this;
}

// ---- the saved state

std::string AdmPopup::StateFilePath() { return Files::DataFolder() + "/AdmPopupState.json"; }

void AdmPopup::ReadState() {
    st = {};
    std::error_code none;
    if (!std::filesystem::exists(StateFilePath(), none)) return;
    try {
        st = JsonHelper::Deserialize<AdmPopupState>(Files::ReadOrFail(StateFilePath()));
        if (st.tabIdx < 0 || st.tabIdx >= static_cast<int>(tabs.size()))
            throw Error(fmt::format("{}: there is no tab {}", StateFilePath(), st.tabIdx));
    } catch (const std::exception& error) {
        logger.warn(error.what());
        st = {};
    }
}
void AdmPopup::SaveState() const {
    try {
        AtomicWrite(StateFilePath(), JsonHelper::SerializeToString(st), Flush::later);
    } catch (const IoError& error) { // harmless: only the open tab is forgotten
        logger.warn(error.what());
    }
}

// ---- the screen

void AdmPopup::OnGui() {
    if (State() != UITaskState::running) return;
    const GUIScale& guiScale = GUIScale::Default;
    guiScale.SetMatrix();
    const Vec2 screen = Screen::SafeArea().Size() * (Screen::PixelScale() / guiScale.GetScale());
    Gui::Space(10);
    {
        Gui::Row row;
        if (Gui::Button("[x]", {.width = 28})) return CloseAdm();
        Gui::Toolbar(st.tabIdx, tabNames, {.width = std::min(500.0f, screen.x * 0.8f)});
    }
    const auto chosen = static_cast<size_t>(st.tabIdx);
    Gui::ScrollView view(scrollPos[chosen], {.width = screen.x, .height = screen.y - 50});
    Gui::Row row;
    Gui::Space(10);
    Gui::Column column;
    Gui::Space(10);
    Gui::Try(tabNames[chosen], [&] { tabs[chosen]->OnGuiTab(); });
}

void AdmPopup::CloseAdm() {
    updateTown();
    SaveState();
    HideAndClose();
}
void AdmPopup::UpdateTownAndHide() {
    app->Get<AdmLiveEvents>().ActivateAllBundleEvents();
    updateTownFull();
    SaveState();
    HideAndClose();
}
