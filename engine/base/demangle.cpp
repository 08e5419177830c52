#include "engine/base/demangle.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace tess {

std::string demangle(const char* type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type, nullptr, nullptr, &status), std::free);
    std::string text = name ? name.get() : type;
    for (std::string_view noise : {"tess::", "(anonymous namespace)::"}) {
        for (size_t at; (at = text.find(noise)) != std::string::npos;) text.erase(at, noise.size());
    }
    return text;
}

}
