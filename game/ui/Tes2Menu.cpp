/*
 * Gives other code one way to the menu of the scene: its tabs, the bank and the step back. The
 * static methods go through instance(), and the tabs themselves are switched by the head panel. A
 * purchase asks CanPay() first, which sends the player to the bank when coins are missing.
 */
#include "game/ui/Tes2Menu.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "game/ui/SystemMessages.h"
#include "game/ui/UIPopupListEx.h"

namespace tess {

void Tes2Menu::describe(Describe<Tes2Menu>& menu) {
    menu.field("head", &Tes2Menu::head)
        .field("loadingTemplate", &Tes2Menu::loadingTemplate)
        .method("OpenPage", &Tes2Menu::OpenPage)
        .method("OpenDialog", &Tes2Menu::OpenDialog)
        .method("CloseTab", &Tes2Menu::CloseTab)
        .method("back", &Tes2Menu::back)
        .method("PurchaseRefused", &Tes2Menu::PurchaseRefused);
}

void Tes2Menu::created() { instance_ = *this; }
void Tes2Menu::destroyed() { Tess::release(instance_, *this); }

Ref<Tes2Menu> Tes2Menu::instance() {
    // Serves calls that come before created() has registered the menu.
    if (!instance_) instance_ = world().first<Tes2Menu>();
    return instance_;
}

Ref<Object> Tes2Menu::FindObject(std::string_view name) { return instance() ? instance()->object().find(name) : nullptr; }

Ref<Object> Tes2Menu::OpenTab(const std::string& name) {
    if (!head) head = object().getBelow<HeadPanel>(true);
    int index = head ? head->indexOf(name) : -1;
    if (index < 0) return {};
    // A page with a button is opened by switching that button on. Pages without one are selected
    // directly.
    if (index < static_cast<int>(head->btn.size()) && head->btn[index])
        head->btn[index]->setValue(true);
    else
        head->select(index, true);
    return head->tab[index];
}

void Tes2Menu::ShowBank() {
    // This also closes the dialog from which a purchase was tried.
    Tes2UI::CloseAllDialogs();
    if (!instance()->OpenTab("shop_menu")) Tes2UI::MessageBox(Localize::no_money);
}

bool Tes2Menu::CanPay(int coins) {
    // At a price of 500 and with 420 coins, 80 are missing. Nothing is deducted here.
    const int missing = coins - Tess::GPS->playerMoney;
    if (missing <= 0) return true;
    ShowBank();
    SystemMessages::tellInMenu(formatText(Localize::T("You need {0} more coins"), inThousands(missing)));
    return false;
}

// Another client of the same player may have changed the account, so the profile is loaded again.
void Tes2Menu::PurchaseRefused() {
    SystemMessages::tellInMenu(Localize::T("Nothing was bought: your coins or things have changed meanwhile"));
    refreshProfile();
}

void Tes2Menu::back() { head->CloseAll(false); }
void Tes2Menu::CloseTab() { head->select(-1, true); }

bool Tes2Menu::goBack() {
    // Each call closes one thing, in this order: an open popup list, then the current dialog, then
    // the page.
    if (UIPopupListEx::CloseOpen()) return true;
    if (Ref<ModalChild> dialog = ModalPanel::currentDialog()) {
        dialog->OnEscape();
        return true;
    }
    Ref<HeadPanel> head = instance() ? instance()->head : nullptr;
    if (!head || !head->currentTab) return false;
    instance()->back();
    return true;
}

}
