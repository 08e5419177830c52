#include "bench/Battles.h"
#include "bench/Bench.h"
#include "bench/Fight.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <vector>

namespace tess::bench {

namespace {

struct Named {
    std::string name;
    std::function<Row()> run;
};
std::vector<Named>& all() {
    static auto& all = *new std::vector<Named>;
    return all;
}

}

Bench::Bench(std::string name, std::function<Row()> run) { all().push_back({std::move(name), std::move(run)}); }

double median(const std::function<double()>& measure) {
    std::array<double, 5> runs;
    for (double& run : runs) run = measure();
    std::sort(runs.begin(), runs.end());
    return runs[runs.size() / 2];
}

double coreMilliseconds(const std::function<void()>& run) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
    };
    const double start = now();
    run();
    return now() - start;
}

double medianMilliseconds(const std::function<void()>& run, const std::function<void()>& prepare) {
    return median([&] {
        if (prepare) prepare();
        auto start = std::chrono::steady_clock::now();
        run();
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    });
}

}

// tessora-bench [WORD]: all rows, or those whose name holds the word.
// tessora-bench --battles [MINUTES [WORD]]: the slowest frames of so many minutes of battles, or of those whose name holds the word.
// With --battles-alone all others are bots, and the machine may be busy.
// tessora-bench --record-fight: writes fight.recording anew, for when avatars send something else.
int main(int count, char** arguments) {
    using namespace tess::bench;
    std::string word = count > 1 ? arguments[1] : "";
    if (word == "--record-fight") return recordFight();
    if (word == "--fight-memory") return printFightMemory();
    if (word == "--battles" || word == "--battles-alone")
        return playBattles(count > 2 ? std::stod(arguments[2]) : 10, count > 3 ? arguments[3] : "", word != "--battles");
    if (word == "--join-battle" && count == 5) return joinBattle(arguments[2], arguments[3], arguments[4]);
    if (word == "--join-fight" && count == 4) return joinFight(std::stoi(arguments[2]), std::stoi(arguments[3]));
    std::sort(all().begin(), all().end(), [](const Named& a, const Named& b) { return a.name < b.name; });
    for (const Named& bench : all()) {
        if (bench.name.find(word) == std::string::npos) continue;
        Row row = bench.run();
        std::printf("%s %.4g %s, baseline %.4g, ratio %.2f, aim %.4g\n", bench.name.c_str(), row.figure, row.unit.c_str(),
                    row.baseline, row.figure / row.baseline, row.aim);
        std::fflush(stdout);
    }
}
