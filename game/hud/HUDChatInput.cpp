#include "game/hud/HUDChatInput.h"

#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/hud/HUDChat.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

namespace {

Ref<HUDChat> chat() {
    const std::vector<Ref<HUDChat>> chats = world().all<HUDChat>(true);
    return chats.empty() ? nullptr : chats.front();
}

void showTyping(bool on, const std::string& text = "") {
    if (Ref<HUDChat> shown = chat()) shown->ShowTyping(on, text);
}

}

void HUDChatInput::describe(Describe<HUDChatInput>& button) {
    button.field("lines", &HUDChatInput::lines).method("OnClick", &HUDChatInput::OnClick);
}

void HUDChatInput::start() {
    if (lines && chat()) chat()->get<Widget>()->setMargins(0, 0, 0, 0, lines);
}

void HUDChatInput::OnClick() {
    if (keyb) return;
    keyb = input::openKeyboard("");
    startRoutine(watch());
}

void HUDChatInput::disabled() {
    if (!std::exchange(keyb, nullptr)) return;
    input::closeKeyboard();
    showTyping(false);
}

Routine HUDChatInput::watch() {
    while (keyb->open()) {
        showTyping(true, keyb->text());
        co_await nextFrame();
    }
    showTyping(false);
    if (keyb->done() && Tess::BCS && Tess::BCS->ps) Tess::BCS->ps->ChatPlayerMessage(keyb->text(), false);
    keyb = nullptr;
}

}
