#pragma once
#include <set>
#include "foundation/DateTime.h"
#include "foundation/Json.h"
#include "foundation/Log.h"

struct ReportBatch {
    int64_t batchId = 0;
    int attempt = 0;
    std::vector<JsonRaw> events;
    std::optional<DateTime> readyToSendTime;            // by age
    FIELDS(batchId, attempt, events, readyToSendTime)
};
struct ReportCounters {
    std::optional<ReportBatch> currentBatch;            // still being filled
    int64_t lastBatchId = 0, lastEventId = 0;
    FIELDS(currentBatch, lastBatchId, lastEventId)
};

// Reports that wait for their server: a file for each batch, called by its number, and "current" with the counters. They survive
// the end of the program at any moment. After a power cut the last ones may be missing: nobody waits for the disk here.
class ReportFolder {
public:
    static constexpr size_t mostFiles = 1000, mostEvents = 100;     // in the folder; in a file

    ReportFolder(std::string path, const Log& log);
    ReportCounters state;
    const std::set<int64_t>& Waiting() const { return waiting; }    // numbers, the oldest first

    // False: nothing can be written now. The log hears of it once, until it works again.
    bool WriteState();
    bool Write(const ReportBatch& batch);
    std::optional<ReportBatch> Read(int64_t batchId);         // none: nobody can use that file, and it is gone
    void Delete(int64_t batchId);

    // A small step towards fewer files, behind number `after`: some of the oldest become one. When all are full the very oldest go.
    // False: there is nothing left to do.
    bool Shrink(int64_t after);

private:
    std::string PathOf(int64_t batchId) const { return path + std::to_string(batchId); }
    bool TryWrite(const std::string& file, const std::string& text, bool isThere);
    void FindFiles();
    void ReadState();

    const std::string path;                             // with a slash at its end
    const Log& log;
    std::set<int64_t> waiting;
    int64_t fullUpTo = 0;                               // nothing more fits into these
    bool canWrite = true;
};
