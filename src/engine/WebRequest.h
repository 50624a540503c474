#pragma once
#include <string>
#include <vector>
#include "engine/Task.h"

// Requests to servers on the web:
//
//     WebReply reply = co_await Web::Instance().Send({.url = "https://…", .timeoutSeconds = 10});
//     if (reply.result == WebResult::success) …
//
// Several can be under way at once. One that nobody waits for any more is dropped. No failure throws: the reply tells it.

struct WebRequest {
    std::string method = "GET";
    std::string url;                                    // http or https; certificates are always checked
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    int timeoutSeconds = 30;                            // from the first try to connect to the last byte
    bool followsRedirects = true;                       // no: with a secret that only this address may hear
    size_t maxBytes = 20'000'000;                       // a longer answer can't be unpacked
};

// For what may not travel in the open: https, or plain http that stays on this machine.
bool IsSafeAddress(std::string_view url);
std::string EscapeForUrl(std::string_view value);          // so that it can stand anywhere in an address

enum class WebResult {
    success,
    connectionError,                                    // no answer, or only a part of one
    protocolError,                                      // the server answered with an error status
    processingError                                     // the answer can't be unpacked
};

struct WebReply {
    WebResult result = WebResult::success;
    long status = 0;                                    // 0: no answer
    std::string error;                                  // empty on success
    std::string body;
    std::string movedTo;                                // the address of a redirect that wasn't followed; a page can't read it
};

class Web {
public:
    virtual ~Web() = default;
    virtual Task<WebReply> Send(WebRequest request) = 0;

    static Web& Instance();
    static Web* Replace(Web* other);                    // for tests; null: the real one. Answers what was there
};

Web& RealWeb();                                         // desktop/RealWeb.cpp, web/RealWeb.cpp
