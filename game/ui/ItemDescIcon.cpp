#include "game/ui/ItemDescIcon.h"

#include "engine/ui/Tooltip.h"
#include "game/ui/pictures.h"

namespace tess {

void ItemDescIcon::describe(Describe<ItemDescIcon>& icon) {
    icon.field("countLabel", &ItemDescIcon::countLabel)
        .field("sprite", &ItemDescIcon::sprite)
        .property("itemId", &ItemDescIcon::itemId, &ItemDescIcon::setItemId)
        .method("OnTooltip", &ItemDescIcon::showHint);
}

void ItemDescIcon::setFi(const FastInventar& thing) {
    thing_ = thing;
    sprite->setSprite(coloredPictureOf(thing));
}

void ItemDescIcon::setCount(int count) { countLabel->setText(thing_.is(InventarType::items) ? std::to_string(count) : ""); }
void ItemDescIcon::showHint(bool on) { Tooltip::show(on ? nameOf(thing_) : ""); }

}
