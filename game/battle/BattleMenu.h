#pragma once

#include "engine/scene/Component.h"

namespace tess {

class Battle;

// The player's way to the menu of a running battle. The Escape key opens and closes it. While a menu or a dialog is open, the
// own avatar pauses and the mouse is free.
class BattleMenu : public Component {
    COMPONENT(BattleMenu, Component)

public:
    Ref<Object> menu;

protected:
    void created() override;
    void update() override;
    void destroyed() override;

private:
    void toggle();

    Ref<Battle> battle_;
};

}
