#include "engine/base/List.h"

#include <string>

namespace tess {

void throwBadIndex(size_t index, size_t size) {
    throw std::out_of_range("index " + std::to_string(static_cast<ptrdiff_t>(index)) + " of a list of " +
                            std::to_string(size));
}

}
