#pragma once

#include "engine/base/Asset.h"

#include <functional>
#include <unordered_map>

namespace tess {

// Assets by catalogue number, each loaded once. An asset that can't be found yet is looked for again at the next call.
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
    static constexpr int Length = 300;    // more than any catalogue has

private:
    GetItemFunction getter_;
    std::unordered_map<int, Asset<T>> hash_;
};

}
