#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Sprite.h"

namespace tess {

// An effect that works on the player for a while.
class BuffItem : public Component {
    COMPONENT(BuffItem, Component)

public:
    float timeDestry = 0;            // seconds; 0: for as long as he lives
    Ref<tess::Sprite> FillSprite;    // the time that is left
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
    List<Name> buffs;    // pictures, by kind
    void ActivateBuffs(int kind, Color color, float seconds);
};

}
