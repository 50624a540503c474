#include "commands/sync/ServerCommands.h"
#include "commands/families/Purchases.h"
#include "engine/json/JsonRead.h"
#include "foundation/CommonUtils.h"
#include "foundation/Log.h"
#include "player/rewards/RewardLists.h"

static const Log serverLog = Log::create("ServerCommands");

static std::optional<std::string> GetText(const JsonValue& data, const char* name) {
    const JsonValue& value = data[name];
    return value.IsText() ? std::optional(value.Text()) : std::nullopt;
}

static int GetInt(const JsonValue& value) {
    if (value.IsText()) return CommonUtils::GetInt(value.Text());
    value.Number(); // throws if `value` isn't a number
    int number = 0;
    ReadJson(value, number);
    return number;
}

static std::optional<Decimal> GetPrice(const JsonValue& data) {
    if (data["price"].IsNull()) return std::nullopt;
    try {
        return CommonUtils::GetDecimal(data["price"].Text());
    } catch (const std::exception& error) {
        serverLog.warn(fmt::format("Error parsing price {}: {} for productId: {}", data["price"].ToText(), error.what(),
                                   GetText(data, "productId").value_or("")));
        return std::nullopt;
    }
}

static InAppPurchaseCommand InAppPurchase(const JsonValue& data) {
    return {{
        .inAppProductId = data["productId"].Text(),
        .cause = GetText(data, "cause"),
        .isoCurrencyCode = GetText(data, "currency"),
        .localizedPrice = GetPrice(data),
        .priceRaw = GetText(data, "priceRaw"),
        .orderId = GetText(data, "orderId"),
        .receiptId = GetText(data, "receiptId"),
    }};
}

static ServerRewardsCommand RewardItems(const JsonValue& data) {
    ServerRewardsCommand command;
    for (const auto& [itemId, amount] : data.Members()) RewardUtils::SafeAddReward(command.rewards, itemId, GetInt(amount));
    return command;
}

static void Execute(const CommandContext& game, CommandsModule& commands, PlayerChanges& changes, const ServerCommandDto& dto) {
    auto run = [&](auto command) {
        changes.InOneSave([&] {
            commands.ExecuteOrFail(command);
            commands.ExecuteOrFail(ServerCommandExecuted{dto.id});
        });
    };
    if (game.player().serverCommands.IsExecuted(dto.id)) serverLog.error("Already executed command " + dto.id);
    else if (dto.name == "inAppPurchase") run(InAppPurchase(dto.data));
    else if (dto.name == "rewardItems") run(RewardItems(dto.data));
    else if (dto.name == "assignTntGroup") run(ServerAssignTntGroupCommand{GetInt(dto.data["tntId"]), GetInt(dto.data["groupId"])});
    else serverLog.warn(fmt::format("Unknown command: {}, ignoring", dto.name));
}

void ServerCommands::ParseAndExecute(const CommandContext& game, CommandsModule& commands, PlayerChanges& changes,
                                     const JsonValue& record) {
    ServerCommandDto dto;
    try {
        ReadJson(record, dto);
        Execute(game, commands, changes, dto);
    } catch (const std::exception& error) {
        serverLog.error(fmt::format("Command {} {}: {}", dto.id, dto.name, error.what()));
    }
}
