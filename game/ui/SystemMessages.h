#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"

namespace tess {

// A line in the middle of the screen. It shows one message at a time, which slides in and fades out.
class SystemMessages : public Component {
    COMPONENT(SystemMessages, Component)

public:
    Ref<Panel> panel;
    Ref<Label> label;
    Vector3 from{0, -10, 0}, to{0};    // the text stays on its ground
    float speed = 5;                   // speed of sliding in, per second

    void ShowMessage(const std::string& text, Color color, float seconds);    // replaces all other messages
    void PushMessage(const std::string& text, Color color, float seconds);    // shown after the current message

    // Shows a text in the menu's line. During a battle the text waits until the menu is back.
    static void tellInMenu(const std::string& text);
    static bool isTellingInMenu() { return ofMenu_ && (ofMenu_->until_ > gameTime() || !ofMenu_->waiting_.empty()); }
    void showInMenu();    // makes this line the menu's line

protected:
    void start() override { panel->setAlpha(0); }
    void update() override;

private:
    struct Entry {
        std::string text;
        Color color;
        float time;
    };
    std::vector<Entry> waiting_;    // in reverse order: the last one is shown next
    float step_ = 0;
    float until_ = 0;
    static inline Ref<SystemMessages> ofMenu_;
    static inline std::string untold_;
};

}
