#include "engine/base/Stack.h"

#include "engine/base/demangle.h"

#include <cstdio>
#include <dlfcn.h>
#include <execinfo.h>
#include <iterator>
#include <string_view>

namespace tess {

namespace {

// The last exception that each thread has thrown. It holds addresses only; their names are looked up when they are logged.
struct Throw {
    const void* thrown = nullptr;
    void* frames[40];
    int count = 0;
};
thread_local Throw lastThrow;

// Functions that aren't exported are shown as an offset in their module, for addr2line.
std::string placeOf(const void* frame, const Dl_info& info) {
    std::string module = info.dli_fname ? info.dli_fname : "?";
    char offset[32];
    std::snprintf(offset, sizeof offset, "+0x%zx", static_cast<const char*>(frame) - static_cast<char*>(info.dli_fbase));
    return module.substr(module.rfind('/') + 1) + offset;
}

}

std::string stackOf(const std::exception& error) {
    if (dynamic_cast<const void*>(&error) != lastThrow.thrown) return "";
    std::string text;
    size_t useful = 0;    // callers of our outermost function are left out
    for (int i = 1; i < lastThrow.count; ++i) {
        Dl_info info{};
        dladdr(lastThrow.frames[i], &info);
        bool ours = info.dli_sname && std::string_view(info.dli_sname).starts_with("_Z");
        text += (ours ? demangle(info.dli_sname) : placeOf(lastThrow.frames[i], info)) + "\n";
        if (ours) useful = text.size();
    }
    if (useful) text.resize(useful);
    return text;
}

}

// Replaces the function of the C++ library and then calls it: only at this moment is the stack still whole.
extern "C" [[noreturn]] void __cxa_throw(void* thrown, void* type, void (*destroy)(void*)) {
    using Throw = void (*)(void*, void*, void (*)(void*));
    static const auto next = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
    tess::lastThrow.thrown = thrown;
    tess::lastThrow.count = backtrace(tess::lastThrow.frames, std::size(tess::lastThrow.frames));
    next(thrown, type, destroy);
    __builtin_unreachable();
}
