#include "game/server/NewThings.h"

#include "engine/base/Clock.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

namespace tess {

namespace {

template<class Number>
void carryAll(InventarType kind, const List<Number>& before, const List<Number>& now, double nothing) {
    for (size_t i = 0; i < now.size(); ++i) {
        const bool wasThere = static_cast<double>(before[i]) > nothing;
        if (!wasThere && static_cast<double>(now[i]) > nothing) Tess::IS->carryNew({kind, static_cast<int>(i)});
    }
}

}

NewThings::NewThings()
    : weapons_(Tess::GPS->inventarWeapons), items_(Tess::GPS->inventarItems), rented_(Tess::GPS->inventarSpecItems) {}

void NewThings::carry() const {
    const PlayerGoods& now = *Tess::GPS;
    carryAll(InventarType::weapons, weapons_, now.inventarWeapons, 0);
    carryAll(InventarType::items, items_, now.inventarItems, 0);
    carryAll(InventarType::spec, rented_, now.inventarSpecItems, gameTime());    // a rent may have run out before
}

}
