#pragma once

#include "game/catalogue/CatalogueRecord.h"
#include "game/catalogue/kinds.h"
#include "game/core/references.h"

namespace tess {

class SkinDescObj : public CatalogueRecord {
    RECORD(SkinDescObj, CatalogueRecord)

public:
    int forCharacter = -1;
    std::string title;
    TexureRef r;
    MaterialRef go;        // as a zombie
    MaterialRef goBlue;    // as one of the people
    int needLevel = 0;
    Vector3 headScale{1};
    bool plain = false;    // what everybody has: comes in many colours, so that people differ
    int price = 0;
    bool hidden = false;
    CaseType caseType = CaseType::none;
};

}
