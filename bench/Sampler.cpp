#include "bench/Sampler.h"

#include "engine/base/demangle.h"

#include <algorithm>
#include <csignal>
#include <dlfcn.h>
#include <execinfo.h>
#include <iterator>
#include <map>
#include <stdexcept>
#include <unistd.h>

namespace {

// The software renderer tells the unwinder about each program that it compiles, and both share a lock. A sample that is taken
// meanwhile would wait for ever.
thread_local volatile bool holdsLock = false;

void changeFrames(const char* function, void* frames) {
    holdsLock = true;
    reinterpret_cast<void (*)(void*)>(dlsym(RTLD_NEXT, function))(frames);
    holdsLock = false;
}

}

extern "C" void __register_frame(void* frames) { changeFrames("__register_frame", frames); }
extern "C" void __deregister_frame(void* frames) { changeFrames("__deregister_frame", frames); }

namespace tess::bench {

namespace {

Sampler* running = nullptr;

std::string nameOf(void* frame) {
    Dl_info info{};
    dladdr(frame, &info);
    if (!info.dli_fname) return "code made for drawing";
    if (info.dli_sname && std::string_view(info.dli_sname).starts_with("_Z")) {
        const std::string name = demangle(info.dli_sname);
        return name.substr(0, name.find('('));
    }
    const std::string module = info.dli_fname;
    return info.dli_sname ? info.dli_sname : module.substr(module.rfind('/') + 1);
}

}

Sampler::Sampler() : stacks_(4000) {
    void* first[2];
    backtrace(first, 2);    // loads what it needs, which a signal handler must not do
    running = this;
    struct sigaction action{};
    action.sa_handler = note;
    action.sa_flags = SA_RESTART;
    sigaction(SIGRTMIN + 3, &action, nullptr);
    sigevent event{};
    event.sigev_notify = SIGEV_THREAD_ID;
    event.sigev_signo = SIGRTMIN + 3;
    event._sigev_un._tid = gettid();
    if (timer_create(CLOCK_MONOTONIC, &event, &timer_)) throw std::runtime_error("no timer");
    const itimerspec millisecond{{0, 1'000'000}, {0, 1'000'000}};
    timer_settime(timer_, 0, &millisecond, nullptr);
}

Sampler::~Sampler() {
    timer_delete(timer_);
    signal(SIGRTMIN + 3, SIG_IGN);
    running = nullptr;
}

void Sampler::note(int) {
    if (!running || holdsLock || running->count_ >= running->stacks_.size()) return;
    Stack& stack = running->stacks_[running->count_];
    stack.depth = backtrace(stack.frames, std::size(stack.frames));
    ++running->count_;
}

std::string Sampler::busiest(const std::vector<Stack>& stacks) {
    struct Function {
        int samples = 0, depth = 0;
    };
    std::map<std::string, Function> functions;
    int all = 0;
    for (const Stack& stack : stacks) {
        std::vector<std::string> names;    // from the outermost one to that which was interrupted
        for (int frame = stack.depth - 1; frame >= 2; --frame) names.push_back(nameOf(stack.frames[frame]));
        if (std::ranges::find(names, "pthread_cond_wait") != names.end()) continue;    // the thread waits for the picture
        ++all;
        for (size_t depth = 0; depth < names.size(); ++depth) {
            if (std::find(names.begin(), names.begin() + depth, names[depth]) != names.begin() + depth) continue;
            Function& function = functions[names[depth]];
            ++function.samples;
            function.depth += static_cast<int>(depth);
        }
    }
    std::vector<std::pair<std::string, Function>> sorted(functions.begin(), functions.end());
    auto percentOf = [all](const auto& each) { return each.second.samples * 100 / all; };
    std::erase_if(sorted, [&](const auto& each) { return percentOf(each) < 12 || percentOf(each) > 95; });
    std::ranges::sort(sorted, {}, [](const auto& each) { return each.second.depth / each.second.samples; });
    std::string text;
    for (const auto& each : sorted) text += each.first + " " + std::to_string(percentOf(each)) + "  ";
    return text;
}

}
