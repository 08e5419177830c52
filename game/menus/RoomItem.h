#pragma once

#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/net/RoomsInfo.h"

namespace tess {

// A row of a room list. The list sets the room and the texts.
class RoomItem : public Component {
    COMPONENT(RoomItem, Component)

public:
    Ref<Label> title, nnplayers;
    Ref<Sprite> mode, locked;
    Ref<Grid> friendsCont;    // pictures of friends in the room
    RoomsInfo room;

protected:
    void start() override;
};

}
