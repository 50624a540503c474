#include "foundation/http/SecretsInLogs.h"
#include <fmt/format.h>
#include "engine/json/JsonValue.h"
#include "foundation/CollectionUtils.h"

static constexpr std::string_view secrets[] = {
    "auth",         "signature",     "s",     "receiptId",     "productReceipt", "orderId",           "signedPlayerInfo",
    "serverSigned", "signedRequest", "token", "advertisingId", "user",           "platformReceiptId",
};
static constexpr std::string_view longTexts[] = {"progress", "snapshot", "v"};

static bool IsSecret(std::string_view name) { return Contains(secrets, name); }

static void Blank(JsonValue& json) {
    if (json.IsArray()) {
        std::ranges::for_each(json.Items(), Blank);
    } else if (json.IsObject()) {
        for (auto& [name, value] : json.Members()) {
            if (value.IsNull()) continue;
            if (IsSecret(name)) value = "***";
            else if (Contains(longTexts, name))
                value = value.IsText() ? fmt::format("{} characters", value.Text().size())
                                       : fmt::format("{} characters of JSON", value.ToText().size());
            else Blank(value);
        }
        // Entries in the journal of the player's changes have the member's name at the end of "path", and its value in "value".
        const JsonValue* path = json.Find("path");
        if (path && path->IsText() && json.Find("value") && IsSecret(std::string_view(path->Text()).substr(path->Text().rfind('/') + 1)))
            json["value"] = "***";
    }
}

std::string WithoutSecrets(std::string_view text) {
    try {
        JsonValue json = JsonValue::Parse(text);
        Blank(json);
        return json.ToText();
    } catch (const JsonError&) {
        return fmt::format("{} characters", text.size());
    }
}
