#pragma once

#include "engine/ui/TextInput.h"
#include "game/net/PasswordRequest.h"
#include "game/net/RoomsInfo.h"

namespace tess {

// Asks for the password of a room, and joins the room with it.
class PasswordDialog : public PasswordRequest {
    COMPONENT(PasswordDialog, PasswordRequest)

public:
    Ref<TextInput> input;

    void ask(const RoomsInfo& room) override;
    void Join();
    void Close();

private:
    RoomsInfo room_;
};

}
