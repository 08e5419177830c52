#pragma once

#include "engine/base/Asset.h"

#include <functional>
#include <unordered_map>

namespace tess {

// Assets by catalogue number, loaded once. What isn't there yet is asked for again.
template<class T>
class AssetLoader {
public:
    using GetItemFunction = Asset<T> (*)(int index);
    explicit AssetLoader(GetItemFunction getter) : getter_(getter) {}

    Asset<T> operator[](int index) {
        if (auto known = hash_.find(index); known != hash_.end()) return known->second;
        Asset<T> found = getter_(index);
        if (found) hash_.emplace(index, found);
        return found;
    }
    static constexpr int Length = 300;    // above every catalogue

private:
    GetItemFunction getter_;
    std::unordered_map<int, Asset<T>> hash_;
};

}
