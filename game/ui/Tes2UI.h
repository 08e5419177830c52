#pragma once

#include "engine/ui/UiRoot.h"
#include "game/ui/LoadingMenu.h"
#include "game/ui/ModalChild.h"

#include <functional>

namespace tess {

// The root of a scene's interface. Its menus, dialogs and panels are its children and are found by their names. Each scene
// has a root of its own; what is loading goes on from one to the next.
class Tes2UI : public Component {
    COMPONENT(Tes2UI, Component)

public:
    static inline Ref<Tes2UI> instance;
    Ref<LoadingMenu> loading;    // made from the template "Loading" where the scene gives none

    // A child by name or path, inactive ones too, and the component on it; none when there is none.
    static Ref<Object> FindObject(std::string_view name);
    template<class T>
    static Ref<T> Find(std::string_view name) {
        return componentOf<T>(FindObject(name));
    }
    template<class T>
    static Ref<T> FindAndOpenMenu(std::string_view name) {
        return opened(Find<T>(name));
    }
    // Dialogs stand below this root, or below that of the menu.
    static Ref<Object> FindDialogObject(std::string_view name);
    template<class T>
    static Ref<T> FindDialog(std::string_view name) {
        return componentOf<T>(FindDialogObject(name));
    }
    template<class T>
    static Ref<T> FindAndOpenDialog(std::string_view name) {
        FindAndOpenDialog(name);
        return FindDialog<T>(name);
    }
    static void FindAndOpenDialog(std::string_view name);
    static void MessageBox(const std::string& text, std::function<void()> answered = {});
    static void CloseAllDialogs() { ModalPanel::close(); }

    // The screen in units, and places on it from its middle, y up. FromScreenPoint takes those that count from the top.
    static int activeWidth();
    static int activeHeight();
    static Vector2 ScreenPoint(Vector2 pixels);
    static Vector2 FromScreenPoint(Vector2 pixels);
    static Vector2 FromScreenSize(Vector2 pixels);

    // Whether a control that stands for this zone of the battle's touch controls lies there.
    static bool HitTest(Name zone, Vector2 pixelsFromTop);

    // At most one full-screen menu is open; while there is one, the battle takes no input.
    static Ref<Object> currentMenu() { return currentMenu_; }
    static void setCurrentMenu(const Ref<Object>& menu);
    static void CloseMenu(const Object& menu);

    // An empty state is the usual text, "!" the one that was shown last.
    static void BeginLoading(const std::string& state = "");
    static void WarnOfSlowLoading();
    static void EndLoading();
    static std::string LoadingState();

protected:
    void created() override;
    void sceneLoaded() override;
    void destroyed() override;

private:
    template<class T>
    static Ref<T> componentOf(const Ref<Object>& object) {
        return object ? object->get<T>() : nullptr;
    }
    template<class T>
    static Ref<T> opened(Ref<T> menu) {
        if (menu) menu->object().setActive(true);
        return menu;
    }

    static inline Ref<Object> currentMenu_;
    static inline std::string loadingState_;
};

// Base of the full-screen menus: being switched on makes one the current menu.
class Tes2MenuBase : public Component {
    COMPONENT(Tes2MenuBase, Component)

protected:
    void enabled() override { Tes2UI::setCurrentMenu(owner()); }
    void disabled() override { Tes2UI::CloseMenu(object()); }
};

}
