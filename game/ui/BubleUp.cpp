#include "game/ui/BubleUp.h"

#include "engine/scene/Object.h"

namespace tess {

void BubleUp::describe(Describe<BubleUp>& bubble) {
    bubble.field("eat", &BubleUp::eat)
        .method("OnHover", &BubleUp::hover)
        .method("OnPress", &BubleUp::press)
        .method("OnSelect", &BubleUp::select)
        .method("OnClick", &BubleUp::click)
        .method("OnDoubleClick", &BubleUp::doubleClick)
        .method("OnDrag", &BubleUp::drag);
}

void BubleUp::hover(bool over) { forward("OnHover", over); }
void BubleUp::press(bool down) { forward("OnPress", down); }
void BubleUp::select(bool on) { forward("OnSelect", on); }
void BubleUp::click() { forward("OnClick"); }
void BubleUp::doubleClick() { forward("OnDoubleClick"); }

void BubleUp::onBubbleEvent(Name event, const Value& argument) { object().send(event, argument); }

// This object has already handled the event, and the objects above mustn't pass it on again.
void BubleUp::forward(Name event, const Value& argument) {
    if (current || eat) return;
    current = *this;
    for (Object* above = object().parent(); above; above = above->parent()) {
        if (Ref<BubleUp> next = above->get<BubleUp>(); next && next->isLive()) next->onBubbleEvent(event, argument);
    }
    current = {};
}

}
