#pragma once

#include "game/catalogue/ItemDescObj.h"

namespace tess {

// A case holds one of several things; the server draws which.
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
