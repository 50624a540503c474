#pragma once
#include <string>
#include <vector>
#include "engine/Task.h"

// HTTP requests:
//
//     WebReply reply = co_await Web::Instance().Send({.url = "https://…", .timeoutSeconds = 10});
//     if (reply.result == WebResult::success) …
//
// Several requests can run in parallel. A request is cancelled if the task that awaits it is stopped. Failures don't throw; the
// reply reports them.

struct WebRequest {
    std::string method = "GET";
    std::string url; // http or https; certificates are always checked
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    int timeoutSeconds = 30;      // for the whole request, from connecting to the last byte
    bool followsRedirects = true; // set it to false if the request contains a secret that only this server may see
    size_t maxBytes = 20'000'000; // a longer reply is a processingError
};

// True if secrets can be sent there: https, or plain http to this machine.
bool IsSafeAddress(std::string_view url);
std::string EscapeForUrl(std::string_view value); // percent-encoded, valid in any part of an address

enum class WebResult {
    success,
    connectionError, // the reply is missing or incomplete
    protocolError,   // the server replied with an error status
    processingError  // the reply is too long or can't be decompressed
};

struct WebReply {
    WebResult result = WebResult::success;
    long status = 0;   // 0 if there was no reply
    std::string error; // empty on success
    std::string body;
    std::string movedTo; // target of a redirect that wasn't followed; browsers don't reveal it
};

class Web {
public:
    virtual ~Web() = default;
    virtual Task<WebReply> Send(WebRequest request) = 0;

    static Web& Instance();
    static Web* Replace(Web* other); // for tests; null restores the real one. Returns the previous replacement
};

Web& RealWeb(); // defined in desktop/RealWeb.cpp and web/RealWeb.cpp
