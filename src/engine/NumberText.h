#pragma once
#include <string_view>

// The one place where a text becomes a floating number, the same in every language and on every machine.
// Exactly: sign "-", digits with or without a point, an exponent. No blanks, no words. False when it is none, or too big.
namespace NumberText {

bool Read(std::string_view text, double& value);
bool Read(std::string_view text, float& value);

}
