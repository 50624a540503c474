#include "engine/Errors.h"
#include <cstdlib>
#include <cxxabi.h>
#include <memory>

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

std::string FullTextOf(const std::exception_ptr& error) {
    try {
        if (error) std::rethrow_exception(error);
        return "no error";
    } catch (...) {
        const char* name = abi::__cxa_current_exception_type()->name();
        std::unique_ptr<char, decltype(&std::free)> readable(abi::__cxa_demangle(name, nullptr, nullptr, nullptr), std::free);
        return std::string(readable ? readable.get() : name) + ": " + MessageOf(error);
    }
}

static std::string Join(const std::vector<std::exception_ptr>& errors) {
    std::string text = "Several errors:";
    for (auto& error : errors) text += " (" + MessageOf(error) + ")";
    return text;
}

AggregateError::AggregateError(std::vector<std::exception_ptr> list) : Error(Join(list)), errors(std::move(list)) {}
