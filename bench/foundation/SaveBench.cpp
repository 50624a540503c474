#include <cstdio>
#include <filesystem>
#include <fstream>
#include <benchmark/benchmark.h>
#include "engine/files/AtomicWrite.h"

// Measures writing a save, without making its text. The safe write waits until everything is on the disk, the plain one doesn't.

static const std::string path = (std::filesystem::temp_directory_path() / "save-bench").string();
static const std::string content(200'000, 's');

static void SafeWrite(benchmark::State& state) {
    for (auto _ : state) AtomicWrite(path, content);
    std::filesystem::remove(path);
}
static void WriteWithoutSync(benchmark::State& state) {
    for (auto _ : state) {
        std::ofstream(path + ".tmp", std::ios::binary) << content;
        std::filesystem::rename(path + ".tmp", path);
    }
    std::filesystem::remove(path);
}
BENCHMARK(SafeWrite)->Unit(benchmark::kMicrosecond)->UseRealTime()->MinTime(0.05)->Repetitions(10);
BENCHMARK(WriteWithoutSync)->Unit(benchmark::kMicrosecond)->UseRealTime()->MinTime(0.05)->Repetitions(10);
