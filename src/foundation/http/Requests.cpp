#include "foundation/http/Requests.h"
#include "foundation/CollectionUtils.h"
#include "foundation/Log.h"

static const Log requestLog = Log::create("Requests");

static std::string ErrorFromServer(const WebReply& reply) { return fmt::format("Error from server: {}, {}", reply.status, reply.body); }

HttpErrorException::HttpErrorException(FinishedRequest uwr) : IoError(ErrorFromServer(uwr.reply)), uwr(std::move(uwr)) {}

WebRequest Requests::MakeGet(std::string url, int timeout) { return {.url = std::move(url), .timeoutSeconds = timeout}; }
WebRequest Requests::MakePost(std::string url, std::string json, int timeout) {
    return {.method = "POST",
            .url = std::move(url),
            .headers = {{"Content-Type", "application/json"}},
            .body = std::move(json),
            .timeoutSeconds = timeout};
}

Task<Requests::Answer<FinishedRequest>> Requests::Execute(RequestFactory uwrFn, int retryCount) {
    static constexpr long busyGateway[] = {502, 503, 504, 522};
    for (;; --retryCount) {
        FinishedRequest uwr{uwrFn(), {}};
        requestLog.info("Do request to " + uwr.request.url);
        uwr.reply = co_await Web::Instance().Send(uwr.request);
        if (uwr.reply.result == WebResult::success) co_return Answer<FinishedRequest>::Right(std::move(uwr));
        if (uwr.reply.result != WebResult::protocolError) {
            requestLog.info("Request failed on network error");
            co_return Answer<FinishedRequest>::Left(std::make_exception_ptr(NetworkErrorException(std::move(uwr))));
        }
        const long status = uwr.reply.status;
        requestLog.info(fmt::format("Request failed on http error {}", status));
        if (retryCount < 1 || !Contains(busyGateway, status)) {
            requestLog.warn(ErrorFromServer(uwr.reply));
            co_return Answer<FinishedRequest>::Left(std::make_exception_ptr(HttpErrorException(std::move(uwr))));
        }
        requestLog.info(fmt::format("Got {}, retrying request", status));
    }
}
