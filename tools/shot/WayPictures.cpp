#include "tools/shot/WayPictures.h"
#include <filesystem>
#include <unistd.h>
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"

void DrawWay(const Way& way, const WayPictures& pictures) {
    namespace fs = std::filesystem;
    const fs::path folder = fs::temp_directory_path() / fmt::format("cloverbay-{}-{}", way.name, getpid());
    fs::remove_all(folder);
    Screen::SetDeviceSize({static_cast<float>(pictures.width), static_cast<float>(pictures.height)});
    int errors = 0;
    {
        WayRun run(way, folder, pictures.options);
        int number = 0;
        run.player.onShow = [&](const std::string& moment) {
            pictures.save(fmt::format("{}-{:02}-{}", way.name, ++number, moment), SceneDrawing::DrawPicture(pictures.width, pictures.height));
        };
        std::puts(run.Play().c_str());
        errors = run.session.errors;
    }
    fs::remove_all(folder);
    if (errors > 0) throw Error("Errors were logged on the way");
}
