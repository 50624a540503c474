#include "engine/files/Files.h"
#include "engine/overlay/Gui.h"
#include "foundation/Guid.h"
#include "foundation/OneBooleanFile.h"
#include "foundation/text/TextParser.h"
#include "offers/DuvadeOfferPopup.h"
#include "offers/PersonalOffers.h"
#include "shop/Products.h"
#include "ui/adm/AdmServices.h"
#include "ui/tasks/UITaskManager.h"

// This file contains the section of the developer console that shows the personal offers and adds fake ones.

using Items = OrderedMap<std::string, int>;
static DuvadeOfferBundleDto Bundle(const InAppProduct& product, std::optional<int> discount, const Items& items) {
    DuvadeOfferBundleDto bundle{.bundleId = NewGuid(), .productId = product.productId, .discount = discount};
    for (auto& [item, count] : items) bundle.items[item] = JsonValue(count);
    return bundle;
}
static DuvadeOfferDto Fake(std::string id, std::vector<DuvadeOfferBundleDto> bundles, int lifetime = 0) {
    const int64_t now = ServerTime::GetUtcNow().ToUnixSeconds();
    return {.offerId = std::move(id),
            .offerName = {{"en", "Eat those soft french buns"}, {"ru", "Да выпей чаю"}},
            .description = {{"en", "This description is defined only in `en` language"}},
            .created = now,
            .expires = lifetime ? now + lifetime : 0,
            .bundles = std::move(bundles),
            .marker = "startGame",
            .fake = true};
}

// Fake offers for tests of the popup's layout: one to three bundles, with few and with many items.
std::vector<DuvadeOfferDto> FakeOfferPack() {
    auto& io1 = InAppProducts::zqIo1;
    auto& io1_5 = InAppProducts::zqIo1_5;
    auto& io2_5 = InAppProducts::zqIo2_5;
    auto one = [](auto& product) { return Bundle(product, {}, {{"rocket", 1}}); };
    auto two = [](auto& product) { return Bundle(product, 50, {{"hand", 1}, {"unlimitedLives", 900}, {"coin", 1500}}); };
    auto three = [](auto& product) { return Bundle(product, 70, {{"hand", 1}, {"pick", 2}, {"hammer", 3}, {"coin", 2500}}); };
    auto five = [](auto& product) {
        return Bundle(product, 90, {{"rocket", 3}, {"pick", 2}, {"rainbow", 1}, {"bomb", 2}, {"unlimitedLives", 1800}, {"coin", 4000}});
    };
    auto six = [](auto& product) {
        return Bundle(product, 95, {{"pick", 1}, {"hammer", 1}, {"hand", 1}, {"rocket", 1}, {"bomb", 1}, {"rainbow", 1}, {"coin", 100}});
    };
    const Items many = {{"pick", 1},    {"hammer", 1},           {"hand", 1},    {"rocket", 1}, {"bomb", 1},
                        {"rainbow", 1}, {"unlimitedLives", 600}, {"coin", 10000}};
    auto seven = [&] { return Bundle(io1_5, 80, many); };
    return {Fake("fake-1", {one(io1)}, 900),
            Fake("fake-1-2", {one(io1), two(io1_5)}),
            Fake("fake-2-3-5", {two(io1), three(io1_5), five(io2_5)}),
            Fake("fake-3-6-7", {three(io1), six(io1_5), seven()}),
            Fake("fake-7-7", {seven(), seven()}),
            Fake("fake-7-7-7", {seven(), seven(), seven()})};
}

class DuvadeAdm {
public:
    DuvadeAdm(App& app, HideAdm hideAdm, UITaskManager& taskManager) : app(app), hideAdm(std::move(hideAdm)), taskManager(taskManager) {}
    void AdmGui() {
        if (editOffer) EditFakeOfferGui();
        else MainGui();
    }

private:
    PersonalOffers& Module() const { return dynamic_cast<PersonalOffers&>(app.Get<DuvadeModule>()); }
    DuvadeOfferStorage& Storage() const { return OfferManager::Of(app).personal; }

    void MainGui() {
        for (auto& offer : std::vector(Storage().OfferList())) {
            Gui::Row row;
            Gui::Label(fmt::format("{}Offer {}, marker: {}, shown: {}", offer.IsFake() ? "[Fake] " : "", offer.offerId, offer.marker,
                                   offer.showCount),
                       {.width = 500});
            Gui::Space(10);
            if (Gui::Button("edit", {.width = 70})) Edit(offer);
            if (Gui::Button("openPopup", {.width = 100})) {
                taskManager.Enqueue(Module().CreateOfferPopup(*Storage().Find(offer.offerId)));
                hideAdm();
            }
        }
        Gui::Space(5);
        if (Gui::Button("Add fake offer", {.width = 200}))
            Edit(Fake("", {Bundle(InAppProducts::zqIo1, 50, {{"unlimitedLives", 1800}, {"coin", 100}, {"pick", 2}, {"hammer", 1}})}));
        if (Gui::Button("Add/replace pack of fake offers for ui test", {.width = 300}))
            for (auto& offer : FakeOfferPack()) Module().AddOffer(offer);
        bool verbose = verboseLogs.Value();
        if (Gui::Toggle(verbose, "Duvade verbose logs")) verboseLogs.SetValue(verbose);
    }

    void Edit(const DuvadeOfferDto& offer) { editOffer = offer, created = std::to_string(offer.created); }
    void EditFakeOfferGui() {
        const bool isNew = editOffer->offerId.empty();
        Gui::Label(fmt::format("offer: {}", editOffer->IsFake() ? "fake" : "real"));
        auto row = [](const char* name, auto&& rest) {
            Gui::Row line;
            Gui::Label(name, {.width = 100});
            rest();
        };
        row("offerId", [&] { Gui::Label(isNew ? "<new offer>" : editOffer->offerId, {.width = 300}); });
        row("created", [&] {
            Gui::TextField(created, {.width = 200});
            editOffer->created = TextParser::Int(created).value_or(0);
        });
        row("marker", [&] {
            Gui::TextField(editOffer->marker, {.width = 150});
            Gui::Space(5);
            for (std::string marker : {"startGame", "endGame", "preDefeat", "roomDecorNoCoupons"})
                if (Gui::Button(marker, {.width = marker.size() < 12 ? 90.0f : 150.0f})) editOffer->marker = marker;
        });
        if (DuvadeOfferDto* stored = isNew ? nullptr : Storage().Find(editOffer->offerId)) {
            stored->created = editOffer->created;
            stored->marker = editOffer->marker;
        }
        Gui::Row last;
        if (isNew && Gui::Button("Add offer", {.width = 200})) {
            editOffer->offerId = NewGuid();
            Module().AddOffer(*editOffer);
            return editOffer.reset();
        }
        Gui::Space(10);
        if (Gui::Button("Cancel", {.width = 150})) editOffer.reset();
    }

    App& app;
    HideAdm hideAdm;
    UITaskManager& taskManager;
    std::optional<DuvadeOfferDto> editOffer; // empty while the list is shown
    std::string created;                     // content of the text field "created"
    OneBooleanFile verboseLogs{Files::DataFolder() + "/duvade-verbose-log"};
};

AdmSection CreateDuvadeAdm(App& app, HideAdm hideAdm, UITaskManager& taskManager) {
    return [adm = std::make_shared<DuvadeAdm>(app, std::move(hideAdm), taskManager)] { adm->AdmGui(); };
}
