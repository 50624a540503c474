#pragma once
#include <stdexcept>
#include <string>
#include <vector>

// The error types that the game distinguishes. Wrong use of a function, a damaged file or a full disk throws one of these, with a message
// that makes sense in a player's log; expected failures are returned as values (see foundation/async/Either.h).
// clang-format off
struct Error : std::runtime_error { using std::runtime_error::runtime_error; };

struct InvalidOperationError : Error { using Error::Error; };       // not allowed in the current state
struct ArgumentError : Error { using Error::Error; };
struct OutOfRangeError : ArgumentError { using ArgumentError::ArgumentError; };
struct NullReferenceError : Error { using Error::Error; };          // a reference is empty, or its object has been destroyed
// clang-format on
struct IoError : Error { // code: errno, or 0 if there is none
    explicit IoError(const std::string& message, int code = 0) : Error(message), code(code) {}
    int code;
};
struct JsonError : Error {
    using Error::Error;
};

// Thrown in tasks that wait for something that is cancelled. A task that ends with this error isn't logged.
struct CancelledError : Error {
    CancelledError() : Error("A task was canceled.") {}
};

// Several errors, for instance of tasks that ran in parallel.
struct AggregateError : Error {
    explicit AggregateError(std::vector<std::exception_ptr> errors);
    std::vector<std::exception_ptr> errors;
};

std::string MessageOf(const std::exception_ptr& error);  // "unknown error" for anything but a std::exception
std::string FullTextOf(const std::exception_ptr& error); // type and message: "JsonError: 3:12: a colon was expected"
