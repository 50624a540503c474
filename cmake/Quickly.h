// Included after the precompiled headers and before the code of tests and tools, which isn't worth optimizing. Functions in the
// precompiled headers are still optimized, because the linker may use the same copies for the libraries.
#pragma clang optimize off
