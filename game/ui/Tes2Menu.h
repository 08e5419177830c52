#pragma once

#include "engine/scene/Template.h"
#include "game/ui/HeadPanel.h"
#include "game/ui/Tes2UI.h"

namespace tess {

// The menu of a scene: its dialogs are its children, its pages are tabs of the head panel.
class Tes2Menu : public Tes2MenuBase {
    COMPONENT(Tes2Menu, Tes2MenuBase)

public:
    static Ref<Tes2Menu> instance();
    Ref<HeadPanel> head;
    Asset<Template> loadingTemplate;    // shown in lists that wait for their data

    static Ref<Object> FindObject(std::string_view name);    // a direct child, inactive ones too
    template<class T>
    static Ref<T> Find(std::string_view name) {
        Ref<Object> found = FindObject(name);
        return found ? found->get<T>() : nullptr;
    }

    Ref<Object> OpenTab(const std::string& name);    // none when there is no such page
    template<class T>
    Ref<T> OpenTab(const std::string& name) {
        Ref<Object> page = OpenTab(name);
        return page ? page->getBelow<T>() : nullptr;
    }
    static void ShowBank();    // a menu without one only says that coins are missing
    static bool CanPay(int coins);    // or the bank opens; not while the server still answers to the press before
    void OpenPage(const std::string& name) { OpenTab(name); }
    void OpenDialog(const std::string& name) { Tes2UI::FindAndOpenDialog(name); }
    void CloseTab();
    void back();    // to the page before
    // Closes the newest dialog, else the open page, as Escape does. Returns false when neither is open.
    static bool goBack();

protected:
    void created() override;
    void destroyed() override;

private:
    void PurchaseRefused();
    static inline Ref<Tes2Menu> instance_;
};

}
