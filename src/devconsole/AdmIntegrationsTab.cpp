#include "devconsole/AdmIntegrationsTab.h"
#include "devconsole/AdsAdm.h"

AdmIntegrationsTab::AdmIntegrationsTab(App& app, const HideAdm& hideAdm, UITaskManager& taskManager) : AdmTab(app, hideAdm) {
    auto& outside = app.Get<AdmOutsideServices>();
    sections = {
        {"Duvade", app.Get<AdmOffers>().CreateDuvade(app, hideAdm, taskManager)},
        {"Ads", app.Get<AdmAds>().IsAvailable() ? AdmSection([&app, hideAdm, &taskManager] { AdsAdm::AdmGui(app, hideAdm, taskManager); })
                                                : AdmSection()},
        {"Firebase", outside.CreateFirebase(app)}};
    if (AdmSection instantGames = outside.CreateInstantGames(app)) sections.push_back({"InstantGames", std::move(instantGames)});
}
void AdmIntegrationsTab::OnGuiTab() {
    for (auto& section : sections) GuiSection(section);
}
void AdmIntegrationsTab::GuiSection(Section& section) {
    Gui::Disabled grey(!section.body);
    if (!GUISection::Title(section.title, 200, section.isOpen)) return;
    Gui::Space(5);
    section.body();
    Gui::Space(10);
}
