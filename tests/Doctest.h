#pragma once
#include <doctest/doctest.h>

// Included in every test: without this, a failed CHECK prints only the address of a const char*, not its text.
template<> struct doctest::StringMaker<const char*> {
    static String convert(const char* text) { return text ? text : "null"; }
};
