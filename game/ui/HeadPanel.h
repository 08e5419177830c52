#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"

namespace tess {

// The bar of tab buttons over the menu's pages. The home page shows when no other is open; going back leads through the
// pages in the order in which they were left.
class HeadPanel : public Component {
    COMPONENT(HeadPanel, Component)

public:
    List<Ref<Toggle>> btn;     // btn[i] opens tab[i]
    List<Ref<Object>> tab;     // all other siblings of the home page follow behind them
    Ref<Toggle> homeButton;
    Ref<Object> home, quit, toolbar, GoToGlory, bottomButtons;
    Ref<Button> close;
    Ref<Label> money2;
    List<Ref<Object>> bgNews;    // a mark for each of these pages that something is new there
    static constexpr size_t characterNews = 0, cardNews = 1, shopNews = 2;
    static constexpr const char* shopOpenedOn = "shopDay";    // setting: the last day on which the player has opened the shop
    void showNews(size_t page);
    bool takeNews(size_t page);    // whether there was any
    Ref<Toggle> fullscreenToggle;
    int team = 1;    // the side whose look the character pages show
    Ref<Object> currentTab;

    void select(int index, bool push);    // -1 is the home page
    void select(const Ref<Toggle>& button);
    void CloseAll(bool toHome);
    void back() { CloseAll(false); }
    Ref<Toggle> current() const;
    int indexOf(const std::string& page) const;    // -1 when there is none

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
    bool isUpdate_ = false;    // the panel itself sets the toggle
    int shownMoney_ = -1;
    std::vector<Ref<Object>> history_;
};

// On a page that has no close button.
class HeadTab : public Component {
    COMPONENT(HeadTab, Component)

public:
    bool hideCloseButton = true;
};

// On a button: opens the page or the dialog that is called like its object `tab`.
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
