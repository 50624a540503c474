#pragma once
#include "engine/WebRequest.h"
#include "foundation/async/Either.h"
#include "foundation/http/Answer.h"

// HTTP requests that return their error instead of throwing it. If a gateway is busy, the request is repeated immediately.
//
//     auto prices = co_await Requests::ExecuteJson<PriceList>([url] { return Requests::MakeGet(url, 30); });
//     prices.MatchAction([](auto error) { … }, [](const PriceList& list) { … });

struct FinishedRequest {
    WebRequest request;
    WebReply reply;
};

struct NetworkErrorException : IoError {
    explicit NetworkErrorException(FinishedRequest uwr) : IoError("Request failed on network error"), uwr(std::move(uwr)) {}
    FinishedRequest uwr;
};
struct HttpErrorException : IoError {
    explicit HttpErrorException(FinishedRequest uwr);
    FinishedRequest uwr;
};
struct JsonParsingException : IoError {
    explicit JsonParsingException(JsonError inner) : IoError("Error parsing JSON"), inner(std::move(inner)) {}
    JsonError inner;
};

namespace Requests {

template<class T> using Answer = Either<std::exception_ptr, T>;
using RequestFactory = std::function<WebRequest()>; // creates a new request for every try

WebRequest MakeGet(std::string url, int timeout); // timeout in seconds
WebRequest MakePost(std::string url, std::string json, int timeout);
template<class T> WebRequest MakePostJson(std::string url, const T& data, int timeout) {
    return MakePost(std::move(url), WriteJsonText(data, JsonProfile::shared), timeout);
}

Task<Answer<FinishedRequest>> Execute(RequestFactory uwrFn, int retryCount = 2);

template<class T> Task<Answer<T>> ExecuteJson(RequestFactory uwrFn) {
    const Answer<FinishedRequest> finished = co_await Execute(std::move(uwrFn));
    if (finished.IsLeft()) co_return Answer<T>::Left(finished.GetLeft());
    try {
        co_return Answer<T>::Right(ReadAnswer<T>(finished.GetRight().reply.body));
    } catch (const JsonError& error) {
        co_return Answer<T>::Left(std::make_exception_ptr(JsonParsingException(error)));
    }
}

}
