#include "engine/ui/Button.h"

#include "engine/ui/Sprite.h"

namespace tess {

Ref<Button> Button::current;

void Button::describe(Describe<Button>& button) {
    button.field("onClick", &Button::onClick).method("OnClick", &Button::click);
}

Button& Button::standIn() {
    Button& button = standInOf<Button>();
    button.onClick.clear();
    return button;
}

Name Button::normalSprite() const { return get<Sprite>()->sprite(); }
void Button::setNormalSprite(Name sprite) { get<Sprite>()->setSprite(sprite); }

// Messages reach disabled components, too, when another one beside them takes the click.
void Button::click() {
    if (isEnabled()) runAsCurrent(current, *this, onClick);
}

}
