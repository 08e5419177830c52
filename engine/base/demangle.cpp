#include "engine/base/demangle.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace tess {

std::string demangle(const char* type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type, nullptr, nullptr, &status), std::free);
    std::string text = name ? name.get() : type;
    for (size_t at; (at = text.find("tess::")) != std::string::npos;) text.erase(at, 6);
    return text;
}

}
