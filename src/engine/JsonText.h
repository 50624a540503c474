#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// How single values look in JSON: shared by everything that writes or reads it.
namespace JsonText {

void AppendText(std::string& out, std::string_view text);       // quoted; bytes that are no UTF-8 become U+FFFD
void AppendNumber(std::string& out, double value);              // the shortest text that reads back the same; whole: "2.0"
void AppendNumber(std::string& out, float value);               // NaN and the infinities: null
void AppendInteger(std::string& out, int64_t value);
void AppendInteger(std::string& out, uint64_t value);

// Reads a text from behind its opening quote; answers a view of the source when nothing in it is escaped, else of store.
// Moves at behind the closing quote. Throws a plain reason ("text is not closed") as const char*.
std::string_view ReadText(const char*& at, const char* end, std::string& store);

// A JSON number from at; moves at behind it. Answers whether it is whole and fits 64 bits (then integer holds it).
bool ReadNumber(const char*& at, const char* end, int64_t& integer, double& number);

}
