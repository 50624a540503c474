#pragma once
#include <string>
#include <string_view>

// JSON text for the log: who logs in and how, signatures and receipts are blanked, and of a whole progress only the length
// is told. What is no JSON is told by its length, too.
std::string WithoutSecrets(std::string_view json);
