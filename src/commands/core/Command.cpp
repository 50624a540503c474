#include "commands/core/Command.h"

std::string ArgText(const std::vector<Reward>& rewards, std::string_view separator) {
    std::string text;
    for (const Reward& reward : rewards) text += (text.empty() ? "" : std::string(separator)) + reward.ToString();
    return text;
}
