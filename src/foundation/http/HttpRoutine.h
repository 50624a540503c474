#pragma once
#include <map>
#include "engine/WebRequest.h"
#include "foundation/Log.h"

// HttpRoutine sends HTTP requests for most parts of the game: with several tries and a pause between them, numbered log lines without
// credentials, and two types of errors if all tries fail.

// There was no reply, or none that can be used.
struct NetworkException : Error {
    NetworkException(const WebRequest& request, const WebReply& reply);
};

// The server answered with an error status.
struct HttpException : Error {
    HttpException(const WebRequest& request, const WebReply& reply);
    int64_t responseCode;
};

class HttpRoutine {
public:
    int attempts = 1;               // number of tries, including the first
    int timeoutSeconds = 30;        // used for requests that don't set their own timeout
    float waitBeforeAttempt = 0.5f; // game seconds between a failed try and the next
    int simulateNetworkErrors = 0;  // for developers: how many requests to each address fail at first

    // `facility` is the tag of the log lines. The file "simulate-network-errors" in the data folder can set simulateNetworkErrors.
    HttpRoutine(std::string_view facility, int attempts, const std::string& dataFolder);

    // Return the reply's body. If `timeout` is 0, timeoutSeconds applies; if `tries` is 0, `attempts` applies. If the last try
    // fails, they throw one of the errors above.
    Task<std::string> Get(std::string url, bool writesLog, int timeout = 0);
    Task<std::string> PostJson(std::string url, std::string body, bool writesLog, int timeout = 0, int tries = 0);

private:
    Task<std::string> Perform(WebRequest request, bool writesLog, int tries);
    bool SimulateNetworkError(const std::string& url);

    Log log;
    int requestCounter = 0; // number of the last request, counted from 1
    std::map<std::string, int> networkErrorSimulatedUrls;
};

namespace HttpErrors {

// True if the server could not be reached. An AggregateError counts only if this is true of all its errors.
bool IsNetworkException(const std::exception_ptr& error);

// Logs a lost connection only as information: it is not the game's fault. Passes other errors to `writer`, or logs them as errors.
void LogError(const std::exception_ptr& error, std::string_view message, const std::function<void(const std::string&)>& writer = {});

// Writes a file that the game can do without: errors are only logged.
void Save(const std::string& path, std::string_view content);

}
