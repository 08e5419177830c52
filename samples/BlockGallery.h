#pragma once

#include "engine/scene/Component.h"
#include "game/world/MapFile.h"

namespace tess::samples {

// Builds a map with every kind of cube and every shape, and gives its bytes to the scene's world holder.
class BlockGallery : public Component {
    COMPONENT(BlockGallery, Component)

protected:
    void start() override;

private:
    void fill(Cell from, Cell to, int type, int data = 0);
    void addCubes();
    void addShapes();
    void addPools();
    void addCave();

    MapFile map_;
};

}
