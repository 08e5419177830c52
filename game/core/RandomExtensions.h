#pragma once

#include "engine/base/List.h"
#include "engine/base/Random.h"

#include <cstdint>
#include <utility>

namespace tess {

class RandomExtensions {
public:
    // Shuffles with a new random seed in each call.
    template<class T>
    static List<T>& Shuffle(List<T>& items) {
        Random source;
        for (int left = static_cast<int>(items.size()); left > 1; --left)
            std::swap(items[left - 1], items[source.whole(0, left)]);
        return items;
    }
    // Shuffles by the code: the same code always gives the same order.
    template<class T>
    static List<T>& ShuffleCode(List<T>& items, uint32_t code) {
        for (size_t i = items.size(); i-- > 1;) {
            std::swap(items[i], items[code % items.size()]);
            code = (code * 25173 + 13849) & 0xffff;
        }
        return items;
    }
};

}
