#pragma once

#include "game/core/Tess.h"
#include "game/rules/Battle.h"

#include <map>

namespace tess {

// A lost connection removes all networked objects, and the reconnect brings them back. This table has what this client goes on knowing of
// the removed ones, by network id. It is emptied with each battle, since other objects have the same ids in the next one.
template<class Memory>
std::map<int, Memory>& removed() {
    static auto& memories = *new std::map<int, Memory>;    // objects may be destroyed after all other static ones
    static auto& battle = *new Ref<Battle>;
    if (!Tess::BCS || battle != Tess::BCS) memories.clear();
    battle = Tess::BCS;
    return memories;
}

}
