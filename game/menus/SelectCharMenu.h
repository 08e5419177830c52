#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

namespace tess {

// The overview of all characters: first the player's own, then the others, each group from common to rare.
class SelectCharMenu : public Component {
    COMPONENT(SelectCharMenu, Component)

public:
    Ref<Grid> available, notAvailable;
    Asset<Template> charTemplate;    // has a CharItem
    Ref<Object> line;                // separates the player's characters from the others
    Ref<ScrollView> scroll;
    Ref<Label> countLabel;

    void Invalidate();
    void WasBought();    // a character may have come

protected:
    void enabled() override;

private:
    int availableCount = 0;
};

}
