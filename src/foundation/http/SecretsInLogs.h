#pragma once
#include <string>
#include <string_view>

// Returns a JSON text for the log, in which credentials, signatures and receipts are replaced by "***", and saved progress by its length.
// A text that isn't JSON is replaced by its length, too.
std::string WithoutSecrets(std::string_view json);
