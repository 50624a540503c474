#include "offers/DuvadeOfferStorage.h"
#include <filesystem>
#include "commands/sync/AccountFiles.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/FileUtils.h"
#include "foundation/Log.h"
#include "foundation/time/ServerTime.h"
#include "shop/Products.h"

static const Log logger = Log::create<DuvadeOfferStorage>();

struct DuvadeOfferStorageDto {
    std::vector<JsonValue> offers; // read one by one, so that a broken one doesn't affect the others
    std::optional<std::string> testStatus;
    FIELDS(offers, testStatus)
};

JSON_RECORD(DuvadeOfferStorageDto)

static bool IsExpired(const DuvadeOfferDto& offer) { return offer.expires != 0 && ServerTime::GetTimeUnixSeconds() >= offer.expires; }
static bool IsUnnoticed(const DuvadeOfferDto& offer) { return offer.showCount == 0 && !offer.ignoreSent.value_or(false); }

DuvadeOfferStorage::DuvadeOfferStorage(const std::string& dataFolder)
    : persistentFileName(dataFolder + "/" + AccountFiles::personalOffers) {
    Load();
}

void DuvadeOfferStorage::Load() {
    offers.clear();
    DuvadeOfferStorageDto saved;
    try {
        if (const auto text = Files::Read(persistentFileName)) ReadJson(JsonValue::Parse(*text, persistentFileName), saved);
    } catch (const std::exception& error) {
        logger.error(
            fmt::format("Error reading Duvade offers, will ignore: {}. {}", error.what(), FileUtils::SetAside(persistentFileName)));
    }
    testStatus = saved.testStatus;
    for (auto& entry : saved.offers) {
        try {
            DuvadeOfferDto offer;
            ReadJson(entry, offer);
            const std::string fault = DuvadeTools::FindFault(offer, [](auto& id) { return InAppProducts::duvadeProductMap.contains(id); });
            if (!fault.empty()) throw ArgumentError(fault);
            offers.push_back(std::move(offer));
        } catch (const std::exception& error) {
            logger.warn(fmt::format("A Duvade offer is left out: {}", error.what()));
        }
    }
    if (offers.empty() && !testStatus) Save();
}

// Keeps the newest expired offers, because perhaps only the device's date is wrong.
void DuvadeOfferStorage::Save() {
    for (auto& offer : offers)
        if (IsExpired(offer)) OnOfferRemoved(offer);
    auto expired = std::ranges::count_if(offers, IsExpired);
    std::erase_if(offers, [&](auto& offer) { return IsExpired(offer) && expired-- > mostExpired; });
    if (offers.empty() && !testStatus) {
        std::error_code ignored; // the file may never have been written
        std::filesystem::remove(persistentFileName, ignored);
        return;
    }
    DuvadeOfferStorageDto saved{.testStatus = testStatus};
    for (auto& offer : offers) saved.offers.push_back(WriteJsonTree(offer, JsonProfile::plain));
    try {
        FileUtils::WriteAllText(persistentFileName, WriteJsonText(saved, JsonProfile::plain));
    } catch (const std::exception& error) {
        logger.warn(fmt::format("The Duvade offers can't be saved: {}", error.what()));
    }
}

void DuvadeOfferStorage::OnOfferRemoved(DuvadeOfferDto& offer) {
    if (!IsUnnoticed(offer)) return;
    onOfferIgnore.InvokeAll("DuvadeOfferStorage", offer);
    offer.ignoreSent = true;
}

DuvadeOfferDto* DuvadeOfferStorage::Find(const std::string& offerId) {
    const auto found = std::ranges::find(offers, offerId, &DuvadeOfferDto::offerId);
    return found == offers.end() ? nullptr : &*found;
}

void DuvadeOfferStorage::AddOffer(DuvadeOfferDto offer) {
    const std::string id = offer.offerId;
    if (DuvadeOfferDto* older = Find(id)) {
        OnOfferRemoved(*older);
        offers.erase(offers.begin() + (older - offers.data()));
    }
    offers.push_back(std::move(offer));
    Save();
    logger.info("Offer added id:" + id);
}

static auto FindFor(std::vector<DuvadeOfferDto>& offers, const std::string& marker) {
    return std::ranges::find_if(offers, [&](auto& offer) { return offer.marker == marker && !IsExpired(offer); });
}

void DuvadeOfferStorage::RemoveOneShotOffer(const std::string& marker) {
    const auto offer = FindFor(offers, marker);
    if (offer == offers.end() || offer->expires != 0) return;
    logger.info("Offer removed: " + offer->offerId);
    offers.erase(offer);
    Save();
}
DuvadeOfferDto* DuvadeOfferStorage::TryGetOfferForShow(const std::string& marker) {
    if (std::ranges::any_of(offers, [](auto& offer) { return IsExpired(offer) && IsUnnoticed(offer); })) Save();
    const auto offer = FindFor(offers, marker);
    return offer == offers.end() || offer->showCount != 0 ? nullptr : &*offer;
}
void DuvadeOfferStorage::IncreaseShowCount(DuvadeOfferDto& offer) {
    ++offer.showCount;
    Save();
}
void DuvadeOfferStorage::MarkBought(const std::string& offerId, const std::string& bundleId) {
    DuvadeOfferDto* offer = Find(offerId);
    if (!offer) return;
    for (auto& bundle : offer->bundles)
        if (bundle.bundleId == bundleId) bundle.bought = true;
    Save();
}
void DuvadeOfferStorage::SetTestStatus(const std::optional<std::string>& value) {
    if (value == testStatus) return;
    onTestStatusChanged.InvokeAll("DuvadeOfferStorage", value.value_or(""));
    testStatus = value;
    Save();
}
