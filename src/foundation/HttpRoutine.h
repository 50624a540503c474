#pragma once
#include <map>
#include "engine/WebRequest.h"
#include "foundation/Log.h"

// One request as both HTTP clients make it: several tries with a pause between them, numbered lines in the log without
// anybody's credentials, and two kinds of errors at the end.

// No usable answer.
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
    int attempts = 1;                                   // tries in all
    int timeoutSeconds = 30;                            // of a request that names none
    float waitBeforeAttempt = 0.5f;                     // game seconds between a failed try and the next
    int simulateNetworkErrors = 0;                      // developers: so many requests to each address fail at once

    // `facility` names the lines in the log. In the data folder the file "simulate-network-errors" may hold that number.
    HttpRoutine(std::string_view facility, int attempts, const std::string& dataFolder);

    // The answer's body. 0 stands for timeoutSeconds and for attempts. Throws one of the two errors of the last try.
    Task<std::string> Get(std::string url, bool writesLog, int timeout = 0);
    Task<std::string> PostJson(std::string url, std::string body, bool writesLog, int timeout = 0, int tries = 0);

private:
    Task<std::string> Perform(WebRequest request, bool writesLog, int tries);
    bool SimulateNetworkError(const std::string& url);

    Log logger;
    int requestCounter = 0;                             // the last id given; the first is 1
    std::map<std::string, int> networkErrorSimulatedUrls;
};

namespace HttpErrors {

// Could the server not be reached? Several errors at once: all of them so.
bool IsNetworkException(const std::exception_ptr& error);

// A lost connection is no error of the game: it goes to the log as information, all else to `writer` or as an error.
void LogError(const std::exception_ptr& error, std::string_view message, const std::function<void(const std::string&)>& writer = {});

// Writes a file that may as well be missing: what goes wrong is only logged.
void Save(const std::string& path, std::string_view content);

}
