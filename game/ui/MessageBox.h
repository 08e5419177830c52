#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

#include <functional>

namespace tess {

// The dialog for a text and a choice.
class MessageBox : public Component {
    COMPONENT(MessageBox, Component)

public:
    static inline Ref<MessageBox> current;    // whose button was clicked last

    List<Ref<Button>> buttons;
    Ref<Label> label, title;
    Ref<Object> cancel;      // where something would follow
    int modalResult = -1;    // number of the button

    void ask(const std::string& text, std::function<void()> answered);
    void onClick();

private:
    std::function<void()> handler_;
};

}
