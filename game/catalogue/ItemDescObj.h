#pragma once

#include "game/catalogue/CatalogueRecord.h"
#include "game/catalogue/kinds.h"
#include "game/core/references.h"

namespace tess {

// An item that is used up, or rented for a time.
class ItemDescObj : public CatalogueRecord {
    RECORD(ItemDescObj, CatalogueRecord)

public:
    std::string desc;
    int page = 0;    // page of the shop; a player must unlock its items in their order
    TexureRef r;
    GORef go;
    int order = 0;
    int needLevel = 0;
    List<int> values;
    ShopItemType itemType = ShopItemType::none;
    bool damn = false;    // only zombies can use the item
    bool availInDM = false;
    bool Hidden = false;
    List<int> maxUseCnt{2, 6};
    int price = 0;          // in coins
    List<int> rentprice;    // prices for a day, for a week and for good
    ArtifactType artifactType = ArtifactType::None;
    CaseType caseType = CaseType::none;
};

}
