#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

#include <functional>

namespace tess {

// A dialog with a text and buttons for the player's choice.
class MessageBox : public Component {
    COMPONENT(MessageBox, Component)

public:
    static inline Ref<MessageBox> current;    // the dialog whose button was clicked last

    List<Ref<Button>> buttons;
    Ref<Label> label, title;
    Ref<Object> cancel;      // shown when the other answer leads to an action
    int modalResult = -1;    // number of the clicked button

    void ask(const std::string& text, std::function<void()> answered);
    void onClick();

private:
    std::function<void()> handler_;
};

}
