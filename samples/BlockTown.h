#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Tiles.h"
#include "engine/scene/Component.h"

#include <array>

namespace tess::samples {

// Cubes from one corner to the other, both included. "air" takes away what was there.
struct Fill {
    Vector3 from{0}, to{0};
    std::string of;
    bool hollow = false;    // walls, floor and ceiling alone

    static void describe(Describe<Fill>& fill);
};

// Builds a small world of cubes from a list of fills, and shows it as a game would: a mesh for every 16 by 16 columns,
// lit by the light that falls into it. "grass" is a kind of cube when the texture has a tile of that name; a tile
// "grass side" is for its sides.
class BlockTown : public Component {
    COMPONENT(BlockTown, Component)

public:
    Asset<Tiles> texture;
    Vector3 size{64, 24, 64};
    float hills = 0;    // height of those around the edge
    List<Fill> fills;

protected:
    void created() override;

private:
    static constexpr int chunk = 16, fullLight = 15;
    struct Face;
    static const Face faces[6];

    int index(glm::ivec3 at) const { return (at.y * size_.z + at.z) * size_.x + at.x; }
    bool isInside(glm::ivec3 at) const;
    bool isSolid(glm::ivec3 at) const { return isInside(at) && cubes_[index(at)]; }
    float lightAt(glm::ivec3 at) const { return isInside(at) ? float(light_[index(at)]) / fullLight : 1; }
    uint8_t kindOf(const std::string& name);
    void fill(const Fill& fill);
    void raiseHills();
    void spreadLight();
    void buildChunk(int x, int z);
    void addFace(MeshArrays& mesh, glm::ivec3 at, const Face& face, glm::ivec3 from);

    glm::ivec3 size_{0};
    std::vector<std::string> kinds_{"air"};
    std::vector<std::array<int, 3>> tiles_{{}};    // of each kind: top, sides, bottom
    std::vector<uint8_t> cubes_, light_;
};

}
