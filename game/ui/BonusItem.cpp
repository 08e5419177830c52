#include "game/ui/BonusItem.h"

namespace tess {

void BonusItem::describe(Describe<BonusItem>& row) { row.field("tx", &BonusItem::tx).field("label", &BonusItem::label); }

}
