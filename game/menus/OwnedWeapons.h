#pragma once

#include "engine/ui/Grid.h"
#include "game/hud/FastInventarPanel.h"

namespace tess {

// All weapons that the player owns. The one that he clicks goes into the slot that he clicks next.
class OwnedWeapons : public Component {
    COMPONENT(OwnedWeapons, Component)

public:
    Ref<FastInventarPanel> slots;
    Ref<Grid> list;
    Asset<Template> itemTemplate;    // with a SlotItem

protected:
    void start() override { fill(); }
    void update() override;

private:
    void fill();
    void choose(const FastInventar& weapon);
    List<Ref<SlotItem>> weapons_;
};

}
