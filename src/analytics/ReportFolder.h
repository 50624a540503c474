#pragma once
#include <optional>
#include <set>
#include "engine/Fields.h"
#include "engine/json/Json.h"
#include "foundation/Log.h"
#include "foundation/time/DateTime.h"

struct ReportBatch {
    int64_t batchId = 0;
    int attempt = 0;
    std::vector<JsonRaw> events;
    std::optional<DateTime> readyToSendTime; // from this time on, the batch is sent even if it isn't full
    FIELDS(batchId, attempt, events, readyToSendTime)
};
struct ReportCounters {
    std::optional<ReportBatch> currentBatch; // the batch to which new reports are added
    int64_t lastBatchId = 0, lastEventId = 0;
    FIELDS(currentBatch, lastBatchId, lastEventId)
};

// Reports that wait to be sent: one file for each batch, named by its number, and the file "current" with the counters. They survive
// if the program is killed at any moment. After a power cut the last ones may be missing, because nothing here waits for the disk.
class ReportFolder {
public:
    static constexpr size_t mostFiles = 1000, mostEvents = 100; // limits: files in the folder; events in a file

    ReportFolder(std::string path, const Log& log);
    ReportCounters state;
    const std::set<int64_t>& Waiting() const { return waiting; } // the batches' numbers, the oldest first

    // Both return false if nothing can be written now. The failure is logged only once, until writing works again.
    bool WriteState();
    bool Write(const ReportBatch& batch);
    std::optional<ReportBatch> Read(int64_t batchId); // empty if the file was unusable and has been deleted
    void Delete(int64_t batchId);

    // Takes a small step towards fewer files: merges some of the oldest batches after number `after`. If all are full,
    // deletes the very oldest. Returns false if there is nothing left to do, or if nothing can be written.
    bool Shrink(int64_t after);

private:
    std::string PathOf(int64_t batchId) const { return path + std::to_string(batchId); }
    bool TryWrite(const std::string& file, const std::string& text, bool isThere);
    void FindFiles();
    void ReadState();

    const std::string path; // the folder's path, with a slash at its end
    const Log& log;
    std::set<int64_t> waiting;
    int64_t fullUpTo = 0; // batches up to this number are full
    bool canWrite = true;
};
