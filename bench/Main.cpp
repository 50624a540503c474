#include <cerrno>
#include <cstdio>
#include <exception>

// Each benchmark program defines this function. It prints what it measures and returns whether that is within its limits.
bool Bench(int count, char** words);

int main(int count, char** words) {
    try {
        return Bench(count, words) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", program_invocation_short_name, error.what());
        return 1;
    }
}
