#pragma once

#include "game/catalogue/CaseDescObj.h"
#include "game/catalogue/FastInventar.h"

#include <string>

namespace tess {

// The contents of cases. In the codes of prizes, `character` is a skin and `characterSkin` is a piece of clothing.
class CaseBox {
public:
    static FastInventar Find(CaseType type);       // the item that is this case
    static FastInventar FindKey(CaseType type);    // the item that opens it; none if it needs no key
    static List<FastInventar> selectGameItems(CaseType type);
    static CaseType typeOf(const FastInventar& prize);    // the type of case that can contain the prize

    static const CatalogueRecord* record(const FastInventar& prize);    // null when the prize doesn't exist
    static std::string nameOf(const FastInventar& prize);
    // Adds the prize to the profile. The count "1" means one piece, or for ever; "+1" adds one day to a weapon.
    static void take(const FastInventar& prize, std::string_view count);
};

}
