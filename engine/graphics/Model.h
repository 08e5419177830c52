#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Tiles.h"

namespace tess {

// A box with its place in the model.
struct ModelBox {
    Vector3 at{0};    // middle of the box's underside
    Vector3 size{1};
    Vector3 turn{0};        // rotation about that point, in degrees
    std::string paint{};    // name of the paint; empty: the first one
    // Pixels on each side, in rows from the top. A letter stands for the paint that begins with it, a dot for the box's own.
    std::string front{}, back{}, left{}, right{}, top{}, bottom{};

    static void describe(Describe<ModelBox>& box);
};

// Boxes that move together and turn about one point.
struct ModelBone {
    std::string name{};
    std::string twin{};    // name of a mirrored copy on the other side of x = 0, if there is one
    Vector3 at{0};
    List<ModelBox> box{};
    List<ModelBone> bone{};

    static void describe(Describe<ModelBone>& bone);
};

// A shape made of boxes. All places are in metres from the model's origin, so a model is written in its rest pose:
//
//     <Model>
//       <paint name="iron" color="#39424f"/>
//       <paint name="lamp" color="#ffe9a8"/>
//       <box at="0 0 0" size="0.4 0.2 0.4" paint="iron"/>
//       <box at="0 0.2 0" size="0.3 0.3 0.3" paint="lamp"/>
//     </Model>
class Model : public Mesh {
    RECORD(Model, Mesh)

public:
    List<Paint> paints;
    List<ModelBox> boxes;
    List<ModelBone> bones;
    Vector3 sight{0};    // for guns: the point that lies on the target when the player aims

    // The moving parts, parents first: the bones and their mirrored copies. Vertices of bone n follow joint n − 1; those of
    // bone 0 don't move.
    struct Joint {
        std::string name;
        int parent = -1;
        Vector3 at{0};
        List<ModelBox> boxes;
        Bounds bounds;
    };
    const std::vector<Joint>& joints() const;
    Asset<Texture> paint() const override;
    const Mesh& fromAfar() const override;    // the sides have a few large pixels
    void loaded() override;                   // makes all faces while loading, so that no frame waits for them

protected:
    void make(MeshArrays& arrays) const override;

private:
    mutable std::vector<Joint> joints_;
    mutable Asset<Tiles> paint_;
    mutable Asset<Mesh> fromAfar_;
};

}
