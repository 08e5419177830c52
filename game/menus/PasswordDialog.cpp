#include "game/menus/PasswordDialog.h"

#include "game/core/AuxFunc.h"
#include "game/net/OnlineManager.h"

namespace tess {

void PasswordDialog::describe(Describe<PasswordDialog>& dialog) {
    dialog.field("input", &PasswordDialog::input)
        .method("Join", &PasswordDialog::Join)
        .method("Close", &PasswordDialog::Close);
}

void PasswordDialog::ask(const RoomsInfo& room) {
    room_ = room;
    input->setValue("");
    object().setActive(true);
    input->setFocus(true);
}

void PasswordDialog::Join() {
    room_.roomPassword = StringExtensions::Trimmed(input->value());
    Close();
    OnlineManager::instance()->joinRoom(room_);
}

void PasswordDialog::Close() { object().setActive(false); }

}
