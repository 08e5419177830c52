#include "game/ui/BonusBox.h"

namespace tess {

void BonusBox::describe(Describe<BonusBox>& box) { box.field("label", &BonusBox::label).field("zp", &BonusBox::zp); }

void BonusBox::setPart(int part) {
    label->object().setActive(part == 0);
    zp->object().setActive(part != 0);
    if (part != 0) zp->setSprite("zp" + std::to_string(part));
}

}
