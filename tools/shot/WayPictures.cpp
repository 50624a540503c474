#include "tools/shot/WayPictures.h"
#include "engine/draw/SceneDrawing.h"
#include "tests/helpers/TempFolder.h"
#include "tools/shot/Stage.h"

void DrawWay(const Way& way, const WayPictures& pictures) {
    const TempFolder folder;
    BeginWindow(pictures.width, pictures.height);
    int errors = 0;
    {
        WayRun run(way, folder.Text(), pictures.options);
        int number = 0;
        run.player.onShow = [&](const std::string& moment) {
            pictures.save(fmt::format("{}-{:02}-{}", way.name, ++number, moment),
                          SceneDrawing::DrawPicture(pictures.width, pictures.height));
        };
        std::puts(run.Play().c_str());
        errors = run.session.errors;
    }
    if (errors > 0) throw Error("Errors were logged during the playthrough");
}
