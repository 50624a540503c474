#pragma once
#include <string_view>

// Converts text to floating-point numbers. All code uses this, so that the result is the same on every machine and in every language.
// Accepts an optional "-", digits with or without a decimal point, and an optional exponent; no whitespace, "inf" or "nan". Returns false
// for any other text, and for numbers that are too large.
namespace NumberText {

bool Read(std::string_view text, double& value);
bool Read(std::string_view text, float& value);

}
