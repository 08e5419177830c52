#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

// The players of one side, and the button to join them.
class TeamShortList : public Component {
    COMPONENT(TeamShortList, Component)

public:
    Ref<Sprite> bg;
    Ref<Label> title, count;
    Ref<Button> join;
    Ref<Object> container;    // contains the rows
    Ref<Object> places;       // marks for free places, behind the rows
    Asset<Template> placeTemplate;

    void showPlaces(int taken, int all);
};

}
