/*
 * Describes a paint for one weapon, with its look and its shop data.
 */
#pragma once

#include "game/catalogue/WeaponParamsObj.h"

namespace tess {

class WSkinDescObj : public CatalogueRecord {
    RECORD(WSkinDescObj, CatalogueRecord)

public:
    std::string title;
    // GameCatalogue::isPaintFor reads the id through this reference, so it must be set.
    Asset<WeaponParamsObj> weaponParams;    // the weapon that the skin belongs to
    TexureRef icon;
    MaterialRef material;
    int price = 0;
    bool hidden = false;
    CaseType caseType = CaseType::none;
};

}
