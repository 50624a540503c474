#include "devconsole/StatsAdm.h"
#include "commands/families/Adm.h"
#include "commands/families/Purchases.h"
#include "engine/GlobalRandom.h"
#include "player/gamedata/Records.h"

void StatsAdm::GuiAnalytics(App& app) {
    AdmReports& reports = app.Get<AdmReports>();
    analyticsUrlField.RenderField(reports.GetUrl(), [&](const std::string& url) { reports.SetUrl(url); }, {.width = 400});
    if (Gui::Button("Reset analyticsUrl", {.width = 200})) reports.SetUrl(std::nullopt);
    if (Gui::Button("Set DEV analyticsUrl", {.width = 200})) reports.SetUrl(reports.GetDevUrl());
    if (Gui::Button("Set Prod analyticsUrl", {.width = 200})) reports.SetUrl(reports.GetProdUrl());
    Gui::Space(5);
    Gui::Label("lastResultMsg: " + reports.GetLastResultMsg(), {.maxWidth = 600});
    if (Gui::Button("Track TestEvent", {.width = 200})) reports.OnTestEvent();
    {
        const InAppProduct* product = app.Get<AdmShop>().GetSmallestCoinsProduct();
        Gui::Disabled grey(!product);
        if (Gui::Button("CheckAndExecute TestPurchase", {.width = 250})) {
            const SimpleProduct paid{
                .inAppProductId = product->productId,
                .cause = "AdmMainTab",
                .isoCurrencyCode = "USD",
                .localizedPrice = Decimal(1),
                .priceRaw = "1",
                .orderId = fmt::format("test.orderId.{}", GlobalRandom().NextInt(0, 2147483647)),
            };
            app.commands->ExecuteOrFail(InAppPurchaseCommand{paid});
        }
    }
    Gui::Space(10);
}

void AbTestAdm::GuiAbTests(App& app) {
    AdmShell& shell = app.Get<AdmShell>();
    const AbTestStatus status = shell.GetAbTest();
    for (auto& line :
         {std::string("isModuleEnabled: True"), fmt::format("isParticipant: {}", status.isParticipant ? "True" : "False"),
          fmt::format("testId: {}({}) ", status.testName, status.testId), fmt::format("cohort: {} ({})", status.cohort, status.cohortAB)})
        Gui::Label(line, {.width = 200});
    {
        Gui::Row row;
        Gui::Label("Override Cohort: ", {.width = 100});
        static const std::vector<std::string> cohorts{"def", "1", "2"};
        int chosen = status.overriddenCohort;
        if (Gui::Toolbar(chosen, cohorts, {.width = 150})) shell.OverrideCohort(chosen);
    }
    auto set = [&](int testId, int cohort) {
        app.commands->CheckAndExecute(
            AdmAnyActionCommand{[=](Player& player) { player.abTests.testId = testId, player.abTests.cohort = cohort; }});
    };
    if (Gui::Button("Reassign random cohort", {.width = 250})) set(status.testId, GlobalRandom().NextInt(1, 3));
    if (Gui::Button("Clear cohort", {.width = 250})) set(0, 0);
    Gui::Space(20);
}
