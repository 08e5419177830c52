/*
 * Pairs the names used in stored data with the members of a map item. The names equal the members'
 * names except for "type", which belongs to itemType.
 */
#include "game/world/ItemPropsScript.h"

namespace tess {

void ItemPropsScript::describe(Describe<ItemPropsScript>& item) {
    item.field("id", &ItemPropsScript::id)
        .field("type", &ItemPropsScript::itemType)
        .field("state", &ItemPropsScript::state)
        .field("phys", &ItemPropsScript::phys)
        .field("canActivate", &ItemPropsScript::canActivate)
        .field("canUp", &ItemPropsScript::canUp)
        .field("onlyByMaster", &ItemPropsScript::onlyByMaster)
        .field("magicItem", &ItemPropsScript::magicItem)
        .field("placeType", &ItemPropsScript::placeType)
        .field("lightColor", &ItemPropsScript::lightColor);
}

}
