#pragma once

#include "engine/ui/TextInput.h"
#include "game/net/RoomsInfo.h"

namespace tess {

// Asks for the password of a room and joins it with what was typed.
class PasswordDialog : public Component {
    COMPONENT(PasswordDialog, Component)

public:
    Ref<TextInput> input;

    void ask(const RoomsInfo& room);
    void Join();
    void Close();

private:
    RoomsInfo room_;
};

}
