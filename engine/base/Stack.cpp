#include "engine/base/Stack.h"

#include "engine/base/demangle.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <dlfcn.h>
#include <execinfo.h>

namespace tess {

namespace {

// The last throw of each thread. Only addresses are kept: names are looked up when someone logs them.
struct Throw {
    const void* thrown = nullptr;
    void* frames[40];
    int count = 0;
};
thread_local Throw lastThrow;

std::string describe(void* frame) {
    Dl_info info{};
    dladdr(frame, &info);
    if (info.dli_sname) return demangle(info.dli_sname);
    std::string module = info.dli_fname ? info.dli_fname : "?";
    char offset[32];
    std::snprintf(offset, sizeof offset, "+0x%zx", static_cast<char*>(frame) - static_cast<char*>(info.dli_fbase));
    return module.substr(module.rfind('/') + 1) + offset;
}

} // namespace

std::string stackOf(const std::exception& error) {
    std::string text;
    if (dynamic_cast<const void*>(&error) != lastThrow.thrown) return text;
    for (int i = 1; i < lastThrow.count; ++i) text += describe(lastThrow.frames[i]) + "\n";
    return text;
}

} // namespace tess

// Stands before the one of the C++ library, which it calls: that is the only moment at which the stack is still whole.
extern "C" [[noreturn]] void __cxa_throw(void* thrown, void* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, void*, void (*)(void*));
    static const auto next = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    tess::lastThrow.thrown = thrown;
    tess::lastThrow.count = backtrace(tess::lastThrow.frames, std::size(tess::lastThrow.frames));
    next(thrown, type, destroy);
    __builtin_unreachable();
}
