#include "shop/StoreScript.h"
#include <sstream>
#include "engine/NumberText.h"
#include "engine/json/JsonRead.h"
#include "shop/Products.h"

bool StoreScript::IsPaid(const Purchase& purchase) {
    return std::ranges::any_of(purchase, [](auto& answer) { return !answer.failure; });
}

static StoreFailure ReadFailure(const JsonValue& json, const std::string& name) {
    if (auto failure = EnumValue<StoreFailure>(name)) return *failure;
    FailJson(json, fmt::format("\"{}\" is not a reason for a failure; write Unknown, Cancelled, Declined or Unavailable", name));
}

// Reads a text such as "1 fail Unknown, 40 deliver": the store reports an error after 1 s, and delivers the goods after 40 s.
static StoreScript::Purchase ReadPurchase(const JsonValue& json) {
    StoreScript::Purchase purchase;
    if (json.Text() == "never") return purchase;
    std::stringstream answers(json.Text());
    for (std::string text; std::getline(answers, text, ',');) {
        auto& answer = purchase.emplace_back();
        std::stringstream words(text);
        std::string when, what, reason, more;
        words >> when >> what >> reason >> more;
        const bool isTime = NumberText::Read(when, answer.after);
        answer.atRestart = when == "restart";
        const bool hasTime = answer.atRestart || (isTime && answer.after >= 0 && answer.after < 1e6f);
        if (!hasTime || (what != "deliver" && what != "fail") || (what == "deliver") != reason.empty() || !more.empty())
            FailJson(json,
                     fmt::format("\"{}\" is not an answer of the store; write \"1 deliver\", \"1 fail Cancelled\" or \"restart deliver\"",
                                 text));
        if (what == "fail") answer.failure = ReadFailure(json, reason);
    }
    if (purchase.empty()) FailJson(json, "a purchase has no answer; write \"never\" if the store shall not answer");
    return purchase;
}

StoreScript StoreScript::Read(const std::string& text, const std::string& file) {
    const JsonValue json = JsonValue::Parse(text, file, JsonValue::Dialect::relaxed);
    StoreScript script;
    for (auto& [name, value] : json.Members()) {
        if (name == "ready") ReadJson(value, script.ready);
        else if (name == "fails") script.fails = ReadFailure(value, value.Text());
        else if (name == "currency") script.currency = value.Text();
        else if (name == "prices") ReadJson(value, script.prices);
        else if (name == "purchases")
            for (auto& purchase : value.Items()) script.purchases.push_back(ReadPurchase(purchase));
        else FailJson(value, fmt::format("unknown key \"{}\"", name));
    }
    if (const JsonValue* prices = json.Find("prices"))
        for (auto& [id, price] : prices->Members())
            if (!InAppProducts::productMap.contains(InAppProducts::prefix + id))
                FailJson(price, fmt::format("there is no product \"{}\"", id));
    if (script.purchases.empty()) FailJson(json, "\"purchases\" is missing or empty");
    return script;
}
