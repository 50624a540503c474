#include <cstdio>
#include <cstdlib>
#include "app/AppComponents.h"
#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/draw/Window.h"
#include "engine/scene/World.h"

int main() {
    try {
        Engine::Start();
        AddAppComponentTypes();
        Window::Open({"Cloverbay"});
        if (!Window::HasDisplay() && !std::getenv("SDL_VIDEODRIVER")) {     // without a display the library draws for nobody
            std::fputs("There is no display to open a window on; ./run shot draws pictures without one.\n", stderr);
            return 1;
        }
        Content::LoadScene("Demo");
        while (Engine::Turn()) {}
        Content::Forget();
        World::Clear();
        Window::Close();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
