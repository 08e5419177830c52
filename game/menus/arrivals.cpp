#include "game/menus/arrivals.h"

#include "game/catalogue/ChestParamsObj.h"
#include "game/core/Tess.h"
#include "game/menus/CasesDialog.h"
#include "game/menus/MainMenu.h"
#include "game/menus/OpenChestDialog.h"
#include "game/menus/VIPMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <deque>

namespace tess::arrivals {

namespace {

struct Arrival {
    int account;    // another one may have signed in meanwhile
    std::function<void()> openDialog;
};
std::deque<Arrival> waiting;

bool isShowingOne() {
    for (const char* name : {"dialog_casegift", "dialog_OpenChest", "dialog_show_new_cards"}) {
        if (Ref<Object> dialog = MainMenu::dialog(name); dialog && dialog->isActive()) return true;
    }
    return false;
}

// A payment is told before the things themselves are.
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

// It has no picture, so a line tells of it.
void tellOfVip() {
    constexpr float leastBought = 3600;    // clocks differ a little from login to login
    static std::pair<int, float> known;
    const std::pair now(Tess::GPS->playerId, Tess::GPS->vipEnd);
    const bool isLonger = Tess::GPS->isVIP() && now.first == known.first && now.second > known.second + leastBought;
    known = now;
    if (isLonger) SystemMessages::tellInMenu("VIP. " + VIPMenu::ExpriteTime(now.second));
}
}

void show(std::function<void()> openDialog) { waiting.push_back({Tess::GPS->playerId, std::move(openDialog)}); }

// A chest is opened at once.
void show(const FastInventarCnt& thing) {
    if (thing.fi.is(InventarType::items) && Tess::IS->itemDesc[static_cast<size_t>(thing.fi.Num)].as<ChestParamsObj>())
        return OpenChestDialog::openOwned(thing.fi.Num);
    show([thing] { CaseGiftDialog::showBought(thing); });
}

void update() {
    tellOfVip();
    if (isShowingOne()) return;
    List<FastInventarCnt>& paid = Tess::GPS->arrivals;
    if (const auto thing = std::ranges::find_if(paid, hasCome); thing != paid.end()) {
        const FastInventarCnt arrived = *thing;
        paid.erase(thing);
        show(arrived);
    }
    if (waiting.empty()) return;
    const Arrival next = std::move(waiting.front());
    waiting.pop_front();
    if (next.account == Tess::GPS->playerId) next.openDialog();
}

}
