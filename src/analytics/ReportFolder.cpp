#include "analytics/ReportFolder.h"
#include <charconv>
#include <filesystem>
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "foundation/JsonRecord.h"

JSON_RECORD(ReportBatch)
JSON_RECORD(ReportCounters)

static constexpr size_t filesAStep = 20;
static constexpr std::string_view unitedEnding = ".united";

ReportFolder::ReportFolder(std::string folder, const Log& log) : path(std::move(folder)), log(log) {
    FindFiles();
    ReadState();
    if (waiting.empty() || *waiting.rbegin() <= state.lastBatchId) return;
    // The program ended between a batch and its counters, or they are lost.
    state.lastBatchId = *waiting.rbegin();
    while (!waiting.empty()) {
        const auto last = Read(*waiting.rbegin());      // what a power cut has emptied goes
        if (!last) continue;
        const JsonValue event = JsonValue::Parse(last->events.back().text);
        if (const JsonValue* id = event.Find("eventId"); id && id->IsInteger()) state.lastEventId = std::max(state.lastEventId, id->Integer());
        break;
    }
}

void ReportFolder::FindFiles() {
    for (std::string name : Files::List(path)) {
        std::error_code ignored;
        if (name.ends_with(unitedEnding)) {             // it holds the whole; some of its parts may still be there
            const std::string number = name.substr(0, name.size() - unitedEnding.size());
            std::filesystem::rename(path + name, path + number, ignored);
            name = number;
        }
        int64_t number = 0;
        const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
        if (error == std::errc() && end == name.data() + name.size()) waiting.insert(number);
        else if (name.ends_with(".tmp")) std::filesystem::remove(path + name, ignored);
    }
}
void ReportFolder::ReadState() {
    try {
        if (const auto text = Files::Read(path + "current")) ReadJsonText(*text, state);
    } catch (const IoError&) {                          // nothing can be written either, which tells it
    } catch (const Error& error) {
        log.error(std::string("Got exception deserializing current state from file: ") + error.what());
        state = {};
    }
}

// Always under a free name: to take an old file's place waits for the disk on some systems, 2 ms each time.
bool ReportFolder::TryWrite(const std::string& file, const std::string& text) {
    try {
        Files::Delete(file);
        AtomicWrite(file, text, Flush::later);
        canWrite = true;
    } catch (const IoError& error) {
        if (std::exchange(canWrite, false)) log.warn(std::string("Reports are lost until files can be written again: ") + error.what());
    }
    return canWrite;
}
bool ReportFolder::WriteState() { return TryWrite(path + "current", JsonHelper::ToJson(state)); }
bool ReportFolder::Write(const ReportBatch& batch) {
    if (!TryWrite(PathOf(batch.batchId), JsonHelper::ToJson(batch))) return false;
    waiting.insert(batch.batchId);
    return true;
}

std::optional<ReportBatch> ReportFolder::Read(int64_t batchId) {
    const std::string file = PathOf(batchId);
    try {
        if (const auto text = Files::Read(file)) {
            ReportBatch batch;
            ReadJsonText(*text, batch);
            if (!batch.events.empty()) return batch;
        }
        log.warn("batch.events are null in " + file + ". Deleting file.");
    } catch (const Error&) {
        log.warn("File " + file + " deserialized to null. Deleting file.");
    }
    Delete(batchId);
    return std::nullopt;
}

void ReportFolder::Delete(int64_t batchId) {
    waiting.erase(batchId);                             // also when the file stays: it isn't sent again in this run
    try {
        Files::Delete(PathOf(batchId));
    } catch (const IoError&) {
    }
}

bool ReportFolder::Shrink(int64_t after) {
    if (waiting.size() <= mostFiles) return false;
    fullUpTo = std::max(fullUpTo, after);
    const auto first = waiting.upper_bound(fullUpTo);
    if (first == waiting.end()) {
        log.info("Too many reports wait; the oldest are dropped");
        Delete(*waiting.begin());
        return true;
    }
    const std::vector<int64_t> numbers(first, std::next(first, std::min<ptrdiff_t>(filesAStep, std::distance(first, waiting.end()))));
    std::optional<ReportBatch> united;
    std::vector<int64_t> taken;
    for (const int64_t number : numbers) {
        auto batch = Read(number);
        if (!batch) continue;
        if (!united) {
            united = std::move(batch);
            continue;
        }
        if (united->events.size() + batch->events.size() > mostEvents) {
            fullUpTo = united->batchId;
            break;
        }
        std::ranges::move(batch->events, std::back_inserter(united->events));
        taken.push_back(number);
    }
    if (taken.empty()) {
        fullUpTo = std::max(fullUpTo, numbers.front());
        return true;
    }
    // First the whole, then away with its parts: what is there twice is counted once.
    const std::string whole = PathOf(united->batchId) + std::string(unitedEnding);
    if (!TryWrite(whole, JsonHelper::ToJson(*united))) return false;
    for (const int64_t number : taken) Delete(number);
    Delete(united->batchId);
    std::error_code ignored;                            // else the next start does it
    std::filesystem::rename(whole, PathOf(united->batchId), ignored);
    waiting.insert(united->batchId);
    return true;
}
