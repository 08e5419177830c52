#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Sprite.h"

namespace tess {

// The icon of a temporary effect on the player's avatar.
class BuffItem : public Component {
    COMPONENT(BuffItem, Component)

public:
    float timeDestry = 0;            // duration in seconds; 0: until the avatar's death
    Ref<tess::Sprite> FillSprite;    // shows the remaining time
    Ref<tess::Sprite> BuffSprite;

protected:
    void start() override;
    void update() override;

private:
    float timeForDystroy = 0;
};

class HUDBuffs : public Component {
    COMPONENT(HUDBuffs, Component)

public:
    static HUDBuffs& standIn() { return standInOf<HUDBuffs>(); }
    Asset<Template> icon;
    List<Name> buffs;    // pictures, by kind of effect
    void ActivateBuffs(int kind, Color color, float seconds);
};

}
