#pragma once

#include "game/catalogue/ItemDescObj.h"

namespace tess {

// Holds one of several things; the server draws it.
class CaseDescObj : public ItemDescObj {
    RECORD(CaseDescObj, ItemDescObj)

public:
    struct CaseDropDesc {
        Asset<CatalogueRecord> item;
        int cnt = 1;
        static void describe(Describe<CaseDropDesc>& drop);
    };

    bool needKey = false;
    List<CaseDropDesc> items;
};

}
