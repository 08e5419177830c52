#include "game/menus/SelectCharMenu.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "engine/ui/Panel.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/CharItem.h"
#include "game/menus/CharMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <utility>

namespace tess {

namespace {

// An exchange sort. Players are used to the order in which it leaves characters of equal rarity.
List<int> byRarity(const List<Asset<CharacterParamsObj>>& characters) {
    List<int> order;
    for (size_t i = 0; i < characters.size(); ++i) order.push_back(static_cast<int>(i));
    for (size_t i = 0; i + 1 < order.size(); ++i) {
        for (size_t j = i + 1; j < order.size(); ++j) {
            if (characters[order[j]]->rarety < characters[order[i]]->rarety) std::swap(order[i], order[j]);
        }
    }
    return order;
}

}

void SelectCharMenu::describe(Describe<SelectCharMenu>& menu) {
    menu.field("available", &SelectCharMenu::available)
        .field("notAvailable", &SelectCharMenu::notAvailable)
        .field("charTemplate", &SelectCharMenu::charTemplate)
        .field("line", &SelectCharMenu::line)
        .field("scroll", &SelectCharMenu::scroll)
        .field("countLabel", &SelectCharMenu::countLabel)
        .method("Invalidate", &SelectCharMenu::Invalidate)
        .method("WasBought", &SelectCharMenu::WasBought);
}

void SelectCharMenu::enabled() {
    Invalidate();
    scroll->reset();
}

void SelectCharMenu::Invalidate() {
    availableCount = 0;
    for (const Ref<Grid>& grid : {available, notAvailable}) {
        for (const Ref<Object>& row : grid->items()) destroy(row);
    }
    const auto& characters = Tess::IS->characters;
    for (int id : byRarity(characters)) {
        const bool isOwned = Tess::GPS->playerCharacters[id] == 1;
        availableCount += isOwned;
        const Ref<CharItem> row = copy(charTemplate, (isOwned ? available : notAvailable)->object()).get<CharItem>();
        row->object().setName(characters[id]->name());
        row->Fill(id);
        row->loced->object().setActive(!isOwned);
    }
    line->setActive(availableCount < static_cast<int>(characters.size()));
    countLabel->setText(formatText(Localize::ui_countHeroIoen, availableCount, characters.size()));
}

void SelectCharMenu::WasBought() {
    Invalidate();
    if (CharMenu::charMenu) object().sendDown("markCharacter", CharMenu::charMenu->selectedChar);
}

}
