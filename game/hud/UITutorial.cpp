#include "game/hud/UITutorial.h"

#include "engine/input/letters.h"
#include "engine/ui/Tween.h"
#include "game/battle/TutorialController.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/Battle.h"

namespace tess {

void UITutorial::describe(Describe<UITutorial>& guide) {
    guide.field("label", &UITutorial::label)
        .field("key", &UITutorial::key)
        .field("keyName", &UITutorial::keyName)
        .field("hands", &UITutorial::hands)
        .field("keys", &UITutorial::keys)
        .field("black", &UITutorial::black)
        .field("slits", &UITutorial::slits)
        .field("controls", &UITutorial::controls)
        .field("jump", &UITutorial::jump)
        .field("zoom", &UITutorial::zoom)
        .field("fire", &UITutorial::fire)
        .field("table", &UITutorial::table)
        .field("hideObjctsTutorial", &UITutorial::hideObjctsTutorial)
        .method("Skip", &UITutorial::Skip);
}

void UITutorial::avatarEntered() {
    const bool isTutorial = bool(Tess::BCS->tutorialGO);
    object().setActive(isTutorial);
    if (!isTutorial) return;
    for (const Ref<Object>& part : hideObjctsTutorial) part->setActive(false);
    for (const Ref<Object>& taughtLater : {jump, zoom, fire, table}) taughtLater->setActive(false);
}

void UITutorial::Skip() { Tess::BCS->ExitToMainMenu(); }

void UITutorial::update() {
    const Ref<TutorialController> tutorial = TutorialController::instance;
    if (!tutorial || !Tess::BCS || !Tess::BCS->ps) return;
    const bool hasFingers = controls->isActive();
    for (size_t step = 0; step < std::min(hands.size(), keys.size()); ++step) {
        const bool isNow = tutorial->step() == static_cast<int>(step);
        hands[step]->setActive(isNow && hasFingers);
        keys[step]->setActive(isNow && !hasFingers);
        if (!keys[step]->isActive()) continue;
        // Pictures of keys are named after their place.
        for (const Ref<Label>& letter : keys[step]->getAllBelow<Label>()) {
            const std::string& name = letter->object().name();
            if (name.size() == 1) letter->setText(input::withOwnLetters(name));
        }
    }
    reveal(jump, tutorial->showsJump(), "Jump");
    reveal(zoom, tutorial->showsZoom() && !Tess::BCS->ps->isZombie(), "Fire2");
    reveal(fire, tutorial->showsFire(), "Fire1");
    reveal(table, tutorial->showsTable(), "Tab");
    slits->setActive(Tess::BCS->ps->isHide);
    black->object().setActive(tutorial->darkness() > 0);
    black->setAlpha(tutorial->darkness());
    showText(*tutorial);
}

// Splits a text such as "[F] Hide" into the key and the rest. Touch screens may have a text of their own.
void UITutorial::showText(const TutorialController& tutorial) {
    std::string text;
    if (!tutorial.text().empty()) text = Localize::T(tutorial.text());
    if (!controls->isActive()) text = Localize::T(tutorial.text() + "_keys", text);
    const size_t end = text.starts_with('[') ? text.find("] ") : std::string::npos;
    key->setActive(end != std::string::npos);
    if (end != std::string::npos) {
        keyName->setText(input::withOwnLetters(text.substr(1, end - 1)));
        text.erase(0, end + 2);
    }
    label->setText(text);
    label->object().parent()->setActive(!text.empty());
}

// A new button pulsates until the player presses it.
void UITutorial::reveal(const Ref<Object>& button, bool on, Name control) {
    constexpr float beat = 0.3f, largest = 1.12f;
    if (button->isSwitchedOn() != on) {
        button->setActive(on);
        if (on) TweenScale::begin(*button, beat, Vector3(largest)).repeat = Repeat::pingPong;
    }
    const Ref<TweenScale> beating = button->get<TweenScale>();
    if (beating && beating->isEnabled() && TessInput::GetButtonDown(control)) beating->setAndStop(Vector3(1));
}

}
