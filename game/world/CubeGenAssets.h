#pragma once

#include "engine/scene/Template.h"
#include "game/world/CubeKinds.h"

#include <memory>

namespace tess {

class Material;

// A block kit: the cubes and items of which maps are made, and their looks. Several maps can share a kit.
//
//     <CubeGenAssets cubesMat="blocks/solid blocks/clear blocks/team" …>
//       <cube number="3" name="stone" tile="5"/>
//       <item number="7" template="items/ladder"/>
//     </CubeGenAssets>
class CubeGenAssets : public Resource {
    RECORD(CubeGenAssets, Resource)

public:
    List<Asset<Material>> cubesMat;    // one for each atlas: 0 and 2 are solid, 1 lets light through
    Asset<Material> waterAnimMat, lavaMat;
    List<BlockType> blockTypes = List<BlockType>(512);    // by cube type
    Asset<Template> blockTemplate;                        // a column of the world, with a BlockScript
    List<Asset<Template>> gameItemsGO;                    // map items by their number; some may be missing

    // Cubes in the kit's file. Cubes that aren't listed are invisible, and cube 155 + n stands for item n.
    struct Cube {
        int number = 0;
        std::string name;
        int tile = 0;    // −r: row r of the table of cubes with different sides
        int atlas = 0;
        static void describe(Describe<Cube>& cube);
    };
    struct Item {
        int number = 0;
        Asset<Template> original;
        static void describe(Describe<Item>& item);
    };
    const List<Cube>& cubes() const { return cubes_; }
    void setCubes(List<Cube> cubes);
    List<Item> items() const;
    void setItems(List<Item> items);

    std::shared_ptr<const CubeKinds> kinds() const { return std::make_shared<const CubeKinds>(blockTypes); }

    // Assigns tiles to all visible cubes in their order. An atlas has 64 tiles.
    void DoAtlas();

private:
    List<Cube> cubes_;
};

}
