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
    MaterialRef go;        // material of a zombie
    MaterialRef goBlue;    // material of a human
    int needLevel = 0;
    Vector3 headScale{1};
    bool plain = false;    // every player has this skin; avatars wear it in many colours to be told apart
    int price = 0;
    bool hidden = false;
    CaseType caseType = CaseType::none;
};

}
