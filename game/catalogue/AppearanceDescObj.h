#pragma once

#include "game/catalogue/DressDescObj.h"
#include "game/catalogue/SkinDescObj.h"
#include "game/catalogue/WeaponParamsObj.h"

namespace tess {

// A look of a character.
class AppearanceDescObj : public CatalogueRecord {
    RECORD(AppearanceDescObj, CatalogueRecord)

public:
    std::string desc;
    Asset<SkinDescObj> skin;
    Asset<DressDescObj> dress;
    List<Asset<WeaponParamsObj>> weapons;    // a melee weapon first, then a gun
};

}
