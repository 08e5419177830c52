#pragma once

#include <algorithm>
#include <stdexcept>
#include <vector>

namespace tess {

// The list type of game code and content: a std::vector whose [] throws on a bad index, so that a mistake ends only the
// handler that made it.
template<class T>
class List : public std::vector<T> {
public:
    using std::vector<T>::vector;
    List(std::vector<T> other) : std::vector<T>(std::move(other)) {}

    decltype(auto) operator[](size_t index) { return checked(*this, index); }
    decltype(auto) operator[](size_t index) const { return checked(*this, index); }

    bool contains(const T& item) const { return std::find(this->begin(), this->end(), item) != this->end(); }
    bool remove(const T& item) {
        auto found = std::find(this->begin(), this->end(), item);
        if (found == this->end()) return false;
        this->erase(found);
        return true;
    }

private:
    template<class Self>
    static decltype(auto) checked(Self& self, size_t index);
};

[[noreturn]] void throwBadIndex(size_t index, size_t size);

template<class T>
template<class Self>
decltype(auto) List<T>::checked(Self& self, size_t index) {
    if (index >= self.size()) throwBadIndex(index, self.size());
    using Vector = std::conditional_t<std::is_const_v<Self>, const std::vector<T>, std::vector<T>>;
    return static_cast<Vector&>(self)[index];
}

}
