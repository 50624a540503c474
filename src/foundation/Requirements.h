#pragma once
#include <concepts>
#include <string>
#include <string_view>
#include <vector>
#include "engine/Errors.h"
#include "engine/Ref.h"

class Component;
class SceneObject;

// Checks for conditions that must be true. The hard ones throw an error with the caller's message; the soft ones only log a warning, for
// things that a template left out. A message may be a function, which is called only if the check fails.
//
// A Ref to a destroyed object counts as missing.
namespace Requirements {

template<class Message> std::string TextOf(Message&& message) {
    if constexpr (std::invocable<Message>) return std::string(message());
    else return std::string(message);
}

template<class Message> void Require(bool condition, Message&& failMessage) {
    if (!condition) throw InvalidOperationError(TextOf(failMessage));
}
template<class Message> void TrueOrFail(bool condition, Message&& failMessage) { Require(condition, failMessage); }
template<class Message> void FalseOrFail(bool condition, Message&& failMessage) { Require(!condition, failMessage); }

// Returns the value that it was given, like the soft checks below.
template<class T, class Message> T RequireNotNull(T&& value, Message&& nullFailMessage) {
    if (!value) throw NullReferenceError(TextOf(nullFailMessage));
    return std::forward<T>(value);
}

std::string GetObjectPath(const SceneObject* context); // "Town > Popups > BankPopup"
std::string GetObjectPath(const Component* context);
inline std::string GetObjectPath(std::nullptr_t) { return "<null>"; }
void WarnMissing(const std::string& text);

template<class T, class Context> T SoftRequireNotNull(T&& value, std::string_view nullFailMessage, const Context& context) {
    if (!value) WarnMissing(std::string(nullFailMessage) + " Path: " + GetObjectPath(context));
    return std::forward<T>(value);
}
template<class T, class Context>
const std::vector<T>& SoftRequireNotNulls(const std::vector<T>& collection, std::string_view propertyName, const Context& context) {
    for (size_t i = 0; i < collection.size(); ++i)
        if (!collection[i])
            WarnMissing("Element " + std::string(propertyName) + "[" + std::to_string(i) + "] is null, path: " + GetObjectPath(context));
    return collection;
}

}
