#pragma once

#include "engine/scene/Template.h"
#include "game/ui/HeadPanel.h"
#include "game/ui/Tes2UI.h"

namespace tess {

// The menu of a scene. Its dialogs are its children, and its pages are tabs of the head panel.
class Tes2Menu : public Tes2MenuBase {
    COMPONENT(Tes2Menu, Tes2MenuBase)

public:
    static Ref<Tes2Menu> instance();
    Ref<HeadPanel> head;
    Asset<Template> loadingTemplate;    // placeholder in lists that wait for data

    static Ref<Object> FindObject(std::string_view name);    // finds a direct child, also an inactive one
    template<class T>
    static Ref<T> Find(std::string_view name) {
        Ref<Object> found = FindObject(name);
        return found ? found->get<T>() : nullptr;
    }

    Ref<Object> OpenTab(const std::string& name);    // null when there is no such page
    template<class T>
    Ref<T> OpenTab(const std::string& name) {
        Ref<Object> page = OpenTab(name);
        return page ? page->getBelow<T>() : nullptr;
    }
    static void ShowBank();           // menus without a bank only tell that coins are missing
    static bool CanPay(int coins);    // opens the bank when coins are missing
    void OpenPage(const std::string& name) { OpenTab(name); }
    void OpenDialog(const std::string& name) { Tes2UI::FindAndOpenDialog(name); }
    void CloseTab();
    void back();    // returns to the previous page
    // Closes the newest dialog, otherwise the open page, like the Escape key. False when neither is open.
    static bool goBack();

protected:
    void created() override;
    void destroyed() override;

private:
    void PurchaseRefused();
    static inline Ref<Tes2Menu> instance_;
};

}
