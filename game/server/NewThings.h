#pragma once

#include "engine/base/List.h"

#include <cstdint>

namespace tess {

// Remembers what the player had before a purchase, a gift or a prize is booked into the profile. Things that are new to him go into a
// free place for battles.
class NewThings {
public:
    NewThings();
    void carry() const;

private:
    const List<int64_t> weapons_;
    const List<int> items_, rented_;
};

}
