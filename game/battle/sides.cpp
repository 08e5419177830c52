/*
 * Keeps the two teams balanced when a player picks or changes sides.
 */
#include "game/battle/sides.h"

namespace tess::sides {

bool mayJoin(const Sides& sides) {
    if (sides.isOwn) return true;
    const bool isEven = sides.here - sides.there < 2 && (sides.players < 2 || sides.here <= sides.players / 2) &&
                        sides.here < sides.maximum / 2;
    // Someone from the other team may only come to a smaller one: 4 against 4 is refused.
    return isEven && (!sides.isOthers || sides.here < sides.there);
}

std::optional<int> emptySide(int red, int blue) {
    if ((red == 0) == (blue == 0)) return {};
    return red == 0 ? 0 : 1;
}

}
