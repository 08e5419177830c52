/*
 * A catalogue row for one piece of dress, with its group, its price and the level it needs.
 */
#pragma once

#include "game/catalogue/CatalogueRecord.h"
#include "game/catalogue/kinds.h"
#include "game/core/references.h"

namespace tess {

class DressDescObj : public CatalogueRecord {
    RECORD(DressDescObj, CatalogueRecord)

public:
    std::string title;
    TexureRef r;
    GORef go;
    int needLevel = 0;
    DressGroup group = DressGroup::head;
    bool hidden = false;
    int price = 0;
    CaseType caseType = CaseType::none;

    /* Belongs to the class, not to a row: one fixed order of six groups, from head to shoulder. */
    static constexpr DressGroup drawItemsOrder[] = {DressGroup::head,    DressGroup::body, DressGroup::spine,
                                                    DressGroup::forearm, DressGroup::foot, DressGroup::shoulder};
};

}
