#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <benchmark/benchmark.h>

// The fastest of many repetitions of each benchmark. The benchmarks take turns, because other programs disturb only some of the
// repetitions.
//
//     BENCHMARK(Move)->Repetitions(20);
//     const auto microseconds = Quietest::Run();
//     microseconds.at("Move")
struct Quietest : benchmark::BenchmarkReporter {
    static std::map<std::string, double> Run() {
        std::string name = "bench", inTurn = "--benchmark_enable_random_interleaving=true";
        char* words[] = {name.data(), inTurn.data(), nullptr};
        int count = 2;
        benchmark::Initialize(&count, words);
        Quietest quietest;
        benchmark::RunSpecifiedBenchmarks(&quietest);
        return quietest.times;
    }
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<BenchmarkReporter::Run>& runs) override {
        for (auto& run : runs) {
            if (run.run_type != BenchmarkReporter::Run::RT_Iteration) continue;
            double& time = times.try_emplace(run.run_name.function_name, 1e9).first->second;
            const bool isRealTime = run.run_name.time_type == "real_time"; // the benchmark has UseRealTime()
            time = std::min(time, isRealTime ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime());
        }
    }

private:
    std::map<std::string, double> times;
};
