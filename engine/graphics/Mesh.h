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
    // Only of models: the tile of their paint, in which the uvs then repeat, and the bone that moves the vertex.
    std::vector<uint8_t> tiles, bones;
};

// Surfaces made of triangles. Each array is read and handed back whole: one value per vertex, and for the triangles three
// vertex numbers each, clockwise as seen from the front. Arrays may end in zeros, left over for later; those are neither
// drawn nor touched.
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
    // Times the surface; where the texture is an atlas, the light that arrives there, and without alpha it shines by itself.
    // May be absent, which is white.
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
    const Bounds& bounds() const;                       // of what is used
    void recomputeNormals();                            // large triangles count for more
    void setChangesOften(bool often) { changesOften_ = often; }

    // What shows in its place where its details are smaller than a pixel: the same outline and colours from fewer triangles.
    virtual const Mesh& fromAfar() const { return *this; }

    // What it is painted with when its material has no texture.
    virtual Asset<Texture> paint() const { return {}; }

    // For drawing code: with the tiles in a row of its atlas, or 0 for any other texture; and as a shell that can be blown up
    // without falling apart.
    const MeshOnCard& onCard(int tilesInRow) const;
    const MeshOnCard& shellOnCard() const;

protected:
    // Fills the arrays of a mesh that is described by something else, when they are first needed.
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
