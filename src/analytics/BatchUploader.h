#pragma once
#include "analytics/ReportFolder.h"
#include "analytics/StatEvent.h"
#include "engine/WebRequest.h"

// A moment in the game, such as the start of a level. When it is reported, the service for personal offers may reply with an
// offer.
struct GameplayMarkerData {
    std::string marker, markerId, playerId;
    FIELDS(marker, markerId, playerId)
};

// Sends reports to a server. TrackEvent stores a report in a file before it returns, and the report is sent again until the
// server has received it. The game waits neither for the disk nor for the server. StatisticsModule and ZideroReveRurori define
// what differs between their services.
class BatchUploader : public Owner {
public:
    static constexpr float sendingInterval = 30, quietPeriod = 1; // seconds
    static constexpr int batchMaxLifetime = 60, timeout = 60, maxRedirects = 5;
    static constexpr double sleepOnErrorBeforeResend = 20, sleepOnErrorBeforeResendMax = 1800;

    ~BatchUploader() override { StopAll(); }
    std::string Describe() const override { return name; }
    const std::string& Url() const { return url; }
    const std::string& LastResultMsg() const { return lastResultMsg; } // shown in the developer console

    void TrackEvent(StatEvent event, StatEventPriority priority);

protected:
    struct Message {
        int64_t batchId = -1; // -1 if the message contains only a marker
        std::vector<int64_t> files;
        std::vector<JsonRaw> events;
        int attempt = 1; // number of attempts since the last successful delivery
        std::optional<GameplayMarkerData> marker;
    };

    // `folder` is relative to the data folder.
    BatchUploader(std::string name, const std::string& folder, std::string url);
    virtual WebRequest MakeRequest(const Message& message) const = 0;
    virtual bool IsSentAgain(long status) const = 0; // whether a message is sent again after this error
    virtual void OnReply(const std::string& /*body*/, const Message&) {}
    virtual bool LogsEvents() const = 0;             // whether events are logged
    virtual bool LogsSteps() const { return false; } // whether each step of sending the events is logged, too

    Pending<> SendMarker(GameplayMarkerData marker); // ends when the server has answered or the request has failed

    const Log log;

private:
    void RunScheduleNow();
    void FinalizeBatch();
    bool IsReadyToSend() const;
    std::optional<Message> Select();
    Task<WebReply> Send(WebRequest request);
    Task<> SendStuff();
    void Finish(const Message& message); // deletes the files of a message that needn't be sent again
    Task<> KeepFewFiles();
    void LogTrouble(const std::string& now);
    bool IsRunning(const std::optional<Pending<>>& task) const { return task && !task->IsDone(); }

    const std::string name, url;
    ReportFolder folder;
    std::optional<GameplayMarkerData> markerToSend;
    CompletionSource<> answered; // set when the current run of SendStuff has received an answer
    std::optional<Pending<>> sending, shrinking;
    bool isScheduled = false;
    int64_t inFlight = 0; // number of the newest file that is being sent; 0: none
    std::string lastResultMsg;
    std::string trouble; // the error that was logged last; empty after a success
};
