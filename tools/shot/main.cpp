// Draws any template or scene as a picture, without a display.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sys/wait.h>
#include <unistd.h>
#include "app/Features.h"
#include "engine/Engine.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/files/Content.h"
#include "engine/files/Resources.h"
#include "engine/scene/World.h"
#include "tests/helpers/FreshDataFolder.h"
#include "tools/Help.h"
#include "tools/shot/Order.h"
#include "tools/shot/Pieces.h"
#include "tools/shot/RoomPictures.h"
#include "tools/shot/Samples.h"
#include "tools/shot/Sheet.h"
#include "tools/shot/Stage.h"
#include "tools/shot/WayPictures.h"
#include "ui/nls/NLS.h"

namespace fs = std::filesystem;

static const char* help = R"(./run shot NAME … [--size 1920x1080,…] [--at SECONDS,…] [--out FOLDER] [ru]

Saves pictures of screens. NAME is one of these:
  a template ("BankPopup") or a scene ("Town"); "WinScreen+events" shows the win screen during live events
  a scripted playthrough (tests/scenarios), which saves a picture of each screen: "tour" plays the first levels
  "gallery": all templates on one sheet. tools/shot/NAME.txt can list others
  "pieces": all pieces in colour, in grey, and as people without green cones see them
  "rooms": all rooms with all their choices

--size            window sizes; default: 1920x1080
--dpi             pixels per inch, default: 96; a phone's screen is --size 2532x1170 --dpi 480
--at              seconds after the screen has appeared; default: 1
--out             folder for the pictures; default: shots
--jump            place in the towns' story, such as "bakery", the house that is restored next. A wrong name lists all places
--server, --store address of the game server, and the store, for a playthrough
The last word may be a language: en ru de fr es lv it.
)";

static int faults = 0;

// Prints an error as one line and goes on with the other pictures.
template<class Call> static void Try(Call&& call) {
    try {
        call();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "shot: %s\n", error.what());
        ++faults;
    }
}

static void Save(const std::string& folder, const std::string& name, const Pixels& picture) {
    const std::string file = (fs::path(folder) / (name + ".png")).string();
    fs::create_directories(folder);
    if (!(std::ofstream(file, std::ios::binary) << EncodePng(picture) << std::flush)) throw IoError("Can't write " + file);
    std::puts(file.c_str());
}

// "Prefabs/UI/CurtainUI" → "Prefabs-UI-CurtainUI", or for Russian "Prefabs-UI-CurtainUI-ru".
static std::string FileName(std::string name, const Order& order) {
    std::ranges::replace(name, '/', '-');
    return order.lang && order.lang != Lang::en ? name + "-" + EnumName(*order.lang) : name;
}

static void DrawOne(const std::string& name, const Order& order) {
    for (auto [width, height] : order.sizes) {
        Stage stage(name, width, height);
        for (float moment : order.moments)
            Save(order.out, fmt::format("{}-{}x{}-{:.2f}", FileName(name, order), width, height, moment), stage.PictureAt(moment));
    }
}

static fs::path ListFile(const std::string& name) { return fs::path(__FILE__).parent_path() / (name + ".txt"); }

static std::vector<std::string> ReadList(const std::string& name) {
    std::vector<std::string> names;
    std::ifstream file(ListFile(name));
    for (std::string line; std::getline(file, line);) {
        if (line.empty() || line[0] == '#') continue;
        if (line[0] == '-') std::erase(names, line.substr(1));
        else if (!line.ends_with('*')) names.push_back(line);
        else
            for (auto& path : Resources::TemplatePaths())
                if (path.starts_with(line.substr(0, line.size() - 1))) names.push_back(path);
    }
    return names;
}

static void DrawList(const std::string& name, const Order& order) {
    Sheet sheet;
    size_t outside = 0;
    for (auto& one : ReadList(name))
        Try([&] {
            Stage stage(one, order.sizes[0].first, order.sizes[0].second);
            Pixels picture = stage.PictureAt(order.moments[0]);
            if (stage.HasSomethingToSee()) sheet.Add(one, picture, stage.Subject());
            for (auto& text : stage.TextsOutsideTheirBox()) {
                std::printf("%s: %s\n", one.c_str(), text.c_str());
                ++outside;
            }
        });
    Save(order.out, FileName(name, order), sheet.Draw());
    if (order.lang)
        std::printf("%s %s: %zu templates, %zu texts outside their box\n", name.c_str(), EnumName(*order.lang).c_str(), sheet.Count(),
                    outside);
    else std::printf("%s: %zu templates\n", name.c_str(), sheet.Count());
}

// Draws a playthrough in several sizes, each in a process of its own, because files that the first game has loaded would change the next
// game. Returns whether this process has to draw `order`. The parent process returns false after its children have drawn all sizes.
static bool TakeOneSize(Order& order) {
    if (order.names.size() != 1 || !Way::Find(order.names[0]) || order.sizes.size() == 1) return true;
    for (const auto size : order.sizes) {
        const pid_t child = fork();
        if (child < 0) throw Error("No process can be started for the next size");
        if (child == 0) {
            order.sizes = {size};
            return true;
        }
        int status = 0;
        waitpid(child, &status, 0);
        if (status != 0) ++faults;
    }
    return false;
}

static void DrawWayInSizes(const Way& way, const Order& order) {
    if (order.lang) setenv("LANG", EnumName(*order.lang).c_str(), 1); // a new player gets the system's language
    for (auto [width, height] : order.sizes)
        DrawWay(way, {width,
                      height,
                      {.server = order.server, .store = order.store, .jump = order.jump},
                      [&, size = fmt::format("-{}x{}", width, height)](const std::string& name, const Pixels& picture) {
                          Save(order.out, FileName(name, order) + size, picture);
                      }});
}

int main(int count, char** words) {
    if (PrintedHelp(count, words, help)) return 0;
    Try([&] {
        Order order = Order::Read(count, words);
        if (!TakeOneSize(order)) return;
        const FreshDataFolder data;
        EngineLog::SetPrinting(false); // the listener below prints only warnings and errors
        EngineLog::SetListener([](const LogLine& line) {
            if (line.level != LogLevel::info) std::fprintf(stderr, "shot: %s\n", line.ToString().c_str());
        });
        Engine::Start();
        Features::AddComponents();
        NLS::SetLang(order.lang.value_or(Lang::en));
        // Without SDL's signal handlers, Ctrl+C ends the program immediately.
        setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);
        Window::Open({"shot", 64, 64});
        Screen::SetDpi(order.dpi);
        if (!order.jump.empty() && !Way::Find(order.names[0])) JumpTo(order.jump);
        for (auto& name : order.names)
            Try([&] {
                if (const Way* way = Way::Find(name)) DrawWayInSizes(*way, order);
                else if (name == "rooms")
                    DrawRooms(order.sizes, [&](const std::string& picture, const Pixels& pixels) { Save(order.out, picture, pixels); });
                else if (name == "pieces") Save(order.out, name, DrawPieces());
                else if (fs::exists(ListFile(name))) DrawList(name, order);
                else DrawOne(name, order);
            });
        Content::Forget();
        World::Clear();
        Window::Close();
    });
    return faults ? 1 : 0;
}
