/*
 * Runs the registered benchmarks and prints the CPU time of each, with its ratio to the reference
 * of the same subject. The reporter remembers reference times as they pass, so a ratio below 1
 * means faster than the reference.
 */
#pragma once

#include <benchmark/benchmark.h>
#include <cstdio>
#include <map>
#include <string>

// Prints each benchmark "subject/name" beside "subject/reference", which must come before it.
class RatioReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) {
            if (run.run_type == Run::RT_Aggregate && run.aggregate_name != "median")
                continue;
            std::string name = run.run_name.function_name;
            double time = run.GetAdjustedCPUTime();
            // A name without a slash is its own subject, because substr then takes all of it.
            std::string subject = name.substr(0, name.find('/'));
            if (name == subject + "/reference")
                references[subject] = time;
            // A subject without a reference gets 0 here, which leaves out the ratio below.
            double reference = references[subject];
            std::printf("%-52s %10.1f ns", name.c_str(), time);
            if (reference > 0 && name != subject + "/reference")
                std::printf("   %5.2f x reference", time / reference);
            std::printf("\n");
        }
    }

private:
    std::map<std::string, double> references;
};

inline int RunWithRatios(int argc, char** argv)
{
    benchmark::Initialize(&argc, argv);
    RatioReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    return 0;
}
