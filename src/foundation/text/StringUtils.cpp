#include "foundation/text/StringUtils.h"

std::string StringUtils::GetGroupedString(std::string_view input) {
    if (input.size() < 5) return std::string(input);
    // Only the digits at the end are grouped: "-12345" is "-12 345".
    const size_t lastOther = input.find_last_not_of("0123456789");
    const size_t firstDigit = lastOther == std::string_view::npos ? 0 : lastOther + 1;
    std::string grouped;
    for (size_t i = 0; i < input.size(); ++i) {
        if (i > 0 && i >= firstDigit && (input.size() - i) % 3 == 0) grouped += ' ';
        grouped += input[i];
    }
    return grouped;
}
