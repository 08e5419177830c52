#include "game/ui/IndexItem.h"

namespace tess {

void IndexItem::describe(Describe<IndexItem>& item) { item.field("index", &IndexItem::index); }

}
