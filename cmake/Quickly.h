// Put before the code of tests and tools, behind the precompiled headers: it isn't worth being optimized. What stands in those headers is,
// since the linker may take it for the libraries too.
#pragma clang optimize off
