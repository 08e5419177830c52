#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"

namespace tess {

// The line in the middle of the screen: one message at a time slides into place and fades out.
class SystemMessages : public Component {
    COMPONENT(SystemMessages, Component)

public:
    Ref<Panel> panel;
    Ref<Label> label;
    Vector3 from{0, -30, 0}, to{0};
    float speed = 5;    // slides a second

    void ShowMessage(const std::string& text, Color color, float seconds);    // in place of all others
    void PushMessage(const std::string& text, Color color, float seconds);    // after the one that shows

    // Shows a text in the menu's line; during a battle, once the menu is back.
    static void tellInMenu(const std::string& text);
    void showInMenu();    // this is the menu's line

protected:
    void start() override { panel->setAlpha(0); }
    void update() override;

private:
    struct Entry {
        std::string text;
        Color color;
        float time;
    };
    std::vector<Entry> waiting_;    // the last one comes first
    float step_ = 0;
    float until_ = 0;
    static inline Ref<SystemMessages> ofMenu_;
    static inline std::string untold_;
};

}
