// Turns off optimization for the code of tests and tools, where it isn't worth the compile time. This file is included after the
// precompiled headers, so their inline functions are still optimized. That matters because the linker keeps only one copy of
// each inline function, and the game's libraries may use that copy, too.
#pragma clang optimize off
