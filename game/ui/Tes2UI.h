#pragma once

#include "engine/ui/UiRoot.h"
#include "game/ui/LoadingMenu.h"
#include "game/ui/ModalChild.h"

#include <functional>

namespace tess {

// The root of a scene's interface. Its children are the menus, dialogs and panels, which code finds by name. Each scene has
// its own root; the loading overlay continues from scene to scene.
class Tes2UI : public Component {
    COMPONENT(Tes2UI, Component)

public:
    static inline Ref<Tes2UI> instance;
    Ref<LoadingMenu> loading;    // if not set, a copy of the template "Loading"

    // Finds a child by name or path, also an inactive one, or a component of it. Null when there is none.
    static Ref<Object> FindObject(std::string_view name);
    template<class T>
    static Ref<T> Find(std::string_view name) {
        return componentOf<T>(FindObject(name));
    }
    template<class T>
    static Ref<T> FindAndOpenMenu(std::string_view name) {
        return opened(Find<T>(name));
    }
    // Finds a dialog below this root or below the menu.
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

    // Size of the screen in units, and positions relative to its middle, y up. FromScreenPoint takes pixels from the top.
    static int activeWidth();
    static int activeHeight();
    static Vector2 ScreenPoint(Vector2 pixels);
    static Vector2 FromScreenPoint(Vector2 pixels);
    static Vector2 FromScreenSize(Vector2 pixels);

    // True if a control for this zone of the battle's touch controller is at that position.
    static bool HitTest(Name zone, Vector2 pixelsFromTop);

    // The open full-screen menu, if there is one. The battle takes no input meanwhile.
    static Ref<Object> currentMenu() { return currentMenu_; }
    static void setCurrentMenu(const Ref<Object>& menu);
    static void CloseMenu(const Object& menu);

    // An empty state shows the usual text, and "!" shows the last one again.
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

// Base of the full-screen menus. A menu becomes the current one when it is activated.
class Tes2MenuBase : public Component {
    COMPONENT(Tes2MenuBase, Component)

protected:
    void enabled() override { Tes2UI::setCurrentMenu(owner()); }
    void disabled() override { Tes2UI::CloseMenu(object()); }
};

}
