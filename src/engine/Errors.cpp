#include "engine/Errors.h"

std::string MessageOf(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
        return "no error";
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
        return "unknown error";
    }
}

static std::string Join(const std::vector<std::exception_ptr>& errors) {
    std::string text = "Several errors:";
    for (auto& error : errors) text += " (" + MessageOf(error) + ")";
    return text;
}

AggregateError::AggregateError(std::vector<std::exception_ptr> list) : Error(Join(list)), errors(std::move(list)) {}
