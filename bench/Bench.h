#pragma once

#include <chrono>
#include <functional>
#include <string>

// Measurements of what players wait for. Each prints a row: NAME FIGURE UNIT, baseline FIGURE, ratio R, aim A. The
// baseline is measured in the same run, since machines differ and are noisy; where the aim is a time or a size, that is
// the baseline and the aim is 1.
//
//     const Bench frame("frame of 10,000 objects", [] {
//         return Row{medianMilliseconds([] { … }), "ms", 0.1};
//     });
namespace tess::bench {

struct Row {
    double figure;
    std::string unit;
    double baseline;
    double aim = 1;
};

struct Bench {
    Bench(std::string name, std::function<Row()> run);
};

// Each returns the median of five runs; `prepare` is not measured.
double median(const std::function<double()>& measure);
double medianMilliseconds(const std::function<void()>& run, const std::function<void()>& prepare = {});

// Processor time of the calling thread. It hardly depends on what else the machine does, and it limits a frame where
// no graphics card draws.
double coreMilliseconds(const std::function<void()>& run);

// Keeps the compiler from leaving out what has no visible result.
template<class T>
void use(const T& value) {
    asm volatile("" : : "g"(&value) : "memory");
}

}
