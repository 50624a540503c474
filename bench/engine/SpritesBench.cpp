#include <SDL2/SDL.h>
#include <benchmark/benchmark.h>
#include <cstdio>
#include <cstdlib>
#include "engine/Engine.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"

// 2,000 sprites drawn through the scene's tree, beside the same triangles sent straight to the graphics library. Both are
// timed until a pixel of the finished frame can be read, on all cores together: so other programs hardly count. Ours may take
// 1.3 times as long.

static constexpr int columns = 50, rows = 40;
static constexpr float size = 0.4f;                             // of a piece of the board

static std::vector<SpriteRenderer*> MakeSprites() {
    const Sprite* looks[] = {Sprite::Find("star"), Sprite::Find("tulip")};
    if (!looks[0] || !looks[1]) throw Error("The pictures are missing: ninja art draws them");
    SceneObject::New("Camera").Add<Camera>().orthographicSize = 5;
    std::vector<SpriteRenderer*> sprites;
    for (int i = 0; i < columns * rows; ++i) {
        SceneObject& object = SceneObject::New("Sprite");
        object.transform->SetLocalPosition({static_cast<float>(i % columns - columns / 2) * 0.34f, static_cast<float>(i / columns - rows / 2) * 0.23f});
        object.transform->SetLocalScale(size);
        sprites.push_back(&object.Add<SpriteRenderer>());
        sprites.back()->sprite = looks[i % 2];
    }
    return sprites;
}

struct Triangles {
    SDL_Texture* texture = nullptr;
    std::vector<SDL_Vertex> corners;
};
static Triangles TrianglesOf(const std::vector<SpriteRenderer*>& sprites) {
    Triangles all;
    const Vec2 screen = Screen::DeviceSize();
    const float unit = screen.y / 10;                           // pixels; the camera shows ten from top to bottom
    for (SpriteRenderer* renderer : sprites) {
        const Sprite& sprite = *renderer->sprite.sprite;
        const float pixel = unit * size / SpriteRenderer::pixelsPerUnit;
        auto [texture, drawn] = sprite.For();
        all.texture = texture->handle;
        const Vec3 at = renderer->transform->Position();
        const float x = screen.x / 2 + at.x * unit - sprite.size.x / 2 * pixel + drawn->trim.x / drawn->scale * pixel;
        const float y = screen.y / 2 - at.y * unit - sprite.size.y / 2 * pixel + drawn->trim.y / drawn->scale * pixel;
        const Rect& page = drawn->place;
        const float w = static_cast<float>(texture->width), h = static_cast<float>(texture->height);
        auto corner = [&](float across, float down) {
            return SDL_Vertex{{x + across * page.width / drawn->scale * pixel, y + down * page.height / drawn->scale * pixel}, {255, 255, 255, 255},
                              {(page.x + across * page.width) / w, (page.y + down * page.height) / h}};
        };
        for (auto [across, down] : {std::pair{0, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}})
            all.corners.push_back(corner(static_cast<float>(across), static_cast<float>(down)));
    }
    return all;
}

static void Send(const Triangles& all) {
    SDL_SetRenderDrawColor(Window::Renderer(), 0, 0, 0, 255);
    SDL_RenderClear(Window::Renderer());
    SDL_RenderGeometry(Window::Renderer(), all.texture, all.corners.data(), static_cast<int>(all.corners.size()), nullptr, 0);
}

static std::vector<uint8_t> ReadPixels(int width, int height) {
    std::vector<uint8_t> pixels(static_cast<size_t>(width) * height * 4);
    const SDL_Rect place{0, 0, width, height};
    SDL_RenderReadPixels(Window::Renderer(), &place, SDL_PIXELFORMAT_ABGR8888, pixels.data(), width * 4);
    return pixels;
}

// How far apart two pictures are, on average, of 255.
static double Difference(const std::vector<uint8_t>& a, const std::vector<uint8_t>& b) {
    double sum = 0;
    for (size_t i = 0; i < a.size(); ++i) sum += std::abs(a[i] - b[i]);
    return sum / static_cast<double>(a.size());
}

static Triangles triangles;

static void ThroughTheTree(benchmark::State& state) {
    for (auto _ : state) SceneDrawing::Draw(), ReadPixels(1, 1);
}
static void StraightToTheLibrary(benchmark::State& state) {
    for (auto _ : state) Send(triangles), ReadPixels(1, 1);
}
BENCHMARK(ThroughTheTree)->Iterations(1)->Repetitions(300)->MeasureProcessCPUTime();
BENCHMARK(StraightToTheLibrary)->Iterations(1)->Repetitions(300)->MeasureProcessCPUTime();

// The quietest of many rounds.
struct Quietest : benchmark::BenchmarkReporter {
    std::map<std::string, double> times;
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (auto& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            double& time = times.try_emplace(run.run_name.function_name, 1e9).first->second;
            time = std::min(time, run.GetAdjustedCPUTime());
        }
    }
};

int main() {
    try {
        Engine::Start();
        Window::Open({"Sprites"});
        triangles = TrianglesOf(MakeSprites());
        SceneDrawing::Draw();
        const auto ours = ReadPixels(1920, 1080);
        Send(triangles);
        if (Difference(ours, ReadPixels(1920, 1080)) > 1) throw Error("The two don't draw the same picture");

        std::string name = "sprites", inTurn = "--benchmark_enable_random_interleaving=true";
        char* words[] = {name.data(), inTurn.data(), nullptr};
        int count = 2;
        benchmark::Initialize(&count, words);
        Quietest quietest;
        benchmark::RunSpecifiedBenchmarks(&quietest);
        const double ratio = quietest.times.at("ThroughTheTree") / quietest.times.at("StraightToTheLibrary");
        std::printf("sprites %d: ratio %.2f (at most 1.30)\n", columns * rows, ratio);
        return ratio > 1.3;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "sprites: %s\n", error.what());
        return 1;
    }
}
