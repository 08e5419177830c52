#include "game/menus/ListItem.h"

#include "engine/ui/Toggle.h"

namespace tess {

void ListItem::describe(Describe<ListItem>& item) {
    item.field("title", &ListItem::title)
        .field("state", &ListItem::state)
        .field("tx", &ListItem::tx)
        .field("coin", &ListItem::coin)
        .method("OnClick", &ListItem::click)
        .method("UnlockEvent", &ListItem::Invalidate);
}

void ListItem::show(const std::string& name, Name picture, const std::string& about, bool isPrice) {
    title->setText(name);
    tx->setSprite(picture);
    tx->object().setActive(!picture.empty());
    state->setText(about);
    coin->setActive(isPrice);
}

void ListItem::setSelected(bool is) { get<Toggle>()->setValue(is); }

}
