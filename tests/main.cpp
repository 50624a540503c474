#define DOCTEST_CONFIG_IMPLEMENT
#include <cstdlib>
#include <doctest/doctest.h>
#include "tests/helpers/FreshDataFolder.h"

// The tests expect English texts, but the game reads the system's language, even before main().
[[gnu::constructor(101)]] static void UseEnglish() {
    for (const char* name : {"LC_ALL", "LANG"}) setenv(name, "C.UTF-8", 1);
    unsetenv("LANGUAGE");
}

int main(int count, char** words) {
    const FreshDataFolder data;
    return doctest::Context(count, words).run();
}
