#include "game/ui/pictures.h"

#include "game/core/Tess.h"
#include "game/server/InventoryScript.h"

namespace tess {

namespace {

template<class Record>
Name nameIn(const List<Asset<Record>>& catalogue, int number) {
    bool known = number >= 0 && static_cast<size_t>(number) < catalogue.size();
    return known ? Name(catalogue[number]->name()) : Name();
}

}

Name pictureOf(const FastInventar& thing) {
    if (!Tess::IS) return {};
    if (thing.is(InventarType::weapons)) return nameIn(Tess::IS->weaponParams, thing.Num);
    if (thing.is(InventarType::items)) return nameIn(Tess::IS->itemDesc, thing.Num);
    if (thing.is(InventarType::spec)) return nameIn(Tess::IS->specItemDesc, thing.Num);
    return {};
}

Name pictureOfCard(int card) { return Tess::IS ? nameIn(Tess::IS->cardParams, card) : Name(); }

}
