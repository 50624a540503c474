#include "analytics/ZideroReveRurori.h"
#include <filesystem>
#include "commands/core/CommandContext.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/Guid.h"
#include "foundation/encoding/Signature.h"
#include "foundation/http/Answer.h"
#include "foundation/http/SecretsInLogs.h"
#include "player/gamedata/DuvadeOffer.h"
#include "ui/App.h"
#include "ui/services/Offers.h"

struct StatMessageReq {
    std::optional<std::vector<JsonRaw>> events;
    std::optional<GameplayMarkerData> gameplayMarkerData;
    FIELDS(events, gameplayMarkerData)
};
struct StatMessageResp {
    std::optional<std::string> testStatus;
    std::optional<DuvadeOfferDto> offer;
    FIELDS(testStatus, offer)
};
JSON_RECORD(StatMessageReq)
JSON_RECORD(StatMessageResp)

ZideroReveRurori::ZideroReveRurori(App& app, std::string url, std::string signatureKey)
    : BatchUploader("ZideroReveRurori", "stat-duvade", std::move(url)),
      app(app),
      signatureKey(std::move(signatureKey)) {}

// The developer console creates this file to switch the logging on.
bool ZideroReveRurori::LogsEvents() const { return std::filesystem::exists(Files::DataFolder() + "/duvade-verbose-log"); }

Pending<> ZideroReveRurori::TrackGameplayMarker(const std::string& marker, const std::string& playerId) {
    log.info("GameplayMarker: " + marker);
    return SendMarker({marker, NewGuid(), playerId});
}

WebRequest ZideroReveRurori::MakeRequest(const Message& message) const {
    StatMessageReq body{.gameplayMarkerData = message.marker};
    if (!message.events.empty()) body.events = message.events;
    WebRequest request{.headers = {{"X-QUORVEL-STATS-VERSION", "2.0"}, {"X-QUORVEL-APP-ID", "zq"}}, .body = JsonHelper::ToJson(body)};
    if (message.batchId != -1) request.headers.emplace_back("X-QUORVEL-BATCH-ID", std::to_string(message.batchId));
    request.headers.emplace_back("X-QUORVEL-SIGNATURE", Sign(signatureKey, request.body));
    if (LogsEvents()) log.info(fmt::format("sending {}, body: {}", message.batchId, WithoutSecrets(request.body)));
    return request;
}

// A reply that can't be used is only logged, because the server has already received the report.
void ZideroReveRurori::OnReply(const std::string& body, const Message& message) {
    try {
        TakeOffer(body, message);
    } catch (const std::exception& error) {
        log.error(std::string("Error parsing response ") + error.what());
    }
}
void ZideroReveRurori::TakeOffer(const std::string& body, const Message& message) {
    auto reply = ReadAnswer<StatMessageResp>(body);
    auto& offers = app.Get<DuvadeModule>();
    if (reply.offer) log.info(fmt::format("Got offer for marker {}: {}", message.marker ? message.marker->marker : "", body));
    if (reply.offer && !message.marker) {
        log.warn("Cannot add offer: gameplayMarkerData was null");
    } else if (reply.offer) {
        reply.offer->marker = message.marker->marker;
        reply.offer->testStatus = reply.testStatus;
        const std::string fault = DuvadeTools::FindFault(
            *reply.offer, [this](const std::string& productId) { return app.game->catalogue.IsPersonalOffer(productId); });
        if (fault.empty()) offers.AddOffer(*reply.offer);
        else log.warn("Cannot add offer: " + fault);
    }
    offers.SetTestStatus(reply.testStatus);
}
