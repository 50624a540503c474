#include "social/OkApi.h"
#include "engine/WebRequest.h"
#include "engine/json/JsonValue.h"
#include "foundation/GameSettings.h"
#include "foundation/Platform.h"

// The URL contains the session's key, so it must never be logged. That is why this function repeats failed requests itself
// instead of using HttpRoutine.
Task<std::optional<FirstNameAndPicResult>> OkApi::GetFirstNameAndPicUrl(const Platform& platform) {
    const std::string server = GameSettings::Get().okServer;
    if (server.empty() || !platform.UserData || !platform.UserData->ok) co_return std::nullopt;
    const OkDataDto& user = *platform.UserData->ok;
    const std::string url =
        fmt::format("{}/fb.do?format=json&method=users.getInfo&application_key={}&session_key={}&fields=first_name,pic128x128&uids={}",
                    server, EscapeForUrl(user.application_key), EscapeForUrl(user.session_key), user.logged_user_id);
    WebReply reply = co_await Web::Instance().Send({.url = url});
    for (int triesLeft = 2; triesLeft > 0 && reply.result != WebResult::success; --triesLeft) {
        co_await Seconds(0.5f);
        reply = co_await Web::Instance().Send({.url = url});
    }
    if (reply.result != WebResult::success) throw IoError("GetFirstNameAndPicUrlAsync: " + reply.error);
    const JsonValue answer = JsonValue::Parse(reply.body);
    if (answer.IsObject()) throw InvalidOperationError("Invalid GetFirstNameAndPicUrlAsync: " + answer.ToText());
    if (!answer.IsArray() || answer.Items().size() != 1 || !answer.Items()[0].IsObject()) co_return std::nullopt;
    FirstNameAndPicResult result{answer.Items()[0]["first_name"].Text(), answer.Items()[0]["pic128x128"].Text()};
    for (const char* placeholder : {"male", "female"})
        if (result.pictureUrl == fmt::format("{}/img/stub/user/{}/128.png", server, placeholder)) result.pictureUrl.reset();
    co_return result;
}
