#pragma once
#include <functional>
#include <string>
#include "engine/Fields.h"

// Information about hardware and operating system. Empty or 0 if unknown.
struct Machine {
    std::string model;                    // "ThinkPad X1"
    std::string system, systemFamily;     // "Linux 6.1.0", "Linux"
    std::string processor;                // "x86_64"
    int processors = 0, megahertz = 0;    // number of processors, and their speed
    int megabytes = 0;                    // size of the memory
    std::string card, cardVendor;         // the GPU: "Mesa Intel(R) UHD Graphics 620", "Intel"
    std::string cardLibrary, cardVersion; // "opengles2", "OpenGL ES 3.2 Mesa 22.3.6"
    FIELDS(model, system, systemFamily, processor, processors, megahertz, megabytes, card, cardVendor, cardLibrary, cardVersion)
    static void Ask(std::function<void(const Machine&)> onAnswer); // calls onAnswer immediately, in a browser a moment later
};
