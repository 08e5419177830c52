#pragma once

#include <atomic>
#include <string>
#include <vector>

#include <ctime>

namespace tess::bench {

// Notes a thousand times a second which functions the thread is in that made the sampler.
class Sampler {
public:
    Sampler();
    ~Sampler();
    Sampler(const Sampler&) = delete;

    struct Stack {
        void* frames[40];
        int depth;
    };
    void forget() { count_ = 0; }
    std::vector<Stack> stacks() const { return {stacks_.begin(), stacks_.begin() + static_cast<ptrdiff_t>(count_.load())}; }
    // The functions that a good part of them is in, callers first, with that part in percent. Waiting doesn't count.
    static std::string busiest(const std::vector<Stack>& stacks);

private:
    static void note(int);

    timer_t timer_{};
    std::vector<Stack> stacks_;
    std::atomic<size_t> count_ = 0;
};

}
