#pragma once
#include <stdexcept>
#include <string>
#include <vector>

// The kinds of errors that the game tells apart. A broken promise throws one of these with a message that a player's log
// can explain; an expected failure is a value (see foundation/Either.h).
// clang-format off
struct Error : std::runtime_error { using std::runtime_error::runtime_error; };

struct InvalidOperationError : Error { using Error::Error; };       // not in this state
struct ArgumentError : Error { using Error::Error; };
struct OutOfRangeError : ArgumentError { using ArgumentError::ArgumentError; };
struct NullReferenceError : Error { using Error::Error; };          // nothing there, or it is gone
// clang-format on
struct IoError : Error {                                            // code: errno, 0 when there is none
    explicit IoError(const std::string& message, int code = 0) : Error(message), code(code) {}
    int code;
};
struct JsonError : Error {
    using Error::Error;
};

// Whoever waits for something that will never come gets this one. A task that ends with it ends quietly.
struct CancelledError : Error {
    CancelledError() : Error("A task was canceled.") {}
};

// Several things went wrong at once.
struct AggregateError : Error {
    explicit AggregateError(std::vector<std::exception_ptr> errors);
    std::vector<std::exception_ptr> errors;
};

std::string MessageOf(const std::exception_ptr& error);             // "unknown error" for what is no std::exception
std::string FullTextOf(const std::exception_ptr& error);            // with its type: "JsonError: line 3: a comma is missing"
