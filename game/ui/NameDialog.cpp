#include "game/ui/NameDialog.h"

#include "engine/base/utf8.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/ui/MainMenu.h"

namespace tess {

void NameDialog::describe(Describe<NameDialog>& dialog) {
    dialog.field("nickname", &NameDialog::nickname)
        .field("applyBtn", &NameDialog::applyBtn)
        .method("onApply", &NameDialog::onApply)
        .method("UpdateName", &NameDialog::UpdateName);
}

void NameDialog::enabled() {
    applyBtn->setEnabled(false);
    nickname->setFocus(true);
}

void NameDialog::update() { applyBtn->setEnabled(!nickname->value().empty()); }

void NameDialog::onApply() {
    if (characterCount(nickname->value()) < shortestName)
        MainMenu::tell(Localize::ui_nameError);
    else
        Tess::SS->SaveNewName(Tess::GPS->playerId, nickname->value());
}

void NameDialog::UpdateName(const std::string& answer) {
    if (answer.starts_with("1"))
        object().setActive(false);
    else
        MainMenu::tell(Localize::nick_taken);
}

}
