#include "game/menus/CharItem.h"

#include "engine/base/format.h"
#include "engine/ui/Toggle.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/CharMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ResourceManager.h"
#include "game/ui/Tes2Menu.h"

namespace tess {

namespace {

// The character's level, or how the player can get the character.
std::string stateOf(int character) {
    const GameParamsScript& profile = *Tess::GPS;
    if (profile.playerCharacters[character] == 0) {
        for (const GloryReward& reward : profile.GloryTrack()) {
            if (reward.thing != FastInventar(InventarType::character, character)) continue;
            if (reward.threshold <= profile.glory) return "[58C96B]" + Localize::T("Take it") + "[-]";
            return formatText(Localize::T("at {0} glory"), reward.threshold);
        }
    }
    return formatText(Localize::T("Level {0}"), profile.characterLvl[character] + 1);
}

}

void CharItem::describe(Describe<CharItem>& item) {
    item.field("ico", &CharItem::ico)
        .field("rarety", &CharItem::rarety)
        .field("loced", &CharItem::loced)
        .field("name", &CharItem::name)
        .field("lvl", &CharItem::lvl)
        .field("itemId", &CharItem::itemId)
        .method("OnClick", &CharItem::OnClick)
        .method("markCharacter", &CharItem::mark);
}

void CharItem::OnClick() {
    if (Ref<CharMenu> page = Tes2Menu::instance()->OpenTab<CharMenu>("char_menu")) page->onItemSelect(itemId);
}

void CharItem::mark(int character) {
    get<Toggle>()->setValue(character == itemId);
    lvl->setText(stateOf(itemId));    // the level may have risen
}

void CharItem::Fill(int id) {
    itemId = id;
    const size_t number = static_cast<size_t>(id);
    rarety->setColor(Tess::IS->rarityColorChar[static_cast<size_t>(Tess::IS->characters[number]->rarety)]);
    name->setText(Localize::characterName[number]);
    lvl->setText(stateOf(id));
    if (Tess::ASS2) ico->setTexture(Tess::RM().portraitOf(id));
}

}
