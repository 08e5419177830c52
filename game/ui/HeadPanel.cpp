#include "game/ui/HeadPanel.h"

#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/ui/Sprite.h"
#include "game/catalogue/ChestParamsObj.h"
#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2Menu.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void HeadPanel::describe(Describe<HeadPanel>& panel) {
    panel.field("btn", &HeadPanel::btn)
        .field("tab", &HeadPanel::tab)
        .field("homeButton", &HeadPanel::homeButton)
        .field("home", &HeadPanel::home)
        .field("quit", &HeadPanel::quit)
        .field("close", &HeadPanel::close)
        .field("toolbar", &HeadPanel::toolbar)
        .field("GoToGlory", &HeadPanel::GoToGlory)
        .field("money2", &HeadPanel::money2)
        .field("bgNews", &HeadPanel::bgNews)
        .field("fullscreenToggle", &HeadPanel::fullscreenToggle)
        .field("bottomButtons", &HeadPanel::bottomButtons)
        .field("currentTab", &HeadPanel::currentTab)
        .method("onMenu", &HeadPanel::onMenu)
        .method("onHome", &HeadPanel::onHome)
        .method("onMenuNum", &HeadPanel::onMenuNum)
        .method("onQuit", &HeadPanel::onQuit)
        .method("onBank", &HeadPanel::onBank)
        .method("onOptions", &HeadPanel::onOptions)
        .method("onFullscreen", &HeadPanel::onFullscreen)
        .method("back", &HeadPanel::back);
}

void HeadPanel::created() {
    isUpdate_ = true;
    if (fullscreenToggle) fullscreenToggle->object().setActive(false);
}

void HeadPanel::init() {
    if (std::exchange(isInit_, true)) return;
    if (quit && TessApp::isWebPlayer()) quit->setActive(false);
    for (const Ref<Toggle>& button : btn) {
        if (!button) continue;
        button->allMayBeOff = true;
        button->onChange.addOnce({*this, "onMenu"});
    }
    if (homeButton) {
        homeButton->allMayBeOff = true;
        homeButton->onChange.addOnce({*this, "onHome"});
    }
    for (Object* page : home->parent()->children()) {
        if (home != *page && !tab.contains(*page)) tab.push_back(*page);
    }
    select(-1, true);
}

void HeadPanel::start() {
    init();
    if (GoToGlory && settings().getInt("GoToGlory") == 0) GoToGlory->setActive(true);
}

namespace {

bool hasUnopenedChest() {
    return Tess::IS && std::ranges::any_of(Tess::IS->itemDesc, [](const Asset<ItemDescObj>& item) {
               return item.as<ChestParamsObj>() && Tess::GPS->inventarItems[static_cast<size_t>(item->id)] > 0;
           });
}

}

void HeadPanel::update() {
    if (!Tess::GPS) return;
    isUpdate_ = true;
    if (Tess::GPS->playerMoney != shownMoney_) {
        shownMoney_ = Tess::GPS->playerMoney;
        money2->setText(inThousands(shownMoney_));
    }
    if (hasUnopenedChest() && (!currentTab || currentTab->name() != "shop_menu")) showNews(shopNews);
    fullscreenToggle->setValue(Tess::OH->fullScreen());
    isUpdate_ = false;
}

int HeadPanel::indexOf(const std::string& page) const {
    for (size_t i = 0; i < tab.size(); ++i) {
        if (tab[i] && tab[i]->name() == page) return static_cast<int>(i);
    }
    return -1;
}

Ref<Toggle> HeadPanel::current() const {
    auto open = std::find(tab.begin(), tab.end(), currentTab);
    size_t index = open - tab.begin();
    return currentTab && index < btn.size() ? btn[index] : nullptr;
}

// The tab buttons don't stay pressed, so their colour shows which page is open.
void HeadPanel::showOpen(const Ref<Toggle>& button, bool isOpen) {
    if (Ref<Sprite> ground = button ? button->get<Sprite>() : nullptr) ground->setSprite(isOpen ? "tab:selected" : "tab");
}

void HeadPanel::select(int index, bool push) {
    Ref<Toggle> button = index >= 0 && index < static_cast<int>(btn.size()) ? btn[index] : nullptr;
    Ref<Object> page = index >= 0 ? tab[index] : nullptr;
    if (button) button->setValue(false);
    if (!button || button != current()) {
        for (const Ref<Object>& other : tab) {
            if (other && other != page) other->setActive(false);
        }
    }
    bool isOnHistory = std::find(history_.begin(), history_.end(), currentTab) != history_.end();
    if (currentTab && currentTab != page && push && !isOnHistory) history_.push_back(currentTab);
    currentTab = page;
    home->setActive(!page);
    if (page) page->setActive(true);
    showOpen(homeButton, !page);
    for (size_t i = 0; i < std::min(btn.size(), tab.size()); ++i) showOpen(btn[i], page && tab[i] == page);
    Ref<HeadTab> rules = page ? page->get<HeadTab>() : nullptr;
    if (close) close->object().setActive(page && !(rules && rules->hideCloseButton));
    if (bottomButtons) bottomButtons->setActive(!page);
    if (toolbar) toolbar->setActive(!page);
}

void HeadPanel::select(const Ref<Toggle>& button) {
    auto found = std::find(btn.begin(), btn.end(), button);
    select(found == btn.end() ? -1 : static_cast<int>(found - btn.begin()), true);
}

void HeadPanel::CloseAll(bool toHome) {
    if (toHome) history_.clear();
    Ref<Object> before;
    if (!history_.empty()) {
        before = history_.back();
        history_.pop_back();
    }
    auto found = std::find(tab.begin(), tab.end(), before);
    select(before && found != tab.end() ? static_cast<int>(found - tab.begin()) : -1, false);
}

void HeadPanel::onMenu() {
    if (Toggle::current && Toggle::current->value()) select(Toggle::current);
}
void HeadPanel::onHome() {
    if (!homeButton->value()) return;
    homeButton->setValue(false);
    CloseAll(true);
}
void HeadPanel::onMenuNum(int index) {
    if (btn[index]->value()) select(btn[index]);
}

void HeadPanel::showNews(size_t page) {
    if (page < bgNews.size()) bgNews[page]->setActive(true);
}

bool HeadPanel::takeNews(size_t page) {
    const bool isNew = page < bgNews.size() && bgNews[page]->isSwitchedOn();
    if (isNew) bgNews[page]->setActive(false);
    return isNew;
}

void HeadPanel::onQuit() { Tes2UI::FindAndOpenDialog("dialog_exit"); }
void HeadPanel::onBank() { Tes2Menu::ShowBank(); }
void HeadPanel::onOptions() { Tes2Menu::instance()->OpenTab("options_menu"); }
void HeadPanel::onFullscreen() {
    if (!isUpdate_) Tess::OH->setFullScreen(Toggle::current->value());
}

void HeadTab::describe(Describe<HeadTab>& tab) { tab.field("hideCloseButton", &HeadTab::hideCloseButton); }

void OpenTab::describe(Describe<OpenTab>& button) {
    button.field("tab", &OpenTab::tab)
        .field("onClick", &OpenTab::onClick)
        .method("OnClick", &OpenTab::OnClick)
        .method("Open", &OpenTab::Open)
        .method("OpenDialog", &OpenTab::OpenDialog);
}

void OpenTab::OnClick() { runAsCurrent(current, *this, onClick); }
void OpenTab::Open() { Tes2Menu::instance()->OpenTab(tab->name()); }
void OpenTab::OpenDialog() { Tes2UI::FindAndOpenDialog(tab->name()); }

}
