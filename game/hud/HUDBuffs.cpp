#include "game/hud/HUDBuffs.h"

#include "engine/scene/World.h"

namespace tess {

void BuffItem::describe(Describe<BuffItem>& buff) {
    buff.field("timeDestry", &BuffItem::timeDestry)
        .field("FillSprite", &BuffItem::FillSprite)
        .field("BuffSprite", &BuffItem::BuffSprite);
}

void BuffItem::start() {
    timeForDystroy = gameTime() + timeDestry;
    FillSprite->setFill(timeDestry > 0 ? 1 : 0);
}

void BuffItem::update() {
    if (timeDestry <= 0) return;
    const float left = timeForDystroy - gameTime();
    FillSprite->setFill(left / timeDestry);
    if (left <= 0) destroy(object());
}

void HUDBuffs::describe(Describe<HUDBuffs>& strip) {
    strip.field("template", &HUDBuffs::icon).field("buffs", &HUDBuffs::buffs);
}

void HUDBuffs::ActivateBuffs(int kind, Color color, float seconds) {
    if (!icon || kind < 0 || static_cast<size_t>(kind) >= buffs.size()) return;
    Ref<BuffItem> item = copy(icon, object()).get<BuffItem>();
    item->BuffSprite->setSprite(buffs[kind]);
    item->FillSprite->setColor(color);
    item->timeDestry = seconds;
}

}
