#include "foundation/Log.h"
#include "engine/Errors.h"

std::string Log::With(std::string_view message, const std::exception_ptr& e) {
    return std::string(message) + " " + (e ? FullTextOf(e) : "");
}
