#pragma once

#include "engine/base/Type.h"
#include "engine/base/Value.h"

#include <memory>
#include <span>

namespace tess {

class Texture;
struct MeshOnCard;

struct MeshArrays {
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uvs;
    std::vector<Color32> colors;
    std::vector<uint32_t> triangles;
    // Filled for models only: for each vertex the tile of its paint, in which its uv repeats, and the bone that moves it.
    std::vector<uint8_t> tiles, bones;
};

// A surface made of triangles. Each array is read and replaced as a whole. It has one value per vertex; for the triangles,
// three vertex numbers each, clockwise as seen from the front. Zeros at the end of an array are spare room, which is neither
// drawn nor changed.
class Mesh : public Resource {
    RECORD(Mesh, Resource)

public:
    Mesh();
    explicit Mesh(MeshArrays arrays);
    Mesh(const Mesh& other);
    ~Mesh() override;

    const std::vector<Vector3>& positions() const { return arrays().positions; }
    const std::vector<Vector3>& normals() const { return arrays().normals; }
    const std::vector<Vector2>& uvs() const { return arrays().uvs; }
    // Colours that multiply the surface; an empty array is white. Where the texture is an atlas, they are arriving light;
    // vertices with alpha 0 shine by themselves.
    const std::vector<Color32>& colors() const { return arrays().colors; }
    const std::vector<uint32_t>& triangles() const { return arrays().triangles; }
    void setPositions(std::vector<Vector3> positions) { change().positions = std::move(positions); }
    void setNormals(std::vector<Vector3> normals) { change().normals = std::move(normals); }
    void setUvs(std::vector<Vector2> uvs) { change().uvs = std::move(uvs); }
    void setColors(std::vector<Color32> colors) { change().colors = std::move(colors); }
    void setTriangles(std::vector<uint32_t> triangles) { change().triangles = std::move(triangles); }
    void clear() { change() = {}; }
    const MeshArrays& arrays() const;

    size_t vertexCount() const { return positions().size(); }
    std::span<const uint32_t> usedTriangles() const;    // without the zeros at the end
    const Bounds& bounds() const;                       // the box around all triangles in use
    void recomputeNormals();                            // the larger a triangle, the more its normal counts
    void setChangesOften(bool often) { changesOften_ = often; }

    // The mesh that is drawn where details are smaller than a pixel: the same outline and colours from fewer triangles.
    virtual const Mesh& fromAfar() const { return *this; }

    // The texture for materials that have none.
    virtual Asset<Texture> paint() const { return {}; }

    // For drawing code: the mesh on the graphics card. `tilesInRow` is that of its atlas, 0 for other textures. Shells can be
    // enlarged without gaps between its sides.
    const MeshOnCard& onCard(int tilesInRow) const;
    const MeshOnCard& shellOnCard() const;

protected:
    // Fills the arrays of a mesh that is described in another way. It is called on their first use.
    virtual void make(MeshArrays&) const {}
    void unload() override;

private:
    MeshArrays& change();
    template<class Prepare>
    const MeshOnCard& onCard(int form, Prepare prepare) const;

    mutable MeshArrays arrays_;
    mutable bool made_ = false;
    mutable Bounds bounds_;
    mutable bool boundsKnown_ = false;
    bool changesOften_ = false;
    mutable std::unique_ptr<MeshOnCard> onCard_[3];
};

}
