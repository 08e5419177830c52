#include "game/menus/NameDialog.h"

#include "engine/base/utf8.h"
#include "game/core/AuxFunc.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/menus/MainMenu.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"
#include "game/ui/SystemMessages.h"

namespace tess {

void NameDialog::describe(Describe<NameDialog>& dialog) {
    dialog.field("nickname", &NameDialog::nickname)
        .field("nickName", &NameDialog::nickName)
        .field("applyBtn", &NameDialog::applyBtn)
        .method("onApply", &NameDialog::onApply)
        .method("UpdateName", &NameDialog::UpdateName);
}

void NameDialog::enabled() {
    nickname->setValue(ownName());
    applyBtn->setEnabled(false);
    isOnTop_ = false;
}

void NameDialog::update() {
    applyBtn->setEnabled(!nickname->value().empty());
    const bool wasOnTop = std::exchange(isOnTop_, ModalPanel::currentDialog() == get<ModalChild>());
    if (isOnTop_ && !wasOnTop) nickname->setFocus(true);
}

void NameDialog::onApply() {
    const std::string name(StringExtensions::Trimmed(nickname->value()));
    if (characterCount(name) >= shortestName) return Tess::SS->SaveNewName(Tess::GPS->playerId, name);
    SystemMessages::tellInMenu(Localize::ui_nameError);
    nickname->setFocus(true);
}

void NameDialog::UpdateName(const std::string& answer) {
    // After a refusal the typed name stays, so that the player can change it.
    if (answer.substr(0, answer.find(';')) != "1") {
        SystemMessages::tellInMenu(Localize::nick_taken);
        return nickname->setFocus(true);
    }
    object().setActive(false);
    nickname->setValue(Tess::GPS->playerName);
    for (const Ref<Label>& label : nickName) label->setText(Tess::GPS->playerName);
}

}
