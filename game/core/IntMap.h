/*
 * Adds reading with a default, writing through set and a text form to std::map, for values that
 * are kept by number.
 */
#pragma once

#include <map>
#include <string>

namespace tess {

// A map that returns a default value for a missing key, without adding the key.
template<class T>
class IntMap : public std::map<int, T> {
public:
    using std::map<int, T>::map;

    // Hides the operator of std::map and returns a copy, so an entry can't be changed through it;
    // use set for that. It also works on a const map.
    T operator[](int key) const {
        auto found = this->find(key);
        return found == this->end() ? T() : found->second;
    }
    void set(int key, T value) { this->insert_or_assign(key, value); }

    // Lists the entries by ascending key: {1: 10, 2: 20} gives "1 10, 2 20", and an IntHash gives
    // "1 True, 2 False". Other value types must be ones that std::to_string accepts.
    std::string ToString() const {
        std::string text;
        for (const auto& [key, value] : *this) {
            text += (text.empty() ? "" : ", ") + std::to_string(key) + " ";
            if constexpr (std::is_same_v<T, bool>)
                text += value ? "True" : "False";
            else
                text += std::to_string(value);
        }
        return text;
    }
};

using IntDict = IntMap<int>;
using IntHash = IntMap<bool>;

}
