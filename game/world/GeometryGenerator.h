#pragma once

#include "engine/graphics/Mesh.h"
#include "game/world/CubeWorld.h"

namespace tess {

struct ShapePart;

// Turns the cubes of a world into meshes, one for each material and column. A column is 16 × 16 cells wide and as high as
// the world. Positions are relative to its lowest corner cube. lightMesh() adds the light later.
class GeometryGenerator {
public:
    GeometryGenerator(const CubeWorld& world, const CubeSets& cubes) : world_(world), cubes_(cubes) {}

    using Meshes = std::array<MeshArrays, cubeMeshCount>;    // by CubeMesh
    Meshes build(int columnX, int columnZ) const;            // numbers of the column on both axes

    static constexpr int columnSize = 16;

private:
    void addWhole(Meshes& meshes, Cell corner, Cell cell, unsigned sides) const;
    void addDetailed(Meshes& meshes, Cell corner, Cell cell) const;
    void addWater(MeshArrays& mesh, Cell corner, Cell cell) const;
    bool shows(Cell cell, int type, int shape, int side) const;
    float waterDrop(Cell cell, Cell towardsX, Cell towardsZ) const;

    const CubeWorld& world_;
    const CubeSets& cubes_;
};

}
