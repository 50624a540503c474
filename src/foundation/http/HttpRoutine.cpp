#include "foundation/http/HttpRoutine.h"
#include <filesystem>
#include <fstream>
#include <fmt/format.h>
#include "engine/json/JsonText.h"
#include "foundation/FileUtils.h"
#include "foundation/http/SecretsInLogs.h"
#include "foundation/text/TextParser.h"

static std::string ForLog(const std::string& body) { return body.empty() ? "" : WithoutSecrets(body); }

NetworkException::NetworkException(const WebRequest& request, const WebReply& reply)
    : Error(fmt::format("Cannot perform {} {} {}  {} {}", request.method, request.url, reply.error, reply.error, ForLog(reply.body))) {}

HttpException::HttpException(const WebRequest& request, const WebReply& reply)
    : Error(fmt::format("NOT OK: {} {} - code {} {}", request.method, request.url, reply.status, reply.error)),
      responseCode(reply.status) {}

static int ReadSimulation(const std::string& path, const Log& log) {
    if (!std::filesystem::exists(path)) return 0;
    std::string text;
    std::getline(std::ifstream(path), text);
    if (auto count = TextParser::Int(text)) return *count;
    log.warn(path + " doesn't contain a number");
    return 0;
}

HttpRoutine::HttpRoutine(std::string_view facility, int attempts, const std::string& dataFolder)
    : attempts(attempts),
      log(Log::create(facility)) {
    simulateNetworkErrors = ReadSimulation(dataFolder + "/simulate-network-errors", log);
}

bool HttpRoutine::SimulateNetworkError(const std::string& url) {
    if (simulateNetworkErrors <= 0) return false;
    int& count = networkErrorSimulatedUrls[url];
    if (count >= simulateNetworkErrors) return false;
    ++count;
    return true;
}

Task<std::string> HttpRoutine::Get(std::string url, bool writesLog, int timeout) {
    return Perform({.url = std::move(url), .timeoutSeconds = timeout ? timeout : timeoutSeconds}, writesLog, attempts);
}

Task<std::string> HttpRoutine::PostJson(std::string url, std::string body, bool writesLog, int timeout, int tries) {
    return Perform({.method = "POST",
                    .url = std::move(url),
                    .headers = {{"Content-Type", "application/json"}},
                    .body = std::move(body),
                    .timeoutSeconds = timeout ? timeout : timeoutSeconds},
                   writesLog, tries ? tries : attempts);
}

// A server explains a refusal in a few words of plain text, which are logged unchanged.
static std::string ReasonForLog(const std::string& body) {
    const bool isPlain = body.size() <= 200 && body.find_first_of("{[<") == body.npos && JsonText::IsUtf8(body);
    return isPlain ? body : ForLog(body);
}

Task<std::string> HttpRoutine::Perform(WebRequest request, bool writesLog, int tries) {
    for (int left = tries;; --left) {
        const int id = ++requestCounter;
        if (writesLog) log.info(fmt::format("[req] requestId: {} {} {} {}", id, request.method, request.url, ForLog(request.body)));
        if (SimulateNetworkError(request.url)) {
            log.info(fmt::format("[req] {} Network error simulation", id));
            throw NetworkException(request, {});
        }
        WebReply reply = co_await Web::Instance().Send(request);
        if (reply.status == 400)
            log.warn(fmt::format("Server responded with 400 Bad Request. Url: {} {}. Upload decoded: {} : {}. Response: {}", request.method,
                                 request.url, request.body.empty() ? "False" : "True", ForLog(request.body), ReasonForLog(reply.body)));
        if (reply.result == WebResult::success) {
            if (writesLog) log.info(fmt::format("resp {} {}", id, ForLog(reply.body)));
            co_return std::move(reply.body);
        }
        if (left <= 1) {
            if (reply.result == WebResult::protocolError) throw HttpException(request, reply);
            throw NetworkException(request, reply);
        }
        co_await Seconds(waitBeforeAttempt);
    }
}

bool HttpErrors::IsNetworkException(const std::exception_ptr& error) {
    static constexpr std::string_view lostConnection[] = {"Failed to receive data", "Cannot resolve destination host",
                                                          "Cannot connect to destination host", "Request timeout",
                                                          "Unable to complete SSL connection"};
    if (!error) return false;
    try {
        std::rethrow_exception(error);
    } catch (const NetworkException&) {
        return true;
    } catch (const HttpException& http) {
        return http.responseCode == 0 || std::ranges::any_of(lostConnection, [&](std::string_view text) {
                   return std::string_view(http.what()).find(text) != std::string_view::npos;
               });
    } catch (const AggregateError& several) {
        return std::ranges::all_of(several.errors, IsNetworkException);
    } catch (...) {
        return false;
    }
}

void HttpErrors::LogError(const std::exception_ptr& error, std::string_view message,
                          const std::function<void(const std::string&)>& writer) {
    const bool isNetwork = IsNetworkException(error);
    const std::string text = fmt::format("{} : {}", message, isNetwork ? MessageOf(error) : FullTextOf(error));
    if (isNetwork) EngineLog::Write(LogLevel::info, "", text);
    else if (writer) writer(text);
    else EngineLog::Write(LogLevel::error, "", text);
}

void HttpErrors::Save(const std::string& path, std::string_view content) {
    try {
        FileUtils::WriteAllBytes(path, content);
    } catch (const std::exception& error) {
        Log::create("HttpClient").error(error.what());
    }
}
