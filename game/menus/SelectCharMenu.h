#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"

namespace tess {

// All characters: first those that the player has, then the others, the common ones in front.
class SelectCharMenu : public Component {
    COMPONENT(SelectCharMenu, Component)

public:
    Ref<Grid> available, notAvailable;
    Asset<Template> charTemplate;    // with a CharItem
    Ref<Object> line;                // between the two
    Ref<ScrollView> scroll;
    Ref<Label> countLabel;

    void Invalidate();

protected:
    void enabled() override;

private:
    int availableCount = 0;
};

}
