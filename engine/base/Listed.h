#pragma once

#include <cstddef>
#include <mutex>
#include <vector>

namespace tess {

// Keeps a list of all living objects of the class T, which derives from it. Several threads may make such objects.
template<class T>
class Listed {
public:
    // `visit` must neither make nor delete such objects.
    template<class Visit>
    static void forEach(Visit visit) {
        Living& list = all();
        const std::lock_guard lock(list.mutex);
        for (Listed* one : list.objects) visit(static_cast<T&>(*one));
    }

protected:
    Listed() {
        Living& list = all();
        const std::lock_guard lock(list.mutex);
        place_ = list.objects.size();
        list.objects.push_back(this);
    }
    Listed(const Listed&) : Listed() {}
    Listed& operator=(const Listed&) { return *this; }
    ~Listed() {
        Living& list = all();
        const std::lock_guard lock(list.mutex);
        list.objects.back()->place_ = place_;
        list.objects[place_] = list.objects.back();
        list.objects.pop_back();
    }

private:
    struct Living {
        std::mutex mutex;
        std::vector<Listed*> objects;
    };
    static Living& all() {
        static Living& all = *new Living;
        return all;
    }
    size_t place_ = 0;
};

}
