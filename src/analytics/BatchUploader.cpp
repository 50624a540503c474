#include "analytics/BatchUploader.h"
#include <cmath>
#include "engine/Device.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/http/SecretsInLogs.h"

BatchUploader::BatchUploader(std::string uploaderName, const std::string& folderName, std::string url)
    : log(Log::create(uploaderName)),
      name(std::move(uploaderName)),
      url(std::move(url)),
      folder(Files::DataFolder() + "/" + folderName + "/", log) {
    InvokeRepeating(0, sendingInterval, [this] {
        RunScheduleNow();
        if (!IsRunning(shrinking)) shrinking = Start(KeepFewFiles());
    });
}

// ---- taking reports

void BatchUploader::TrackEvent(StatEvent event, StatEventPriority priority) {
    event.eventId = ++folder.state.lastEventId;
    if (LogsEvents()) log.info("Event [" + event.eventType + "] fired, data: " + WithoutSecrets(event.eventData.ToText()));
    auto& batch = folder.state.currentBatch;
    if (!batch) {
        batch.emplace();
        batch->batchId = ++folder.state.lastBatchId;
        batch->readyToSendTime = DateTime(Device::UtcTicks()) + TimeSpan::FromSeconds(batchMaxLifetime);
    }
    batch->events.push_back({JsonHelper::ToJson(event)});
    if (LogsSteps()) log.info("event added to batch");
    if (priority == StatEventPriority::minor && !IsReadyToSend()) folder.WriteState();
    else FinalizeBatch();
    if (priority == StatEventPriority::immediate) {
        RunScheduleNow();
    } else if (!std::exchange(isScheduled, true)) {
        Invoke(quietPeriod, [this] {
            isScheduled = false;
            RunScheduleNow();
        });
    }
}

bool BatchUploader::IsReadyToSend() const {
    const auto& batch = folder.state.currentBatch;
    return batch && (batch->events.size() >= ReportFolder::mostEvents || !batch->readyToSendTime ||
                     DateTime(Device::UtcTicks()) >= *batch->readyToSendTime);
}
void BatchUploader::FinalizeBatch() {
    if (const auto batch = std::exchange(folder.state.currentBatch, std::nullopt); batch && folder.Write(*batch) && LogsSteps())
        log.info(fmt::format("Written batch with {} event(s) to store: {} and created new batch", batch->events.size(), batch->batchId));
    folder.WriteState();
}

Pending<> BatchUploader::SendMarker(GameplayMarkerData marker) {
    markerToSend = std::move(marker);
    if (folder.state.currentBatch) FinalizeBatch();
    if (IsRunning(sending)) {
        log.info("The current send is aborted to start a new one at once");
        sending->Stop();
        sending.reset();
    }
    RunScheduleNow();
    return answered.Get();
}

// ---- sending them

void BatchUploader::RunScheduleNow() {
    if (IsRunning(sending)) {
        if (LogsSteps()) log.info("skip schedule run: send operation in progress");
        return;
    }
    answered.Set(); // releases callers that still wait for an older run
    answered = {};
    sending = Start(SendStuff());
}

std::optional<BatchUploader::Message> BatchUploader::Select() {
    if (IsReadyToSend()) FinalizeBatch();
    Message message;
    for (const int64_t number : std::vector(folder.Waiting().begin(), folder.Waiting().end())) {
        auto batch = folder.Read(number);
        if (!batch) continue;
        if (!message.files.empty() && message.events.size() + batch->events.size() > ReportFolder::mostEvents) break;
        if (message.files.empty()) message.batchId = number;
        message.files.push_back(number);
        std::ranges::move(batch->events, std::back_inserter(message.events));
    }
    message.marker = std::exchange(markerToSend, std::nullopt);
    return message.files.empty() && !message.marker ? std::nullopt : std::optional(std::move(message));
}

Task<WebReply> BatchUploader::Send(WebRequest request) {
    request.method = "POST";
    request.url = url;
    request.headers.emplace_back("Content-Type", "application/json");
    request.timeoutSeconds = timeout;
    request.followsRedirects = false; // an automatic redirect would lose the body, but look like a success
    WebReply reply = co_await Web::Instance().Send(request);
    for (int moves = 0; moves < maxRedirects && (reply.status == 307 || reply.status == 308) && IsSafeAddress(reply.movedTo); ++moves) {
        request.url = reply.movedTo; // 307 and 308 mean: send the same body to the new address
        reply = co_await Web::Instance().Send(request);
    }
    co_return reply;
}

Task<> BatchUploader::SendStuff() {
    int attempt = 1;
    while (std::optional<Message> message = Select()) {
        message->attempt = attempt;
        inFlight = message->files.empty() ? 0 : message->files.back();
        lastResultMsg = "requesting..";
        const WebReply reply = co_await Send(MakeRequest(*message));
        if (reply.result == WebResult::connectionError) {
            LogTrouble(fmt::format("network error {}", reply.status));
            break;
        }
        const bool isElsewhere = reply.status >= 300 && reply.status < 400,
                   isError = isElsewhere || reply.result == WebResult::protocolError;
        if (isError) LogTrouble(fmt::format("http error {}", reply.status));
        else OnReply(reply.body, *message);
        if (isElsewhere || (isError && IsSentAgain(reply.status))) {
            answered.Set();
            co_await Seconds(static_cast<float>(
                std::clamp(std::pow(sleepOnErrorBeforeResend, attempt), sleepOnErrorBeforeResend, sleepOnErrorBeforeResendMax)));
            ++attempt;
        } else {
            Finish(*message);
            attempt = 1;
        }
    }
    inFlight = 0;
    answered.Set();
}

void BatchUploader::Finish(const Message& message) {
    lastResultMsg = "success";
    trouble.clear();
    const bool logsSteps = LogsSteps(); // asked once, because it looks for a file
    if (logsSteps) log.info("sent successfully");
    for (const int64_t number : message.files) {
        folder.Delete(number);
        if (logsSteps) log.info(fmt::format("deleted: {}", number));
    }
    answered.Set();
}

// A server may be down for a month, so the same error is logged only once.
void BatchUploader::LogTrouble(const std::string& now) {
    lastResultMsg = now;
    if (std::exchange(trouble, now) != now) log.info(now);
}

Task<> BatchUploader::KeepFewFiles() {
    while (folder.Shrink(inFlight)) co_await NextFrame();
}
