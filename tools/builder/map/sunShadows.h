#pragma once

#include "engine/graphics/Mesh.h"
#include "tools/builder/map/MapPlan.h"

namespace tess::builder {

// Cubes between a place and the sun take some of its light. It is baked into the colours of a map's corners, with edges as
// soft as a cube is wide, so a battle only has more faces to draw. The sun stands where the sky shows it, but never so low that all lies in shade.
class SunShadows {
public:
    explicit SunShadows(const MapPlan& plan);

    // On a mesh that lightMesh has coloured, of the column that begins at `corner`.
    void fall(MeshArrays& mesh, Cell corner) const;

private:
    float sunAt(Vector3 place, Vector3 normal) const;    // 0 to 1: how much of it one sees from a corner of a face
    bool reachesSun(Vector3 place) const;

    const CubeWorld& world_;
    CellSet opaque_, whole_;
    Vector3 way_;    // towards the sun
};

}
