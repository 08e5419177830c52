#pragma once

#include "game/hud/FastInventarPanel.h"

namespace tess {

// A row of all weapons that the player owns. The one that he clicks goes into the slot that he clicks next.
class OwnedWeapons : public Component {
    COMPONENT(OwnedWeapons, Component)

public:
    Ref<FastInventarPanel> slots;
    Asset<Template> itemTemplate;    // with a SlotItem

protected:
    void start() override;
    void update() override;

private:
    void choose(const FastInventar& weapon);
    List<Ref<SlotItem>> weapons_;
};

}
