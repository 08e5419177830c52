#pragma once

#include "game/catalogue/CaseDescObj.h"
#include "game/catalogue/FastInventar.h"

#include <string>

namespace tess {

// What cases hold. Prizes have codes of their own: there a character's skin is a character, and clothes are his looks.
class CaseBox {
public:
    static FastInventar Find(CaseType type);       // the case of that type
    static FastInventar FindKey(CaseType type);    // what opens it; none for those that need nothing
    static List<FastInventar> selectGameItems(CaseType type);
    static CaseType typeOf(const FastInventar& prize);    // of the case that holds it

    static const CatalogueRecord* record(const FastInventar& prize);    // none when there is no such thing
    static std::string nameOf(const FastInventar& prize);
    // Books it: "1" is one of it or for ever, "+1" a weapon for one more day.
    static void take(const FastInventar& prize, std::string_view count);
};

}
