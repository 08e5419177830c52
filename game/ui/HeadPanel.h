#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"

namespace tess {

// The bar of tab buttons above the menu's pages. The home page is shown when no other page is open. Going back leads through
// the pages in reverse order.
class HeadPanel : public Component {
    COMPONENT(HeadPanel, Component)

public:
    List<Ref<Toggle>> btn;    // btn[i] opens tab[i]
    List<Ref<Object>> tab;    // the other siblings of the home page are added behind them
    Ref<Toggle> homeButton;
    Ref<Object> home, quit, toolbar, GoToGlory, bottomButtons;
    Ref<Button> close;
    Ref<Label> money2;
    List<Ref<Object>> bgNews;    // marks that a page has something new
    static constexpr size_t characterNews = 0, cardNews = 1, shopNews = 2;
    static constexpr const char* shopOpenedOn =
        "shopDay";    // setting: the last day on which the player has opened the shop
    void showNews(size_t page);
    bool takeNews(size_t page);    // hides the mark; true when there was one
    Ref<Toggle> fullscreenToggle;
    int team = 1;    // side whose looks the character pages show
    Ref<Object> currentTab;

    void select(int index, bool push);    // −1: the home page
    void select(const Ref<Toggle>& button);
    void CloseAll(bool toHome);
    void back() { CloseAll(false); }
    Ref<Toggle> current() const;
    int indexOf(const std::string& page) const;    // −1 when there is no such page

    void onMenu();
    void onHome();
    void onMenuNum(int index);
    void onQuit();
    void onBank();
    void onOptions();
    void onFullscreen();

protected:
    void created() override;
    void enabled() override { init(); }
    void start() override;
    void update() override;
    void disabled() override { select(-1, true); }

private:
    void init();
    static void showOpen(const Ref<Toggle>& button, bool isOpen);

    bool isInit_ = false;
    bool isUpdate_ = false;    // the panel itself changes the toggle
    int shownMoney_ = -1;
    std::vector<Ref<Object>> history_;
};

// For a page without a close button.
class HeadTab : public Component {
    COMPONENT(HeadTab, Component)

public:
    bool hideCloseButton = true;
};

// Makes a button open the page or dialog that has the name of the object `tab`.
class OpenTab : public Component {
    COMPONENT(OpenTab, Component)

public:
    static inline Ref<OpenTab> current;
    Ref<Object> tab;
    Delegates onClick;

    void OnClick();
    void Open();
    void OpenDialog();
};

}
