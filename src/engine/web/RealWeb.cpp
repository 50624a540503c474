#include <emscripten.h>
#include "engine/WebRequest.h"
#include "engine/json/JsonValue.h"

// Sends requests through the browser's fetch, with the same results as desktop/RealWeb.cpp. A page can't find out why a server was not
// reached, can't read the address of a redirect that it doesn't follow, and gets no reply from servers that don't allow it (CORS).

// clang-format off
EM_JS(int, BeginFetch, (const char* method, const char* url, const char* headers, const char* body, int length, int seconds, bool follows, double maxBytes), {
    const transfers = Module.transfers || (Module.transfers = { next: 1 }), id = transfers.next++, stop = new AbortController();
    const transfer = transfers[id] = { stop, state: 0, status: 0, error: "", body: new Uint8Array(0) };
    const end = (state, error) => { if (transfer.state == 0) transfer.state = state, transfer.error = error, clearTimeout(timer), stop.abort(); };
    const timer = seconds > 0 ? setTimeout(() => end(2, "Request timeout"), seconds * 1000) : 0;
    const wanted = UTF8ToString(method), options = { method: wanted, headers: JSON.parse(UTF8ToString(headers)), signal: stop.signal, redirect: follows ? "follow" : "manual", credentials: "omit", cache: "no-store" };
    if (wanted != "GET" && wanted != "HEAD") options.body = HEAPU8.slice(body, body + length);
    (async () => {
        try {
            const reply = await fetch(UTF8ToString(url), options);
            transfer.status = reply.type == "opaqueredirect" ? 302 : reply.status;
            const parts = [];
            let size = 0;
            for (const reader = reply.body?.getReader(); reader;) {
                const { done, value } = await reader.read();
                if (done) break;
                size += value.length;
                if (size > maxBytes) return end(3, "Failed writing received data to disk/application");
                parts.push(value);
            }
            transfer.body = new Uint8Array(size);
            let at = 0;
            for (const part of parts) {
                transfer.body.set(part, at);
                at += part.length;
            }
            end(1, "");
        } catch (error) {
            end(2, transfer.status ? "Failed to receive data" : "Cannot connect to destination host");
        }
    })();
    return id;
});
EM_JS(int, FetchState, (int id), { return Module.transfers[id].state; });
EM_JS(int, FetchStatus, (int id), { return Module.transfers[id].status; });
EM_JS(int, FetchedBytes, (int id), { return Module.transfers[id].body.length; });
EM_JS(void, TakeFetched, (int id, char* to), { HEAPU8.set(Module.transfers[id].body, to); });
EM_JS(char*, FetchError, (int id), { return stringToNewUTF8(Module.transfers[id].error); });
EM_JS(void, EndFetch, (int id), { Module.transfers[id].stop.abort(); delete Module.transfers[id]; });
// clang-format on

struct Transfer {
    int id;
    explicit Transfer(const WebRequest& request) {
        JsonValue headers = JsonValue::Object();
        for (auto& [name, value] : request.headers) headers[name] = JsonValue(value);
        id = BeginFetch(request.method.c_str(), request.url.c_str(), headers.ToText().c_str(), request.body.data(),
                        static_cast<int>(request.body.size()), request.timeoutSeconds, request.followsRedirects,
                        static_cast<double>(request.maxBytes));
    }
    Transfer(const Transfer&) = delete;
    ~Transfer() { EndFetch(id); }

    WebReply Reply() const {
        WebReply reply;
        const int state = FetchState(id);
        reply.status = state == 2 ? 0 : FetchStatus(id); // an incomplete reply counts as none
        reply.body.resize(static_cast<size_t>(FetchedBytes(id)));
        TakeFetched(id, reply.body.data());
        if (state == 1 && reply.status < 400) return reply;
        reply.result = state == 1 ? WebResult::protocolError : state == 2 ? WebResult::connectionError : WebResult::processingError;
        if (state == 1) {
            reply.error = "HTTP/1.1 " + std::to_string(reply.status);
        } else {
            char* error = FetchError(id);
            reply.error = error;
            std::free(error);
        }
        return reply;
    }
};

class FetchWeb : public Web {
public:
    Task<WebReply> Send(WebRequest request) override {
        const Transfer transfer(request);
        while (FetchState(transfer.id) == 0) co_await NextFrame();
        co_return transfer.Reply();
    }
};

Web& RealWeb() {
    static FetchWeb web;
    return web;
}
