#include "game/menus/ArrivalsScript.h"

#include "engine/base/format.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/CasesDialog.h"
#include "game/menus/MainMenu.h"
#include "game/menus/OpenChestDialog.h"
#include "game/menus/VIPMenu.h"
#include "game/menus/arrivals.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/pictures.h"

namespace tess {

namespace {

bool isShowingOne() {
    const Ref<Object> wheel = MainMenu::dialog("dialog_case");
    if (wheel && wheel->isActive() && wheel->get<CasesDialog>()->isOpening()) return true;
    for (const char* name : {"dialog_casegift", "dialog_OpenChest", "dialog_show_new_cards"}) {
        if (Ref<Object> dialog = MainMenu::dialog(name); dialog && dialog->isActive()) return true;
    }
    return false;
}

// True when the profile has the thing. The payment is reported earlier than that.
bool hasCome(const FastInventarCnt& thing) {
    const GameParamsScript& profile = *Tess::GPS;
    const auto number = static_cast<size_t>(thing.fi.Num);
    switch (static_cast<InventarType>(thing.fi.Type)) {
    case InventarType::items: return profile.inventarItems[number] > 0;
    case InventarType::weapons: return profile.hasWeapon(thing.fi.Num);
    case InventarType::character: return profile.playerCharacters[number] > 0;
    case InventarType::characterSkin: return profile.hasAppearance[number] > 0;
    default: return true;
    }
}

// VIP has no picture, so the menu shows a line of text.
void tellOfVip() {
    constexpr float leastBought = 3600;    // seconds; the clock may differ a little after each login
    static std::pair<int, float> known;
    const std::pair now(Tess::GPS->playerId, Tess::GPS->vipEnd);
    const bool isLonger = Tess::GPS->isVIP() && now.first == known.first && now.second > known.second + leastBought;
    known = now;
    if (isLonger) SystemMessages::tellInMenu("VIP. " + VIPMenu::ExpriteTime(now.second));
}

// Shows a new thing. Chests are opened at once.
void show(const FastInventarCnt& thing) {
    if (thing.fi.is(InventarType::items) && Tess::IS->itemDesc[static_cast<size_t>(thing.fi.Num)].as<ChestParamsObj>())
        return OpenChestDialog::openOwned(thing.fi.Num);
    arrivals::show([thing] { CaseGiftDialog::showBought(thing); });
}

}

void ArrivalsScript::describe(Describe<ArrivalsScript>&) {}

// Each message replaces the one before, so this waits until there is none.
void ArrivalsScript::tellOfPlaceless() {
    constexpr float pause = 0.5f;    // seconds
    if (SystemMessages::isTellingInMenu()) quietSince_ = gameTime();
    List<FastInventar>& things = Tess::IS->placeless;
    if (things.empty() || gameTime() < quietSince_ + pause) return;
    SystemMessages::tellInMenu(formatText(Localize::T("{0}: all places for it are taken. Put it into one under EQUIPMENT"),
                                          nameOf(things.front())));
    things.erase(things.begin());
}

void ArrivalsScript::update() {
    if (!Tess::IS || !Tess::GPS) return;
    tellOfVip();
    if (isShowingOne()) return;
    tellOfPlaceless();
    List<FastInventarCnt>& paid = Tess::GPS->arrivals;
    if (const auto thing = std::ranges::find_if(paid, hasCome); thing != paid.end()) {
        const FastInventarCnt arrived = *thing;
        paid.erase(thing);
        show(arrived);
    }
    arrivals::openNext();
}

}
