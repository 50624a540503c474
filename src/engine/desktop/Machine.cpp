#include "engine/Machine.h"
#include <SDL.h>
#include <SDL_opengl.h>
#include <cstdlib>
#include <fstream>
#include <sys/utsname.h>
#include <thread>
#include "engine/draw/Window.h"

static std::string FirstLine(const char* file) { // empty if there is no such file: only Linux has these files
    std::ifstream stream(file);
    std::string line;
    std::getline(stream, line);
    return line;
}

static void DescribeCard(Machine& machine) {
    SDL_RendererInfo renderer{};
    if (!Window::Renderer() || SDL_GetRendererInfo(Window::Renderer(), &renderer) != 0) return;
    machine.cardLibrary = renderer.name;
    const auto getString = reinterpret_cast<decltype(&glGetString)>(SDL_GL_GetProcAddress("glGetString"));
    if (!getString) return; // SDL doesn't draw with OpenGL
    for (auto& [text, name] : {std::pair(&machine.card, GL_RENDERER), {&machine.cardVendor, GL_VENDOR}, {&machine.cardVersion, GL_VERSION}})
        if (const GLubyte* value = getString(static_cast<GLenum>(name))) *text = reinterpret_cast<const char*>(value);
}

void Machine::Ask(std::function<void(const Machine&)> onAnswer) {
    utsname system{};
    uname(&system);
    Machine machine{.model = FirstLine("/sys/class/dmi/id/product_name"),
                    .system = std::string(system.sysname) + " " + system.release,
                    .systemFamily = system.sysname,
                    .processor = system.machine,
                    .processors = static_cast<int>(std::thread::hardware_concurrency()),
                    .megahertz = std::atoi(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq").c_str()) / 1000,
                    .megabytes = SDL_GetSystemRAM()};
    DescribeCard(machine);
    onAnswer(machine);
}
