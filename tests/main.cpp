#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>
#include "tests/helpers/FreshDataFolder.h"

int main(int count, char** words) {
    const FreshDataFolder data;
    return doctest::Context(count, words).run();
}
