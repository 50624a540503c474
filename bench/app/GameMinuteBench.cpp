#include <cstdio>
#include <cstdlib>
#include <benchmark/benchmark.h>
#include "app/Features.h"
#include "bench/app/BusyCascade.h"
#include "bench/app/CompetitionScreens.h"
#include "bench/app/EditorStroke.h"
#include "bench/app/FirstFrame.h"
#include "bench/app/GemFever.h"
#include "bench/app/LongPlay.h"
#include "bench/app/Openings.h"
#include "bench/app/ReportCost.h"
#include "bench/app/TownStart.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/files/Resources.h"
#include "engine/motion/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Selectable.h"

// A minute of the game with a popup open, as tests play it: without a window, in frames of the greatest length (0.03 s).
static void GameMinute(benchmark::State& state) {
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    SceneObject& popup = Resources::LoadTemplate("LevelPopup")->Copy();
    for (Button* button : popup.GetAllInChildren<Button>()) Tweens::Scale(button->transform, 1.05f, 0.7f).SetLoops(-1, true);
    for (auto _ : state)
        for (int frame = 0; frame < 2000; ++frame) Engine::Frame(0.03);
    World::Clear();
}
BENCHMARK(GameMinute)->Iterations(20)->Unit(benchmark::kMillisecond);

struct OneLine : benchmark::BenchmarkReporter {
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (auto& run : runs) std::printf("game minute, headless: %.1f ms\n", run.GetAdjustedRealTime());
    }
};

bool Bench(int count, char** words) {
    if (count == 3 && std::string_view(words[1]) == "first-frame") {
        PlayFirstFrame(words[2]);
        return true;
    }
    if (count == 2 && std::string_view(words[1]) == "bare-window") {
        PlayBareWindow();
        return true;
    }
    if (count == 3 && std::string_view(words[1]) == "town-start") {
        PlayTownStart(words[2]);
        return true;
    }
    if (count == 2 && std::string_view(words[1]) == "play-openings") {
        PlayOpenings();
        return true;
    }
    if (count == 2 && std::string_view(words[1]) == "openings") return ShowOpenings(words[0]);
    if (count == 2 && std::string_view(words[1]) == "long-play") return ShowLongPlay();
    // ShowReportCost must be first: once the other benchmarks have deleted thousands of files, creating new ones is slow.
    bool isGood = ShowReportCost();
    isGood &= ShowFirstFrame(words[0]);
    isGood &= ShowTownStart(words[0]);
    OneLine reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    isGood &= ShowBusyCascade();
    isGood &= ShowGemFever();
    isGood &= ShowEditorStroke();
    isGood &= ShowCompetitions();
    for (const char* alone : {"openings", "long-play"}) // each runs in a new process, where nothing is loaded yet
        isGood &= std::system(fmt::format("'{}' {}", words[0], alone).c_str()) == 0;
    return isGood;
}
