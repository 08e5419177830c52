#include "game/menus/DialogSelectCharacters.h"

#include "engine/graphics/Texture.h"
#include "engine/ui/EventListener.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/MainMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"

#include <algorithm>

namespace tess {

void SelectCharacter::describe(Describe<SelectCharacter>& slot) {
    slot.field("index", &SelectCharacter::index)
        .field("icon", &SelectCharacter::icon)
        .field("name", &SelectCharacter::name)
        .field("Description", &SelectCharacter::Description);
}

void SelectCharacter::enabled() {
    name->setText(Localize::characterName[index]);
    Description->setText(Localize::characterDescription[index]);
    EventListener::of(object()).onClick = [this] {
        if (wasChosen_) Info();
    };
}

void SelectCharacter::update() {
    wasChosen_ = isChosen();
    if (const Asset<Texture> portrait = Tess::RM().portraitOf(index)) icon->setTexture(portrait);
}

bool SelectCharacter::isChosen() const { return get<Toggle>()->value(); }
void SelectCharacter::Info() { Description->object().setActive(!Description->object().isSwitchedOn()); }

void DialogSelectCharacters::describe(Describe<DialogSelectCharacters>& dialog) {
    dialog.field("slots", &DialogSelectCharacters::slots).method("OnSelect", &DialogSelectCharacters::OnSelect);
}

void DialogSelectCharacters::OnSelect() {
    const auto chosen = std::ranges::find_if(slots, [](const Ref<SelectCharacter>& slot) { return slot->isChosen(); });
    if (chosen == slots.end()) return;
    Tess::GPS->SetSelectCharacter((*chosen)->index, 0, {*this, [this](const std::string&) {
                                                            if (Ref<MainMenu> menu = Tes2Menu::instance().as<MainMenu>())
                                                                menu->dressRoom();
                                                            object().setActive(false);
                                                        }});
}

}
