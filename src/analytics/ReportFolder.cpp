#include "analytics/ReportFolder.h"
#include <charconv>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"

JSON_RECORD(ReportBatch)
JSON_RECORD(ReportCounters)

static constexpr size_t filesAStep = 20;
static constexpr size_t countersLength = 128;
static constexpr std::string_view newer = ".new";

// A real counter never gets that high. So a higher number means that the file is damaged, and the next number might overflow.
static bool IsCount(int64_t number) { return number >= 0 && number < 1'000'000'000'000'000; }

ReportFolder::ReportFolder(std::string folder, const Log& log) : path(std::move(folder)), log(log) {
    FindFiles();
    ReadState();
    if (waiting.empty() || *waiting.rbegin() <= state.lastBatchId) return;
    // The program was killed after writing a batch and before writing the counters, or the counters are lost.
    state.lastBatchId = *waiting.rbegin();
    while (!waiting.empty()) {
        const auto last = Read(*waiting.rbegin()); // deletes a file that a power cut has emptied
        if (!last) continue;
        const JsonValue event = JsonValue::Parse(last->events.back().text);
        if (const JsonValue* id = event.Find("eventId"); id && id->IsInteger() && IsCount(id->Integer()))
            state.lastEventId = std::max(state.lastEventId, id->Integer());
        break;
    }
}

void ReportFolder::FindFiles() {
    for (std::string name : Files::List(path)) {
        std::error_code ignored;
        if (name.ends_with(newer)) { // the program was killed while this file replaced the older one
            const std::string own = name.substr(0, name.size() - newer.size());
            std::filesystem::rename(path + name, path + own, ignored);
            name = own;
        }
        int64_t number = 0;
        const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
        if (error == std::errc() && end == name.data() + name.size() && IsCount(number)) waiting.insert(number);
        else if (name.ends_with(".tmp")) std::filesystem::remove(path + name, ignored);
    }
}
void ReportFolder::ReadState() {
    try {
        if (const auto text = Files::Read(path + "current")) ReadJsonText(*text, state);
        if (!IsCount(state.lastBatchId) || !IsCount(state.lastEventId))
            throw Error(fmt::format("impossible counters {} and {}", state.lastBatchId, state.lastEventId));
    } catch (const IoError&) { // not logged here, because the next write fails too and logs the reason
    } catch (const Error& error) {
        log.error(std::string("Got exception deserializing current state from file: ") + error.what());
        state = {};
    }
}

// On some systems, renaming a file over an old one waits for the disk, 2 ms each time. So the old one is deleted first. If the
// program is killed in between, the next start finds the newer one.
bool ReportFolder::TryWrite(const std::string& file, const std::string& text, bool isThere) {
    try {
        AtomicWrite(isThere ? file + std::string(newer) : file, text, Flush::later);
        if (!isThere) return true;
        Files::Delete(file);
        std::filesystem::rename(file + std::string(newer), file);
        return true;
    } catch (const std::exception& error) {
        if (std::exchange(canWrite, false)) log.warn(std::string("Reports are lost until files can be written again: ") + error.what());
        return false;
    }
}

// Overwrites the file's text in place if the new one has the same length. That is one small write, which is never left half done if the
// program is killed. Writing a new file for each report would cost as much as the report itself.
static bool Overwrite(const std::string& file, const std::string& text) {
    const int out = open(file.c_str(), O_WRONLY | O_CLOEXEC);
    if (out < 0) return false;
    struct stat about{};
    const bool isDone = fstat(out, &about) == 0 && about.st_size == static_cast<off_t>(text.size()) &&
                        pwrite(out, text.data(), text.size(), 0) == static_cast<ssize_t>(text.size());
    close(out);
    return isDone;
}
bool ReportFolder::WriteState() {
    const std::string file = path + "current";
    std::string text = JsonHelper::ToJson(state);
    if (!state.currentBatch) {
        text.resize(std::max(text.size(), countersLength), ' ');
        if (Overwrite(file, text)) return true;
    }
    return TryWrite(file, text, true);
}
bool ReportFolder::Write(const ReportBatch& batch) {
    if (!TryWrite(PathOf(batch.batchId), JsonHelper::ToJson(batch), waiting.contains(batch.batchId))) return false;
    waiting.insert(batch.batchId);
    return canWrite = true;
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
    waiting.erase(batchId); // removed even if the file can't be deleted, so it isn't sent again in this run
    try {
        Files::Delete(PathOf(batchId));
    } catch (const IoError&) {}
}

bool ReportFolder::Shrink(int64_t after) {
    if (waiting.size() <= mostFiles) return false;
    fullUpTo = std::max(fullUpTo, after);
    const auto first = waiting.upper_bound(fullUpTo);
    if (first == waiting.end()) {
        log.info(fmt::format("More than {} files with reports are waiting to be sent; deleting the oldest", mostFiles));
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
    // Written before its parts are deleted, so that no report is lost if the program is killed in between. The server ignores a
    // report that it receives again.
    if (!Write(*united)) return false;
    for (const int64_t number : taken) Delete(number);
    return true;
}
