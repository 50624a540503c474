// Included after the precompiled headers and before the code of tests and tools, which isn't worth optimizing. Inline functions
// of the precompiled headers are still optimized: the linker keeps only one copy of each, and the libraries use that copy, too.
#pragma clang optimize off
