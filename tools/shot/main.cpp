// Draws templates as pictures, without a display:
//
//     ./run shot DemoPopup --size 1920x1080,1280x960 --at 0.1,1 --out shots
//     ./run shot gallery
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/GlobalRandom.h"
#include "engine/Resources.h"
#include "engine/draw/Image.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/scene/World.h"

namespace fs = std::filesystem;

struct Order {
    std::vector<std::string> names;
    std::vector<std::pair<int, int>> sizes = {{1920, 1080}};
    std::vector<float> moments = {1};
    std::string out = "shots";
};

static std::vector<std::string> Split(const std::string& text, char sign) {
    std::vector<std::string> parts;
    std::stringstream stream(text);
    for (std::string part; std::getline(stream, part, sign);) parts.push_back(part);
    return parts;
}

static Order ReadOrder(int count, char** words) {
    Order order;
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        auto value = [&] {
            if (i + 1 == count) throw ArgumentError(word + " needs a value");
            return std::string(words[++i]);
        };
        if (word == "--size") {
            order.sizes.clear();
            for (auto& size : Split(value(), ',')) {
                int width = 0, height = 0;
                if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 16 || height < 16 || width > 8192 || height > 8192)
                    throw ArgumentError("A size looks like 1920x1080, not " + size);
                order.sizes.emplace_back(width, height);
            }
        } else if (word == "--at") {
            order.moments.clear();
            for (auto& moment : Split(value(), ',')) order.moments.push_back(std::stof(moment));
        } else if (word == "--out") {
            order.out = value();
        } else {
            order.names.push_back(word);
        }
    }
    if (order.names.empty()) throw ArgumentError("What shall be drawn? ./run shot NAME [--size WxH,…] [--at SECONDS,…] [--out FOLDER]");
    return order;
}

// Templates stand on a canvas over the town, as most of them do in the game.
static SceneObject& PutOnStage(SceneObject& original) {
    SceneObject& stage = SceneObject::NewRect("Stage");
    stage.Add<Canvas>();
    SceneObject& ground = SceneObject::NewRect("ground", stage.transform);
    Image& picture = ground.Add<Image>();
    picture.sprite = SpriteRef(Sprite::Find("background-town"));
    float scale = std::max({1.0f, Screen::Size().x / 2400, Screen::Size().y / 1080});
    static_cast<RectTransform*>(ground.transform)->SetSizeDelta(Vec2{2400, 1080} * scale);
    original.Copy(stage.transform);
    return stage;
}

static void Draw(const std::string& name, const Order& order) {
    SceneObject* original = Resources::LoadTemplate(name);
    if (!original) throw ArgumentError("There is no template \"" + name + "\"");
    for (auto [width, height] : order.sizes) {
        Clock::Reset();
        SeedGlobalRandom(1);
        Screen::SetDeviceSize({static_cast<float>(width), static_cast<float>(height)});
        SceneObject& stage = PutOnStage(*original);
        for (float moment : order.moments) {
            while (Clock::Time() < moment - 1e-6) Engine::Frame(std::min(1.0 / 60, moment - Clock::Time()));
            std::string safe = name;
            std::ranges::replace(safe, '/', '-');
            std::string file = fmt::format("{}/{}-{}x{}-{:.2f}.png", order.out, safe, width, height, moment);
            fs::create_directories(order.out);
            std::ofstream(file, std::ios::binary) << EncodePng(SceneDrawing::DrawPicture(width, height));
            std::puts(file.c_str());
        }
        stage.Destroy();
        Engine::Frame(0);
    }
}

int main(int count, char** words) {
    int status = 0;
    try {
        Order order = ReadOrder(count, words);
        Engine::Start();
        Window::Open({"shot", 64, 64, false});
        for (auto& name : order.names) {
            try {
                Draw(name, order);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "shot: %s\n", error.what());
                status = 1;
            }
        }
        World::Clear();
        Window::Close();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "shot: %s\n", error.what());
        return 1;
    }
    return status;
}
