#pragma once
#include <string_view>

// The name of a type without its namespace: TypeName<BankPopup>() is "BankPopup".
template<class T> constexpr std::string_view TypeName() {
    std::string_view name = __PRETTY_FUNCTION__;
    name = name.substr(name.find("T = ") + 4);
    name.remove_suffix(1);
    size_t end = name.find('<');
    size_t colon = name.substr(0, end).rfind(':');
    return colon == std::string_view::npos ? name : name.substr(colon + 1);
}
