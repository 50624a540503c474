#pragma once
#include "analytics/BatchUploader.h"

struct App;

// Sends the reports, signed, to the service that makes personal offers. Some reports are markers: they report a moment
// in the game, and the service may reply with an offer.
class ZideroReveRurori : public BatchUploader {
public:
    ZideroReveRurori(App& app, std::string url, std::string signatureKey);
    Pending<> TrackGameplayMarker(const std::string& marker, const std::string& playerId);

protected:
    WebRequest MakeRequest(const Message& message) const override;
    bool IsSentAgain(long) const override { return true; }
    void OnReply(const std::string& body, const Message& message) override;
    bool LogsEvents() const override; // true if developers have switched it on
    bool LogsSteps() const override { return LogsEvents(); }

private:
    void TakeOffer(const std::string& body, const Message& message);
    App& app;
    const std::string signatureKey; // must never be logged
};
