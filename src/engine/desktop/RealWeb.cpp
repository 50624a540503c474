#include <curl/curl.h>
#include "engine/Clock.h"
#include "engine/WebRequest.h"

// All transfers run in one curl multi handle that is advanced once a frame: no threads, no blocking.

struct Transfer {
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    WebRequest request;
    std::string body;
    std::optional<CURLcode> outcome;

    explicit Transfer(WebRequest wanted) : request(std::move(wanted)) {}
    Transfer(const Transfer&) = delete;
    ~Transfer();
    void Begin();
    WebReply Reply() const;
};

static CURLM* Transfers() {
    static CURLM* transfers = [] {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        return curl_multi_init();
    }();
    return transfers;
}

static void MoveOn() {
    static int64_t movedIn = -1;
    if (std::exchange(movedIn, Clock::Frame()) == Clock::Frame()) return; // already done in this frame, for another request
    int running = 0, left = 0;
    curl_multi_perform(Transfers(), &running);
    while (CURLMsg* message = curl_multi_info_read(Transfers(), &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        transfer->outcome = message->data.result;
    }
}

static size_t Receive(const char* data, size_t size, size_t count, void* userData) {
    auto& transfer = *static_cast<Transfer*>(userData);
    if (transfer.body.size() + size * count > transfer.request.maxBytes) {
        transfer.body.clear(); // an incomplete reply is useless, and too long for the log
        return 0;              // ends the transfer
    }
    transfer.body.append(data, size * count);
    return size * count;
}

void Transfer::Begin() {
    curl_easy_setopt(handle, CURLOPT_PRIVATE, this);
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, request.url.starts_with("https://") ? "https" : "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, request.followsRedirects ? 1L : 0L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // otherwise the end of a request waits for a silent name server
    curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(handle, CURLOPT_TIMEOUT, static_cast<long>(request.timeoutSeconds));
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
    if (request.method == "HEAD") curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    else if (request.method != "GET") {
        // curl must know that this is a POST: after a redirect it continues a POST as GET, but would keep a custom method.
        if (request.method != "POST") curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.c_str());
    }
    headers = curl_slist_append(headers, "Expect:"); // some servers never reply to "Expect: 100-continue"
    for (auto& [name, value] : request.headers) headers = curl_slist_append(headers, (name + ": " + value).c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
    curl_multi_add_handle(Transfers(), handle);
}

Transfer::~Transfer() {
    curl_multi_remove_handle(Transfers(), handle);
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
}

// Callers recognise a lost connection by these texts.
static const char* Describe(CURLcode code) {
    switch (code) {
    case CURLE_COULDNT_RESOLVE_HOST: return "Cannot resolve destination host";
    case CURLE_COULDNT_CONNECT: return "Cannot connect to destination host";
    case CURLE_OPERATION_TIMEDOUT: return "Request timeout";
    case CURLE_SSL_CONNECT_ERROR:
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CERTPROBLEM:
    case CURLE_SSL_CACERT_BADFILE:
    case CURLE_SSL_ISSUER_ERROR: return "Unable to complete SSL connection";
    case CURLE_SEND_ERROR:
    case CURLE_RECV_ERROR:
    case CURLE_PARTIAL_FILE:
    case CURLE_GOT_NOTHING: return "Failed to receive data";
    default: return curl_easy_strerror(code);
    }
}

WebReply Transfer::Reply() const {
    WebReply reply;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &reply.status);
    reply.body = body;
    const char* movedTo = nullptr;
    curl_easy_getinfo(handle, CURLINFO_REDIRECT_URL, &movedTo);
    if (movedTo) reply.movedTo = movedTo;
    if (*outcome == CURLE_BAD_CONTENT_ENCODING || *outcome == CURLE_WRITE_ERROR) {
        reply.result = WebResult::processingError;
        reply.error = Describe(*outcome);
    } else if (*outcome != CURLE_OK) {
        reply.result = WebResult::connectionError;
        reply.error = Describe(*outcome);
        reply.status = 0; // an incomplete reply counts as none
    } else if (reply.status >= 400) {
        reply.result = WebResult::protocolError;
        reply.error = "HTTP/1.1 " + std::to_string(reply.status);
    }
    return reply;
}

class CurlWeb : public Web {
public:
    Task<WebReply> Send(WebRequest request) override {
        Transfer transfer(std::move(request));
        transfer.Begin();
        while (!transfer.outcome) {
            co_await NextFrame();
            MoveOn();
        }
        co_return transfer.Reply();
    }
};

Web& RealWeb() {
    static CurlWeb web;
    return web;
}
